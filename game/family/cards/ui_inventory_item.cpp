/*
 * Draws a CardFace on the parts of a card and handles taps on it. The Refresh methods make a face
 * and hand it to Show, which keeps it; the small setters change one value of the kept face and
 * draw just its part again. Show lets go of the old capo before it follows the health of the new
 * one, and returns a task for the pictures. One tapped card is remembered for the whole game, and
 * a tap marks a card only if its face leaves isSelected empty.
 */
#include "game/family/cards/ui_inventory_item.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/animator.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "game/backend/remote_config_service.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/idle_skills.h"
#include "game/family/people/power_level_service.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/ui_constant_settings.h"

DESCRIBE(UI_InventoryItem)
{
    using T = UI_InventoryItem;
    c.Extends<UI_IconElement>();
    c.Namespace("Dunmarrow.Inventory");
    FIELDS(nameTxt, levelTxt, levelObj, rarityTxt, selectedOverlay, disabledOverlay, blockInteractionOnDisabled,
           levelUpgradeNotifier, rankUpgradeNotifier, newNotifier, tooltipNotifier, unavailableOverlay,
           incompatibleOverlay, fillBar, fillBarObj, quantityTxt, enoughColor, notEnoughColor, ownerCapoItem,
           showCurrencyAmountInTitle, starsParent, stars, arrestedOverlay, workingOverlay, meetingOverlay, showsWounds,
           injuredOverlay, injuredOverlayCurve, loyaltyImg, mainStatIcon, healthObj, healthFillImg, powerLevelTxt,
           idleCitySkillIcons, collectableParent, collectableOwnedText, collectableCostText, collectableSlider,
           fillingTween, fillTimePerCard);
    c.Operation("UI_ItemClicked", &T::UI_ItemClicked);
    c.Operation("UI_CloseClicked", &T::UI_CloseClicked);
}

// Parts that a template leaves out are skipped.

template <class Part>
static void Switch(const Ref<Part>& part, bool isShown)
{
    if (!part)
        return;
    // Decided when it is compiled: a part with a SetActive of its own, such as a scene object, is
    // switched itself, and for others the object that they sit on.
    if constexpr (requires { part->SetActive(isShown); })
        part->SetActive(isShown);
    else
        part->GetObject().SetActive(isShown);
}

static void Write(const Ref<Label>& label, const std::string& text)
{
    if (label)
        label->SetText(text);
}

static void Draw(const Ref<Image>& image, const std::string& picture)
{
    if (image)
        image->SetPicture(picture);
}

// Showing a face

Task<> UI_InventoryItem::Show(CardFace newFace)
{
    // This needs the old face, which still holds the capo that the card listens to. Once the face
    // is replaced, nothing here could find him to remove the listener.
    ClearEvents();
    StopTasks();
    // The mark is touched only if the old or the new face fixes it. A fixed mark that gives way to
    // an empty one is cleared; if both are empty, the mark of a tap survives.
    if (face.isSelected || newFace.isSelected)
        ToggleSelectedOverlay(newFace.isSelected.value_or(false));
    // An empty value leaves the overlay as it is, even if another face has set it.
    if (newFace.isDisabled)
        ToggleDisabledOverlay(*newFace.isDisabled);
    face = std::move(newFace);

    if (nameTxt)
        nameTxt->Set(face.title);
    ShowRarity();
    Switch(rarityTxt, face.namesRarity);
    ShowLevel();
    Switch(starsParent, face.stars > 0);
    // Five stars are a full picture: 3 of them fill 0.6.
    if (stars)
        stars->SetFill(float(face.stars) / 5);
    ShowCount();
    ShowCollectable();

    Switch(mainStatIcon, face.unitClass != Capo::Stats::None);
    if (face.unitClass != Capo::Stats::None)
        Draw(mainStatIcon, Service::Get<CapoService>().Settings().GetStatSettings(face.unitClass).StatIcon);
    Switch(loyaltyImg, face.loyalty.has_value());
    if (face.loyalty)
        Draw(loyaltyImg, Constants().loyaltyIcons.at(size_t(*face.loyalty)));
    Switch(levelUpgradeNotifier, face.canLevelUp);
    Switch(rankUpgradeNotifier, face.canRankUp);
    Switch(newNotifier, face.isNew);
    Switch(tooltipNotifier, face.isExplained);
    Switch(workingOverlay, face.isWorking);
    Switch(meetingOverlay, face.isMeeting);
    Switch(unavailableOverlay, face.isBusy);
    Switch(incompatibleOverlay, face.isTooWeak);
    Switch(arrestedOverlay, face.isInJail);

    Switch(healthObj, face.capo && !RemoteConfigService::City_Shootouts_Reset_Health());
    Switch(injuredOverlay, face.capo != nullptr);
    if (face.capo)
    {
        // From here on each event runs SetHealth, which reads face.capo. The call below it draws
        // the health of now, so that the card doesn't have to wait for the first event.
        face.capo->OnHealthUpdated.Add(this, &UI_InventoryItem::SetHealth);
        SetHealth(float(face.capo->GetCurrentHealthNormalised()));
    }
    return LoadPictures();
}

Task<> UI_InventoryItem::LoadPictures()
{
    std::vector<Task<>> loading;
    loading.push_back(LoadIcon(face.icon, face.rarity));
    for (size_t i = 0; i < idleCitySkillIcons.size(); ++i)
    {
        // A card may have more places than there are skills: with three places and one skill, the
        // last two are hidden. So is a place whose skill isn't found.
        const auto* skill =
            i < face.citySkills.size() ? IdlePassiveCitySkillsService::TryGetSkill(face.citySkills[i]) : nullptr;
        Switch(idleCitySkillIcons[i], skill != nullptr);
        if (skill)
            loading.push_back(
                idleCitySkillIcons[i]->LoadIcon(skill->IconAddress, skill->Rarity, IconDisplayType::IdleCitySkill));
    }
    Switch(ownerCapoItem, face.owner != nullptr);
    // A face made from a capo has no owner, so a card within the card goes no deeper.
    if (ownerCapoItem && face.owner)
        loading.push_back(ownerCapoItem->Refresh(face.owner));
    return WhenAll(std::move(loading));
}

void UI_InventoryItem::ClearEvents()
{
    if (face.capo)
        face.capo->OnHealthUpdated.Remove(this, &UI_InventoryItem::SetHealth);
}

Animator* UI_InventoryItem::GetAnimator()
{
    return GetObject().Find<Animator>();
}

void UI_InventoryItem::SetLook(int newLook)
{
    look = newLook;
    if (Animator* animator = GetAnimator())
        animator->SetInt("Level", look);
}

void UI_InventoryItem::ShowRarity()
{
    // Looks count from 1, so rarity 0 and whatever isn't owned share look 1.
    SetLook(face.isOwned ? int(face.rarity) + 1 : 1);
    if (iconImage)
        iconImage->color.a = face.isOwned ? 1 : 0.35f;
    if (rarityTxt)
        rarityTxt->Set(Constants().rarities.at(size_t(face.rarity)).locId);
}

void UI_InventoryItem::SetGreyscale(bool active)
{
    UI_IconElement::SetGreyscale(active);
    // ShowRarity brings back the look of the rarity, which is what is needed when the grey ends.
    // For grey, look 1 has to be set after it, or it would be overwritten.
    ShowRarity();
    if (active)
        SetLook(1);
}

void UI_InventoryItem::ShowLevel()
{
    // Both level 0 and the -1 that a Thing starts with hide it.
    Switch(levelObj, face.level >= 1);
    Write(levelTxt, face.level < 1 ? "" : ToText(face.level));
}

void UI_InventoryItem::ShowCount()
{
    Switch(quantityTxt, !face.count.empty());
    Write(quantityTxt, face.count);
    Switch(fillBarObj, face.bar.has_value());
    // Without a bar the old fill and colour stay, out of sight in fillBarObj.
    if (!fillBar || !face.bar)
        return;
    fillBar->SetFill(*face.bar);
    // 10 of 10 gives 1 and the colour for enough; 9 of 10 gives 0.9 and the other one.
    fillBar->color = *face.bar >= 1 ? enoughColor : notEnoughColor;
}

void UI_InventoryItem::SetHealth(float health)
{
    // Cards that show no wounds are drawn as if he were whole, and so is every card while the
    // configuration resets health.
    if (!showsWounds || RemoteConfigService::City_Shootouts_Reset_Health())
        health = 1;
    if (healthFillImg)
    {
        healthFillImg->SetFill(health);
        healthFillImg->color = Constants().healthGradient.Evaluate(health);
    }
    // The overlay stays switched on for any capo; the curve alone decides how much of it is seen.
    if (injuredOverlay)
        injuredOverlay->alpha = injuredOverlayCurve.Evaluate(health);
    // The power is worked out anew with each change of health. It needs a capo in the face, so
    // SetHealth must not be called for a card without one.
    if (powerLevelTxt)
        powerLevelTxt->SetText(UvUtils::AbbreviatedString(PowerLevelService::GetCapoPowerLevel(*face.capo)));
}

// The cards that the player has of what he lacks

void UI_InventoryItem::ShowCollectable()
{
    // At a cost of 1 there is nothing to count, and the part is hidden.
    Switch(collectableParent, face.collectCost > 1);
    Write(collectableOwnedText, ToText(face.collected));
    Write(collectableCostText, ToText(face.collectCost));
    if (!collectableSlider)
        return;
    collectableSlider->color = Constants().rarities.at(size_t(face.rarity)).pipColor;
    // A cost below 1 counts as full, which also avoids a division by zero; 3 of 12 cards fill
    // 0.25.
    collectableSlider->SetFill(face.collectCost < 1 ? 1 : float(face.collected) / float(face.collectCost));
}

void UI_InventoryItem::PlayFill(double amount)
{
    StopTasks();
    // The face must hold the new total already, as the amount is the part of it that was just
    // added. An amount above the total would begin below 0, and CountUp divides by the cost.
    if (amount > 0 && amount <= face.collected && face.collectCost > 0 && IsRunning())
        Run(CountUp(int(amount)));
}

Task<> UI_InventoryItem::CountUp(int cards)
{
    if (fillingTween)
        fillingTween->Play();
    // The time grows with the number of cards, so each card takes equally long.
    const float duration = fillTimePerCard * float(cards);
    for (float passed = 0; passed < duration; passed += Time::Delta())
    {
        // Counts from the old total to the new one: with 8 collected, 3 of them new, it begins at
        // 5 and is at 6.5 halfway, which is written as 6 while the slider takes the fraction.
        const float shown = float(face.collected) - float(cards) * (1 - passed / duration);
        Write(collectableOwnedText, ToText(int(shown)));
        if (collectableSlider)
            collectableSlider->SetFill(shown / float(face.collectCost));
        co_await NextFrame();
    }
    // The last step of the loop still lies short of the total, so the exact values are drawn once
    // more.
    ShowCollectable();
    if (fillingTween)
        fillingTween->Reset();
}

// Faces that need no change, or a small one

Task<> UI_InventoryItem::Refresh(const InventoryItemRefreshDetails& details)
{
    // Without details the card keeps what it shows, and the task has nothing to wait for.
    return details.cardDetails ? Show(CardFace::Of(details)) : WhenAll(std::vector<Task<>>());
}

template <class Person>
static void Ask(const Person& person, const Callback<bool(const Person&)>& test, std::optional<bool>& answer)
{
    // Without a test the answer stays empty, which leaves the mark to taps, or the overlay as it
    // is. A test that answers false is different: it fixes the answer as no.
    if (test)
        answer = test(person);
}

Task<> UI_InventoryItem::Refresh(const CapoRef& capo, const CapoTest& isSelected, const CapoTest& isDisabled,
                                 bool incrementLevel)
{
    CardFace shown = CardFace::Of(capo);
    if (capo)
    {
        // True adds 1 to the level that is shown; the capo himself keeps his.
        shown.level += incrementLevel;
        Ask(*capo, isSelected, shown.isSelected);
        Ask(*capo, isDisabled, shown.isDisabled);
    }
    return Show(std::move(shown));
}

Task<> UI_InventoryItem::Refresh(const CharacterData& character, const CharacterTest& isSelected,
                                 const CharacterTest& isDisabled, const CharacterTest& isOwned)
{
    CardFace shown = CardFace::Of(character);
    // The caller's answer replaces the one that CardFace::Of took from the inventory.
    if (isOwned)
        shown.isOwned = isOwned(character);
    Ask(character, isSelected, shown.isSelected);
    Ask(character, isDisabled, shown.isDisabled);
    return Show(std::move(shown));
}

Task<> UI_InventoryItem::Refresh(const CapoRef& capo, int requiredLevel, bool isBusy)
{
    CardFace shown = CardFace::Of(capo);
    // An empty place is never too weak, whatever level is required.
    shown.SetAvailability(isBusy, capo && capo->Level < requiredLevel);
    return Show(std::move(shown));
}

Task<> UI_InventoryItem::Refresh(const CardRef& cardDetails, int level, int requiredLevel, bool isBusy)
{
    // The 0 replaces the default of 10, so neither a count nor a bar appears.
    CardFace shown = CardFace::Of({.cardDetails = cardDetails, .level = level, .requiredCardsToUpgrade = 0});
    shown.SetAvailability(isBusy, level < requiredLevel);
    return Show(std::move(shown));
}

Task<> UI_InventoryItem::Refresh(double currencyValue, CurrencyTypes currencyType)
{
    CardFace shown = CardFace::Of(currencyValue, currencyType);
    // The amount goes on the first line of the title, with the name of the currency as the value
    // for the second.
    if (showCurrencyAmountInTitle)
        shown.title = LocSubstring(UvUtils::AbbreviatedString(currencyValue) + "\n[0]", {shown.title.locId});
    return Show(std::move(shown));
}

Task<> UI_InventoryItem::RefreshRandomToken(Rarity rarity, int quantity, int requiredCardsToUpgrade, bool isPreview)
{
    return Show(CardFace::OfSurprise(UI_ConstantSettings::RandomTokenIconAddress, "Card_CapoTokens_1urOsCE", rarity,
                                     quantity, requiredCardsToUpgrade, isPreview));
}

Task<> UI_InventoryItem::RefreshRandomCapo(Rarity rarity, int quantity, bool isPreview)
{
    // The 1 is shown nowhere: a preview is written as "+3", and Count just asks that something is
    // required.
    return Show(CardFace::OfSurprise(UI_ConstantSettings::RandomCapoIconAddress, "Card_RandomCapo_bKyaLe", rarity,
                                     quantity, 1, isPreview));
}

Task<> UI_InventoryItem::RefreshRandomWeapon(Rarity rarity, int quantity, bool isPreview)
{
    return Show(CardFace::OfSurprise(UI_ConstantSettings::randomWeaponIconAddress, "Card_RandomWeapon_1Pjkfv", rarity,
                                     quantity, 1, isPreview));
}

Task<> UI_InventoryItem::RefreshRandomPerk(Rarity rarity, int quantity, bool isPreview)
{
    return Show(CardFace::OfSurprise(UI_ConstantSettings::randomPerkIconAddress, "Card_RandomPerk_awnXaM", rarity,
                                     quantity, 1, isPreview));
}

void UI_InventoryItem::SetRarity(Rarity rarity)
{
    // Draws the look, the opacity and the name of the rarity again, without loading the icon anew.
    face.rarity = rarity;
    ShowRarity();
}

void UI_InventoryItem::SetFillAmount(int quantity, int requiredCardsToUpgrade, bool showRequiredAmount)
{
    face.Count(quantity, requiredCardsToUpgrade, showRequiredAmount);
    ShowCount();
}

void UI_InventoryItem::SetNewNotifier(bool isNew)
{
    face.isNew = isNew;
    Switch(newNotifier, isNew);
}

void UI_InventoryItem::SetLevel(int level)
{
    face.level = level;
    ShowLevel();
}

// Choosing

static Ref<UI_InventoryItem> previouslySelectedItem; // by a tap, in the whole game

void UI_InventoryItem::ToggleSelectedOverlay(bool value)
{
    Switch(selectedOverlay, value);
    if (Animator* animator = GetAnimator())
        animator->SetBool("Selected", value);
}

void UI_InventoryItem::ToggleDisabledOverlay(bool value)
{
    Switch(disabledOverlay, value);
}

void UI_InventoryItem::UI_ItemClicked()
{
    // The cover stops taps only on cards that are set up for it; on others it is just something to
    // see.
    if (blockInteractionOnDisabled && disabledOverlay && disabledOverlay->IsActive())
        return;
    // A face that fixes its mark keeps it through a tap, and the callbacks below still run.
    if (!face.isSelected)
    {
        // The card tapped before may show another face by now. If that one fixes its own mark, it
        // isn't touched.
        if (previouslySelectedItem && previouslySelectedItem != this && !previouslySelectedItem->face.isSelected)
            previouslySelectedItem->ToggleSelectedOverlay(false);
        previouslySelectedItem = this;
        ToggleSelectedOverlay(true);
    }
    // Each method that sets one of these three clears the other two, so a tap is answered once.
    // The mark is set before, so a callback that shows a new face has the last word.
    if (onSelect)
        onSelect();
    if (onSelectWithIndex)
        onSelectWithIndex(loadoutIndex);
    if (onSelectWithCardDetails)
        onSelectWithCardDetails(selectedDetails);
}

void UI_InventoryItem::UI_CloseClicked()
{
    onClose();
}

void UI_InventoryItem::SetCallbacks(Callback<void()> newOnSelect, Callback<void()> newOnClose)
{
    onSelect = std::move(newOnSelect);
    onSelectWithIndex = nullptr;
    onSelectWithCardDetails = nullptr;
    onClose = std::move(newOnClose);
}

void UI_InventoryItem::SetSelectionCallback(Callback<void(const CardRef&)> newOnSelect, CardRef cardDetails)
{
    // The callback for closing stays as it was, unlike in SetCallbacks.
    onSelect = nullptr;
    onSelectWithIndex = nullptr;
    onSelectWithCardDetails = std::move(newOnSelect);
    selectedDetails = std::move(cardDetails);
}

void UI_InventoryItem::SetSelectionCallback(Callback<void(int)> newOnSelect, int newLoadoutIndex)
{
    onSelect = nullptr;
    onSelectWithIndex = std::move(newOnSelect);
    onSelectWithCardDetails = nullptr;
    loadoutIndex = newLoadoutIndex;
}

// An animator that was switched off has forgotten it.
void UI_InventoryItem::OnEnable()
{
    SetLook(look);
}

void UI_InventoryItem::OnDisable()
{
    // A count that is cut off doesn't reach the Reset at its end, so the tween is put back here.
    if (fillingTween)
        fillingTween->Reset();
}
