/*
 * Keeps the list of who takes part in a fight and answers questions about it: whom to shoot at,
 * whom to help, which place to run to. Fighters are registered with their team, and the queries
 * filter that one list and pick from what is left. Places come from the active scene's current
 * room, while targets are chosen by the places that fighters have taken, so a fighter should have
 * his place before he asks for a target. Lessons steer the fight through events: they lock taps,
 * point at one side or hold the fight while pages are read.
 */
#include "game/shootout/shootout_service.h"

#include "engine/core/value_types.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/random_picks.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/fight_clock.h"
#include "game/shootout/shootout_scene.h"
#include "game/ui/lessons.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/screens/tutorial_pages.h"

#include <algorithm>
#include <cmath>

DESCRIBE(ShootoutService)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Dunmarrow.Shootout");
}

void ShootoutService::InitEssentials()
{
    FightClock::Reset();
    // The lock stops taps only. ShootoutScene::CheckForPlayerSelected reads it after it has ended
    // a cover whose time is up, so the fight itself goes on.
    EventManager::Listen("ftue_shootout_lock_input", {this, [this] { InputLocked = true; }});
    EventManager::Listen("ftue_shootout_unlock_input", {this, [this] { InputLocked = false; }});
    auto onHighlightPlayers = [this] { FtueDarkenateActors(ShootoutTeam::PlayersTeam); };
    EventManager::Listen("ftue_highlight_players", {this, onHighlightPlayers});
    auto onHighlightRivals = [this] { FtueDarkenateActors(ShootoutTeam::EnemyTeam_1); };
    EventManager::Listen("ftue_highlight_rivals", {this, onHighlightRivals});
    EventManager::Listen("ftue_cover_pages", {this, [this] { ShowCoverTutorial(); }});
    auto onConnectionInterupt = [this] { EventManager::FireGuarded(Shootout_PauseRequest{.paused = true}, this); };
    EventManager::Listen<ConnectionInteruptEvent>({this, onConnectionInterupt});
}

// Lessons

void ShootoutService::FtueDarkenateActors(ShootoutTeam team) const
{
    std::vector<SceneObject*> figures;
    // Only the living are pointed at, so a lesson never asks for a tap on somebody who is down.
    for (Actor_Shootout* fighter : GetLivingActorsOnTeam(team))
        figures.push_back(&fighter->GetObject());
    if (ILessons::Active)
        ILessons::Active->PointAt(std::move(figures), EPointerPosition::Top);
}

void ShootoutService::ShowCoverTutorial()
{
    // Holds aren't counted: ShootoutScene::OnPauseRequest ignores a repeated state, so a single
    // release ends the hold, however many asked for it.
    auto hold = [this](bool paused) { EventManager::FireGuarded(Shootout_PauseRequest{paused}, this); };
    Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_FTUE>().Show(
        {{"S_Tutorial_Shootout01_CapoCover", "Tutorial_Cover1_Header", "Tutorial_Cover1_Body"},
         {"S_Tutorial_Shootout02_EnemyTarget", "Tutorial_Cover2_Header", "Tutorial_Cover2_Body"},
         {"S_Tutorial_Shootout03_CoverCooldown", "Tutorial_Cover3_Header", "Tutorial_Cover3_Body"}},
        [this, hold]
        {
            // Release first, then tell: a listener that wants to hold the fight again can do so
            // without being undone here.
            hold(false);
            EventManager::FireGuarded("OnCoverPagesRead", this);
        });
    hold(true); // after the pages that were open have let it go
}

// Who is in the fight

void ShootoutService::Fighter_Register(ShootoutTeam team, Actor_Shootout& fighter)
{
    // The team is set even for somebody who is already on the list, but he keeps his place there.
    // Registering him again must therefore name the same team, or the list is no longer sorted.
    fighter.SetTeam(team);
    if (std::ranges::find(fighters, &fighter) != fighters.end())
        return;
    // The list stays sorted by team, and within a team by order of registration. With teams 0, 0,
    // 1 on it, another fighter of team 0 goes to index 2, behind his own side. The search needs
    // that order, so nobody may be added in another way.
    auto place =
        std::ranges::upper_bound(fighters, team, {}, [](const Ref<Actor_Shootout>& other) { return other->Team(); });
    fighters.insert(place, &fighter);
}

void ShootoutService::RemoveAllFighters()
{
    fighters.clear();
}

// Empty references are skipped, and the order of the list is kept. That order decides ties in
// Lowest and who comes first in GetSecondChanceTarget.
template <class Condition>
static std::vector<Actor_Shootout*> Select(const std::vector<Ref<Actor_Shootout>>& fighters, Condition condition)
{
    std::vector<Actor_Shootout*> selected;
    for (const Ref<Actor_Shootout>& fighter : fighters)
        if (fighter && condition(*fighter))
            selected.push_back(fighter.Get());
    return selected;
}

static std::vector<Actor_Shootout*> Living(std::vector<Actor_Shootout*> fighters)
{
    std::erase_if(fighters, [](Actor_Shootout* fighter) { return fighter->IsDead(); });
    return fighters;
}

std::vector<Actor_Shootout*> ShootoutService::GetAllActorsOnTeam(ShootoutTeam team) const
{
    return Select(fighters, [team](const Actor_Shootout& other) { return other.Team() == team; });
}

std::vector<Actor_Shootout*> ShootoutService::GetLivingActorsOnTeam(ShootoutTeam team) const
{
    return Living(GetAllActorsOnTeam(team));
}

// Those who are down are included. Whoever needs a target that still stands has to filter, as
// Fighter_Get and RequestTargetFighter do.
std::vector<Actor_Shootout*> ShootoutService::Fighter_GetAllOpposition(const Actor_Shootout& fighter) const
{
    return Select(fighters, [&](const Actor_Shootout& other) { return other.Team() != fighter.Team(); });
}

// The first with the lowest figure.
template <class Figure>
static Actor_Shootout* Lowest(const std::vector<Actor_Shootout*>& fighters, Figure figure)
{
    auto found = std::ranges::min_element(fighters, {}, [&](Actor_Shootout* fighter) { return figure(*fighter); });
    // Null tells that there was nobody to choose from; RequestTargetFighter turns it into false.
    return found == fighters.end() ? nullptr : *found;
}

// Measures between where the two stand at this moment, unlike RequestTargetFighter, which compares
// the places they have taken.
Actor_Shootout* ShootoutService::Fighter_Get(const Actor_Shootout& fighter) const
{
    return Lowest(Living(Fighter_GetAllOpposition(fighter)), [&](const Actor_Shootout& other)
                  { return glm::distance(other.GetObject().Position(), fighter.GetObject().Position()); });
}

Actor_Shootout* ShootoutService::GetOpponentWithLowestHealth(const Actor_Shootout& fighter) const
{
    return Lowest(Fighter_GetAllOpposition(fighter),
                  [](const Actor_Shootout& other) { return other.Health().CurrentHealth(); });
}

Actor_Shootout* ShootoutService::FindStrongestOpponentOf(const Actor_Shootout& fighter) const
{
    return Lowest(Fighter_GetAllOpposition(fighter), [](const Actor_Shootout& other) { return other.PowerLevel(); });
}

// Somebody in full health can be returned too, if nobody on the team is worse off. Null means that
// nobody on it is alive.
Actor_Shootout* ShootoutService::GetRegenerateTarget(ShootoutTeam team) const
{
    return Lowest(GetLivingActorsOnTeam(team),
                  [](const Actor_Shootout& other) { return other.Health().HealthNormalised(); });
}

// Of several who are down, the one registered first is returned.
Actor_Shootout* ShootoutService::GetSecondChanceTarget() const
{
    for (Actor_Shootout* fighter : GetAllActorsOnTeam(ShootoutTeam::PlayersTeam))
        if (fighter->IsDead())
            return fighter;
    return nullptr;
}

// TargetFighter changes through RequestTargetFighter and also when the player taps a rival, so the
// count can differ from one frame to the next.
int ShootoutService::GetNumUnitsFromTeamAttackingTarget(ShootoutTeam team, const Actor_Shootout& target) const
{
    return int(std::ranges::count_if(GetAllActorsOnTeam(team), [&](const Actor_Shootout* fighter)
                                     { return fighter->CombatBrain().TargetFighter == &target; }));
}

int ShootoutService::GetNumberOfAlliesDown(const Actor_Shootout& fighter) const
{
    return int(GetLivingActorsOnTeam(fighter.Team()).size());
}

// The limit is in the units of CurrentHealth, not a share, and is itself excluded: with a limit of
// 50, healths of 50, 49 and 10 give 2.
int ShootoutService::GetNumberOfAlliesUnderHealthThreshold(const Actor_Shootout& fighter, double health) const
{
    return int(std::ranges::count_if(GetAllActorsOnTeam(fighter.Team()), [&](const Actor_Shootout* other)
                                     { return other->Health().CurrentHealth() < health; }));
}

// Targets. The sides face each other along z, so x tells who stands opposite.

static float PlaceOf(const Actor_Shootout& fighter)
{
    // Uses the place he has taken, not where he is, so the choice doesn't waver while people run.
    // He must have a place; RequestTargetFighter makes sure of it for both sides.
    return fighter.CombatBrain().TargetNode()->GetObject().Position().x;
}

// On false the former target stays as it was.
bool ShootoutService::RequestTargetFighter(Actor_Shootout& fighter)
{
    std::vector<Actor_Shootout*> opponents = Fighter_GetAllOpposition(fighter);
    Actor_Shootout* target = nullptr;
    if (fighter.CombatBrain().TargetNode())
    {
        std::erase_if(opponents, [](Actor_Shootout* opponent)
                      { return opponent->IsDead() || !opponent->CombatBrain().TargetNode(); });
        static constexpr float avoidsCover = 1000;
        // Cover weighs like 1000 units of distance. A rival straight opposite in cover scores 0 +
        // 1000, one who is 6 units aside without cover scores 6 and is chosen. If all are in
        // cover, the nearest is still found. A boss ignores both distance and cover and follows
        // his queue.
        target = fighter.IsBoss() ? NextTargetOfBoss(std::move(opponents))
                                  : Lowest(opponents,
                                           [&](const Actor_Shootout& opponent) {
                                               return std::abs(PlaceOf(opponent) - PlaceOf(fighter)) +
                                                      (opponent.CombatBrain().IsInCover() ? avoidsCover : 0);
                                           });
    }
    else if (!opponents.empty())
        target = opponents.front();
    if (!target)
        return false;
    fighter.CombatBrain().TargetFighter = target;
    return true;
}

// Hands out targets from a queue that outlives the call. Unless the logic is Random, it is
// refilled only once it is empty, so each candidate of a round is named once before anybody is
// named again, and newcomers wait for the next round.
Actor_Shootout* ShootoutService::NextTargetOfBoss(std::vector<Actor_Shootout*> candidates)
{
    // Cycled goes by rising x: places at 3, -2 and 1 are taken as -2, 1, 3, and then from the
    // start.
    if (BossTargetLogic == TargetLogic::Cycled)
        std::ranges::stable_sort(candidates, {}, [](Actor_Shootout* fighter) { return PlaceOf(*fighter); });
    else
        UvUtils::Shuffle(candidates);
    // Random adds a single pick per call, which is taken out again below, so the same target may
    // come twice in a row.
    if (BossTargetLogic == TargetLogic::Random && !candidates.empty())
        bossTargetQueue.emplace_back(candidates.front());
    else if (bossTargetQueue.empty())
        bossTargetQueue = std::deque<WeakRef>(candidates.begin(), candidates.end());
    if (bossTargetQueue.empty())
        return nullptr;
    // The cast holds because only fighters are put into this queue.
    auto* next = static_cast<Actor_Shootout*>(bossTargetQueue.front().Get());
    bossTargetQueue.pop_front();
    return next;
}

// Places

using ENodeType = AttackNode::ENodeType;

std::vector<AttackNode*> ShootoutService::Node_GetNodesOfType(AttackNode::ENodeType type) const
{
    // Without a scene there are no places, and callers get an empty list instead of having to
    // check.
    return ActiveShootoutScene ? ActiveShootoutScene->GetNodesOfType(type) : std::vector<AttackNode*>();
}

AttackNode* ShootoutService::Node_GetFirstOfType(AttackNode::ENodeType type) const
{
    const std::vector<AttackNode*> nodes = Node_GetNodesOfType(type);
    return nodes.empty() ? nullptr : nodes.front();
}

void ShootoutService::RequestTargetNode(Actor_Shootout& fighter)
{
    const bool isPlayers = fighter.IsOnTeam(ShootoutTeam::PlayersTeam);
    // Each side has its own type of place, so the two never compete for one.
    TakeNearestNode(fighter, Node_GetNodesOfType(isPlayers ? ENodeType::AttackNode : ENodeType::EnemyAttack));
}

void ShootoutService::TakeNearestNode(Actor_Shootout& fighter, std::vector<AttackNode*> nodes)
{
    // Places that are already taken drop out first, so the nearest free one is found. If none is
    // free, the fighter keeps whatever place he had.
    std::erase_if(nodes, [](AttackNode* node) { return node->HasContract(); });
    const glm::vec3 from = fighter.GetObject().Position();
    auto nearest = std::ranges::min_element(
        nodes, {}, [from](AttackNode* node) { return glm::distance(node->GetObject().Position(), from); });
    if (nearest != nodes.end())
        fighter.CombatBrain().SetTargetNode(**nearest);
}
