#pragma once

#include "game/shootout/actors/actor.h"
#include "game/shootout/actors/actor_attributes.h"
#include "game/shootout/actors/actor_brain_shootout.h"
#include "game/shootout/actors/actor_damage.h"
#include "game/shootout/actors/actor_health.h"
#include "game/shootout/actors/actor_loadout.h"
#include "game/shootout/actors/actor_perk.h"
#include "game/shootout/fight_events.h"

class ActorCanvas;

// A fighter: one of the player's, a rival or a boss.
class Actor_Shootout : public Actor_Base
{
public:
    static void Describe(Class<Actor_Shootout>& c);

    void Init(std::shared_ptr<Capo> capo) override;

    ShootoutTeam Team() const { return teamName; }
    void SetTeam(ShootoutTeam team);
    void ShowCanvas(SceneObject& parent); // on the canvas of the fight
    bool IsOnTeam(ShootoutTeam team) const { return teamName == team; }
    bool IsBoss() const { return CapoData().IsBoss; }
    bool IsDead() const { return !health->IsAlive(); }
    double PowerLevel() const { return powerLevel; } // as he came

    ActorAttributes& Attributes() const { return *attributes; }
    ActorBrain_Shootout& CombatBrain() const { return *combatBrain; }
    ActorCanvas* Canvas() const; // null when nobody sees the fight
    SceneObject& PlaceOverHead() const { return *ActorCanvasTransform; }
    ActorDamage& Damage() const { return *damage; }
    ActorHealth& Health() const { return *health; }
    ActorPerk& Perk() const { return *perk; }

    void SetPaused(bool paused);
    void ResetActor(); // for the next room
    void SetDead(bool dead);

    // He shoots at somebody else, until he has hit him.
    void SetTempTargetFighter(Actor_Shootout& target);

    void Revive();                           // after a defeat
    void Revive_SecondChance(double health); // by a skill

    bool IsReadyToLeave = false; // he has reached the end of the room

protected:
    void CacheComponents() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void GetUp(double health);
    void OnTempTargetHit(const Event_DamageDone& event);

    ShootoutTeam teamName = ShootoutTeam::PlayersTeam;
    double powerLevel = 0;
    Ref<ActorCanvas> canvasTemplate;
    Ref<SceneObject> ActorCanvasTransform; // where it floats
    Ref<ActorCanvas> canvas;
    ActorAttributes* attributes = nullptr;
    ActorBrain_Shootout* combatBrain = nullptr;
    ActorDamage* damage = nullptr;
    ActorHealth* health = nullptr;
    ActorPerk* perk = nullptr;

    Ref<Actor_Shootout> originalTarget;
    Ref<Actor_Shootout> tempTarget;
    int tempTargetBulletsFired = 0;
};
