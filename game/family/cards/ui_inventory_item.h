#pragma once

#include "engine/scene/curve.h"
#include "game/family/cards/card_face.h"
#include "game/ui/widgets/ui_icon_element.h"

class Animator;
class CanvasGroup;
class Label;
class TweenAnimator;
class UILocLabelBase;

// The card of whatever can be collected: a weapon, a perk, gear, a gift, one of the player's people or somebody who may
// join them, tokens, a surprise card, an amount of money, a case. A CardFace says what is on it, and Show alone puts it
// there, whatever the card showed before; texts are there at once, and its task is done when the pictures are, too.
//     card.Refresh(capo).Forget();
// Parts that a template leaves out are not shown.
class UI_InventoryItem : public UI_IconElement
{
public:
    static void Describe(Class<UI_InventoryItem>& c);

    Task<> Show(CardFace newFace);

    using CapoRef = CardFace::CapoRef;
    using CapoTest = Callback<bool(const Capo&)>;
    using CharacterTest = Callback<bool(const CharacterData&)>;
    using InventoryItemRefreshDetails = CardFace::Thing;

    // Shorter ways to show a face that needs no change
    Task<> Refresh(const InventoryItemRefreshDetails& details); // without card details all stays as it is
    Task<> Refresh(const CapoRef& capo, const CapoTest& isSelected = {}, const CapoTest& isDisabled = {},
                   bool incrementLevel = false); // nobody: an empty card
    Task<> Refresh(const CharacterData& character, const CharacterTest& isSelected = {},
                   const CharacterTest& isDisabled = {}, const CharacterTest& isOwned = {});
    Task<> Refresh(const CapoRef& capo, int requiredLevel, bool isBusy);
    Task<> Refresh(const CardRef& cardDetails, int level, int requiredLevel, bool isBusy);
    Task<> Refresh(double currencyValue, CurrencyTypes currencyType);
    Task<> Refresh(EBriefcaseType type, int quantity) { return Show(CardFace::Of(type, quantity)); }
    Task<> RefreshCapoUpgradeCard(Rarity rarity) { return Show(CardFace::OfToken(rarity)); }
    Task<> RefreshRandomToken(Rarity rarity, int quantity, int requiredCardsToUpgrade, bool isPreview);
    Task<> RefreshRandomCapo(Rarity rarity, int quantity, bool isPreview);
    Task<> RefreshRandomWeapon(Rarity rarity, int quantity, bool isPreview);
    Task<> RefreshRandomPerk(Rarity rarity, int quantity, bool isPreview);

    // The same face with another part
    void SetRarity(Rarity rarity);
    void SetFillAmount(int quantity, int requiredCardsToUpgrade, bool showRequiredAmount);
    void SetNewNotifier(bool isNew);
    void SetLevel(int level); // below 1: none is shown

    // Until another face says something else
    void SetGreyscale(bool active) override;
    void ToggleSelectedOverlay(bool value);
    void ToggleDisabledOverlay(bool value);
    void PlayFill(double amount); // the cards owned run up by so many

    // Taps. The last callback that was set counts. Unless a test tells who is selected, a tap also takes the selection
    // from the card that had it.
    void SetCallbacks(Callback<void()> onSelect, Callback<void()> onClose);
    void SetSelectionCallback(Callback<void(const CardRef&)> onSelect, CardRef cardDetails);
    void SetSelectionCallback(Callback<void(int)> onSelect, int loadoutIndex);
    void UI_ItemClicked();
    void UI_CloseClicked();

    const CapoRef& GetCapo() const { return face.capo; }
    const CardRef& GetCardDetails() const { return face.details; }
    bool IsOwned() const { return face.isOwned; }

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override { ClearEvents(); }

private:
    void ClearEvents();
    void ShowRarity();
    void ShowLevel();
    void ShowCount();
    void ShowCollectable();
    void SetHealth(float health); // 0 to 1
    Task<> LoadPictures();
    Task<> CountUp(int cards);
    void SetLook(int newLook);
    Animator* GetAnimator();

    // Every card
    Ref<UILocLabelBase> nameTxt;
    Ref<Label> levelTxt;
    Ref<SceneObject> levelObj;
    Ref<UILocLabelBase> rarityTxt;
    Ref<SceneObject> selectedOverlay;
    Ref<SceneObject> disabledOverlay;
    bool blockInteractionOnDisabled = false;
    Ref<SceneObject> levelUpgradeNotifier;
    Ref<SceneObject> rankUpgradeNotifier;
    Ref<SceneObject> newNotifier;
    Ref<SceneObject> tooltipNotifier;     // on what the player doesn't own
    Ref<CanvasGroup> unavailableOverlay;  // busy
    Ref<CanvasGroup> incompatibleOverlay; // its level is too low

    // Things
    Ref<Image> fillBar;
    Ref<SceneObject> fillBarObj;
    Ref<Label> quantityTxt;
    glm::vec4 enoughColor{1}; // of the bar: the next level is paid
    glm::vec4 notEnoughColor{1};
    Ref<UI_InventoryItem> ownerCapoItem;
    bool showCurrencyAmountInTitle = true;

    // People
    Ref<SceneObject> starsParent;
    Ref<Image> stars;
    Ref<SceneObject> arrestedOverlay;
    Ref<SceneObject> workingOverlay;
    Ref<SceneObject> meetingOverlay; // in a room of the mansion
    bool showsWounds = true;         // not where everybody fights in full health
    Ref<CanvasGroup> injuredOverlay;
    Curve injuredOverlayCurve; // how opaque it is, by health
    Ref<Image> loyaltyImg;
    Ref<Image> mainStatIcon;
    Ref<SceneObject> healthObj;
    Ref<Image> healthFillImg;
    Ref<Label> powerLevelTxt;
    std::vector<Ref<UI_IconElement>> idleCitySkillIcons;

    // The cards that the player has of what he lacks
    Ref<SceneObject> collectableParent;
    Ref<Label> collectableOwnedText;
    Ref<Label> collectableCostText;
    Ref<Image> collectableSlider;
    Ref<TweenAnimator> fillingTween;
    float fillTimePerCard = 0.05f;

    CardFace face; // that is shown
    int look = 0;  // the rarity from 1, or 0 as it was designed

    Callback<void()> onSelect;
    Callback<void(const CardRef&)> onSelectWithCardDetails;
    CardRef selectedDetails;
    Callback<void(int)> onSelectWithIndex;
    int loadoutIndex = 0;
    Callback<void()> onClose;
};
