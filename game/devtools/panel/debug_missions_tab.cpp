/*
 * Lets a developer complete, claim and restart missions, mark lessons as had, bypass them
 * altogether and bring back the news popup. The tab adds one row per lesson when it is created,
 * and on refresh it copies the state of the services into its own switches and into those rows.
 * Input goes the other way: a row passes its values to the bound operation, which hands them to a
 * service or to the global state.
 */
#include "engine/core/value_types.h"
#include "engine/scene/templates.h"
#include "engine/ui/label.h"
#include "game/devtools/panel/debug_tab.h"
#include "game/framework/services/service.h"
#include "game/missions/mission_service.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"
#include "game/tutorial/ftue_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

// Missions, lessons and news: what the game tells the player to do.
class DebugMissionsTab : public DebugTab
{
public:
    static void Describe(Class<DebugMissionsTab>& c);

    void UI_CompleteAllMissions(const DebugValues& values);
    void UI_ClaimAllMissions();
    void UI_ResetAllMissions();
    void UI_UpdateBypassFTUE(const DebugValues& values);
    void UI_ShowWhatsNewPopup();

protected:
    void OnCreate() override;
    void OnRefresh() override;
};

// One lesson: a switch that tells whether the player has had it.
class DebugLessonRow : public Component
{
public:
    static void Describe(Class<DebugLessonRow>& c);

    void Refresh();
    void UI_SetDynamicFTUEComplete(const DebugValues& values);

    // Key of the lesson, set by name from the template settings in OnCreate. Refresh and the
    // switch both look the lesson up by it.
    std::string guid;
};

DESCRIBE(DebugMissionsTab)
{
    c.Extends<DebugTab>();
    c.Operation("UI_CompleteAllMissions", &DebugMissionsTab::UI_CompleteAllMissions);
    c.Operation("UI_ClaimAllMissions", &DebugMissionsTab::UI_ClaimAllMissions);
    c.Operation("UI_ResetAllMissions", &DebugMissionsTab::UI_ResetAllMissions);
    c.Operation("UI_UpdateBypassFTUE", &DebugMissionsTab::UI_UpdateBypassFTUE);
    c.Operation("UI_ShowWhatsNewPopup", &DebugMissionsTab::UI_ShowWhatsNewPopup);
}

DESCRIBE(DebugLessonRow)
{
    c.Extends<Component>();
    FIELDS(guid);
    c.Operation("UI_SetDynamicFTUEComplete", &DebugLessonRow::UI_SetDynamicFTUEComplete);
}

void DebugMissionsTab::OnCreate()
{
    for (const FTUE_Data& lesson : Service::Get<FTUEService>().AllFTUE())
    {
        // An array with one tick field makes DebugRow build a single toggle, which is the field 0
        // that DebugLessonRow reads and sets.
        Json::Array tick{Json::Members{{"tick", lesson.name}}};
        Instantiate("debug/lesson", {{"fields", std::move(tick)}, {"guid", lesson.guid}}, &Rows());
    }
}

void DebugMissionsTab::OnRefresh()
{
    Row("AllMet").SetOn(0, Service::Get<MissionService>().AreAllMet());
    Row("NoLessons").SetOn(0, TutorialState::BypassFTUE);
    const std::string running = Service::Get<FTUEService>().Progress();
    Rows().FindChild("Running")->Need<Label>().SetText(running.empty() ? "No lesson runs" : "Now: " + running);
    for (DebugLessonRow* lesson : Rows().FindAll<DebugLessonRow>())
        lesson->Refresh();
}

// Missions

void DebugMissionsTab::UI_CompleteAllMissions(const DebugValues& values)
{
    Service::Get<MissionService>().DEBUG_CompleteAllMissions(values.IsOn(0));
}

void DebugMissionsTab::UI_ClaimAllMissions()
{
    Service::Get<MissionService>().DEBUG_ClaimAllMissions();
}

void DebugMissionsTab::UI_ResetAllMissions()
{
    Service::Get<MissionService>().DEBUG_RestartMissions();
}

// Lessons

void DebugMissionsTab::UI_UpdateBypassFTUE(const DebugValues& values)
{
    // The flag is set first, since a HUD refreshed before it would still follow the old setting.
    TutorialState::BypassFTUE = values.IsOn(0);
    Service::Get<DunmarrowUIPanelService>().RefreshHUD(); // its tabs are open without lessons
}

void DebugLessonRow::Refresh()
{
    const auto& lessons = Service::Get<FTUEService>();
    const FTUE_Data* lesson = lessons.GetFTUE(guid);
    // A guid that belongs to no lesson shows as off; the null test must come before the lesson is
    // dereferenced.
    GetObject().Need<DebugRow>().SetOn(0, lesson && lessons.HasCompleted(*lesson));
}

void DebugLessonRow::UI_SetDynamicFTUEComplete(const DebugValues& values)
{
    Service::Get<FTUEService>().DebugToggleFTUEComplete(guid, values.IsOn(0));
}

// News

void DebugMissionsTab::UI_ShowWhatsNewPopup()
{
    // Emptied before the popup is asked for, so that whatever reads the list while it opens finds
    // no version seen.
    SaveGameService::SaveData().WhatsNewSeenVersions.clear();
    ShowInstead(UIPanelIds::WhatsNew);
}
