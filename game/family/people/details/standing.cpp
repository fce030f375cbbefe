/*
 * Shows a capo's stars and loyalty steps by switching scene objects on and off. Neither widget
 * remembers its state, so callers pass all of it each time.
 */
#include "game/family/people/details/standing.h"

#include "engine/core/value_types.h"
#include "game/ui/motion/tween_animator.h"

DESCRIBE(UI_RankStar)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(anim, empty);
}

void UI_RankStar::Refresh(bool available, bool on, bool animate)
{
    GetObject().SetActive(available);
    if (!available)
        return;
    anim->GetObject().SetActive(on);
    if (on && animate)
        anim->Play();
    if (empty)
        empty->SetActive(animate || !on); // a star that comes lands on its empty place
}

DESCRIBE(UI_LoyaltyPip)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(unlockedObject, currentObject, lockedObject);
}

// Exactly one of the three objects is active afterwards: -1 shows the unlocked one, 0 the current
// one and 2 the locked one.
void UI_LoyaltyPip::Refresh(int loyaltyDelta)
{
    unlockedObject->SetActive(loyaltyDelta < 0);
    currentObject->SetActive(loyaltyDelta == 0);
    lockedObject->SetActive(loyaltyDelta > 0);
}
