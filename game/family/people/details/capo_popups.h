#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"

class Label;
class UI_SkillButton;
class UI_SkillInfo;
class UILocLabelBase;
struct Capo;
struct ShownSkill;

// "Popups/CapoInfo": somebody in numbers, with all that he carries, and what he is good at.
class PNL_PopupCapoInfo : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_PopupCapoInfo>& c);

    static void ShowCapoInfo(Capo& capo);

private:
    void Refresh(Capo& capo);

    Ref<UILocLabelBase> nameText;
    Ref<Label> incomeMultiplierText;
    Ref<Label> healthText;
    Ref<Label> attackText;
    Ref<Label> fireRateText;
    Ref<Label> defenceText;
    Ref<Label> dodgeRateText;
    Ref<Label> critChanceText;
    Ref<Label> critDamageText;
    std::vector<Ref<UI_SkillButton>> skillButtons;
};

// "Popups/CapoSkill": what somebody is good at, how much that is worth, and what his next star will add.
class PNL_PopupCapoSkill : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_PopupCapoSkill>& c);

    static void ShowSkill(const ShownSkill& skill);

private:
    Ref<UI_SkillInfo> skillInfo;
};
