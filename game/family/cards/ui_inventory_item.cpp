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
#include "game/family/rewards/reward_cards.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/state/currency_kind.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/icon_settings.h"
#include "game/ui/widgets/ui_constant_settings.h"

#include <algorithm>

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

static void Show(const Ref<SceneObject>& part, bool isShown)
{
    if (part)
        part->SetActive(isShown);
}

static void Show(const Ref<CanvasGroup>& part, bool isShown)
{
    if (part)
        part->SetActive(isShown);
}

template <class Widget>
static void ShowObject(const Ref<Widget>& part, bool isShown)
{
    if (part)
        part->GetObject().SetActive(isShown);
}

static void Write(const Ref<Label>& label, const std::string& text)
{
    if (label)
        label->SetText(text);
}

// What all refreshes have in common

// A card may have shown anything else before.
void UI_InventoryItem::BeginRefresh(Content content)
{
    ClearEvents();
    StopTasks();
    isOwned = true;
    if (std::exchange(isSelectionTold, false))
        ToggleSelectedOverlay(false);
    const bool isPerson = content == Content::Person;
    Show(starsParent, isPerson);
    Show(healthObj, isPerson && !RemoteConfigService::City_Shootouts_Reset_Health());
    ShowObject(rarityTxt, !isPerson);
    for (const Ref<SceneObject>& mark : {levelUpgradeNotifier, rankUpgradeNotifier, newNotifier, tooltipNotifier,
                                         arrestedOverlay, workingOverlay, meetingOverlay})
        Show(mark, false);
    for (const Ref<CanvasGroup>& cover : {unavailableOverlay, incompatibleOverlay, injuredOverlay})
        Show(cover, false);
    ShowObject(ownerCapoItem, false);
    for (const Ref<UI_IconElement>& icon : idleCitySkillIcons)
        ShowObject(icon, false);
    ShowObject(loyaltyImg, false);
    SetMainStat(Capo::Stats::None);
    SetFillAmount(0, 0, true);
    ShowCollectable(0, 0);
}

void UI_InventoryItem::ClearEvents()
{
    if (shownCapo)
        shownCapo->OnHealthUpdated.Remove(this, &UI_InventoryItem::SetHealth);
    shownCapo = nullptr;
    shownDetails = nullptr;
}

void UI_InventoryItem::ShowTitle(const LocSubstring& name, bool isCard)
{
    if (nameTxt)
        nameTxt->Set(isCard ? LocStruct("Card_Title_A0ieg", {name}) : name);
}

void UI_InventoryItem::ShowLevel(int level, Rarity newRarity)
{
    SetRarity(newRarity);
    Show(levelObj, level >= 1);
    Write(levelTxt, level < 1 ? "" : ToText(level));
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

// What the player doesn't own looks plain, however rare it is.
void UI_InventoryItem::SetRarity(Rarity newRarity)
{
    rarity = newRarity;
    SetLook(isOwned ? int(rarity) + 1 : 1);
    if (iconImage)
        iconImage->color.a = isOwned ? 1 : 0.35f;
    if (rarityTxt)
        rarityTxt->Set(Constants().rarities.at(size_t(rarity)).locId);
}

void UI_InventoryItem::SetGreyscale(bool active)
{
    UI_IconElement::SetGreyscale(active);
    SetRarity(rarity);
    if (active)
        SetLook(1);
}

void UI_InventoryItem::SetFillAmount(int quantity, int requiredCardsToUpgrade, bool showRequiredAmount)
{
    ShowObject(quantityTxt, requiredCardsToUpgrade > 0);
    Write(quantityTxt, showRequiredAmount ? Format("{0} / {1}", quantity, requiredCardsToUpgrade)
                                          : "+" + UvUtils::AbbreviatedString(quantity));
    const bool hasBar = requiredCardsToUpgrade > 0 && showRequiredAmount;
    Show(fillBarObj, hasBar);
    if (!fillBar || !hasBar)
        return;
    fillBar->SetFill(float(quantity) / float(requiredCardsToUpgrade));
    fillBar->color = quantity >= requiredCardsToUpgrade ? enoughColor : notEnoughColor;
}

// Whoever is chosen for a place leaves the list.
void UI_InventoryItem::SetAvailability(bool isBusy, bool isTooWeak)
{
    TellSelection(false);
    Show(unavailableOverlay, isBusy);
    Show(incompatibleOverlay, !isBusy && isTooWeak);
}

void UI_InventoryItem::SetNewNotifier(bool isNew)
{
    Show(newNotifier, isNew);
}

// Things

Task<> UI_InventoryItem::Refresh(const InventoryItemRefreshDetails& details)
{
    if (!details.cardDetails)
        return WhenAll(std::vector<Task<>>());
    BeginRefresh(Content::Thing);
    shownDetails = details.cardDetails;
    isOwned = details.isOwned;
    const auto* capo = dynamic_cast<const Capo*>(shownDetails.get());
    ShowTitle(NameOf(*shownDetails), details.isCard);
    ShowLevel(details.level, shownDetails->CardRarity());
    SetFillAmount(details.quantity, details.requiredCardsToUpgrade, details.showRequiredAmount);
    if (capo) // his own cards, and those for his next star
    {
        SetFillAmount(InventoryService::GetCardCount<CharacterData>(capo->characterDataId),
                      capo->CurrentUpgradeCardsRequired(), true);
        ShowStars(*capo);
        ShowObject(rarityTxt, false); // it would lie under the stars
    }
    Show(levelUpgradeNotifier, details.canLevelUp);
    SetNewNotifier(details.isNew);
    Show(tooltipNotifier, !isOwned);
    ShowCollectable(details.collectableOwned, details.collectableCost);

    std::vector<Task<>> loading;
    loading.push_back(LoadIcon(shownDetails->IconAddress(), rarity));
    ShowObject(ownerCapoItem, details.ownerCapo != nullptr);
    if (ownerCapoItem && details.ownerCapo)
        loading.push_back(ownerCapoItem->Refresh(details.ownerCapo));
    return WhenAll(std::move(loading));
}

Task<> UI_InventoryItem::Refresh(const CardRef& cardDetails, int newLevel, int requiredLevel, bool isBusy)
{
    Task<> loading = Refresh(
        InventoryItemRefreshDetails{.cardDetails = cardDetails, .level = newLevel, .requiredCardsToUpgrade = 0});
    SetAvailability(isBusy, newLevel < requiredLevel);
    return loading;
}

// The cards that the player has of what he lacks

void UI_InventoryItem::ShowCollectable(int owned, int cost)
{
    collectableOwned = owned;
    collectableCost = cost;
    Show(collectableParent, cost > 1);
    Write(collectableOwnedText, ToText(owned));
    Write(collectableCostText, ToText(cost));
    if (!collectableSlider)
        return;
    collectableSlider->color = Constants().rarities.at(size_t(rarity)).pipColor;
    collectableSlider->SetFill(cost < 1 ? 1 : float(owned) / float(cost));
}

void UI_InventoryItem::PlayFill(double amount)
{
    StopTasks();
    if (amount > 0 && amount <= collectableOwned && collectableCost > 0 && IsRunning())
        Run(CountUp(int(amount)));
}

Task<> UI_InventoryItem::CountUp(int cards)
{
    if (fillingTween)
        fillingTween->Play();
    const float duration = fillTimePerCard * float(cards);
    for (float passed = 0; passed < duration; passed += Time::Delta())
    {
        const float shown = float(collectableOwned) - float(cards) * (1 - passed / duration);
        Write(collectableOwnedText, ToText(int(shown)));
        if (collectableSlider)
            collectableSlider->SetFill(shown / float(collectableCost));
        co_await NextFrame();
    }
    ShowCollectable(collectableOwned, collectableCost);
    if (fillingTween)
        fillingTween->Reset();
}

// People

Task<> UI_InventoryItem::ShowPerson(const CharacterData& character, int newLevel)
{
    ShowTitle(character.CharacterName());
    ShowLevel(newLevel, character.rarity);
    SetMainStat(character.unitClass);
    std::vector<Task<>> loading;
    loading.push_back(LoadIcon(character.iconAddress, character.rarity));
    for (size_t i = 0; i < std::min(idleCitySkillIcons.size(), character.idleCitySkillIds.size()); ++i)
        if (auto skill = IdlePassiveCitySkillsService::TryGetSkill(character.idleCitySkillIds[i]))
        {
            ShowObject(idleCitySkillIcons[i], true);
            loading.push_back(
                idleCitySkillIcons[i]->LoadIcon(skill->IconAddress, skill->Rarity, IconDisplayType::IdleCitySkill));
        }
    return WhenAll(std::move(loading));
}

Task<> UI_InventoryItem::Refresh(const CapoRef& capo, const CapoTest& isSelected, const CapoTest& isDisabled,
                                 bool incrementLevel)
{
    BeginRefresh(Content::Person);
    if (!capo)
    {
        Show(starsParent, false);
        Show(healthObj, false);
        ShowTitle("");
        ShowLevel(0, Rarity::Common);
        return LoadIcon("");
    }
    shownCapo = capo;
    shownDetails = capo;
    capo->OnHealthUpdated.Add(this, &UI_InventoryItem::SetHealth);

    std::vector<Task<>> loading;
    loading.push_back(ShowPerson(capo->GetCharacterData(), capo->Level + (incrementLevel ? 1 : 0)));
    ShowTitle(NameOf(*capo));
    SetHealth(float(capo->GetCurrentHealthNormalised()));
    ShowStars(*capo);
    ShowObject(loyaltyImg, true);
    if (loyaltyImg)
        loyaltyImg->SetPicture(Constants().loyaltyIcons.at(size_t(capo->CurrentLoyalty())));

    if (isSelected)
        TellSelection(isSelected(*capo));
    if (isDisabled)
        ToggleDisabledOverlay(isDisabled(*capo));
    Show(arrestedOverlay, capo->Job == Capo::JobType::Jail);
    // Beside his level and his class there is room for one mark: what the player can do for him, or where he is.
    const bool isWorking = capo->AssignedBuildingGUID.has_value();
    Show(rankUpgradeNotifier, capo->CanRankUp());
    Show(workingOverlay, !capo->CanRankUp() && isWorking);
    Show(meetingOverlay, !capo->CanRankUp() && !isWorking && capo->assignedMansionRoom);
    return WhenAll(std::move(loading));
}

Task<> UI_InventoryItem::Refresh(const CapoRef& capo, int requiredLevel, bool isBusy)
{
    Task<> loading = Refresh(capo);
    SetAvailability(isBusy, capo && capo->Level < requiredLevel);
    return loading;
}

Task<> UI_InventoryItem::Refresh(const CharacterData& character, const CharacterTest& isSelected,
                                 const CharacterTest& isDisabled, const CharacterTest& isOwnedTest)
{
    BeginRefresh(Content::Person);
    Show(starsParent, false);
    Show(healthObj, false);
    isOwned = isOwnedTest ? isOwnedTest(character) : InventoryService::IsItemCrafted(character);
    Task<> loading = ShowPerson(character, -1);
    if (isSelected)
        TellSelection(isSelected(character));
    if (isDisabled)
        ToggleDisabledOverlay(isDisabled(character));
    const CapoSettings::CapoRarity* settings =
        Service::Get<CapoService>().Settings().GetSettingsForRarity(character.rarity);
    ShowCollectable(InventoryService::GetCardCount<CharacterData>(character.id), settings ? settings->craftingCost : 0);
    return loading;
}

void UI_InventoryItem::ShowStars(const Capo& capo)
{
    Show(starsParent, true);
    if (stars)
        stars->SetFill(float(capo.rankIndex + 1) / 5);
}

void UI_InventoryItem::SetMainStat(Capo::Stats stat)
{
    ShowObject(mainStatIcon, stat != Capo::Stats::None);
    if (mainStatIcon && stat != Capo::Stats::None)
        mainStatIcon->SetPicture(Service::Get<CapoService>().Settings().GetStatSettings(stat).StatIcon);
}

void UI_InventoryItem::SetHealth(float health)
{
    if (!showsWounds || RemoteConfigService::City_Shootouts_Reset_Health())
        health = 1;
    if (healthFillImg)
    {
        healthFillImg->SetFill(health);
        healthFillImg->color = Constants().healthGradient.Evaluate(health);
    }
    Show(injuredOverlay, true);
    if (injuredOverlay)
        injuredOverlay->alpha = injuredOverlayCurve.Evaluate(health);
    if (powerLevelTxt && shownCapo)
        powerLevelTxt->SetText(UvUtils::AbbreviatedString(PowerLevelService::GetCapoPowerLevel(*shownCapo)));
}

// Money, cases, tokens and surprises

Task<> UI_InventoryItem::Refresh(double currencyValue, CurrencyTypes currencyType)
{
    BeginRefresh(Content::Thing);
    const CurrencyKind& kind = CurrencyKind::Of(currencyType);
    const std::string amount = UvUtils::AbbreviatedString(currencyValue);
    if (showCurrencyAmountInTitle)
        ShowTitle({amount + "\n[0]", {LocID(kind.name)}});
    else
        ShowTitle(LocID(kind.name));
    ShowLevel(0, Rarity::Common);
    ShowObject(rarityTxt, false);
    ShowObject(quantityTxt, true);
    Write(quantityTxt, "+" + amount);
    return LoadIcon(currencyType == CurrencyTypes::Soft ? Constants().GetSoftCurrencyBundleIconAddress(currencyValue)
                                                        : kind.picture,
                    kind.rarity);
}

Task<> UI_InventoryItem::Refresh(EBriefcaseType type, int quantity)
{
    BeginRefresh(Content::Thing);
    ShowTitle(Service::Get<RewardService>().GetBriefcaseSettings(type).nameLocId);
    ShowLevel(0, Rarity(int(type)));
    ShowObject(rarityTxt, false);
    ShowObject(quantityTxt, true);
    Write(quantityTxt, Format("+{0}", quantity));
    return LoadIcon(Icons().GetBriefcase(type), rarity);
}

Task<> UI_InventoryItem::RefreshCapoUpgradeCard(Rarity newRarity)
{
    BeginRefresh(Content::Thing);
    ShowTitle(LocID("CapoToken"));
    ShowLevel(0, newRarity);
    return LoadIcon(Constants().GetCapoTokenIconAddress(rarity), rarity);
}

Task<> UI_InventoryItem::RefreshRandom(const char* icon, LocID title, Rarity newRarity, int quantity, int required,
                                       bool isPreview)
{
    BeginRefresh(Content::Thing);
    const std::string count = isPreview ? " " : ToText(quantity);
    if (nameTxt)
        nameTxt->Set({title, {count, Constants().rarities.at(size_t(newRarity)).locId}});
    ShowLevel(quantity, newRarity);
    ShowObject(rarityTxt, false); // it is in the title
    if (isPreview)
        SetFillAmount(quantity, required, false);
    return LoadIcon(AppendSubstringToString(icon, {ToText(int(rarity) + 1), ToText(rarity)}), rarity);
}

Task<> UI_InventoryItem::RefreshRandomToken(Rarity newRarity, int quantity, int requiredCardsToUpgrade, bool isPreview)
{
    return RefreshRandom(UI_ConstantSettings::RandomTokenIconAddress, "Card_CapoTokens_1urOsCE", newRarity, quantity,
                         requiredCardsToUpgrade, isPreview);
}

Task<> UI_InventoryItem::RefreshRandomCapo(Rarity newRarity, int quantity, bool isPreview)
{
    return RefreshRandom(UI_ConstantSettings::RandomCapoIconAddress, "Card_RandomCapo_bKyaLe", newRarity, quantity, 1,
                         isPreview);
}

Task<> UI_InventoryItem::RefreshRandomWeapon(Rarity newRarity, int quantity, bool isPreview)
{
    return RefreshRandom(UI_ConstantSettings::randomWeaponIconAddress, "Card_RandomWeapon_1Pjkfv", newRarity, quantity,
                         1, isPreview);
}

Task<> UI_InventoryItem::RefreshRandomPerk(Rarity newRarity, int quantity, bool isPreview)
{
    return RefreshRandom(UI_ConstantSettings::randomPerkIconAddress, "Card_RandomPerk_awnXaM", newRarity, quantity, 1,
                         isPreview);
}

// Choosing

static Ref<UI_InventoryItem> previouslySelectedItem; // by a tap, in the whole game

void UI_InventoryItem::ToggleSelectedOverlay(bool value)
{
    Show(selectedOverlay, value);
    if (Animator* animator = GetAnimator())
        animator->SetBool("Selected", value);
}

void UI_InventoryItem::TellSelection(bool isSelected)
{
    isSelectionTold = true;
    ToggleSelectedOverlay(isSelected);
}

void UI_InventoryItem::ToggleDisabledOverlay(bool value)
{
    Show(disabledOverlay, value);
}

void UI_InventoryItem::UI_ItemClicked()
{
    if (blockInteractionOnDisabled && disabledOverlay && disabledOverlay->IsActive())
        return;
    if (!isSelectionTold)
    {
        if (previouslySelectedItem && previouslySelectedItem != this && !previouslySelectedItem->isSelectionTold)
            previouslySelectedItem->ToggleSelectedOverlay(false);
        previouslySelectedItem = this;
        ToggleSelectedOverlay(true);
    }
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
    if (fillingTween)
        fillingTween->Reset();
}
