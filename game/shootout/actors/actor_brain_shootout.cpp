/*
 * Runs a fighter as a machine of states: Idle, Moving, Situated, then Fighting and Cover by turns,
 * with MovingToEnd once the room is won, and Dead. UpdateScript counts the timers and looks for
 * death each frame, then lets Update do the work of the state. Changes go through ChangeState,
 * which calls Leave for the old state and Enter for the new one. The ShootoutService is asked for
 * place and target, and what is decided reaches the fighter through his input, movement and
 * damage.
 */
#include "game/shootout/actors/actor_brain_shootout.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/settings_assets.h"
#include "engine/sound/sound.h"
#include "game/family/people/capo_settings.h"
#include "game/family/things/weapon_settings.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_appearance.h"
#include "game/shootout/actors/actor_movement.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"

using States = ActorBrain_Shootout::States;
using enum AttackNode::ECoverType;

DESCRIBE(ActorBrain_Shootout)
{
    c.Extends<ActorBrain>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(automatic, firesPerksAtOnce, minDistanceToNode, maxStationaryTime);
}

static const CapoSettings& Settings()
{
    static const Ref<CapoSettings> settings = SettingsAssets::Get<CapoSettings>();
    return *settings;
}

void ActorBrain_Shootout::Init(Actor_Base& actor)
{
    fighter = dynamic_cast<Actor_Shootout*>(&actor);
    if (fighter->IsBoss())
        EventManager::Listen<Event_DamageCycleComplete>({this, &ActorBrain_Shootout::RetargetAfterBurst});
    // Not ChangeState, since there is no earlier state to leave.
    Enter();
}

void ActorBrain_Shootout::OnDestroy()
{
    EventManager::RemoveListener<Event_DamageCycleComplete>({this, &ActorBrain_Shootout::RetargetAfterBurst});
    ReleaseNode();
}

// A boss goes for everybody in turn.
void ActorBrain_Shootout::RetargetAfterBurst(const Event_DamageCycleComplete& event)
{
    if (event.DamageSender == fighter)
        RequestTargetFighter();
}

// Orders

void ActorBrain_Shootout::ResetBrain()
{
    ReleaseNode();
    TargetFighter = nullptr;
    CoverTimer = 0;
    // Leaving Dead would call SetDead(false) and so bring him back.
    if (state != States::Dead)
        ChangeState(States::Idle);
}

void ActorBrain_Shootout::Revive()
{
    ChangeState(States::Idle);
    // After ChangeState, because leaving Cover starts the cooldown. He keeps his targetNode, and
    // so goes back to the same place.
    CoverCooldownTimer = 0;
}

void ActorBrain_Shootout::RunToEndOfKit()
{
    // A second order would begin the run and stateTime anew. One who is getting up isn't sent, so
    // the order has to come again.
    if (state != States::MovingToEnd && !fighter->Appearance().IsGettingUp())
        ChangeState(States::MovingToEnd);
}

void ActorBrain_Shootout::JumpToEndOfKit()
{
    if (state == States::MovingToEnd && endNode)
        fighter->Movement().Warp(endNode->GetObject().Position());
}

void ActorBrain_Shootout::RequestEnterCover()
{
    if (StandsAndFights())
        ChangeState(States::Cover);
}

void ActorBrain_Shootout::RequestLeaveCover()
{
    if (state == States::Cover)
        ChangeState(States::Fighting);
}

bool ActorBrain_Shootout::RequestTargetFighter()
{
    targetInCoverTime = 0;
    // Forgotten first, so that he is left without a target when the service finds none.
    TargetFighter = nullptr;
    return Service::Get<ShootoutService>().RequestTargetFighter(*fighter);
}

void ActorBrain_Shootout::SetTargetNode(AttackNode& node)
{
    // The old place is given up first, so he has none at all if the new one refuses the contract.
    // UpdateMoving then falls back to Idle, which asks again.
    ReleaseNode();
    if (node.SetContract(*fighter))
        targetNode = &node;
}

void ActorBrain_Shootout::ReleaseNode()
{
    if (targetNode)
        targetNode->RemoveContract();
    targetNode = nullptr;
}

// Frame by frame

void ActorBrain_Shootout::UpdateScript()
{
    const float seconds = Time::Delta();
    stateTime += seconds;
    // Runs only in Fighting, so one who walks or waits doesn't recover.
    if (state == States::Fighting && CoverCooldownTimer > 0)
        CoverCooldownTimer -= seconds;
    if (state == States::Cover && CoverTimer > 0)
        CoverTimer -= seconds;

    // Comes before Update, so that no state acts for a dead man.
    if (fighter->IsDead())
    {
        if (state != States::Dead)
            ChangeState(States::Dead);
        return;
    }
    if (BrainActivated)
        Update();
    const bool firesNow =
        firesPerksAtOnce || (state == States::Fighting && Service::Get<ShootoutService>().UsePerksAutomatically);
    if (firesNow && fighter->Perk().IsPerkReady())
        fighter->Perk().UI_TriggerClicked();
}

void ActorBrain_Shootout::ChangeState(States next)
{
    // Leave still sees the old state. The CoverToggled(false) that it sends therefore comes while
    // IsInCover says true, and listeners must go by the argument.
    Leave();
    state = next;
    stateTime = 0;
    Enter();
}

void ActorBrain_Shootout::Enter()
{
    VirtualInputController& input = fighter->Input();
    switch (state)
    {
    case States::Idle:
        input.TargetState = AnimState::Combat;
        input.MoveSpeed = 0;
        break;
    case States::Moving:
        MoveToNode(*targetNode);
        break;
    case States::Situated:
        StopMove();
        fighter->Movement().StopRotations();
        break;
    case States::Fighting:
        shootTime = SettingsAssets::Get<WeaponSettings>()->GetWeaponShootTime(fighter->Loadout().Weapon().WeaponType) +
                    SharedRandom().Float(-1, 1); // or all with the same gun would duck at once
        targetInCoverTime = 0;
        break;
    case States::Cover:
        // ActorCanvas prefers a running cooldown to the countdown of the cover, so none may be
        // left.
        CoverCooldownTimer = 0;
        CoverTimer = Settings().coverTime;
        input.Cover = targetNode ? targetNode->CoverType() : NoCover;
        CoverToggled(true);
        break;
    case States::MovingToEnd:
        endNode = Service::Get<ShootoutService>().Node_GetFirstOfType(AttackNode::ENodeType::End);
        if (endNode)
            MoveToNode(*endNode);
        break;
    case States::Dead:
        StopMove();
        input.TargetState = AnimState::Stunned;
        fighter->SetDead(true);
        EventManager::FireGuarded(OnCapoDeath{fighter->Team(), fighter}, this);
        break;
    }
}

void ActorBrain_Shootout::Leave()
{
    VirtualInputController& input = fighter->Input();
    switch (state)
    {
    case States::Moving:
    case States::MovingToEnd:
        StopMove();
        break;
    case States::Cover:
        input.Cover = NoCover;
        // However he leaves cover, even by death, the cooldown starts here.
        CoverCooldownTimer = Settings().coverCooldownTime;
        CoverTimer = 0;
        CoverToggled(false);
        break;
    case States::Dead:
        input.TargetState = AnimState::Normal;
        fighter->SetDead(false);
        break;
    default:
        break;
    }
}

void ActorBrain_Shootout::Update()
{
    switch (state)
    {
    case States::Idle:
        if (fighter->Appearance().IsGettingUp())
            break;
        if (!targetNode)
            Service::Get<ShootoutService>().RequestTargetNode(*fighter);
        // He may still have a place from before, as after Revive, and needn't run if he is at it.
        if (targetNode)
            ChangeState(IsAtNode() ? States::Situated : States::Moving);
        break;
    case States::Moving:
        return UpdateMoving();
    case States::Situated:
        return UpdateSituated();
    case States::Fighting:
        return UpdateFighting();
    case States::Cover:
        return UpdateCover();
    case States::MovingToEnd:
        return UpdateMovingToEnd();
    case States::Dead:
        break;
    }
}

static float Distance(const Component& a, const Component& b)
{
    return glm::distance(a.GetObject().Position(), b.GetObject().Position());
}

bool ActorBrain_Shootout::IsAtNode() const
{
    return Distance(*fighter, *targetNode) < minDistanceToNode;
}

void ActorBrain_Shootout::UpdateMoving()
{
    if (!targetNode)
        return ChangeState(States::Idle);
    // One who is blocked would otherwise never arrive, so standing still for longer than
    // maxStationaryTime counts too.
    if (IsAtNode() || fighter->Movement().StationaryTime() > maxStationaryTime)
        ChangeState(States::Situated);
    else
        SoundSteps();
}

void ActorBrain_Shootout::UpdateSituated()
{
    if (!TargetFighter && !RequestTargetFighter())
        return;
    fighter->Movement().RotateTowardTarget(TargetFighter->GetObject());
    const auto& service = Service::Get<ShootoutService>();
    if (!service.WaitForSituated || service.AreAllActorsSituated)
        ChangeState(States::Fighting);
}

void ActorBrain_Shootout::UpdateFighting()
{
    // Cover comes before shooting, and only where his place offers some; a fighter who isn't
    // automatic waits for RequestEnterCover. If the target is gone, dead or hidden for too long,
    // this frame goes into finding another.
    if (automatic && stateTime > shootTime && targetNode && targetNode->CoverType() != NoCover)
        ChangeState(States::Cover);
    else if (TargetFighter && !TargetFighter->IsDead() && targetInCoverTime < Settings().timeUntilRetarget)
        Shoot();
    else
        RequestTargetFighter();
}

void ActorBrain_Shootout::Shoot()
{
    fighter->Movement().RotateTowardTarget(TargetFighter->GetObject());
    const ActorApperance& appearance = fighter->Appearance();
    // Goes by the movement that plays, not by the state, which is Fighting while he is still
    // coming up.
    if (appearance.IsInCover() || appearance.IsLeavingCover() || !fighter->Movement().FacingTarget())
        return;
    // Counts only an unbroken stay in cover: once the target comes up it is 0 again. At
    // timeUntilRetarget UpdateFighting looks for somebody else.
    targetInCoverTime = TargetFighter->CombatBrain().IsInCover() ? targetInCoverTime + Time::Delta() : 0;
    fighter->Damage().RequestDoDamage(*TargetFighter);
}

void ActorBrain_Shootout::UpdateCover()
{
    if (!automatic)
        return; // the player sends him, and calls him back
    const WeaponType weapon = fighter->Loadout().Weapon().WeaponType;
    if (stateTime <= SettingsAssets::Get<WeaponSettings>()->GetWeaponCoverTime(weapon))
        return;
    // He comes up in two steps: the input calls him out, and the state stays Cover, frame after
    // frame, until the movement tagged as cover is over.
    fighter->Input().Cover = NoCover;
    if (!fighter->Appearance().IsInCover())
        ChangeState(States::Fighting);
}

void ActorBrain_Shootout::UpdateMovingToEnd()
{
    if (fighter->IsReadyToLeave)
        return;
    // Without an End node he is ready to leave at once.
    if (endNode)
    {
        // Two who reach the door together may block each other.
        static constexpr float withinReach = 1;
        const float distance = Distance(*fighter, *endNode);
        // At 0.6 from the door he hasn't arrived by a minDistanceToNode of 0.2, but once he has
        // stood for longer than maxStationaryTime he counts as through.
        const bool isBlocked = distance < withinReach && fighter->Movement().StationaryTime() > maxStationaryTime;
        if (distance >= minDistanceToNode && !isBlocked)
            return SoundSteps();
    }
    fighter->IsReadyToLeave = true;
    ReleaseNode();
    StopMove();
    if (ShootoutScene* scene = Service::Get<ShootoutService>().ActiveShootoutScene.Get(); scene && scene->IsLastKit())
        fighter->GetObject().SetActive(false); // he is out of the door
}

// Moving

void ActorBrain_Shootout::MoveToNode(const AttackNode& node)
{
    if (!fighter->Movement().MoveToPosition(node.GetObject().Position()))
        Log::Error("Could not find valid position");
    fighter->Input().MoveSpeed = 1;
}

// Each time that a foot comes down.
void ActorBrain_Shootout::SoundSteps() const
{
    static constexpr float secondsPerStep = 0.21f; // of the movement "Run"
    // At 0.43 s, after a frame of 0.02 s, 0.43 / 0.21 gives step 2 and 0.41 / 0.21 gives 1, so a
    // foot came down and CapoRun_3 plays. A long frame that skips a step still plays one sound.
    const int step = int(stateTime / secondsPerStep);
    if (step != int((stateTime - Time::Delta()) / secondsPerStep))
        Sound::Play(Format("CapoRun_{0}", 1 + step % 4));
}

void ActorBrain_Shootout::StopMove()
{
    fighter->Movement().Stop();
    fighter->Input().MoveSpeed = 0;
}
