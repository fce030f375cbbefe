/*
 * Holds the rooms together and keeps the walkable floor and the list of idle places in step with
 * their furniture. Whenever a room's art is replaced, the floor is built anew first and the actor
 * manager told second, because the family then looks for new ways across that floor.
 */
#include "game/mansion/house/mansion_art.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/scene/navigation.h"
#include "engine/scene/world.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/game_exception.h"
#include "game/mansion/house/mansion_capo_actor_manager.h"

DESCRIBE(MansionArt)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(rooms, otherRoomsWithIdleActivities, levelUpDuration);
}

void MansionArt::Init(SceneObject& widgets)
{
    for (const Ref<MansionRoomArt>& room : rooms)
        room->Init(widgets);
    // Comes after the loop, since each room may put in its furniture there and the floor has to be
    // built around it.
    OpenRooms();
}

void MansionArt::OpenRooms() const
{
    GetObject().Need<NavigationSurface>().Build();
}

MansionRoomArt& MansionArt::Room(MansionRoomType type) const
{
    if (auto* found = UvUtils::Find(rooms, [&](const auto& room) { return room->Type() == type; }))
        return **found;
    throw GameException(Format("The mansion has no {0}", ToText(type)));
}

std::vector<glm::vec3> MansionArt::BubblePlaces() const
{
    std::vector<glm::vec3> places;
    for (const Ref<MansionRoomArt>& room : rooms)
        if (room->HasBubble())
            places.push_back(room->BubblePlace().Position());
    return places;
}

// Static rooms are passed over, so their activities count only if their objects are listed in
// otherRoomsWithIdleActivities.
std::vector<Ref<MansionIdleActivity>> MansionArt::GetRoomIdleActivities() const
{
    std::vector<Ref<MansionIdleActivity>> all;
    auto add = [&](const SceneObject& place)
    {
        for (MansionIdleActivity* activity : place.FindAll<MansionIdleActivity>(false))
            all.emplace_back(activity);
    };
    for (const Ref<MansionRoomArt>& room : rooms)
        if (!room->StaticArt())
            add(room->GetObject());
    for (const Ref<SceneObject>& place : otherRoomsWithIdleActivities)
        add(*place);
    return all;
}

void MansionArt::RefreshSingleRoom(MansionRoomType type)
{
    // False means that the room looks as before, and then floor and ways can stay as they are.
    if (!Room(type).Refresh())
        return;
    OpenRooms();
    if (auto manager = World::Current().Find<MansionCapoActorManager>())
        manager->RefreshAvailableIdlePoints();
}

// Dust and sparks hide the change.
Task<> MansionArt::UpgradeFlow(MansionRoomType type)
{
    MansionRoomArt& room = Room(type);
    const Ref<SceneObject> sparks = room.ShowSparks();
    // With the default duration of 2 the furniture changes after a delay of 1, and the sparks go
    // after another 1.
    co_await Delay(levelUpDuration / 2);
    RefreshSingleRoom(type);
    co_await Delay(levelUpDuration / 2);
    if (sparks)
        sparks->Destroy();
}
