#include "game/framework/start/game_settings.h"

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
