/*
 * Puts a figure in the house for each capo who finds a free place, and gives the places out. A
 * place is taken while its currentCapo is set: GetActivityForCapo sets it, and the brain's
 * LeaveActivity has to give it back before a figure goes. Capos are told apart by address, not by
 * content. When rooms change, the list of places is replaced, the brains look for their ways
 * again, and CapoService is asked to refresh the actors, as there may now be room for more.
 */
#include "game/mansion/house/mansion_capo_actor_manager.h"

#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/draw/model.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/random_picks.h"
#include "game/framework/services/service.h"
#include "game/mansion/house/actor_brain_mansion.h"
#include "game/mansion/house/mansion_art.h"
#include "game/mansion/house/ui_mansion_candidate.h"
#include "game/shootout/actors/actor_appearance.h"

DESCRIBE(MansionIdleActivity)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(isHiredActivity, canFidget, parameterName, randomiseBlend, blendParameterName, numBlendStates,
           minActivityDuration, maxActivityDuration, partner);
}

float MansionIdleActivity::GetDuration() const
{
    return SharedRandom().Float(minActivityDuration, maxActivityDuration);
}

DESCRIBE(Actor_Mansion)
{
    c.Extends<Actor_Base>();
    c.Namespace("Dunmarrow.Mansion");
}

DESCRIBE(MansionCapoActorManager::PropAssignment)
{
    FIELDS(acParameter, propAddress);
}

DESCRIBE(MansionCapoActorManager)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(art, actorTemplate, unhiredSpawnPoint, propAssignments);
}

void MansionCapoActorManager::OnDisable()
{
    // Another manager may have become Active meanwhile, and its entry must stay.
    if (Active == this)
        Active = nullptr;
}

void MansionCapoActorManager::RefreshAvailableIdlePoints()
{
    idleActivities = art->GetRoomIdleActivities();
    for (const Ref<Actor_Mansion>& actor : actors)
        dynamic_cast<ActorBrain_Mansion&>(actor->Brain()).FindWayAnew();
    Service::Get<CapoService>().RefreshActors();
}

void MansionCapoActorManager::UpdateActors(GameScene& scene)
{
    // Set by the first update. Figures added before it are put straight at their places, those
    // added later try to walk in.
    isPlayerThere = true;
    for (size_t i = 0; i < actors.size(); ++i) // somebody may come or go meanwhile
        actors[i]->UpdateActor(scene);
}

const std::string& MansionCapoActorManager::GetPropAddress(std::string_view parameterName) const
{
    // Static, because the method returns a reference that must outlive the call.
    static const std::string none;
    auto* found = UvUtils::Find(propAssignments, [&](const auto& prop) { return prop.acParameter == parameterName; });
    return found ? found->propAddress : none;
}

// Takes the first suitable place in shuffled order, unless a later one has a partner who is
// already there. With A, B and C free and somebody at C's partner, A is chosen first, B changes
// nothing, and C replaces A and ends the search.
MansionIdleActivity* MansionCapoActorManager::GetActivityForCapo(const Capo& capo)
{
    MansionIdleActivity* chosen = nullptr;
    for (const Ref<MansionIdleActivity>& activity : UvUtils::Shuffle(idleActivities))
    {
        if (!activity || activity->currentCapo || activity->isHiredActivity != capo.IsHired())
            continue;
        const bool isAwaited = activity->partner && activity->partner->currentCapo;
        if (!chosen || isAwaited)
            chosen = activity.Get();
        if (isAwaited)
            break;
    }
    if (chosen)
        chosen->currentCapo = &capo;
    return chosen;
}

// People

Actor_Mansion* MansionCapoActorManager::FindActor(const Capo& capo) const
{
    auto* found = UvUtils::Find(actors, [&](const auto& actor) { return &actor->CapoData() == &capo; });
    return found ? found->Get() : nullptr;
}

// Finds the shared reference that belongs to a plain Capo. Null when he is in neither list, and
// then AddActorIfDoesntExist makes no figure.
static CapoService::CapoRef Share(const Capo& capo)
{
    for (const auto* capos : {&CapoService::HiredCapos(), &CapoService::UnhiredCapos()})
        if (auto* found = UvUtils::Find(*capos, [&](const auto& listed) { return listed.get() == &capo; }))
            return *found;
    return nullptr;
}

// From where the house is seen, coat and legs throw all of a shadow. Those of heads and arms would cost a third of the
// picture's time.
static void CastLessShadow(const SceneObject& figure)
{
    for (std::string_view path : {"Body/Chest/Head", "Body/Chest/LeftArm", "Body/Chest/RightArm"})
        if (const SceneObject* part = figure.FindChild(path))
            for (Model* model : part->FindAll<Model>())
                model->castsShadow = false;
}

void MansionCapoActorManager::AddActorIfDoesntExist(Capo& capo)
{
    const CapoService::CapoRef shared = Share(capo);
    if (FindActor(capo) || !shared)
        return;
    // Asked for only after the checks above, because the call already reserves the place. Without
    // a free one he gets no figure for now.
    MansionIdleActivity* activity = GetActivityForCapo(capo);
    if (!activity)
        return;
    auto& actor = Instantiate(*actorTemplate, &GetObject()).Need<Actor_Mansion>();
    actors.emplace_back(&actor);
    actor.Init(shared);
    CastLessShadow(actor.Appearance().Anim()->GetObject());
    auto& brain = dynamic_cast<ActorBrain_Mansion&>(actor.Brain());
    brain.TakeActivity(*this, *activity);
    // WalkFrom is tried only when the player is there to see it. If no way leads from the spawn
    // point, he is put at his place at once.
    if (!isPlayerThere || !brain.WalkFrom(unhiredSpawnPoint->Position()))
        brain.BeThere();
    if (!capo.IsHired())
        Instantiate("mansion/candidate", World::Current().FindObject("Widgets"))
            .Need<UI_MansionCandidate>()
            .Init(shared, *actor.GetObject().FindChild("OverHead"));
}

void MansionCapoActorManager::SetActorAsHired(Capo& capo)
{
    // He may have no figure yet, for instance when no place for the unhired was free. Then he is
    // added like anybody else.
    if (Actor_Mansion* actor = FindActor(capo))
        dynamic_cast<ActorBrain_Mansion&>(actor->Brain()).WelcomeToFamily();
    else
        AddActorIfDoesntExist(capo);
}

void MansionCapoActorManager::RemoveActor(Capo& capo)
{
    Actor_Mansion* actor = FindActor(capo);
    if (!actor)
        return;
    // Must come before the figure is destroyed, or the place would stay taken by somebody who is
    // gone.
    dynamic_cast<ActorBrain_Mansion&>(actor->Brain()).LeaveActivity();
    std::erase(actors, actor);
    actor->GetObject().Destroy();
}
