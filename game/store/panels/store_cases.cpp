/*
 * Fills the store's tiles for cases of people, the free case and cases of equipment, and carries
 * their presses to the services that open or sell them. The tiles hold no counts or prices of
 * their own: a refresh asks BriefcaseService, CaseReveal or FreeCase again and switches scene
 * objects to match. A tile of people redraws its buttons on Refresh but its badge on each update,
 * while the free case redraws whole on each update. An equipment tile redraws when it is enabled
 * and after a purchase, and may start a task that unlocks it before the player's eyes.
 */
#include "game/store/panels/store_cases.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/ads/btn_watch_ad.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/services/service.h"
#include "game/state/price_label.h"
#include "game/state/save_game_service.h"
#include "game/store/free_case.h"
#include "game/store/panels/case_chances.h"
#include "game/store/panels/case_popups.h"
#include "game/store/panels/pnl_store.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/icon_settings.h"
#include "game/ui/widgets/ui_constant_settings.h"

// Cases of people

DESCRIBE(UI_StoreBriefcaseItem)
{
    c.Extends<Component>();
    FIELDS(briefcaseType, info, openButton, buyButton, freeContent, priceText, badge, countText);
    c.Operation("UI_ShowDetails", &UI_StoreBriefcaseItem::UI_ShowDetails);
    c.Operation("UI_Open", &UI_StoreBriefcaseItem::UI_Open);
}

// Switches on exactly one of three faces: open while cases wait, free for Silver when none waits,
// buy otherwise. With 2 Gold cases waiting the open button shows, whatever the price. With none
// waiting and a price of 0 a Gold tile is hidden altogether. A type without a briefcase counts as
// price 0, so it is seen only while some wait, or if it is Silver.
void UI_StoreBriefcaseItem::Refresh()
{
    const int waiting = int(CaseReveal::Waiting(briefcaseType).size());
    const BriefcaseRef briefcase = BriefcaseService::TryGetBriefcase(BriefcaseService::MakeOf(briefcaseType));
    const int price = briefcase ? briefcase->SmallBundlePurchaseData.PurchaseCost : 0;
    const bool isFree = waiting == 0 && briefcaseType == EBriefcaseType::Silver; // they are nowhere to be bought
    GetObject().SetActive(waiting > 0 || price > 0 || isFree);
    info->Refresh(briefcaseType);
    openButton->SetActive(waiting > 0);
    buyButton->SetActive(waiting == 0 && !isFree);
    freeContent->SetActive(isFree);
    priceText->Show(CurrencyTypes::Hard, price);
    RefreshBadge();
}

// All that he can have here for nothing, as the tabs count it. The free one may fall due while he looks.
void UI_StoreBriefcaseItem::RefreshBadge()
{
    const bool isFreeDue = briefcaseType == EBriefcaseType::Silver && FreeCase::IsDue();
    // The bool adds 1 when it is true: 2 Silver cases waiting and the free one due make 3.
    const int count = int(CaseReveal::Waiting(briefcaseType).size()) + isFreeDue;
    badge->SetActive(count > 0);
    countText->SetText(ToText(count));
}

void UI_StoreBriefcaseItem::UI_ShowDetails()
{
    // The face that the last Refresh left decides, so the page that opens matches the tile he
    // pressed.
    if (freeContent->IsActive())
        Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::TimedAdProduct);
    else
        PNL_ItemDetails::ShowBriefcase(briefcaseType);
}

void UI_StoreBriefcaseItem::UI_Open()
{
    if (CaseReveal::IsCaseOpen())
        return; // the second press of a fast one
    CaseReveal::Briefcases waiting = CaseReveal::Waiting(briefcaseType);
    // Cuts only this local list down to one case. The min matters when none waits: resize(1) alone
    // would put an empty entry into the list.
    waiting.resize(std::min<size_t>(waiting.size(), 1));
    CaseReveal::OpenBriefcases(waiting);
}

SceneObject* UI_StoreBriefcaseItem::OpenButton() const
{
    // Asks for the waiting cases again instead of trusting the button's state, which may be older
    // than the last case won or opened.
    return CaseReveal::Waiting(briefcaseType).empty() ? nullptr : openButton.Get();
}

// The free one

DESCRIBE(UI_FreeBriefcase)
{
    c.Extends<Component>();
    FIELDS(freeButton, watchAdButton, timer, timerText);
    c.Operation("UI_OpenFreeCase", &UI_FreeBriefcase::UI_OpenFreeCase);
    c.Operation("UseDailyAdWatch", &UI_FreeBriefcase::UseDailyAdWatch);
}

// Exactly zero ticks means due. Until then the commercial and the timer stand in place of the free
// button, and since this runs on each update they change places without any event.
void UI_FreeBriefcase::Refresh()
{
    const TimeSpan left = FreeCase::TimeLeft();
    const bool isDue = left.ticks == 0;
    freeButton->SetActive(isDue);
    watchAdButton->SetActive(!isDue);
    timer->SetActive(!isDue);
    // The time left is read as a time of day counted from midnight, so 2 hours and 5 minutes show
    // as 02:05:00. That form suits spans shorter than a day.
    timerText->SetSubstituteStrings({ToText(DateTime{left.ticks}, "HH:mm:ss")});
}

void UI_FreeBriefcase::UI_OpenFreeCase()
{
    Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::TimedAdProduct); // its page, if he is there
    FreeCase::Open();
}

void UI_FreeBriefcase::UseDailyAdWatch()
{
    FreeCase::OpenForCommercial();
}

// Cases of equipment

DESCRIBE(UI_EquipmentCase)
{
    c.Extends<Component>();
    FIELDS(type, lockedContent, unlockedContent, freshUnlockContent, ftueButtons, unlockAnimator, unlockCityText,
           caseIcon, headerLocText, levelText, levelProgressText, levelProgressSlider, rarityLevelIcon,
           smallCaseTotalRollsText, smallCaseCostText, largeCaseTotalRollsText, largeCaseCostText, freeText,
           largeButton, watchAdButton, adWatchTotalRollsTexts);
    c.Operation("UI_Purchase_SmallCase", &UI_EquipmentCase::UI_Purchase_SmallCase);
    c.Operation("UI_Purchase_LargeCase", &UI_EquipmentCase::UI_Purchase_LargeCase);
    c.Operation("UI_Purchase_AdWatch", &UI_EquipmentCase::UI_Purchase_AdWatch);
    c.Operation("UI_ShowEquipmentInfo", &UI_EquipmentCase::UI_ShowEquipmentInfo);
}

// The one way into the three partial refreshes. The null test here covers them: progress and
// prices use the briefcase without testing it again, and so do the purchase methods, whose buttons
// go away with the hidden tile.
void UI_EquipmentCase::RefreshAll()
{
    const BriefcaseRef briefcase = BriefcaseService::TryGetBriefcase(type);
    GetObject().SetActive(briefcase != nullptr);
    if (!briefcase)
        return;
    caseIcon->SetPicture(briefcase->IconAddress);
    headerLocText->Set(briefcase->NameLocId);
    unlockCityText->SetSubstituteStrings({ToText(BriefcaseService::CityThatSells(type))});
    RefreshLockState();
    RefreshProgress();
    RefreshPrices();
}

// Met requirements and being unlocked are two different things here. A case whose requirements are
// met but which still counts as locked is drawn dark and locked, until the animation has had its
// turn.
void UI_EquipmentCase::RefreshLockState()
{
    const bool isUnlocked = BriefcaseService::IsUnlocked(type);
    const bool isSold = BriefcaseService::AreUnlockRequirementsMet(type);
    for (const auto& content : lockedContent)
        content->SetActive(!isUnlocked);
    for (const auto& content : unlockedContent)
        content->SetActive(isUnlocked);
    caseIcon->color = isUnlocked ? glm::vec4(1) : glm::vec4(0.35f, 0.35f, 0.45f, 1);
    // RefreshAll may come again during the animation's delay, and the animation calls it itself at
    // its end. The test of the running task keeps either from starting a second one.
    if (!isSold || isUnlocked || !IsRunning() || !unlocking.IsDone())
        return;
    unlocking = RunUnlockAnimation();
    Run(unlocking);
}

// The first time that it is seen since its city
Task<> UI_EquipmentCase::RunUnlockAnimation()
{
    co_await Delay(0.5);
    // Adds this type's bit and keeps those of the other cases. It is saved before the animation
    // plays, so the mark stands even if the game is closed halfway.
    SaveGameService::SaveData().EquipmentCasesSeenUnlocked =
        SaveGameService::SaveData().EquipmentCasesSeenUnlocked | type;
    SaveGameService::SaveGame();
    Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_Store>().TurnToBriefcase(type);
    unlockAnimator->Play();
    // Redraws the tile now that the mark is set. The task isn't done yet at this point, so
    // RefreshLockState can't start it over.
    RefreshAll();
}

void UI_EquipmentCase::RefreshProgress()
{
    const BriefcaseRef briefcase = BriefcaseService::TryGetBriefcase(type);
    const auto [level, opened] = briefcase->CurrentLevel();
    // Compares addresses, so CurrentLevel has to point into this same PoolData, and the list must
    // not be empty.
    const bool isLast = level == &briefcase->PoolData.back();
    levelText->SetSubstituteStrings({ToText(level->Level)});
    levelProgressText->Set(isLast ? LocStruct("MaxLevel")
                                  : LocSubstring(Format("{0} / {1}", opened, level->UnlockAmount)));
    // With 3 opened of an UnlockAmount of 12 the text reads "3 / 12" and the bar fills to 0.25.
    // The last level shows a full bar and never divides by its UnlockAmount.
    levelProgressSlider->SetFill(isLast ? 1 : float(opened) / float(level->UnlockAmount));
    rarityLevelIcon->SetPicture(CaseLevelIcon(level->Level));
}

// Until the first purchase the large pack is the only offer: its price shows as 0, its count moves
// to the free text, the commercial is hidden and the other buttons don't react. Afterwards all of
// them return with their real prices.
void UI_EquipmentCase::RefreshPrices()
{
    const BriefcaseRef briefcase = BriefcaseService::TryGetBriefcase(type);
    const bool isFirst = BriefcaseService::IsFirstPurchase(type);
    for (const auto& button : ftueButtons)
        button->SetInteractable(!isFirst);
    for (const auto& content : freshUnlockContent)
        content->SetActive(isFirst && BriefcaseService::IsUnlocked(type));
    const auto [adName, placement] = BriefcaseService::SponsorOf(type);
    // The callback is handed over again on each refresh, together with the names for this type,
    // and leads into the same Purchase as the two paid packs.
    watchAdButton->Init(adName, placement, {this, &UI_EquipmentCase::UI_Purchase_AdWatch});
    watchAdButton->GetObject().SetActive(!isFirst);
    for (const auto& text : adWatchTotalRollsTexts)
        text->SetSubstituteStrings({ToText(briefcase->AdWatchPurchaseData.TotalBriefcaseRolls)});
    smallCaseTotalRollsText->SetSubstituteStrings({ToText(briefcase->SmallBundlePurchaseData.TotalBriefcaseRolls)});
    const std::string largeCount = ToText(briefcase->LargeBundlePurchaseData.TotalBriefcaseRolls);
    largeCaseTotalRollsText->Set({"Case_ForMore", {largeCount}});
    largeCaseTotalRollsText->GetObject().SetActive(!isFirst);
    freeText->SetSubstituteStrings({largeCount});
    smallCaseCostText->Show(CurrencyTypes::Mansion, briefcase->SmallBundlePurchaseData.PurchaseCost);
    largeCaseCostText->Show(CurrencyTypes::Mansion, isFirst ? 0 : briefcase->LargeBundlePurchaseData.PurchaseCost);
}

void UI_EquipmentCase::Purchase(const BriefcasePurchaseData& pack)
{
    const BriefcaseRef briefcase = BriefcaseService::TryGetBriefcase(type);
    // A purchase can change the level, the count and whether it was the first, so the whole tile
    // is redrawn. When it returns false nothing is redrawn.
    if (CaseReveal::Purchase(type, pack, PNL_EquipmentCaseLevelUp::WhenClaimed(briefcase)))
        RefreshAll();
}

void UI_EquipmentCase::UI_Purchase_SmallCase()
{
    Purchase(BriefcaseService::TryGetBriefcase(type)->SmallBundlePurchaseData);
}

void UI_EquipmentCase::UI_Purchase_LargeCase()
{
    Purchase(BriefcaseService::TryGetBriefcase(type)->LargeBundlePurchaseData);
}

void UI_EquipmentCase::UI_Purchase_AdWatch()
{
    Purchase(BriefcaseService::TryGetBriefcase(type)->AdWatchPurchaseData);
}

void UI_EquipmentCase::UI_ShowEquipmentInfo()
{
    Popup_EquipmentCaseLevelInfo::ShowEquipmentLevelInfo(BriefcaseService::TryGetBriefcase(type));
}
