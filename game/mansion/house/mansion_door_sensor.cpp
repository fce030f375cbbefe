/*
 * Each update compares the figures of the active MansionCapoActorManager with the door's position
 * and opens or closes all its animators together. Walking towards the door within range engages
 * it, and leaving the range ends that. The doors are open as long as somebody is engaged.
 */
#include "engine/core/value_types.h"
#include "engine/scene/animator.h"
#include "engine/scene/scene_value_types.h"
#include "engine/sound/sound.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/math_utils.h"
#include "game/mansion/house/mansion_capo_actor_manager.h"

// Opens its doors for whoever walks up to them, and keeps them open until he is through.
class MansionDoorSensor : public Component
{
public:
    static void Describe(Class<MansionDoorSensor>& c);

private:
    void OnUpdate() override;
    bool IsInRange(const SceneObject& walker) const;
    bool IsFacing(const SceneObject& walker) const;
    void ToggleDoorOpen(bool open);

    std::vector<Ref<Animator>> doorAnims;
    float range = 1.5f;
    bool isOpen = false;
    std::vector<Ref<Actor_Mansion>> actorsInRange;
    std::vector<Ref<Actor_Mansion>> actorsEngagingDoor; // of those
};

DESCRIBE(MansionDoorSensor)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(doorAnims, range);
}

bool MansionDoorSensor::IsInRange(const SceneObject& walker) const
{
    // Height is left out, so a figure's distance is measured on the floor plan.
    return glm::distance(UvUtils::XZ(walker.Position()), UvUtils::XZ(GetObject().Position())) < range;
}

bool MansionDoorSensor::IsFacing(const SceneObject& walker) const
{
    static constexpr float withinFifteenDegrees = 0.966f;
    const glm::vec2 way = UvUtils::XZ(GetObject().Position() - walker.Position());
    // The dot product is compared with the cosine times the distance, which saves a division and
    // holds even at distance 0. For a level forward and a distance of 2 the limit is 1.932:
    // straight ahead gives 2 and passes, 20 degrees aside gives about 1.88 and fails.
    return glm::dot(UvUtils::XZ(walker.Forward()), way) >= withinFifteenDegrees * glm::length(way);
}

void MansionDoorSensor::OnUpdate()
{
    auto manager = dynamic_cast<MansionCapoActorManager*>(IMansionCapoActorManager::Active);
    if (!manager)
        return;
    auto isGone = [&](const Ref<Actor_Mansion>& actor) { return !actor || !IsInRange(actor->GetObject()); };
    std::erase_if(actorsInRange, isGone);
    std::erase_if(actorsEngagingDoor, isGone);
    for (const Ref<Actor_Mansion>& actor : manager->Actors())
    {
        if (isGone(actor))
            continue;
        if (!UvUtils::Contains(actorsInRange, actor))
            actorsInRange.push_back(actor);
        // Pace and direction matter only for getting onto the list. Whoever is on it stays until
        // he is out of range, so the doors don't close on him when he stops or has the door behind
        // him.
        if (actor->Input().MoveSpeed > 0 && IsFacing(actor->GetObject()) &&
            !UvUtils::Contains(actorsEngagingDoor, actor))
            actorsEngagingDoor.push_back(actor);
    }
    // Equal means that state and need differ: closed with somebody engaged, or open with nobody.
    // So sound and animation start only on a change.
    if (isOpen == actorsEngagingDoor.empty())
        ToggleDoorOpen(!isOpen);
}

void MansionDoorSensor::ToggleDoorOpen(bool open)
{
    isOpen = open;
    Sound::PlayAt(open ? "MANSION_MansionDoorOpen" : "MANSION_MansionDoorClose", &GetObject());
    for (const Ref<Animator>& door : doorAnims)
        door->SetBool("Open", open);
}
