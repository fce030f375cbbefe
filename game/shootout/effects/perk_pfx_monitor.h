#pragma once

#include "engine/scene/component.h"

#include <memory>
#include <string>
#include <vector>

class Actor_Shootout;
struct SkillEffect;

// What is seen of a perk or a skill on somebody whom it has reached. Once it is over this fades, and takes itself away.
// However many go off at once, there is one wave over the floor and one flash on each (FlashLimit); sparks always come.
class PerkPFXMonitor : public Component
{
public:
    static void Describe(Class<PerkPFXMonitor>& c);

    // On all of them, and when there are others than himself, "…_team" on whoever did it. Nothing in a fight that
    // nobody sees, or without a template. What doesn't last plays one round.
    static void Show(const std::string& pfx, Actor_Shootout& owner, const std::vector<Actor_Shootout*>& reached,
                     const SkillEffect& effect, bool lasts);

    // On one of them, while something lasts that he has from this effect. None: one round.
    static void Create(const std::string& pfx, Actor_Shootout& fighter, const SkillEffect* whileLasting = nullptr);

protected:
    void OnUpdate() override;

private:
    void PlayAgain();

    Actor_Shootout* fighter = nullptr;         // it hangs on him
    std::shared_ptr<const SkillEffect> effect; // none: it ends by itself
};
