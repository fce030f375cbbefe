#pragma once

#include "game/ui/texts/loc_struct.h"
#include "game/ui/widgets/ui_icon_element.h"

class UILocLabelBase;
struct Capo;
struct IdlePassiveCitySkillDefinition;
struct SkillDefinition;

// What the player is told of somebody's skill, of fights or of businesses: what it is worth with the stars that he has,
// and with the next one.
struct ShownSkill
{
    ShownSkill() = default;
    ShownSkill(const SkillDefinition& skill, const Capo& capo);
    ShownSkill(const IdlePassiveCitySkillDefinition& skill, const Capo& capo);

    LocStruct name;
    LocStruct description;
    LocStruct summary; // in one short line, as he is now
    std::string iconAddress;
    std::string effectIconAddress; // what gets better at businesses
    ::Rarity rarity = Rarity::Common;
    IconDisplayType iconType = IconDisplayType::Default;

private:
    template <class Skill>
    void Read(const Skill& skill, const Capo& capo);
};

std::vector<ShownSkill> SkillsOf(const Capo& capo); // those of fights first

// The icon of a skill. A tap explains it.
class UI_SkillButton : public Component
{
public:
    static void Describe(Class<UI_SkillButton>& c);

    virtual void Show(const ShownSkill& skill);
    void Hide();
    void SetGreyscale(bool active) { icon->SetGreyscale(active); } // it is of no use here
    void UI_SkillInfoButtonClicked();

private:
    Ref<UI_IconElement> icon;
    Ref<UI_IconElement> effectIcon; // may be left out

    ShownSkill shown;
};

// The same with its name and what it does.
class UI_SkillInfo : public UI_SkillButton
{
public:
    static void Describe(Class<UI_SkillInfo>& c);

    void Show(const ShownSkill& skill) override;

private:
    Ref<UILocLabelBase> skillPopupName;
    Ref<UILocLabelBase> skillPopupDesc;
    Ref<UILocLabelBase> summaryText;
};
