#pragma once

#include "game/city/city_stories.h"
#include "game/framework/start/game_scene.h"
#include "game/shootout/fight_events.h"
#include "game/shootout/rooms/shootout_room.h"
#include "game/shootout/shootout_data.h"

class Actor_Shootout;
class CameraTargetGroup;
class Canvas;
class EffectPool;
class VirtualCamera;
struct Touch;

// The stage of a fight: its rooms, one after the other, and both sides in them. Whoever plays the fight awaits Init and
// then updates it, until it says how it ended.
class ShootoutScene : public GameScene
{
public:
    static void Describe(Class<ShootoutScene>& c);

    Task<> Init(AnyValue fight) override; // a ShootoutInfo; done when both sides stand in the first room
    void UpdateScene() override;
    bool HasFailed() const { return staging.Status() == TaskStatus::Failed; } // a room couldn't be made ready
    void Clear(); // no rooms and no people: ready for another fight

    Callback<void()> OnWon;             // with the last shot: whatever happens now, the victory is the player's
    Callback<void(bool won)> OnDecided; // once a fight, and again after a revival; winners have run out
    void ReviveAllPlayers();            // after a defeat, in the same room
    void OnShootoutComplete();          // his people take their wounds home
    bool IsFighting() const { return isFighting; }

    Ref<EffectPool> BulletParent; // shots are seen below it

    const ShootoutInfo& Info() const { return info; }
    int CurrentRoomIndex() const { return currentRoomIndex; }
    bool IsLastKit() const { return currentRoomIndex + 1 == int(rooms.size()); }
    std::vector<AttackNode*> GetNodesOfType(AttackNode::ENodeType type) const; // of the room that is fought in

    // The player taps somebody. One of his ducks; a rival becomes the target of whoever is down, who comes up for it.
    // Whoever still runs to his place refuses, and so does a rival while nobody is down.
    void SelectFighter(Actor_Shootout& fighter);

protected:
    void OnDestroy() override;

private:
    using People = std::vector<std::shared_ptr<Capo>>;
    void OnPauseRequest(const Shootout_PauseRequest& request);
    void RefreshPause();

    // Rooms and people (shootout_staging.cpp)
    void MakeRooms();
    Actor_Shootout& MakeFighter(const Ref<Actor_Shootout>& source, const std::shared_ptr<Capo>& capo, ShootoutTeam team,
                                const AttackNode& start);
    void SpawnPlayers();
    void SpawnEnemies();
    void PlacePlayers();
    Task<> EnterRoom();
    Task<> GoToNextRoom();
    Task<> TellStory(ShootoutEvents event) const;
    Task<> Introduce(const Actor_Shootout& who);
    void SetBarsActive(bool active, bool instant);

    // The fight
    std::vector<Actor_Shootout*> Everybody() const; // on the stage: ours first
    std::vector<Actor_Shootout*> InTurn() const;
    void CheckForPlayerSelected();
    Actor_Shootout* FighterAt(const Touch& touch) const;
    void CancelCapoCover();
    void HurryOut();
    void CheckSituated();
    void CheckForEnemiesDead();
    void CheckForEnd();
    void Decide(bool won, std::string_view status);

    Ref<Actor_Shootout> ActorTemplate;
    Ref<Actor_Shootout> ActorTemplate_Rival;
    Ref<Actor_Shootout> ActorTemplate_Boss;
    Ref<Canvas> Widgets;                      // what floats over people
    Ref<CameraTargetGroup> cameraTargetGroup; // whoever is to be seen
    Ref<VirtualCamera> VC_BossIntro;
    float BossIntroWaitSeconds = 3;

    ShootoutInfo info;
    std::vector<Ref<ShootoutRoom>> rooms;
    int currentRoomIndex = 0;
    std::vector<Ref<Actor_Shootout>> players;
    std::vector<Ref<Actor_Shootout>> enemies; // of this room
    double playerPowerLevel = 1;
    double enemyPowerLevel = 1;
    Ref<Actor_Shootout> selectedActor; // who has ducked because the player wanted it
    bool isFighting = false;           // else a room is made ready, or all is decided
    bool enemiesAreAlive = false;
    double lastRivalFell = 0; // Time::Unscaled
    bool isWon = false;
    bool isHeld = false;         // by a lesson, or somebody who has to say something
    bool isPaused = false;       // then, and while the player looks at another window: nobody moves
    bool isBetweenRooms = false; // from the door until everybody stands in his place
    Task<> staging;
};
