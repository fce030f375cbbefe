/*
 * Describes the fields of the settings classes and answers questions about the build's
 * environment. The environment file is read into one shared Json; Name and GetVariable both go
 * through EnsureInstance, so callers needn't load anything first.
 */
#include "game/framework/start/game_settings.h"

#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/value_types.h"

DESCRIBE(GameSettings::AssetService)
{
    FIELDS(ServiceTemplateAsset, ServiceType);
}

DESCRIBE(GameSettings)
{
    c.Namespace("Quillton.GameFramework");
    FIELDS(MatchTemplateOrderForInitialisation, ServiceTemplates, ServiceAssets, OutputChromeTraceJsonDump,
           DrawDebugFSMData, FSMVerboseLogging, FrameworkBootstrapperLogging, ShowFinalLoadingMessagesOnDev,
           ShowFinalLoadingMessagesOnProd, TargetFrameRate, ShouldDownRes, DownResModifier);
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
        // A parse error throws before the assignment, so the description stays null and the next
        // call reads again.
        description = Content::ReadJson(resource);
    }
    catch (const JsonError& error)
    {
        Log::Error(Format("[EnvironmentSettings] Failed to parse the build resource file. ERROR: {0}", error.what()));
        return false;
    }
    // Has to follow the assignment: Name() calls EnsureInstance again, which returns early only
    // once the description is set.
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
    // The default stays both when the file can't be read and when no key matches. A variable that
    // is listed with an empty value replaces the default.
    if (EnsureInstance())
        for (const Json& variable : description["variables"].Elements())
            if (variable["key"].AsText() == name)
                value = variable["value"].AsText(); // the last one counts
    return value;
}

DESCRIBE(ResourcesFilter::FilterData)
{
    FIELDS(group, filters);
}

DESCRIBE(ResourcesFilter)
{
    FIELDS(filters);
}
