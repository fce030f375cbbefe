/*
 * Shows the popups around cases: claiming or buying a case of people, the free case, a case's new
 * level, and the odds of all its levels. Claims and purchases go through CaseReveal. After an
 * equipment case is claimed, WhenClaimed compares levels and either lets the rewards fly or starts
 * the level-up popup, which leads on to the level info. The rewards are held back along that path
 * until the info popup is dismissed or the player leaves early.
 */
#include "game/store/panels/case_popups.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/sound/sound.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/framework/services/service.h"
#include "game/state/price_label.h"
#include "game/store/panels/case_chances.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/icon_settings.h"
#include "game/ui/widgets/ui_constant_settings.h"

Rarity CaseLevelGrade(int level)
{
    // Three levels share a grade: 1 to 3 give 0, 4 to 6 give 1, 7 to 9 give 2, and everything from
    // 10 on gives 3.
    return Rarity(std::clamp((level - 1) / 3, 0, 3));
}

std::string CaseLevelIcon(int level)
{
    // The icons count from 1, so level 5 with grade 1 has S_Icn_CaseLevel_02.
    return Format("S_Icn_CaseLevel_0{0}", int(CaseLevelGrade(level)) + 1);
}

// A case of people

DESCRIBE(PNL_ItemDetails)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(info, claimBtn, claimAllBtn, claimAllText, buy1Btn, buy10Btn, buy1CostTxt, buy10CostTxt);
    c.Operation("UI_Claim", &PNL_ItemDetails::UI_Claim);
    c.Operation("UI_Buy", &PNL_ItemDetails::UI_Buy);
}

void PNL_ItemDetails::ShowBriefcase(EBriefcaseType type)
{
    auto& panel = dynamic_cast<PNL_ItemDetails&>(GetPanelService().Show(UIPanelIds::ItemDetails, true));
    // The type is known only after Show, so the panel has to be refreshed here by hand.
    panel.type = type;
    panel.Refresh();
}

void PNL_ItemDetails::Refresh()
{
    info->Refresh(type);
    const int waiting = int(CaseReveal::Waiting(type).size());
    const BriefcaseRef briefcase = Shown();
    // A case can be missing, or have no small bundle to sell. Both hide the buy buttons.
    const bool isSold = briefcase && briefcase->SmallBundlePurchaseData.TotalBriefcaseRolls > 0;
    claimBtn->SetActive(waiting > 0);
    claimAllBtn->SetActive(waiting > 1);
    claimAllText->SetSubstituteStrings({ToText(waiting)});
    // Buying is offered only when no case of this type is waiting to be opened.
    buy1Btn->SetActive(waiting == 0 && isSold);
    buy10Btn->SetActive(waiting == 0 && isSold);
    // The briefcase may be null from here on, so the prices are not touched.
    if (!isSold)
        return;
    buy1CostTxt->Show(CurrencyTypes::Hard, briefcase->SmallBundlePurchaseData.PurchaseCost);
    buy10CostTxt->Show(CurrencyTypes::Hard, briefcase->LargeBundlePurchaseData.PurchaseCost);
}

// The popup is gone before the case lands, so that a second tap finds nothing to open.
void PNL_ItemDetails::UI_Claim(bool claimAll)
{
    // Asked again at the tap, since the list may have changed since Refresh. This copy also
    // outlasts the closing of the popup.
    CaseReveal::Briefcases waiting = CaseReveal::Waiting(type);
    if (!IsOpen() || waiting.empty())
        return;
    if (!claimAll)
        waiting.resize(1);
    UI_ClosePopup_Confirm();
    CaseReveal::OpenBriefcases(waiting);
}

void PNL_ItemDetails::UI_Buy(int quantity)
{
    const BriefcaseRef briefcase = Shown();
    if (!IsOpen() || !briefcase)
        return;
    // Any quantity other than that of the small bundle buys the large one.
    const bool isOne = quantity == briefcase->SmallBundlePurchaseData.TotalBriefcaseRolls;
    // If the purchase doesn't go through, the popup stays open.
    if (CaseReveal::Purchase(briefcase->BriefcaseType,
                             isOne ? briefcase->SmallBundlePurchaseData : briefcase->LargeBundlePurchaseData))
        UI_ClosePopup_Confirm();
}

// The free case

DESCRIBE(PNL_TimedAdProduct)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(info);
}

void PNL_TimedAdProduct::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    info->Refresh(EBriefcaseType::Silver);
}

// A new level

DESCRIBE(PNL_EquipmentCaseLevelUp)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(icon, levelIcon, levelText, rarityChanceText);
}

void PNL_EquipmentCaseLevelUp::ShowEquipmentLevelUp(const BriefcaseRef& briefcase)
{
    // If another kind of panel comes back, the cast gives null and no animation runs.
    if (auto* panel = dynamic_cast<PNL_EquipmentCaseLevelUp*>(&GetPanelService().Show(UIPanelIds::EquipmentLevelUp)))
        GetPanelService().Run(panel->RunLevelUpAnimation(briefcase));
}

Callback<void()> PNL_EquipmentCaseLevelUp::WhenClaimed(const BriefcaseRef& briefcase)
{
    // The level is noted when the callback is made, so WhenClaimed has to be called before the
    // case is opened. Made later, it would already hold the new level and no rise would be seen.
    return [briefcase, levelBefore = briefcase->Level()]
    {
        if (briefcase->Level() > levelBefore)
            ShowEquipmentLevelUp(briefcase);
        else
            CaseReveal::LetRewardsFly();
    };
}

// Writes red, green, blue and alpha as two hex digits each. A channel of 0.5 becomes 128 and is
// written as 80; values outside 0 to 1 are clamped first, which keeps the digit index in range.
static std::string ColorText(glm::vec4 color)
{
    const char* digits = "0123456789ABCDEF";
    std::string text;
    for (int channel = 0; channel < 4; ++channel)
    {
        const int value = int(std::round(std::clamp(color[channel], 0.0f, 1.0f) * 255));
        text += {digits[value / 16], digits[value % 16]};
    }
    return text;
}

// The briefcase is taken by value, so the coroutine holds its own reference while it waits.
Task<> PNL_EquipmentCaseLevelUp::RunLevelUpAnimation(BriefcaseRef briefcase)
{
    const int level = briefcase->Level();
    const auto& grade = Constants().rarities.at(size_t(CaseLevelGrade(level)));
    icon->SetPicture(briefcase->IconAddress);
    levelIcon->SetPicture(CaseLevelIcon(level));
    levelText->SetSubstituteStrings({ToText(level)});
    rarityChanceText->SetSubstituteStrings({ColorText(grade.pipColor), grade.locId});
    Sound::Play("CASE_Card_Legendary");
    // Closing the panel ends the wait early, and otherwise it ends 1.8 after it began.
    std::function<bool()> isOver = [this, end = Time::Now() + 1.8] { return !IsOpen() || Time::Now() >= end; };
    co_await WaitUntil(isOver);
    // The info popup won't follow in this case, so the rewards have to be released here.
    if (!IsOpen()) // he has gone elsewhere
        co_return CaseReveal::LetRewardsFly();
    UI_ClosePopup_Cancel();
    // The release of the rewards is passed on and happens when that popup is turned off.
    Popup_EquipmentCaseLevelInfo::ShowEquipmentLevelInfo(briefcase, &CaseReveal::LetRewardsFly);
}

// All levels

DESCRIBE(Popup_EquipmentCaseLevelInfo)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(equipmentCaseNameText, icon, rarityLevelIcon, levelText, levelProgressText, levelProgressSlider,
           levelingTextHeader, maxLevelContent, nextLevelContent, levelPreviewUpBtn, levelPreviewDownBtn,
           equipmentCaseItemChances);
    c.Operation("UI_NextLevel", &Popup_EquipmentCaseLevelInfo::UI_NextLevel);
    c.Operation("UI_PreviousLevel", &Popup_EquipmentCaseLevelInfo::UI_PreviousLevel);
}

void Popup_EquipmentCaseLevelInfo::ShowEquipmentLevelInfo(const BriefcaseRef& briefcase, Callback<void()> onDismissed)
{
    auto* popup = dynamic_cast<Popup_EquipmentCaseLevelInfo*>(&GetPanelService().Show(UIPanelIds::EquipmentLevelInfo));
    if (!popup)
        return;
    popup->briefcase = briefcase;
    popup->onDismissed = std::move(onDismissed);
    // The preview starts at the real level. Only previewLevel moves afterwards.
    popup->actualLevel = popup->previewLevel = briefcase->Level();
    popup->Refresh();
}

void Popup_EquipmentCaseLevelInfo::Refresh()
{
    const int levels = int(briefcase->PoolData.size());
    const auto [level, opened] = briefcase->CurrentLevel();
    // Judged by the real level, not by the previewed one: the progress bar stays put while the
    // player pages through the odds.
    const bool isLast = actualLevel >= levels;
    equipmentCaseNameText->Set(briefcase->NameLocId);
    icon->SetPicture(briefcase->IconAddress);
    rarityLevelIcon->SetPicture(CaseLevelIcon(previewLevel));
    levelText->SetSubstituteStrings({ToText(previewLevel)});
    // Only a popup with something to do on dismissal, as after a level-up, shows this header.
    levelingTextHeader->SetActive(bool(onDismissed));
    maxLevelContent->SetActive(isLast);
    nextLevelContent->SetActive(!isLast);
    // UnlockAmount is read only below the last level. There, 3 opened of 10 are shown as "3 / 10".
    levelProgressText->SetText(isLast ? "" : Format("{0} / {1}", opened, level->UnlockAmount));
    levelProgressSlider->SetFill(isLast ? 1 : float(opened) / float(level->UnlockAmount));
    // Paging down stops at the real level, and paging up stops at the last one.
    levelPreviewDownBtn->SetInteractable(previewLevel > actualLevel);
    levelPreviewUpBtn->SetInteractable(previewLevel < levels);

    // Levels count from 1 and PoolData from 0.
    const auto& chances = briefcase->PoolData[size_t(previewLevel - 1)].RarityChances_Obtained;
    for (size_t i = 0; i < equipmentCaseItemChances.size(); ++i)
    {
        // The position of a line is its rarity. Chances are stored as fractions, so 0.25 is passed
        // on as 25.
        equipmentCaseItemChances[i]->Refresh(Rarity(int(i)), chances[i] * 100);
        // Comes after Refresh, which blanks the old value. Level 1 has no level before it; for
        // level 3, the earlier odds are at index 1.
        if (onDismissed && previewLevel > 1)
            equipmentCaseItemChances[i]->ShowPrevious(
                briefcase->PoolData[size_t(previewLevel - 2)].RarityChances_Obtained[i] * 100);
    }
}

void Popup_EquipmentCaseLevelInfo::UI_NextLevel()
{
    // Wraps round, so the index stays valid: with 10 levels, 4 leads to 5 and 10 leads to 1.
    previewLevel = previewLevel % int(briefcase->PoolData.size()) + 1;
    Refresh();
}

void Popup_EquipmentCaseLevelInfo::UI_PreviousLevel()
{
    // The other way round, level 1 leads to the last.
    previewLevel = previewLevel > 1 ? previewLevel - 1 : int(briefcase->PoolData.size());
    Refresh();
}

// By its button, or because he has gone elsewhere.
void Popup_EquipmentCaseLevelInfo::OnTurnOff()
{
    if (onDismissed)
        std::exchange(onDismissed, {})();
}
