#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"

class Label;
class UI_IconElement;
class UILocLabelBase;
struct Capo;
struct IdlePassiveCitySkillDefinition;

// "Popups/CapoInfo": somebody in numbers, with all that he carries.
class PNL_PopupCapoInfo : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_PopupCapoInfo>& c);

    static void ShowCapoInfo(Capo& capo);

private:
    void Refresh(Capo& capo);

    Ref<Label> incomeMultiplierText;
    Ref<Label> healthText;
    Ref<Label> attackText;
    Ref<Label> fireRateText;
    Ref<Label> defenceText;
    Ref<Label> dodgeRateText;
    Ref<Label> critChanceText;
    Ref<Label> critDamageText;
};

// "Popups/CapoSkill": what somebody is good at, and how much that is worth at his rank.
class PNL_PopupCapoSkill : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_PopupCapoSkill>& c);

    static void ShowSkill(const IdlePassiveCitySkillDefinition& skill, int rankIndex);

private:
    void Refresh(const IdlePassiveCitySkillDefinition& skill, int rankIndex);

    Ref<UILocLabelBase> skillPopupName;
    Ref<UILocLabelBase> skillPopupDesc;
    Ref<UI_IconElement> idleCitySkillPopupIcon;
};
