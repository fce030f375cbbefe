#pragma once

#include "engine/core/signal.h"
#include "engine/scene/component.h"
#include "game/family/things/belongings.h"
#include "game/ui/texts/loc_struct.h"

class Button;
class Image;
class Label;
class TweenAnimator;
class UI_IconElement;
class UILocLabelBase;

// "Level 3 → 5", or only what it is where both are the same.
LocStruct LevelText(int now, int next);

// "53 → 67": what something is now, and what it will be. More is green, less is red.
class UI_ItemAttribute : public Component
{
public:
    static void Describe(Class<UI_ItemAttribute>& c);

    void Refresh(int now, std::optional<int> next = {});
    void Refresh(LocID name, const std::string& now, const std::string& next); // one value where both are the same
    void OnUpgrade();                                                          // it was raised just now

private:
    void Show(const std::string& now, const std::string& next);

    Ref<UILocLabelBase> nameText;
    Ref<Label> currentValueText;
    Ref<Label> nextValueText;
    Ref<SceneObject> comparisonArrow;
    Ref<TweenAnimator> upgradeTween;
    glm::vec4 betterColor{1};
    glm::vec4 sameColor{1};
    glm::vec4 worseColor{1};
};

// "3 / 10": the cards of a thing, and what its next level takes, or the first one of whoever has none.
class UI_ThingCards : public Component
{
public:
    static void Describe(Class<UI_ThingCards>& c);

    void Show(const CraftableObject& thing);

private:
    Ref<Image> icon;
    Ref<Image> fillBar;
    Ref<Label> countText;
    glm::vec4 enoughColor{1};
    glm::vec4 notEnoughColor{1};
};

// Beside a list of things: the chosen one, what its next upgrade brings, and who carries it. For somebody who looks for
// a thing it is compared with what he has.
class UI_InventoryItemHud : public Component
{
public:
    static void Describe(Class<UI_InventoryItemHud>& c);

    void Show(ThingRef newThing, const std::shared_ptr<Capo>& newBuyer = {});
    void ShowNoItemSelectedOverlay();
    const ThingRef& Thing() const { return thing; }

    Signal<> changed;    // it is better now, or somebody else's
    Signal<> lacksCards; // for its next level, which he wants

    void UI_EquipClicked();
    void UI_UpgradeBtnClicked();

private:
    void Refresh();
    void RefreshOwner();

    Ref<SceneObject> content;
    Ref<Image> background;
    Ref<Image> itemIcon;
    Ref<UILocLabelBase> itemNameTxt;
    Ref<UILocLabelBase> levelText;
    Ref<UI_ItemAttribute> power;     // of guns
    Ref<UILocLabelBase> description; // of everything else
    Ref<UI_IconElement> ownerCapo;
    Ref<UILocLabelBase> ownerText;
    Ref<UI_ThingCards> cards;
    Ref<Button> upgradeButton;
    Ref<Button> equipButton;
    Ref<Button> smallUpgradeButton; // while he can be given it
    Ref<SceneObject> equipNotifier;

    ThingRef thing;
    std::shared_ptr<Capo> buyer; // for whom the player looks
    double upgradedAt = -1;      // Time::Unscaled
};
