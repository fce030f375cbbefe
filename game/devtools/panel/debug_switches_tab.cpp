/*
 * Shows and changes the program's side settings: saving to disk, analytics reports, two kinds of
 * ads and the debug items. A refresh copies the current states from the services and Preferences
 * into the rows, and a row calls back an operation by its registered name. The tab keeps no copy
 * of these states, so the next refresh reads them afresh. Remote configuration values are listed
 * as further rows, and the download line is rewritten at each update. Two small panels stand
 * beside the tab: one opens hidden screens by object name, the other asks about wiping the game.
 */
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/device/preferences.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "game/ads/ad_service.h"
#include "game/backend/analytics_listener_service.h"
#include "game/backend/remote_asset_download_service.h"
#include "game/backend/remote_config_service.h"
#include "game/devtools/panel/debug_tab.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/state/save_game_service.h"
#include "game/state/wipe_question.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/screens/hidden_screen.h"

// What the program does beside the game.
class DebugSwitchesTab : public DebugTab
{
public:
    static void Describe(Class<DebugSwitchesTab>& c);

    void UI_ToggleSaveGameEnabled(const DebugValues& values);
    void UI_ToggleAnalyticsEnabled(const DebugValues& values);
    void UI_SimulateConnectionInterupt();
    void UI_ToggleRewardedAds();
    void UI_ToggleInterstitialAds();
    void UI_EnableHUD();
    void UI_ShowAccountDebug();
    void UI_ShowDebugMenu();
    void UI_ClearDataClicked();
    void OnDebugItemsChanged(const DebugValues& values);

protected:
    void OnRefresh() override;
    void OnUpdate() override;
};

// "Debug/Menu" leads to all other screens for developers.
class PNL_DebugMenu : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_DebugMenu>& c);

    void ShowHiddenScreen(std::string name); // of its object
};

// "Debug/Settings" only wipes the game.
class PNL_DebugSettings : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_DebugSettings>& c);

    void UI_ClearDataClicked();
};

// Content names its operations by these strings, so a renamed string needs the same change in the
// templates that use it.
DESCRIBE(DebugSwitchesTab)
{
    c.Extends<DebugTab>();
    c.Operation("UI_ToggleSaveGameEnabled", &DebugSwitchesTab::UI_ToggleSaveGameEnabled);
    c.Operation("UI_ToggleAnalyticsEnabled", &DebugSwitchesTab::UI_ToggleAnalyticsEnabled);
    c.Operation("UI_SimulateConnectionInterupt", &DebugSwitchesTab::UI_SimulateConnectionInterupt);
    c.Operation("UI_ToggleRewardedAds", &DebugSwitchesTab::UI_ToggleRewardedAds);
    c.Operation("UI_ToggleInterstitialAds", &DebugSwitchesTab::UI_ToggleInterstitialAds);
    c.Operation("UI_EnableHUD", &DebugSwitchesTab::UI_EnableHUD);
    c.Operation("UI_ShowAccountDebug", &DebugSwitchesTab::UI_ShowAccountDebug);
    c.Operation("UI_ShowDebugMenu", &DebugSwitchesTab::UI_ShowDebugMenu);
    c.Operation("UI_ClearDataClicked", &DebugSwitchesTab::UI_ClearDataClicked);
    c.Operation("OnDebugItemsChanged", &DebugSwitchesTab::OnDebugItemsChanged);
}

DESCRIBE(PNL_DebugMenu)
{
    c.Extends<DunmarrowUIPanel>();
    c.Operation("ShowHiddenScreen", &PNL_DebugMenu::ShowHiddenScreen);
}

DESCRIBE(PNL_DebugSettings)
{
    c.Extends<DunmarrowUIPanel>();
    c.Operation("UI_ClearDataClicked", &PNL_DebugSettings::UI_ClearDataClicked);
}

// OnRefresh reads this key and OnDebugItemsChanged writes it; both must use the same one, or the
// tick would forget its state.
static constexpr const char* debugItems = "DebugSettings.DebugItems";

// SetOn tells nobody, so showing a state does not call the row's operation. Otherwise a refresh
// would itself toggle the ads. The row names must exist in content, since Row dereferences what it
// finds.
void DebugSwitchesTab::OnRefresh()
{
    const auto& ads = Service::Get<AdService>();
    Row("Saving").SetOn(0, SaveGameService::CanSaveToDisk());
    Row("Reports").SetOn(0, AnalyticsListenerService::CanPushAnalytics());
    Row("RewardedAds").SetOn(0, ads.AdsEnabled_Rewarded());
    Row("InterstitialAds").SetOn(0, ads.AdsEnabled_Interstitial());
    // A preference that was never written counts as 0 and shows as off.
    Row("DebugItems").SetOn(0, Preferences::GetInt(debugItems, 0) == 1);
    for (const auto& [key, value] : RemoteConfigService::ConfigValues())
    {
        // The configuration key serves as the object's name. The first refresh makes a row for a
        // key, and the next one finds it and only rewrites its text, so repeated refreshes add no
        // duplicates.
        SceneObject* known = Rows().FindChild(key);
        SceneObject& fact = known ? *known : Instantiate("debug/fact", &Rows());
        fact.name = key;
        fact.Need<Label>().SetText(Format("{0}: {1}", key, value.stringValue));
    }
}

void DebugSwitchesTab::OnUpdate()
{
    // The base watches for a change of place and refreshes the rows; without this call the lists
    // would go stale while the tab stays open.
    DebugTab::OnUpdate();
    const auto& downloads = Service::Get<RemoteAssetDownloadService>();
    // Content must hold a child "Download" with a Label. Progress is multiplied by 100 for the
    // percent sign: 0.5 is shown as 50.
    Rows()
        .FindChild("Download")
        ->Need<Label>()
        .SetText(Format("Current Download: {0} - {1}%", downloads.CurrentDownloadAddress(),
                        ToText(downloads.CurrentDownloadProgress() * 100, "N2")));
}

void DebugSwitchesTab::UI_ToggleSaveGameEnabled(const DebugValues& values)
{
    SaveGameService::SetSaveGameToDiskEnabled(values.IsOn(0));
}

void DebugSwitchesTab::UI_ToggleAnalyticsEnabled(const DebugValues& values)
{
    AnalyticsListenerService::SetCanPushAnalyticsEnabled(values.IsOn(0));
}

void DebugSwitchesTab::UI_SimulateConnectionInterupt()
{
    // Only the event is sent. This method touches no connection itself, so what follows is up to
    // the listeners.
    EventManager::FireGuarded(ConnectionInteruptEvent{}, this);
}

void DebugSwitchesTab::UI_ToggleRewardedAds()
{
    Service::Get<AdService>().ToggleRewardedAds();
}

void DebugSwitchesTab::UI_ToggleInterstitialAds()
{
    Service::Get<AdService>().ToggleInterstitialAds();
}

void DebugSwitchesTab::UI_EnableHUD()
{
    // The flag is set before the HUD is refreshed, so that the refresh already runs with the new
    // value.
    SaveGameService::SaveData().hudEnabled = true;
    Service::Get<DunmarrowUIPanelService>().RefreshHUD();
}

void DebugSwitchesTab::UI_ShowAccountDebug()
{
    ShowInstead(UIPanelIds::Account_Debug);
}

void DebugSwitchesTab::UI_ShowDebugMenu()
{
    ShowInstead(UIPanelIds::DebugMenu);
}

void DebugSwitchesTab::UI_ClearDataClicked()
{
    AskToWipeGame();
}

void DebugSwitchesTab::OnDebugItemsChanged(const DebugValues& values)
{
    // The bool becomes 1 or 0, and 1 is what OnRefresh compares with.
    Preferences::SetInt(debugItems, values.IsOn(0));
}

// The loop does not stop at the first match: screens that share a name are all opened, and an
// unknown name opens none.
void PNL_DebugMenu::ShowHiddenScreen(std::string name)
{
    for (HiddenScreen* screen : World::Current().FindAll<HiddenScreen>())
        if (screen->GetObject().name == name)
            screen->Open();
}

void PNL_DebugSettings::UI_ClearDataClicked()
{
    AskToWipeGame();
}
