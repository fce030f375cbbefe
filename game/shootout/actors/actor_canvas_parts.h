#pragma once

#include "engine/scene/component.h"
#include "game/shootout/fight_events.h"

#include <glm/vec4.hpp>

class Image;
class Label;
class TweenAnimator;
struct SkillDefinition;

// The number of a hit or of a heal, while it flies up.
class UI_DamageNumber : public Component
{
public:
    static void Describe(Class<UI_DamageNumber>& c);

    MEMBER_ENUM(DamageNumberType, Normal, Weak, Strong, Crit, Miss, Heal);

    void Show(const CalculatedDamageResult& hit);
    void ShowHeal(double amount);
    bool IsShowing() const { return shown != nullptr; }

protected:
    void OnUpdate() override;

private:
    void Show(DamageNumberType type, std::string text);

    std::vector<Ref<TweenAnimator>> damageNumbers; // by type: its words and how they move
    Ref<TweenAnimator> shown;
};

// What a skill does to a fighter just now: an icon for as long as it lasts.
class UI_SkillIcon : public Component
{
public:
    static void Describe(Class<UI_SkillIcon>& c);

    void Init(const SkillDefinition& newSkill);
    bool SetStacks(int newStacks); // how many of its changes last; with none it goes. True when they have grown
    bool Shows(const SkillDefinition& other) const;

private:
    Ref<Image> iconImage;
    Ref<SceneObject> buffIcon;
    Ref<SceneObject> debuffIcon;

    const SkillDefinition* skill = nullptr;
    int stacks = 0;
};

// A status that has got into a fighter: how many doses he carries, and how much of the last one is left.
class UI_StatusDisplay : public Component
{
public:
    static void Describe(Class<UI_StatusDisplay>& c);

    void SetProgression(const std::string& icon, float doses);

private:
    Ref<Image> statusIconDisplay;
    Ref<Image> progressionFillDisplay;
    Ref<Label> progressionCountDisplay;
    std::vector<glm::vec4> compoundStatusTints; // by whole doses
};
