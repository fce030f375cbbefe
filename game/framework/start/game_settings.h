#pragma once

#include "engine/core/enum_names.h"
#include "engine/scene/scene_object.h"

// How much the framework tells about its work.
ENUM(LogLevel, None, ErrorOnly, Standard, Verbose);

class ServiceTypeName;

// What designers set for the start of the game, in content/settings/GameSettings.json.
class GameSettings : public Object
{
public:
    static void Describe(Class<GameSettings>& c);

    // A component service whose template is loaded by name while the services start.
    struct AssetService
    {
        static void Describe(Class<AssetService>& c);
        std::string ServiceTemplateAsset;
        std::string ServiceType; // the name of its class
    };

    bool MatchTemplateOrderForInitialisation = false; // start services in the order of the two lists
    std::vector<Ref<SceneObject>> ServiceTemplates;   // templates that carry component services
    std::vector<AssetService> ServiceAssets;
    bool OutputChromeTraceJsonDump = false;
    bool DrawDebugFSMData = false; // the state path on the screen
    bool FSMVerboseLogging = false;
    LogLevel FrameworkBootstrapperLogging = LogLevel::None;
    bool ShowFinalLoadingMessagesOnDev = false; // of the services that show their progress, and of no others
    bool ShowFinalLoadingMessagesOnProd = false;
    int TargetFrameRate = 60;
    bool ShouldDownRes = false; // draw the world with fewer pixels, for weak devices
    int DownResModifier = 1;    // so many times fewer each way
};
