/*
 * Decides when a visitor may interrupt the player, and which one. OnUpdate measures how long he
 * has been free and, after a short breath, lets in the first visitor who is due. LetInAtOnce skips
 * the breath but still asks for the right place and a valid reason. Both end in LetIn, which
 * announces the visitor before showing what he brings. InitEssentials empties the shared visits,
 * so Expect has to be called after it.
 */
#include "game/ui/panels/doorman.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/guard.h"
#include "engine/loop/time.h"
#include "engine/ui/input.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/records/play_session.h"
#include "game/ui/lessons.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(Doorman)
{
    c.Extends<Component, IServiceStandard>();
}

// Whatever may lie over it.
static bool IsAtHome()
{
    return PlaySession::IsRunning() && (CitySceneState::SceneActive || MansionSceneState::SceneActive) &&
           !CitySceneState::IsCityTransitionInProgress && !TutorialState::IsScreenDark && !DoNotDisturb::IsWished();
}

// They lie beside the game, which goes on.
static bool IsForDevelopers(PanelID id)
{
    return id == UIPanelIds::CityOverview_Settings || id == UIPanelIds::CityOverview_DebugSettings;
}

bool Doorman::IsScreen(PanelID id)
{
    return id != UIPanelIds::HUD && id != UIPanelIds::Vignette && !IsForDevelopers(id) &&
           !(ILessons::Active && ILessons::Active->IsArrow(id));
}

const UIPanel* Doorman::ScreenOf(const SceneObject& thing)
{
    const UIPanel* panel = thing.FindInParents<UIPanel>();
    return panel && IsScreen(panel->PanelId()) ? panel : nullptr;
}

// A thing outside any screen never counts as covered. OpenPanels has the uppermost panel first,
// and panels that are no screens are passed over, so a HUD on top covers nothing.
bool Doorman::IsCovered(const SceneObject& thing)
{
    const UIPanel* own = ScreenOf(thing);
    if (!own)
        return false;
    const std::vector<UIPanel*> open = Service::Get<DunmarrowUIPanelService>().OpenPanels();
    const auto uppermost = std::ranges::find_if(open, [](const UIPanel* panel) { return IsScreen(panel->PanelId()); });
    return uppermost == open.end() || *uppermost != own;
}

bool Doorman::IsAnythingOpen()
{
    return std::ranges::any_of(Service::Get<DunmarrowUIPanelService>().ActivePanels(), &IsScreen);
}

bool Doorman::PlayerIsFree() const
{
    return IsAtHome() && !IsAnythingOpen() && !Service::Get<DunmarrowUIPanelService>().PanelsAnimating() &&
           !Input::IsTouched();
}

// One whose reason fails isn't, and keeps nobody waiting.
static bool IsDue(const Visit& visit)
{
    bool isDue = false;
    // In the mansion, a visitor who comes only to the city is not even asked.
    if (CitySceneState::SceneActive || visit.comesToMansion)
        RunGuarded("a visitor's reason", [&] { isDue = visit.isDue(); });
    return isDue;
}

void Doorman::OnUpdate()
{
    static constexpr double breath = 0.6;                               // he may be about to do something
    // While he isn't free this moves along with the clock, so the difference below stays 0. Free
    // since 10.0, he is left alone at 10.5, and visitors are asked at 10.7.
    if (!Service::TryGet<DunmarrowUIPanelService>() || !PlayerIsFree()) // the services may still be starting
        freeSince = Time::Unscaled();
    if (Time::Unscaled() - freeSince < breath || (ILessons::Active && ILessons::Active->KeepsVisitorsWaiting()))
        return;
    // Starts a new breath even if nobody is due, so the reasons are asked once per breath and not
    // in each frame, and two visitors never come right after each other.
    freeSince = Time::Unscaled();
    // The array is in the order of Visitor, so the first one found is the most urgent, and his
    // index is his enum value.
    const auto next = std::ranges::find_if(visits, &IsDue);
    if (next != visits.end())
        LetIn(Visitor(next - visits.begin()));
}

void Doorman::LetInAtOnce(Visitor who)
{
    // Unlike PlayerIsFree, this doesn't mind a finger on the screen or a moving panel.
    if (!IsAtHome() || !IsDue(visits[size_t(who)]))
        return;
    Service::Get<DunmarrowUIPanelService>().GoBackFromAll();
    if (!IsAnythingOpen())
        LetIn(who);
}

void Doorman::LetIn(Visitor who)
{
    Log::Info(Format("[Doorman] {0}", who));
    EventManager::FireGuarded(VisitorEvent{who}, this);
    RunGuarded("a visitor", [&] { visits[size_t(who)].show(); });
    // Has to follow show, which is what opens the visitor's panels. Panels that were open already
    // are told as well.
    for (UIPanel* panel : Service::Get<DunmarrowUIPanelService>().OpenPanels())
        panel->ComeByItself();
}
