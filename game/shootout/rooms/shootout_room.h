#pragma once

#include "engine/core/enum_names.h"
#include "engine/scene/component.h"

// A place of a room's layout. One fighter at a time holds it.
class AttackNode : public Component
{
public:
    static void Describe(Class<AttackNode>& c);

    MEMBER_ENUM(ENodeType, Start, End, EnemyStart, BossStart, AttackNode, EnemyAttack, BossAttack);
    MEMBER_ENUM(ECoverType, NoCover, HalfCoverLeft, HalfCoverRight, FullCover);

    ENodeType Type() const { return type; }
    ECoverType CoverType() const { return coverType; }

    bool HasContract() const { return !!holder; }
    bool SetContract(Object& newHolder); // false while somebody else has it
    void RemoveContract() { holder = nullptr; }

private:
    ENodeType type{};
    ECoverType coverType{};
    Ref<Object> holder; // nobody once he is destroyed
};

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
