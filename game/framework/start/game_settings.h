#pragma once

#include "engine/core/class_info.h"
#include "engine/core/enum_names.h"
#include "engine/scene/scene_object.h"

#include <string>
#include <string_view>

// How much the framework tells about its work.
ENUM(LogLevel, None, ErrorOnly, Standard, Verbose);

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

// What this build is made for: content/Quillton/EnvironmentSettings.json, read at first use and fixed from then on.
namespace EnvironmentSettings
{
bool EnsureInstance(); // false, with an error in the log, when it can't be read; the next call tries again

std::string Name(); // "Production"; empty when it isn't known
std::string GetVariable(std::string_view name, std::string_view defaultValue = "");
} // namespace EnvironmentSettings

// Which folders of the resources server are downloaded at the start, so that the game has them when it needs them.
class ResourcesFilter : public Object
{
public:
    static void Describe(Class<ResourcesFilter>& c);

    struct FilterData
    {
        static void Describe(Class<FilterData>& c);
        std::string group;                // a release environment: "Production"
        std::vector<std::string> filters; // "Dunmarrow/Production/1.5.0/AB Tests"
    };

    std::vector<FilterData> filters;
};
