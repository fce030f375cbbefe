#pragma once

#include "engine/scene/component.h"
#include "game/records/card_events.h"

class Label;
class UI_IconElement;
class UILocLabelBase;
struct Capo;

// A place for what somebody carries: a weapon, a perk, gear or a gift. It is locked until the player owns something of
// its kind, and then tells where he gets it, or leads him there.
class EquipmentSlot : public Component
{
public:
    static void Describe(Class<EquipmentSlot>& c);

    void Refresh(const Capo& capo);
    void UI_SlotClicked();

private:
    CardRewardType slotType = CardRewardType::Weapon;
    Ref<SceneObject> lockedObj;
    Ref<SceneObject> emptyObj;
    Ref<SceneObject> filledObj;
    Ref<SceneObject> newUnlockObj; // he has something of this kind, and has never given it to anybody
    Ref<UI_IconElement> icon;
    Ref<Label> levelTxt;
    Ref<UILocLabelBase> nameTxt;     // of the kind, or where it comes from
    Ref<UILocLabelBase> itemNameTxt; // of a weapon, which takes the other's place
    Ref<Label> powerTxt;             // of a weapon
};
