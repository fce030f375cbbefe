/*
 * Runs the panel of the selected business: its income, purchase, upgrades, capos and car.
 * ShowSelected takes the selection from the city scene, and Refresh draws it. Taps go to
 * CityOverviewService, and most are followed by a redraw; OnUpdate watches income and balance for
 * changes from elsewhere and repeats the upgrade while its button is held. Each redraw of an owned
 * building also compares the payout with the one seen last and shows the difference. The drawing
 * methods expect selectedBuilding to be set, so their callers test it first.
 */
#include "game/city/panels/pnl_building_select.h"

#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/draw/particle_effect.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "engine/sound/sound.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/city/city_events.h"
#include "game/city/city_missions.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/garage_service.h"
#include "game/city/panels/capo_element.h"
#include "game/city/panels/pnl_vehicle_select.h"
#include "game/city/picker/pnl_capo_select.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/state/currency_service.h"
#include "game/state/price_label.h"
#include "game/state/save_game_service.h"
#include "game/ui/lessons.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/duration_text.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/ui_constant_settings.h"
#include "game/ui/widgets/ui_icon_element.h"

#include <algorithm>
#include <cmath>

DESCRIBE(PNL_BuildingSelect)
{
    using T = PNL_BuildingSelect;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.City");
    FIELDS(window, purchaseHeight, buildingNameText, buildingIcon, buildingCategoryIcon, statIcon, incomeText,
           upgradedIncomeText, upgradedIncomeArrow, payoutIntervalText, unownedContent, ownedContent, purchaseCostText,
           purchaseButton, levelText, levelFillBar_Current, levelFillBar_Preview, upgradeCostText, upgradeLevelsText,
           upgradeButton, singleUpgradeContent, maxUpgradeContent, payoutDifference, payoutTextColor_Up, upgradePfx,
           milestoneAnimator, increasedIncomeText, reducedTimeText, reducedCostText, automationText,
           automationTextColor_On, automationTextColor_Off, capoLevelText, automationInfoContent, automationInfoText,
           capoElements, vehicleContent, vehicleIcon, vehicleBoostText);
    c.Operation("UI_PurchaseBuildingClicked", &T::UI_PurchaseBuildingClicked);
    c.Operation("UI_UpgradeBuildingClicked", &T::UI_UpgradeBuildingClicked);
    c.Operation("SetUpgradeButtonHeldDown", &T::SetUpgradeButtonHeldDown);
    c.Operation("UI_ToggleUpgradeType", &T::UI_ToggleUpgradeType);
    c.Operation("UI_ShowCapoSelectClicked", &T::UI_ShowCapoSelectClicked);
    c.Operation("UI_UnassignCapo", &T::UI_UnassignCapo);
    c.Operation("UI_ToggleAutomationInfo", &T::UI_ToggleAutomationInfo);
    c.Operation("UI_ShowVehicle", &T::UI_ShowVehicle);
    c.Operation("UI_CloseClicked", &T::UI_CloseClicked);
}

void PNL_BuildingSelect::OnInit()
{
    // Measured before Refresh has ever resized the window; later it might be the lower purchase
    // height.
    fullHeight = window->Place().size.y;
    // From here he reaches his people and cars, and improves them.
    auto refresh = [this]
    {
        // A closed panel needs no redraw, since ShowSelected draws it anew when it is shown.
        if (IsOpen())
            OnAboveClosed();
    };
    EventManager::Listen("CapoUpgraded", {this, refresh});
    EventManager::Listen<Au_UpgradeVehicle>({this, refresh});
    EventManager::Listen("ftue_building_max_upgrade", {this, [this] { FtueSetMaxUpgrade(); }});
    // The slot is looked up when the event comes, because who stands where changes with each
    // RefreshCapos.
    auto onWorker = [this] { ILessons::Answer(FindTino(), EPointerPosition::Left); };
    EventManager::Listen("ftue_worker", {this, onWorker});
}

void PNL_BuildingSelect::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    ShowSelected();
}

// Called when the panel is shown, and directly by the city's state machine when the selection
// changes while the panel is up.
void PNL_BuildingSelect::ShowSelected()
{
    // A button still held for the last building must not go on buying for the new one.
    SetUpgradeButtonHeldDown(false);
    CityOverviewScene* scene = CityOverviewService::CityScene();
    const Ref<CityBuilding_Block> before = selectedBuilding;
    // Null without a scene, without a selection, or when the selected building is of another kind;
    // the panel then keeps its old contents.
    selectedBuilding = scene ? dynamic_cast<CityBuilding_Block*>(scene->SelectedBuilding()) : nullptr;
    payoutDifference->GetObject().SetActive(false);
    upgradePfx->Clear();
    automationInfoContent->SetActive(false);
    if (selectedBuilding)
    {
        // A new building only sets the point of comparison, or the gap between two houses would
        // appear as a gain. For the same building the old values stay, so Refresh shows what has
        // changed since.
        if (selectedBuilding != before)
        {
            NoteWhatIsSeen();
            payoutBeforeChanges = seenPayout;
        }
        Refresh();
    }
    EventManager::FireGuarded("OnChoiceChanged", this);
}

void PNL_BuildingSelect::OnHidden()
{
    SetUpgradeButtonHeldDown(false);
}

// He may have sent somebody by the sign above the house, or given his people a star or a gift.
void PNL_BuildingSelect::OnAboveClosed()
{
    if (selectedBuilding)
        Refresh();
}

// What is shown

void PNL_BuildingSelect::Refresh()
{
    const BuildingMetadata& row = selectedBuilding->Metadata();
    buildingNameText->Set(row.NameLocId);
    buildingIcon->SetIconDirectly(row.BuildingTypeIconAddress);
    buildingCategoryIcon->SetIconDirectly(row.BuildingCategoryIconAddress);
    // The stat serves as an index into the attribute list, so both must keep the same order; at()
    // throws when it lies beyond the end.
    statIcon->SetPicture(Constants().attributes.at(size_t(row.TargetStats)).icon);
    window->SetSize({window->Place().size.x, selectedBuilding->IsOwned() ? fullHeight : purchaseHeight});
    unownedContent->SetActive(!selectedBuilding->IsOwned());
    ownedContent->SetActive(selectedBuilding->IsOwned());
    // Has to come before the return below, because it also fills in the price and button for a
    // building that isn't owned.
    RefreshUpgradeValues();
    if (!selectedBuilding->IsOwned())
        return;
    RefreshCapos();
    RefreshVehicle();
    // Under another panel the change would go unseen. Nothing is noted then, so the difference is
    // still there for the Refresh in OnAboveClosed.
    if (!Doorman::IsCovered(GetObject()))
        ShowWhatHasChanged();
}

double PNL_BuildingSelect::Income() const
{
    // Level 0 counts as 1, so a building not bought yet shows what it will bring in at first.
    return Service::Get<CityOverviewService>().GetPayoutPerInterval(selectedBuilding->Metadata(),
                                                                    std::max(1, selectedBuilding->Level()));
}

double PNL_BuildingSelect::UnboostedPayout() const
{
    // ShowWhatHasChanged compares this payout rather than Income(), so that a boost starting or
    // ending isn't announced as a change.
    return Service::Get<CityOverviewService>().GetUnboostedPayout(selectedBuilding->Metadata(),
                                                                  std::max(1, selectedBuilding->Level()));
}

int PNL_BuildingSelect::WantedLevels() const
{
    // Only what is wished for; the money may suffice for fewer levels, which UpgradeCost and
    // BuyUpgrade settle.
    return SaveGameService::SaveData().IsUpgradingSingle ? 1 : selectedBuilding->LevelsToMilestone();
}

CityEconomy::Upgrade PNL_BuildingSelect::UpgradeCost() const
{
    const BuildingMetadata& row = selectedBuilding->Metadata();
    const int level = selectedBuilding->Level();
    CityEconomy::Upgrade upgrade = Service::Get<CityOverviewService>().GetAffordableUpgrade(row, level, WantedLevels());
    // Not even one level can be paid. The price of the next one is shown all the same, while
    // Levels stays 0 for the callers to see.
    if (upgrade.Levels == 0)
        upgrade.Cost = Service::Get<CityOverviewService>().GetUpgradeCost(row, level);
    return upgrade;
}

void PNL_BuildingSelect::RefreshUpgradeValues()
{
    const BuildingMetadata& row = selectedBuilding->Metadata();
    // OnUpdate compares with these two. Left unset, they would make it redraw at every update.
    shownBalance = Service::Get<CurrencyService>().GetCurrency(CurrencyTypes::Soft);
    shownIncome = Income();
    incomeText->SetText(UvUtils::AbbreviatedString(shownIncome));
    payoutIntervalText->Set(IntervalText(selectedBuilding->PayoutInterval()));
    const BuildingSkillEffects skills = CityOverviewService::GetSkillEffects(row);
    // Factors that change nothing leave their text empty. An interval factor of 0.8 shows 20
    // percent off, an income factor of 1.5 shows "×1.5".
    increasedIncomeText->SetText(skills.income > 1 ? "×" + ToText(skills.income, "0.0#") : "");
    reducedTimeText->SetText(skills.interval < 1 ? "-" + ToText(1 - skills.interval, "P0") : "");
    reducedCostText->SetText(skills.price < 1 ? "-" + ToText(1 - skills.price, "P0") : "");
    if (!selectedBuilding->IsOwned())
    {
        upgradedIncomeText->GetObject().SetActive(false);
        upgradedIncomeArrow->SetActive(false);
        return RefreshCanAfford(Service::Get<CityOverviewService>().GetUnlockCost(row), *purchaseCostText,
                                *purchaseButton);
    }

    const int level = selectedBuilding->Level();
    const CityEconomy::Upgrade upgrade = UpgradeCost();
    // With nothing affordable the preview still looks one level ahead: at level 7 it shows level 8
    // and "+1". With three affordable levels it shows level 10 and "+3".
    const int next = level + std::max(1, upgrade.Levels);
    upgradedIncomeText->GetObject().SetActive(true);
    upgradedIncomeArrow->SetActive(true);
    upgradedIncomeText->SetText(
        UvUtils::AbbreviatedString(Service::Get<CityOverviewService>().GetPayoutPerInterval(row, next)));
    levelText->Set({"Level_TD4pbY", {ToText(level)}});
    upgradeLevelsText->SetText(Format("+{0}", next - level));
    // Without milestones the bars are left as they are, which also avoids dividing by 0. With one
    // every 25 levels, level 37 fills 12/25 = 0.48, and 5 affordable levels preview 0.68. The
    // preview stops at a full bar.
    if (const int milestone = row.LevelMilestone; milestone > 0)
    {
        const float current = float(level % milestone) / float(milestone);
        levelFillBar_Current->SetFill(current);
        levelFillBar_Preview->SetFill(std::min(1.0f, current + float(upgrade.Levels) / float(milestone)));
    }
    const bool isSingle = SaveGameService::SaveData().IsUpgradingSingle;
    singleUpgradeContent->SetActive(isSingle);
    maxUpgradeContent->SetActive(!isSingle);
    RefreshCanAfford(upgrade.Cost, *upgradeCostText, *upgradeButton);
}

void PNL_BuildingSelect::RefreshCanAfford(double cost, PriceLabel& costText, Button& button)
{
    // The label draws the price, and its answer decides whether the button can be tapped.
    button.SetInteractable(costText.Show(CurrencyTypes::Soft, cost));
}

void PNL_BuildingSelect::OnUpdate()
{
    if (!IsOpen() || !selectedBuilding)
        return;
    // A changed income can touch the whole panel, a changed balance only prices and affordable
    // levels, so the cheaper redraw is enough for that.
    if (Income() != shownIncome) // a boost or a favour has ended
        Refresh();
    else if (Service::Get<CurrencyService>().GetCurrency(CurrencyTypes::Soft) != shownBalance)
        RefreshUpgradeValues();
    if (!isUpgradeHeldDown || !selectedBuilding->IsOwned())
        return;
    // Twice a second, and twelve times after four seconds.
    secondsHeld += Time::UnscaledDelta();
    // Real time, independent of any scaling of the game's clock.
    secondsToRepeat -= Time::UnscaledDelta();
    if (secondsToRepeat > 0)
        return;
    // After 2 seconds the share is 0.5, and the next upgrade follows in about 0.29 seconds; from 4
    // seconds on it stays at 1/12.
    secondsToRepeat = std::lerp(0.5f, 1 / 12.0f, std::min(1.0f, secondsHeld / 4));
    // The click handler ignores a call while this is set, so it is cleared for the repeat itself
    // and set again afterwards. The click that ends the hold then buys nothing more.
    hasRepeated = false;
    UI_UpgradeBuildingClicked();
    hasRepeated = true;
}

// Buying and upgrading

CityBuilding_Block& PNL_BuildingSelect::Selected() const
{
    // Taps arrive from the UI, where no caller has tested the selection.
    if (!selectedBuilding)
        throw InvalidOperationError("No building has been selected");
    return *selectedBuilding;
}

void PNL_BuildingSelect::UI_PurchaseBuildingClicked()
{
    Service::Get<CityOverviewService>().BuyBuilding(Selected());
}

void PNL_BuildingSelect::UI_UpgradeBuildingClicked()
{
    // Using up the mark here means that just one click after a hold is ignored.
    if (!Selected().IsOwned() || std::exchange(hasRepeated, false))
        return;
    // Fewer levels may be bought than wanted, so the sparks go by the real difference.
    const int before = selectedBuilding->Level();
    if (!Service::Get<CityOverviewService>().BuyUpgrade(*selectedBuilding, WantedLevels()))
        return;
    PlaySparks(selectedBuilding->Level() - before);
    PlayUpgradeNote();
    const int milestone = selectedBuilding->Metadata().LevelMilestone;
    // True when the level now stands exactly on a multiple: with a milestone of 25, at 25, 50 or
    // 75.
    const bool isMilestone = milestone > 0 && selectedBuilding->Level() % milestone == 0;
    if (isMilestone)
        milestoneAnimator->Play();
    Refresh();
    // A beginner is shown that there is something to claim.
    if (isMilestone && CityOverviewService::CityIndex() == 0 && ICityMissions::Active->IsUpgradeMissionMet())
        UI_CloseClicked();
}

void PNL_BuildingSelect::SetUpgradeButtonHeldDown(bool isHeld)
{
    isUpgradeHeldDown = isHeld;
    secondsHeld = 0;
    // The first repeat waits half a second, so a short tap remains a single upgrade through its
    // click.
    secondsToRepeat = 0.5f;
    // Cleared at the press only. At the release the mark must survive for the click that is still
    // to come.
    if (isHeld)
        hasRepeated = false;
}

void PNL_BuildingSelect::UI_ToggleUpgradeType()
{
    bool& isSingle = SaveGameService::SaveData().IsUpgradingSingle;
    // The reference points into the save data, so the choice holds for all buildings.
    isSingle = !isSingle;
    RefreshUpgradeValues();
}

void PNL_BuildingSelect::FtueSetMaxUpgrade()
{
    // Set even while the panel is closed, so that it already applies the next time the panel is
    // shown.
    SaveGameService::SaveData().IsUpgradingSingle = false;
    if (IsOpen() && selectedBuilding)
        RefreshUpgradeValues();
}

// Many in a row go up the scale, and down again.
void PNL_BuildingSelect::PlayUpgradeNote()
{
    static constexpr int highest = 8, wayBack = 2 * (highest - 1);
    // A second or more without an upgrade starts the scale again at its first note.
    upgradesInARow = Time::Unscaled() - lastUpgradeTime < 1 ? upgradesInARow + 1 : 0;
    lastUpgradeTime = Time::Unscaled();
    // The steps run from 0 to 13. Step 7 gives note 8, step 8 gives min(8, 6) and so note 7, step
    // 13 gives note 2, and the next round starts at note 1.
    const int step = upgradesInARow % wayBack;
    Sound::Play(Format("BUILDING_UpgradeNote_{0}", 1 + std::min(step, wayBack - step)));
}

// They fly ahead from the part of the scale that has just been filled: a few for a level, many for a whole scale.
void PNL_BuildingSelect::PlaySparks(int levels)
{
    static constexpr float ofOneLevel = 4, ofWholeScale = 28;
    const int milestone = selectedBuilding->Metadata().LevelMilestone;
    if (milestone <= 0)
        return;
    const float filled = float(levels) / float(milestone);
    // The level is already the new one, so the bought levels are taken off again. From 20 to 25
    // with a milestone of 25 the start is 0.8, the filled part 0.2 and the middle 0.9; without
    // that step 25 % 25 would put the start at 0.
    const float start = float((selectedBuilding->Level() - levels) % milestone) / float(milestone);
    Rect& place = *Rect::Of(upgradePfx->GetObject());
    const glm::vec2 middle(start + filled / 2, 0.5f);
    place.SetAnchors(middle, middle);
    upgradePfx->area.x = filled * place.Parent()->Size().x;
    // With a milestone of 25, one level gives 4 sparks, 13 give 16 and 25 give 28. The max keeps a
    // milestone of 1 from dividing by 0.
    upgradePfx->burst = int(std::lerp(ofOneLevel, ofWholeScale, float(levels - 1) / float(std::max(1, milestone - 1))));
    upgradePfx->Play();
}

// What has changed

void PNL_BuildingSelect::NoteWhatIsSeen()
{
    seenPayout = UnboostedPayout();
    seenFavour = CityOverviewService::IsFavoured();
    buildingAutomationStatus = selectedBuilding->IsCapoLevelRequirementMet();
}

// Whoever did it, and wherever: a level of the house, somebody sent here, a star that he was given in his dossier.
void PNL_BuildingSelect::ShowWhatHasChanged()
{
    static constexpr double pause = 1; // of whoever has stopped
    // The old values have to be copied before NoteWhatIsSeen overwrites them.
    const double payoutBefore = seenPayout;
    const bool wasAutomated = buildingAutomationStatus, wasFavoured = seenFavour;
    NoteWhatIsSeen();
    if (buildingAutomationStatus != wasAutomated)
        automationText->GetObject().Need<TweenAnimator>().Play();
    // The favour shifts the payout by itself, so the point of comparison moves along and no
    // difference is shown.
    if (seenFavour != wasFavoured) // it comes and goes by itself, as boosts do
        payoutBeforeChanges = seenPayout;
    if (seenPayout == payoutBefore || seenFavour != wasFavoured)
        return;
    // Changes that follow each other within a second add up against the same starting point: from
    // 100 to 110 and then 125 the panel shows +10 and then +25, for a single stack. After a longer
    // pause the count starts from the payout seen last.
    if (Time::Unscaled() - std::exchange(lastChangeTime, Time::Unscaled()) > pause)
        payoutBeforeChanges = payoutBefore;
    const double difference = (seenPayout - payoutBeforeChanges) * CityOverviewService::GetPayoutStacks();
    const std::string amount = UvUtils::AbbreviatedString(std::abs(difference));
    payoutDifference->SetText((difference > 0 ? "+" : "-") + amount);
    payoutDifference->color = difference > 0 ? payoutTextColor_Up : Constants().cantAffordColour;
    // A difference too small for the shortened text would read "+0" or "-0", so it is hidden.
    payoutDifference->GetObject().SetActive(amount != "0");
    payoutDifference->GetObject().Need<TweenAnimator>().Play();
}

// Capos

void PNL_BuildingSelect::RefreshCapos()
{
    std::vector<std::shared_ptr<Capo>> capos = selectedBuilding->AssignedCapos();
    // The best earner comes first, and equals keep their order. Only this copy is sorted, so a
    // slot's number says nothing about the position in AssignedCapos.
    std::ranges::stable_sort(capos, std::greater(), [](const auto& capo) { return capo->IncomeMultiplier(); });
    // Slots without a capo get null and hide their card.
    for (size_t i = 0; i < capoElements.size(); ++i)
        capoElements[i]->Refresh(i < capos.size() ? capos[i] : nullptr, selectedBuilding->Metadata());
    const int needed = selectedBuilding->Metadata().AutomationLevelRequirement;
    // Capped at the goal: a total of 34 with 30 needed reads 30 of 30.
    capoLevelText->SetSubstituteStrings({ToText(std::min(selectedBuilding->TotalCapoLevel(), needed)), ToText(needed)});
    automationInfoText->SetSubstituteStrings({ToText(needed)});
    const bool runsByItself = selectedBuilding->IsCapoLevelRequirementMet();
    automationText->Set(LocID(runsByItself ? "Building_Automated_cNL0YN" : "Building_NotAutomated_DQC7BX"));
    automationText->GetObject().Need<Label>().color = runsByItself ? automationTextColor_On : automationTextColor_Off;
}

SceneObject* PNL_BuildingSelect::FindTino() const
{
    auto showsHim = [](const auto& element)
    { return element->Card().IsActiveInTree() && CapoService::IsTino(*element->GetCapo()); };
    const Ref<CapoElement>* element = UvUtils::Find(capoElements, showsHim);
    return element ? &(*element)->Card() : nullptr;
}

void PNL_BuildingSelect::UI_ShowCapoSelectClicked()
{
    EventManager::FireGuarded(Au_ShowCapoSelectCanvas{}, this);
    // The answer comes later, when the building may be gone, no longer selected or no longer
    // owned; the choice is then dropped.
    auto assign = [this, building = Ref(&Selected())](const PNL_CapoSelect::CapoList& capos)
    {
        if (building && building == selectedBuilding && building->IsOwned())
            OnCaposAssigned(capos);
    };
    GetPanelService().ShowCapoSelect(Ref<CityBuilding_Purchasable>(&Selected()), CityBuilding_Block::AssignableCapos,
                                     PNL_CapoSelect::OnConfirmed(assign));
}

void PNL_BuildingSelect::UI_UnassignCapo(int slot)
{
    std::vector<std::shared_ptr<Capo>> capos = Selected().AssignedCapos();
    // The capo is taken from the slot's element and removed by identity, since the slots are
    // sorted differently from this list.
    std::erase(capos, capoElements.at(size_t(slot))->GetCapo());
    OnCaposAssigned(capos);
}

void PNL_BuildingSelect::UI_ToggleAutomationInfo()
{
    automationInfoContent->SetActive(!automationInfoContent->IsActive());
}

void PNL_BuildingSelect::OnCaposAssigned(const std::vector<std::shared_ptr<Capo>>& capos)
{
    // Read before the assignment, as the comparison below needs the old payout.
    const double before = selectedBuilding->PayoutPerInterval();
    Service::Get<CityOverviewService>().AssignCapos(*selectedBuilding, capos);
    Refresh();
    // The payout decides before the list does: swapping a strong capo for a weaker one, say from
    // 500 to 420, fires the first event although somebody is assigned.
    if (selectedBuilding->PayoutPerInterval() < before)
        EventManager::FireGuarded(Au_UnAssignCapoFromBuilding{}, this);
    else if (capos.empty())
        EventManager::FireGuarded(Au_NoCaposAssigned{}, this);
    else
        EventManager::FireGuarded(Au_AssignCapoToBuilding{}, this);
}

// Cars

void PNL_BuildingSelect::RefreshVehicle()
{
    // The whole section stays hidden until the player has a first car.
    vehicleContent->SetActive(!SaveGameService::SaveData().collectedCars.empty());
    const std::shared_ptr<CarData> car = GarageService::GetCarOf(selectedBuilding->InstanceGUID());
    // Without a car here a general icon takes its place, and the boost text is emptied and hidden.
    vehicleIcon->SetIconDirectly(car ? Service::Get<GarageService>().FindModel(car->Level).iconAddress : "icon_car");
    vehicleBoostText->SetText(car ? UvUtils::ToBonusString(Service::Get<GarageService>().GetIncomeBoostPct(car->Level))
                                  : "");
    vehicleBoostText->GetObject().SetActive(car != nullptr);
}

void PNL_BuildingSelect::UI_ShowVehicle()
{
    auto assign = [this, building = Ref(&Selected())](std::shared_ptr<CarData> car)
    {
        if (!building)
            return;
        Service::Get<CityOverviewService>().AssignVehicle(*building, car);
        Refresh();
    };
    GetPanelService().ShowVehicleSelect(PNL_VehicleSelect::OnConfirmed(assign));
}

void PNL_BuildingSelect::UI_CloseClicked()
{
    // Reached only when ClearCameraFocus returns false; otherwise the panel isn't hidden from
    // here.
    if (!Service::Get<CityOverviewService>().ClearCameraFocus())
        GetPanelService().Hide(PanelId());
}
