/*
 * Sets up a fight and leads it from one room into the next. Init wipes whatever the last fight
 * left, makes the rooms and the player's people, and starts EnterRoom, which brings in the
 * enemies, tells the story and lets the shooting begin. GoToNextRoom closes the old room behind a
 * loading screen and ends in the same EnterRoom. Both go by currentRoomIndex, which picks the room
 * and its rivals alike. The players live through the whole fight, while the enemies are made anew
 * for each room.
 */
#include "game/framework/states/load_scene_state.h"
#include "game/shootout/shootout_scene.h"

#include "engine/core/log.h"
#include "engine/draw/virtual_camera.h"
#include "engine/loop/waits.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/templates.h"
#include "engine/ui/canvas.h"
#include "engine/ui/screen.h"
#include "game/city/city_overview_service.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data.h"
#include "game/family/people/power_level_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/shootout/actors/actor_appearance.h"
#include "game/shootout/actors/actor_canvas.h"
#include "game/shootout/actors/actor_movement.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/fight_clock.h"
#include "game/shootout/panels/pnl_defeat.h"
#include "game/shootout/shootout_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>

using ENodeType = AttackNode::ENodeType;

// Before and after a fight

Task<> ShootoutScene::Init(AnyValue fight)
{
    // Comes first, so that a staging task of an earlier fight can't go on while info and the rooms
    // change under it.
    Clear();
    // A value that holds no ShootoutInfo leaves info as it was, so the fight before is set up
    // again.
    if (auto newInfo = fight.As<ShootoutInfo>())
        info = *newInfo;
    // EnterRoom takes rooms[0] without asking, so an empty list has to end here.
    if (info.ShootoutRooms.empty())
        throw InvalidOperationError("A fight needs a room");
    co_await GameScene::Init();

    // Both powers are taken before anybody is spawned, because SpawnEnemies works out the damage
    // penalty from them in every room.
    playerPowerLevel = PowerLevelService::GetTeamPowerLevel(info.PlayerCapos);
    enemyPowerLevel = info.RivalCapos.GetShootoutPowerLevel();
    MakeRooms();
    EventManager::Listen<Shootout_PauseRequest>({this, &ShootoutScene::OnPauseRequest});
    SpawnPlayers();
    // Init doesn't wait for the introduction and the story. The task is kept in staging, where
    // Clear can stop it.
    staging = EnterRoom();
}

// Leaves the scene as if no fight had been. The staging task stops before the fighters go, since
// it would otherwise wake up among destroyed ones, and the services forget shots and fighters
// before the objects are destroyed.
void ShootoutScene::Clear()
{
    staging.Stop();
    isFighting = enemiesAreAlive = isWon = isHeld = isPaused = isBetweenRooms = false;
    selectedActor = nullptr;
    FightClock::SetPaused(false);
    Service::Get<DamageService>().ForgetShots();
    Service::Get<ShootoutService>().RemoveAllFighters();
    for (Actor_Shootout* fighter : Everybody())
        fighter->GetObject().Destroy();
    players.clear();
    enemies.clear();
    // The exchange empties rooms before the first object is destroyed, so nobody finds a dying
    // room in the list.
    for (const Ref<ShootoutRoom>& room : std::exchange(rooms, {}))
        room->GetObject().Destroy();
    currentRoomIndex = 0;
    // Goes out at each Clear, and so at the start of Init too, before the new fight has anything
    // in it.
    EventManager::FireGuarded(FightOverEvent{}, this);
}

void ShootoutScene::OnDestroy()
{
    // Undoes the Listen of Init. The pause belongs to FightClock and not to the scene, so it would
    // outlast the scene if it weren't lifted here.
    EventManager::RemoveListener<Shootout_PauseRequest>({this, &ShootoutScene::OnPauseRequest});
    FightClock::SetPaused(false);
}

void ShootoutScene::MakeRooms()
{
    // All rooms are made at once and stay switched off until EnterRoom. They keep the order of
    // info, so one index fits the room and its entry in RivalData.
    for (const ShootoutRoomInfo& room : info.ShootoutRooms)
    {
        rooms.push_back(&Instantiate(room.roomTemplate, &GetObject()).Need<ShootoutRoom>());
        rooms.back()->Init(room);
        rooms.back()->GetObject().SetActive(false);
    }
}

// People

Actor_Shootout& ShootoutScene::MakeFighter(const Ref<Actor_Shootout>& source, const std::shared_ptr<Capo>& capo,
                                           ShootoutTeam team, const AttackNode& start)
{
    Actor_Shootout& fighter = Instantiate(source, &GetObject());
    fighter.GetObject().SetPosition(start.GetObject().Position());
    fighter.GetObject().SetRotation(start.GetObject().Rotation());
    fighter.Init(capo);
    Service::Get<ShootoutService>().Fighter_Register(team, fighter);
    // Fighters get a canvas only when there is a screen to be seen, so SetBarsActive has to reckon
    // with those who have none.
    if (Screen::IsSeen())
        fighter.ShowCanvas(Widgets->GetObject());
    cameraTargetGroup->AddMember(fighter.Appearance().Art(), 1, 0.25f);
    return fighter;
}

static void TellOfMissingPlaces(size_t places, size_t people)
{
    // It only reports. The loops of the callers end at the smaller number, so with 5 people and 4
    // places the error is logged and the fifth isn't spawned.
    if (places < people)
        Log::Error("The current layout doesnt support the enemies that were generated for this shootout, layouts "
                   "should always support up to 4 enemies");
}

// Runs once in a fight. The places given here are provisional, as PlacePlayers sets everybody anew
// on entering a room.
void ShootoutScene::SpawnPlayers()
{
    const People& capos = info.PlayerCapos;
    const std::vector<AttackNode*> starts = GetNodesOfType(ENodeType::Start);
    TellOfMissingPlaces(starts.size(), capos.size());
    for (size_t i = 0; i < std::min(capos.size(), starts.size()); ++i)
    {
        Actor_Shootout& player = MakeFighter(ActorTemplate, capos[i], ShootoutTeam::PlayersTeam, *starts[i]);
        // Wounds brought along don't count in such a fight: 1 is full health.
        if (info.LeavesNoWounds())
            player.Health().SetHealthNormalised(1);
        players.push_back(&player);
    }
}

// Adds to enemies without emptying it, so Clear or GoToNextRoom must have done that before.
void ShootoutScene::SpawnEnemies()
{
    const std::vector<AttackNode*> starts = GetNodesOfType(ENodeType::EnemyStart);
    const std::vector<AttackNode*> bossStarts = GetNodesOfType(ENodeType::BossStart);
    // A room beyond the end of RivalData has no rivals: with 2 entries, index 2 gives an empty
    // list.
    const People capos = currentRoomIndex < int(info.RivalCapos.RivalData.size())
                             ? info.RivalCapos.RivalData[currentRoomIndex]
                             : People();
    TellOfMissingPlaces(starts.size(), capos.size());
    for (size_t i = 0; i < std::min(capos.size(), starts.size()); ++i)
    {
        const auto capo = std::make_shared<Capo>(*capos[i]); // the fight's power stays what was shown
        // Multiplies the copy. On the shared capo of info the penalty would pile up each time he
        // is spawned.
        capo->DamageMultiplier *=
            GlobalCapoMultipliers::GetPowerLevelPenaltyMultiplierForDiscrepancy(playerPowerLevel, enemyPowerLevel);
        // A boss goes to the first boss start if the room has one, and otherwise to the start of
        // his own index. In the first case starts[i] stays empty, as the index moves on all the
        // same.
        const bool startsAsBoss = capo->IsBoss && !bossStarts.empty();
        Actor_Shootout& enemy = MakeFighter(capo->IsBoss ? ActorTemplate_Boss : ActorTemplate_Rival, capo,
                                            ShootoutTeam::EnemyTeam_1, startsAsBoss ? *bossStarts[0] : *starts[i]);
        if (capo->IsBoss)
            enemy.GetObject().SetLocalScale(glm::vec3(Service::Get<CapoService>().Settings().bossScale));
        enemies.push_back(&enemy);

        // Bosses prefer their own attack places and fall back on the common ones. Enemies choose
        // one after another, so each finds only what those before him left free.
        std::vector<AttackNode*> places = GetNodesOfType(ENodeType::BossAttack);
        if (!capo->IsBoss || places.empty())
            places = GetNodesOfType(ENodeType::EnemyAttack);
        ShootoutService::TakeNearestNode(enemy, places);
    }
}

void ShootoutScene::PlacePlayers()
{
    std::vector<AttackNode*> starts = GetNodesOfType(ENodeType::Start);
    // The first player gets the start with the greatest x. With starts at x 3 and 5 and three
    // players, they stand at 5, 3 and 3, since whoever is left over shares the last one.
    std::ranges::stable_sort(starts, std::greater(), [](AttackNode* node) { return node->GetObject().Position().x; });
    for (size_t i = 0; i < players.size(); ++i)
    {
        const SceneObject& start = starts[std::min(i, starts.size() - 1)]->GetObject();
        players[i]->ResetActor();
        // The dead keep their place in players, and so the order of the others, but their objects
        // are switched off.
        players[i]->GetObject().SetActive(!players[i]->IsDead());
        players[i]->Movement().Warp(start.Position());
        players[i]->GetObject().SetRotation(start.Rotation());
        players[i]->ToggleBrainActivity(true);
    }
}

// From room to room

// A boss, and a debtor who doesn't leave it to his people.
static bool IsWorthIntroducing(const Capo& rival)
{
    return rival.IsBoss || rival.GetCharacterData().type == CharacterType::Debtor;
}

// Expects currentRoomIndex to be set and the loading screen to be up. Everybody is placed and the
// bars are hidden behind it, and isFighting turns true only after introduction and story.
Task<> ShootoutScene::EnterRoom()
{
    rooms[currentRoomIndex]->GetObject().SetActive(true);
    SpawnEnemies();
    PlacePlayers();
    for (const Ref<Actor_Shootout>& enemy : enemies)
        enemy->ToggleBrainActivity(true);
    SetBarsActive(false, true);
    // Rooms are counted from 1 for the listeners: index 0 of 3 rooms is told as 1 of 3.
    EventManager::FireGuarded(AreaChangeEvent{currentRoomIndex + 1, int(rooms.size())}, this);
    EventManager::FireGuarded(ShootoutStatusEvent{"START"}, this);

    co_await NextFrame(); // so that the room is there when the curtain rises
    Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::Loading);
    for (const Ref<Actor_Shootout>& enemy : enemies)
        if (IsWorthIntroducing(enemy->CapoData()))
        {
            co_await Introduce(*enemy);
            // One introduction is enough for a room, even if several rivals deserve it.
            break;
        }
    co_await TellStory(ShootoutEvents::RoomEnter);
    SetBarsActive(true, false);
    isFighting = true;
    EventManager::FireGuarded("FTUE_Shootout", this);
}

// The caller must know that there is another room, because the raised index is used unchecked.
Task<> ShootoutScene::GoToNextRoom()
{
    isFighting = false;
    isBetweenRooms = true;
    co_await TellStory(ShootoutEvents::RoomExit);
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    panels.ShowLoadingScreen(info.IsDebtCollection()
                                 ? ScreenType::DebtCollection
                                 : Service::Get<CityOverviewService>().CurrentCitySettings().LoadingScreenTheme);
    // Waits until the loading panel has stopped moving, so that enemies and room vanish behind it
    // and not before the player's eyes.
    Task<> curtain = WaitUntil([&panels] { return !panels.GetPanel(UIPanelIds::Loading).IsAnimating(); });
    co_await curtain;
    for (const Ref<Actor_Shootout>& enemy : std::exchange(enemies, {}))
        enemy->GetObject().DestroyNow(); // nobody counts them among those of the next room
    Service::Get<DamageService>().ForgetShots();
    rooms[currentRoomIndex]->GetObject().SetActive(false);
    // Must follow the line that switches off the old room, which still needs the old index.
    ++currentRoomIndex;
    co_await EnterRoom();
}

// Nobody shoots meanwhile.
Task<> ShootoutScene::TellStory(ShootoutEvents event) const
{
    // Fights outside the city's row, which have a negative index, and trials have no story.
    if (info.cityShootoutIndex < 0 || info.IsTrial())
        co_return;
    // StoryPlace gets numbers counted from 1: the third of five fights has index 2 and becomes 3
    // of 5.
    const StoryMoment moment{.inFight = event,
                             .fight = StoryPlace::Of(info.cityShootoutIndex + 1, info.totalCityShootouts),
                             .room = StoryPlace::Of(currentRoomIndex + 1, int(rooms.size()))};
    co_await ICityStories::TriggerNarrativeEvent(moment);
}

// Everybody holds still while his name is read.
Task<> ShootoutScene::Introduce(const Actor_Shootout& who)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    panels.ShowHUD(HUDElements::NONE);
    EventManager::FireGuarded(Au_BossSequence{}, this);
    panels.GetPanel<PNL_BossEncounter>(UIPanelIds::Shootout_BossEncounter).Introduce(who.CapoData());
    panels.Show(UIPanelIds::Shootout_BossEncounter);
    // The camera gets its subject first and its high priority second, so it doesn't take over
    // while it still follows somebody else. The priority of -1 below gives the view back.
    VC_BossIntro->follow = &who.GetObject();
    VC_BossIntro->priority = 10;
    co_await Delay(BossIntroWaitSeconds);
    panels.Hide(UIPanelIds::Shootout_BossEncounter);
    VC_BossIntro->priority = -1;
    co_await Delay(1); // the camera comes back
    panels.ShowHUD(HUDElements::Shootout);
}

void ShootoutScene::SetBarsActive(bool active, bool instant)
{
    for (const Actor_Shootout* fighter : Everybody())
        if (ActorCanvas* canvas = fighter->Canvas())
            canvas->SetBarsActive(active, instant);
}
