/*
 * Asks the derived class in each update whether there is somewhere to go, and shows or hides all
 * arrows alike.
 */
#include "game/ui/widgets/neighbour_arrows.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"

DESCRIBE(NeighbourArrows)
{
    c.Extends<Component>();
    FIELDS(arrows);
}

void NeighbourArrows::OnUpdate()
{
    const bool leadSomewhere = LeadSomewhere();
    for (const Ref<SceneObject>& arrow : arrows)
        arrow->SetActive(leadSomewhere);
}
