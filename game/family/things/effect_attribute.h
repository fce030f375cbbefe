#pragma once

#include "game/family/things/skill_effect.h"

#include <optional>

// What an effect is compared by from one level to the next: a name and its value. Most say it all in their description.
struct EffectAttribute
{
    LocID name;
    std::string value;
};
std::optional<EffectAttribute> AttributeValueStrings(const SkillEffect& effect);
