#include "game/framework/start/game_settings.h"

#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/value_types.h"

DESCRIBE(GameSettings::AssetService)
{
    c.Field("ServiceTemplateAsset", &AssetService::ServiceTemplateAsset);
    c.Field("ServiceType", &AssetService::ServiceType);
}

DESCRIBE(GameSettings)
{
    c.Namespace("Quillton.GameFramework");
    c.Field("MatchTemplateOrderForInitialisation", &GameSettings::MatchTemplateOrderForInitialisation);
    c.Field("ServiceTemplates", &GameSettings::ServiceTemplates);
    c.Field("ServiceAssets", &GameSettings::ServiceAssets);
    c.Field("OutputChromeTraceJsonDump", &GameSettings::OutputChromeTraceJsonDump);
    c.Field("DrawDebugFSMData", &GameSettings::DrawDebugFSMData);
    c.Field("FSMVerboseLogging", &GameSettings::FSMVerboseLogging);
    c.Field("FrameworkBootstrapperLogging", &GameSettings::FrameworkBootstrapperLogging);
    c.Field("ShowFinalLoadingMessagesOnDev", &GameSettings::ShowFinalLoadingMessagesOnDev);
    c.Field("ShowFinalLoadingMessagesOnProd", &GameSettings::ShowFinalLoadingMessagesOnProd);
    c.Field("TargetFrameRate", &GameSettings::TargetFrameRate);
    c.Field("ShouldDownRes", &GameSettings::ShouldDownRes);
    c.Field("DownResModifier", &GameSettings::DownResModifier);
}

static Json description; // null until it has been read

bool EnvironmentSettings::EnsureInstance()
{
    static constexpr const char* resource = "Quillton/EnvironmentSettings.json";
    if (!description.IsNull())
        return true;
    if (!Content::Exists(resource))
    {
        Log::Error("[EnvironmentSettings] Failed to find the build resource file");
        return false;
    }
    try
    {
        description = Content::ReadJson(resource);
    }
    catch (const JsonError& error)
    {
        Log::Error(Format("[EnvironmentSettings] Failed to parse the build resource file. ERROR: {0}", error.what()));
        return false;
    }
    Log::Info("[EnvironmentSettings] Initialised for environment '" + Name() + "'");
    return true;
}

std::string EnvironmentSettings::Name()
{
    return EnsureInstance() ? description["name"].AsText() : "";
}

std::string EnvironmentSettings::GetVariable(std::string_view name, std::string_view defaultValue)
{
    std::string value(defaultValue);
    if (EnsureInstance())
        for (const Json& variable : description["variables"].Elements())
            if (variable["key"].AsText() == name)
                value = variable["value"].AsText(); // the last one counts
    return value;
}

DESCRIBE(ExternalSDKSettings)
{
    c.Field("isDev", &ExternalSDKSettings::isDev);
}

DESCRIBE(ResourcesFilter::FilterData)
{
    c.Field("group", &FilterData::group);
    c.Field("filters", &FilterData::filters);
}

DESCRIBE(ResourcesFilter)
{
    c.Field("filters", &ResourcesFilter::filters);
}
