/*
 * Builds a room from its info and sorts the places found in it by type, so that a fight can ask
 * for them by what they are for.
 */
#include "game/shootout/rooms/shootout_room.h"

#include "engine/core/value_types.h"
#include "engine/scene/navigation.h"
#include "engine/scene/templates.h"
#include "game/shootout/shootout_data.h"

DESCRIBE(AttackNode)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(type, coverType);
}

bool AttackNode::SetContract(Object& newHolder)
{
    if (HasContract())
        return false;
    holder = &newHolder;
    return true;
}

DESCRIBE(ShootoutRoom)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(fallbackLayout);
}

void ShootoutRoom::Init(const ShootoutRoomInfo& info)
{
    if (!info.layoutTemplate.empty())
    {
        Instantiate(info.layoutTemplate, &GetObject());
        // The fallback must be gone before the surface is built and the nodes are gathered, or its
        // furniture and places would count along with those of the new layout.
        if (fallbackLayout)
            fallbackLayout->DestroyNow();
    }
    GetObject().Need<NavigationSurface>().Build();
    for (AttackNode* node : GetObject().FindAll<AttackNode>(false))
        nodes.at(size_t(node->Type())).push_back(node);
}

const std::vector<AttackNode*>& ShootoutRoom::GetAllNodesOfType(AttackNode::ENodeType type) const
{
    return nodes.at(size_t(type));
}
