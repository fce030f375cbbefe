#pragma once

#include "engine/scene/component.h"
#include "game/shootout/shootout_data.h"

// For developers: as soon as the game is in the city, it goes to a fight whose people content names, and again when
// that is over.
//     ./play --scene tests/scenes/fight.json
class FightDemo : public Component
{
public:
    static void Describe(Class<FightDemo>& c);

    ShootoutInfo Fight() const;

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    std::vector<PreGeneratedCapoData> players;
    std::vector<ShootoutRoomInfo> rooms;
};
