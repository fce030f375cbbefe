#pragma once

#include "game/mansion/house/mansion_room_art.h"
#include "game/records/mansion_records.h"

class MansionIdleActivity;

// All rooms of the house, and the floor on which the family walks through them.
class MansionArt : public Component
{
public:
    static void Describe(Class<MansionArt>& c);

    void Init(SceneObject& widgets);
    const std::vector<Ref<MansionRoomArt>>& Rooms() const { return rooms; } // in the order of the arrows
    MansionRoomArt& Room(MansionRoomType type) const;
    std::vector<glm::vec3> BubblePlaces() const;
    std::vector<Ref<MansionIdleActivity>> GetRoomIdleActivities() const;

    void RefreshSingleRoom(MansionRoomType type);
    Task<> UpgradeFlow(MansionRoomType type); // the furniture comes

private:
    void OpenRooms() const; // to whoever walks

    std::vector<Ref<MansionRoomArt>> rooms;
    std::vector<Ref<SceneObject>> otherRoomsWithIdleActivities; // whose art never changes
    float levelUpDuration = 2;
};
