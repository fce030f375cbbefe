/*
 * Grants a place to the first who asks and refuses the others until the contract is removed or its
 * holder destroyed.
 */
#include "game/shootout/rooms/attack_node.h"

#include "engine/core/value_types.h"

DESCRIBE(AttackNode)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    c.Field("type", &AttackNode::type);
    c.Field("coverType", &AttackNode::coverType);
}

bool AttackNode::SetContract(Object& newHolder)
{
    if (HasContract())
        return false;
    holder = &newHolder;
    return true;
}
