#pragma once

#include "game/shootout/rooms/attack_node.h"

struct ShootoutRoomInfo;

// A room of a fight: its walls, and the layout with places and furniture that a fight puts into it.
class ShootoutRoom : public Component
{
public:
    static void Describe(Class<ShootoutRoom>& c);

    void Init(const ShootoutRoomInfo& info); // once; it is switched on already
    const std::vector<AttackNode*>& GetAllNodesOfType(AttackNode::ENodeType type) const;

private:
    Ref<SceneObject> fallbackLayout; // for a fight that names none; where it stands, the others come to stand
    std::array<std::vector<AttackNode*>, 7> nodes; // by type
};
