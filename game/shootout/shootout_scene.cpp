#include "game/shootout/shootout_scene.h"

#include "engine/core/value_types.h"
#include "engine/device/app_focus.h"
#include "engine/draw/virtual_camera.h"
#include "engine/loop/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/records/global_state.h"
#include "game/shootout/actors/actor_canvas.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/effects/effect_pool.h"
#include "game/shootout/fight_clock.h"
#include "game/shootout/shootout_service.h"
#include "game/ui/lessons.h"

#include <algorithm>

DESCRIBE(ShootoutScene)
{
    c.Extends<GameScene>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(ActorTemplate, ActorTemplate_Rival, ActorTemplate_Boss, Widgets, BulletParent, cameraTargetGroup,
           VC_BossIntro, BossIntroWaitSeconds);
}

static bool IsAlive(const Ref<Actor_Shootout>& fighter)
{
    return fighter && !fighter->IsDead();
}

void ShootoutScene::UpdateScene()
{
    RefreshPause();
    if (!isFighting)
        return;
    CheckForEnemiesDead(); // also when the game was stopped right after the last shot
    CheckForPlayerSelected();
    if (isPaused)
        return;
    for (Actor_Shootout* fighter : InTurn())
        fighter->UpdateActor(*this);
    CheckSituated();
    CheckForEnd();
}

std::vector<Actor_Shootout*> ShootoutScene::Everybody() const
{
    std::vector<Actor_Shootout*> fighters;
    for (const std::vector<Ref<Actor_Shootout>>* side : {&players, &enemies})
        for (const Ref<Actor_Shootout>& fighter : *side)
            if (fighter)
                fighters.push_back(fighter.Get());
    return fighters;
}

// Only one shoots at a time, and the first who can does. So who hasn't for the longest time comes first.
std::vector<Actor_Shootout*> ShootoutScene::InTurn() const
{
    std::vector<Actor_Shootout*> fighters = Everybody();
    std::ranges::stable_sort(fighters, {}, [](Actor_Shootout* fighter) { return fighter->Damage().LastShotAt(); });
    return fighters;
}

std::vector<AttackNode*> ShootoutScene::GetNodesOfType(AttackNode::ENodeType type) const
{
    return rooms.empty() ? std::vector<AttackNode*>() : rooms[currentRoomIndex]->GetAllNodesOfType(type);
}

// The course of a room

void ShootoutScene::CheckSituated()
{
    auto& service = Service::Get<ShootoutService>();
    auto isSituated = [](const Ref<Actor_Shootout>& fighter)
    { return !fighter || fighter->CombatBrain().IsSituated(); };
    const bool situated = std::ranges::all_of(players, isSituated) && std::ranges::all_of(enemies, isSituated);
    if (situated)
        isBetweenRooms = false;
    if (std::exchange(service.AreAllActorsSituated, situated) == situated)
        return;
    if (!situated)
        return EventManager::FireGuarded(ShootoutEvent_ActorsNotSituated{}, this);
    if (currentRoomIndex == 0)
        EventManager::FireGuarded(ShootoutEvent_AllActorsSituatedFirstTime{}, this);
    EventManager::FireGuarded(ShootoutEvent_AllActorsSituated{}, this);
    EventManager::FireGuarded("FTUE_Situated", this);
}

void ShootoutScene::CheckForEnemiesDead()
{
    if (std::ranges::any_of(enemies, IsAlive))
    {
        enemiesAreAlive = true;
        return;
    }
    for (const Ref<Actor_Shootout>& player : players)
        if (IsAlive(player))
            player->CombatBrain().RunToEndOfKit();
    if (std::exchange(enemiesAreAlive, false))
    {
        lastRivalFell = Time::Unscaled();
        EventManager::FireGuarded(Au_ShootoutEorPing{}, this);
    }
    if (IsLastKit() && !std::exchange(isWon, true))
    {
        OnWon();
        EventManager::FireGuarded("OnShootoutWon", this);
    }
}

void ShootoutScene::CheckForEnd()
{
    if (!isWon && std::ranges::none_of(players, IsAlive))
        return Decide(false, IsLastKit() ? "LOSE" : "FAILED");
    auto isOut = [](const Ref<Actor_Shootout>& player) { return player->IsReadyToLeave; };
    if (!IsLastKit())
    {
        if (std::ranges::any_of(players, isOut)) // the others follow
            staging = GoToNextRoom();
    }
    else if (std::ranges::all_of(players, [&](const auto& player) { return !IsAlive(player) || isOut(player); }))
        Decide(true, "WIN");
}

void ShootoutScene::Decide(bool won, std::string_view status)
{
    isFighting = false;
    CancelCapoCover();
    EventManager::FireGuarded(ShootoutStatusEvent{status}, this);
    OnDecided(won);
    if (!won) // a victory was told with the last shot
        EventManager::FireGuarded("OnShootoutLost", this);
}

void ShootoutScene::ReviveAllPlayers()
{
    EventManager::FireGuarded(ShootoutStatusEvent{"REVIVE"}, this);
    for (const Ref<Actor_Shootout>& player : players)
        player->Revive();
    isFighting = true;
}

void ShootoutScene::OnShootoutComplete()
{
    if (!info.LeavesNoWounds())
        for (const Ref<Actor_Shootout>& player : players)
            player->Health().SetCapoFinalHealth();
}

void ShootoutScene::OnPauseRequest(const Shootout_PauseRequest& request)
{
    if (std::exchange(isHeld, request.paused) == request.paused)
        return;
    RefreshPause();
    if (request.paused)
        EventManager::FireGuarded(Au_ShootoutPauseIn{}, this);
    else
        EventManager::FireGuarded(Au_ShootoutPauseOut{}, this);
}

// While he looks at another window, frames may go on until the game is saved. Between two rooms nothing runs out, but
// people walk.
void ShootoutScene::RefreshPause()
{
    const bool paused = isHeld || !AppFocus::HasFocus();
    FightClock::SetPaused(paused || isBetweenRooms);
    if (std::exchange(isPaused, paused) == paused)
        return;
    for (Actor_Shootout* fighter : Everybody())
        fighter->SetPaused(paused);
}

// The player's hand

void ShootoutScene::CheckForPlayerSelected()
{
    if (selectedActor && selectedActor->CombatBrain().CoverTimer <= 0)
        CancelCapoCover();
    // Only a lesson holds the fight until somebody is tapped, and its screen is dark but for him.
    if (isPaused && !TutorialState::IsScreenDark)
        return;
    if (Service::Get<ShootoutService>().InputLocked)
        return;
    for (const Touch& touch : Input::Touches()) // a palm may lie on the edge of the screen
        if (touch.phase == TouchPhase::Began && !Pointer::IsOverUi(touch.finger))
        {
            if (!enemiesAreAlive && !isPaused)
                HurryOut();
            else if (Actor_Shootout* fighter = FighterAt(touch))
                SelectFighter(*fighter);
        }
}

// A tap spares him the way to the door, unless it was still meant for a rival. Into the next room the others follow
// the first.
void ShootoutScene::HurryOut()
{
    static constexpr double reaction = 0.6; // seconds
    if (Time::Unscaled() - lastRivalFell <= reaction)
        return;
    for (const Ref<Actor_Shootout>& player : players)
        if (IsAlive(player))
        {
            player->CombatBrain().JumpToEndOfKit();
            if (!IsLastKit())
                return;
        }
}

// The nearest one within a finger's width, whether it is on his hat, his coat or his shoes. In the dark only taps on
// whoever is lit arrive here.
Actor_Shootout* ShootoutScene::FighterAt(const Touch& touch) const
{
    float nearest = TutorialState::IsScreenDark ? 1e9f : 60 * Screen::PixelsPerPoint();
    Actor_Shootout* found = nullptr;
    for (Actor_Shootout* fighter : Everybody())
    {
        if (fighter->IsDead() || !ILessons::AllowsTap(fighter->GetObject()))
            continue;
        for (float height : {0.2f, 1.0f, 1.7f})
        {
            const auto place = Camera->WorldToScreen(fighter->GetObject().WorldMatrix() * glm::vec4(0, height, 0, 1));
            const float distance = place ? glm::distance(*place, touch.position) : nearest;
            if (distance >= nearest)
                continue;
            nearest = distance;
            found = fighter;
        }
    }
    return found;
}

// While a lesson holds the fight, an order is given at once and carried out when the fight goes on. What the lesson
// asks for is always possible: also of somebody who is down already, or who would have to stand for a while.
void ShootoutScene::SelectFighter(Actor_Shootout& fighter)
{
    const bool isAskedFor = isPaused;
    const Ref<Actor_Shootout> selected = selectedActor;
    if (!fighter.IsOnTeam(ShootoutTeam::PlayersTeam))
    {
        if (selected)
            selected->CombatBrain().TargetFighter = &fighter;
        else if (ActorCanvas* canvas = fighter.Canvas(); canvas && !isAskedFor)
            canvas->Refuse();
        CancelCapoCover();
        if (selected || isAskedFor)
            EventManager::FireGuarded("OnRivalSelected", this);
        return;
    }
    if (selected != &fighter || !isAskedFor)
        CancelCapoCover();
    if (!isAskedFor && selected == &fighter)
        return;
    if (!isAskedFor && !fighter.CombatBrain().CanEnterCover())
    {
        if (ActorCanvas* canvas = fighter.Canvas())
            canvas->Refuse();
        return;
    }
    selectedActor = &fighter;
    fighter.CombatBrain().RequestEnterCover();
    EventManager::FireGuarded("OnPlayerSelected", this);
}

void ShootoutScene::CancelCapoCover()
{
    if (selectedActor)
        selectedActor->CombatBrain().RequestLeaveCover();
    selectedActor = nullptr;
}
