#pragma once

#include "engine/scene/component.h"
#include "game/records/card_details.h"
#include "game/records/item_kinds.h"

#include <optional>

class Label;
class UI_IconElement;

// One thing that somebody has won, or would have. What he doesn't get looks locked.
class RewardItem : public Component
{
public:
    static void Describe(Class<RewardItem>& c);

    void Show(const RewardObject& reward);
    void Fly() const; // what was shown, from here to the place where it is counted
    void InitCash(CurrencyTypes currency, double amount, bool unlocked);
    void InitMultiplier(double factor, const std::string& iconAddress);
    void InitCapo(const std::string& iconAddress, LocID name, bool unlocked, Rarity rarity);

private:
    void Show(std::string words, bool unlocked);
    void ShowLock(bool isLocked);

    Ref<UI_IconElement> icon;
    Ref<Label> text;
    Ref<SceneObject> locked;
    Ref<SceneObject> unlocked;
    std::optional<RewardObject> shown;
};
