#pragma once

#include "engine/scene/component.h"
#include "game/records/item_kinds.h"

class Image;
class Label;
class UILocLabelBase;

// One line of the odds of a case: "40 % Rare". A rarity that can't come out is not shown.
class UI_CaseChance : public Component
{
public:
    static void Describe(Class<UI_CaseChance>& c);

    void Refresh(Rarity rarity, float percent);
    void ShowPrevious(float percent); // what it was a level before

private:
    Ref<Image> pip;
    Ref<Label> percentText;
    Ref<Label> previousText;
    Ref<UILocLabelBase> rarityText;
};

// A case of people: its picture, its name, and what may be in it.
class UI_CaseInfo : public Component
{
public:
    static void Describe(Class<UI_CaseInfo>& c);

    void Refresh(EBriefcaseType type);

private:
    Ref<Image> icon;
    Ref<UILocLabelBase> nameText;
    std::vector<Ref<UI_CaseChance>> cardChances;
    std::vector<Ref<UI_CaseChance>> tokenChances;
};
