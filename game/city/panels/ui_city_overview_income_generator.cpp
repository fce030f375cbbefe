/*
 * Runs the widget over one building: its state, its till, its offers and its taps. On each late
 * update the state is derived anew from the building, and Enter switches the contents when it has
 * changed. Ring and till follow every frame, while prices, upgrades and capos wait for
 * secondsToRefresh, which other methods set to 0 when they need them at once. A tap collects the
 * income or, with nothing to collect, selects the building. Init has to run first, since most
 * methods use the building without a test.
 */
#include "game/city/panels/ui_city_overview_income_generator.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/scene_value_types.h"
#include "engine/sound/sound.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/city/city_events.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/picker/pnl_capo_select.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/records/global_state.h"
#include "game/state/currency_service.h"
#include "game/state/flyout_service.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/motion/ui_lerp_text.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/ui_icon_element.h"
#include "game/ui/widgets/world_space_to_screen_space.h"

#include <algorithm>

using enum IncomeWidgetState;

DESCRIBE(UICityOverviewIncomeGenerator)
{
    using T = UICityOverviewIncomeGenerator;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(inactiveContent, unlockableContent, countdownContent, rivalContent, rivalBossLockedObj, typeIcons,
           unlockCostText, unlockTag, countdownTimerImage, incomeMultiplierContent, incomeMultiplierText, payoutContent,
           payoutAmountText, upgradeAvailableContent_Single, upgradeAvailableContent_Max, capoIcons, crewLevelsText,
           freeCapoSlot, bossIcon, rivalNameContent, rivalNameText, infoContent, titleText, levelText,
           automaticCollectionCountdownColor, manualCollectionCountdownColor);
    c.Operation("UI_SelectBuilding", &T::UI_SelectBuilding);
    c.Operation("UI_OpenBuilding", &T::UI_OpenBuilding);
    c.Operation("UI_AssignCapo", &T::UI_AssignCapo);
}

void UICityOverviewIncomeGenerator::Init(CityBuilding_Block& newBuilding)
{
    building = &newBuilding;
    GetObject().Need<WorldSpaceToScreenSpace>().parent = building->GetObject().FindChild("Roof");
    for (const Ref<UI_IconElement>& icon : typeIcons)
        icon->SetIconDirectly(building->Metadata().BuildingTypeIconAddress);
    titleText->Set(building->Metadata().NameLocId);
    // The task is kept in info, so that the release of the finger can end it.
    EventManager::Listen<CityOverviewScene::TapOverNothingEvent>({this, [this] { info = ShowInfo(); }});
    EventManager::Listen<CityOverviewScene::ReleaseTapEvent>({this, &UICityOverviewIncomeGenerator::DismissInfo});
    // Called directly, because OnLateUpdate enters a state only when it differs, and a building
    // that starts as Inactive would never have its contents set.
    Enter(FindState());
}

// Drops a pending info, and forgets the amount shown so that the text doesn't count up from an old
// one when the widget returns.
void UICityOverviewIncomeGenerator::OnDisable()
{
    DismissInfo();
    ForgetPayout();
}

// A short tap would flash it over the whole city.
Task<> UICityOverviewIncomeGenerator::ShowInfo()
{
    // A release after 0.1 seconds drops the task here, and nothing below runs.
    co_await RealDelay(0.15);
    levelText->GetObject().SetActive(IsHis());
    levelText->Set({"Level_TD4pbY", {ToText(building->Level())}});
    infoContent->SetActive(true);
    // Lets the next late update hide the rival's name, which RefreshOffers shows only while the
    // info is off.
    secondsToRefresh = 0; // one name is enough
}

void UICityOverviewIncomeGenerator::DismissInfo()
{
    // The task goes first, or it could show the info again after it was hidden.
    info = {};
    infoContent->SetActive(false);
    secondsToRefresh = 0;
}

// States

IncomeWidgetState UICityOverviewIncomeGenerator::FindState() const
{
    // A hidden victory counts as Rival whatever the building's own state says, so the widget
    // doesn't give the result away.
    switch (building->IsVictoryHidden() ? BuildingStates::Rival : building->State())
    {
    case BuildingStates::Owned:
        return building->IsCapoLevelRequirementMet() ? AutomaticCollection : ManualCollection;
    case BuildingStates::Challenged:
        return Challenged;
    case BuildingStates::Rival:
    {
        // Only the last purchasable building can be the boss's, and only in a city that has boss
        // data. The list mustn't be empty here, as back() needs an element.
        const bool isLast = building == CityOverviewService::CityScene()->PurchasableBuildings().back();
        return isLast && Service::Get<CityOverviewService>().CurrentCitySettings().HasBossData() ? Boss : Rival;
    }
    default:
        return building->IsInteractable() ? Unlockable : Inactive;
    }
}

// Goes by the state last entered, not by the building, so it agrees with the contents that are
// switched on.
bool UICityOverviewIncomeGenerator::IsHis() const
{
    return state == ManualCollection || state == AutomaticCollection;
}

bool UICityOverviewIncomeGenerator::IsRivals() const
{
    return state == Challenged || state == Rival || state == Boss;
}

// A house that he has just won is still a rival's until he has seen it.
bool UICityOverviewIncomeGenerator::IsNextToWin() const
{
    // Takes the first match in the order of the list: after one owned house, a second with a
    // hidden victory is next, and a third that is a rival's has to wait.
    auto* next = UvUtils::Find(CityOverviewService::CityScene()->PurchasableBuildings(),
                               [](const auto& b) { return !b->IsOwned() || b->IsVictoryHidden(); });
    return next && *next == building;
}

// Sets each content on or off whatever the state was before, so any state can follow any other.
void UICityOverviewIncomeGenerator::Enter(IncomeWidgetState newState)
{
    // Has to be set first: IsHis and IsRivals below read it.
    state = newState;
    inactiveContent->SetActive(state == Inactive);
    unlockableContent->SetActive(state == Unlockable);
    countdownContent->SetActive(IsHis());
    rivalContent->SetActive(IsRivals());
    countdownTimerImage->color =
        state == AutomaticCollection ? automaticCollectionCountdownColor : manualCollectionCountdownColor;
    // The building's own name stands in unless a boss is found below.
    rivalNameText->Set(building->Metadata().NameLocId);
    if (state == Boss)
    {
        const CharacterRef boss = Service::Get<CharacterDataService>().GetBossCharacterData(
            Service::Get<CityOverviewService>().CurrentCitySettings().BossId);
        if (boss)
        {
            bossIcon->SetIconDirectly(boss->iconAddress, {}, IconDisplayType::Rounded);
            rivalNameText->Set(boss->CharacterName());
        }
    }
    bossIcon->GetObject().SetActive(state == Boss);
    // The offers of the new state are then filled in at the next check instead of up to 0.2
    // seconds later.
    secondsToRefresh = 0;
}

void UICityOverviewIncomeGenerator::OnLateUpdate()
{
    if (!building || !CityOverviewService::CityScene()) // the player has left
        return;
    // The building's state is polled here, so a purchase, a victory or a change of capos needs no
    // event to reach the widget.
    if (IncomeWidgetState now = FindState(); now != state)
        Enter(now);
    if (IsHis())
    {
        countdownTimerImage->SetFill(building->PercentElapsed());
        RefreshPayout();
    }
    // Counts in unscaled time, so it goes on when the game is slowed. At 60 frames a second the
    // offers are redone about every twelfth frame.
    secondsToRefresh -= Time::UnscaledDelta();
    if (secondsToRefresh > 0)
        return;
    secondsToRefresh = 0.2f;
    RefreshOffers();
}

// Money

void UICityOverviewIncomeGenerator::RefreshPayout()
{
    const double payout = building->Payout();
    // An exact comparison will do, since shownPayout is a plain copy of the last value.
    if (payout == shownPayout)
        return;
    // Below 0 nothing has been shown yet. From -1 to 500 the amount appears at once, from 500 to
    // 800 it counts up, and from 800 to 0 it is set and hidden.
    const bool hasGrown = payout > shownPayout && shownPayout >= 0;
    payoutContent->SetActive(payout > 0);
    payoutAmountText->Set(hasGrown ? shownPayout : payout, payout);
    shownPayout = payout;
    if (!hasGrown)
        return;
    payoutContent->Need<TweenAnimator>().Play();
    if (state == ManualCollection) // the others go on without him
        Sound::Play("CURRENCY_Ready_To_Receive");
}

// Returns what was collected, or 0 without coins or event. The text isn't touched here:
// RefreshPayout notices the drop on its next run.
double UICityOverviewIncomeGenerator::CollectPayout()
{
    const double amount = building->CollectIncome();
    if (amount <= 0)
        return 0;
    ShowCollected();
    EventManager::FireGuarded("OnIncomeCollected", this);
    return amount;
}

void UICityOverviewIncomeGenerator::ShowCollected()
{
    const Rect* till = Rect::Of(*payoutContent);
    // The amount of 8 is fixed and has nothing to do with the money collected.
    EventManager::FireGuarded(FlyoutService::FlyoutEvent_RequestPlay{.rewardType = FlyoutTargets::Soft,
                                                                     .amount = 8,
                                                                     .startPos = till->LocalToScreen({0, 0})},
                              this);
}

// What the player could do here: buy, upgrade, bring somebody.
void UICityOverviewIncomeGenerator::RefreshOffers()
{
    // Each kind of state fills only its own contents; those of the others are switched off by
    // Enter.
    const BuildingMetadata& row = building->Metadata();
    if (state == Unlockable)
    {
        const double cost = Service::Get<CityOverviewService>().GetUnlockCost(row);
        unlockCostText->SetText(UvUtils::AbbreviatedString(cost));
        const bool canAfford = Service::Get<CurrencyService>().CanAfford(CurrencyTypes::Soft, cost);
        unlockTag->SetPicture(canAfford ? "button_orange" : "button_dark");
        unlockableContent->Need<TweenAnimator>().SetEnabled(canAfford); // it asks to be bought
    }
    if (IsRivals())
    {
        rivalBossLockedObj->SetActive(!building->IsInteractable());
        // The name gives way to the info while a finger is down, since both would show it.
        rivalNameContent->SetActive((state == Boss || IsNextToWin()) && !infoContent->IsActive());
    }
    if (!IsHis())
        return;
    const int multiplier = CityOverviewService::GetPayoutStacks();
    incomeMultiplierContent->SetActive(multiplier > 1);
    incomeMultiplierText->SetText(Format("×{0}", multiplier));
    // With 10 levels to the milestone, money for 4 shows the single arrow, for all 10 the other
    // one, and for none neither.
    const int wanted = building->LevelsToMilestone();
    const int levels = Service::Get<CityOverviewService>().GetAffordableUpgrade(row, building->Level(), wanted).Levels;
    upgradeAvailableContent_Single->SetActive(levels > 0 && levels < wanted);
    upgradeAvailableContent_Max->SetActive(levels == wanted);
    RefreshAssignedCapos();
}

SceneObject* UICityOverviewIncomeGenerator::Offer() const
{
    // Asks for the money again instead of relying on the tag, which may be up to 0.2 seconds old.
    const bool isForSale =
        state == Unlockable &&
        Service::Get<CurrencyService>().CanAfford(
            CurrencyTypes::Soft, Service::Get<CityOverviewService>().GetUnlockCost(building->Metadata()));
    // The question mark applies to both sides of the "or": for sale, or a rival's that can be
    // challenged.
    return isForSale || (IsRivals() && building->IsInteractable()) ? &GetObject() : nullptr;
}

// Capos

void UICityOverviewIncomeGenerator::RefreshAssignedCapos()
{
    const std::vector<std::shared_ptr<Capo>> capos = building->AssignedCapos();
    // Free only if there is room and somebody without work suits the building's TargetStats.
    freeCapoSlot->SetActive(capos.size() < CityBuilding_Block::AssignableCapos &&
                            CapoService::HasFreeCapo(building->Metadata().TargetStats));
    // The parent is switched, so what surrounds the text goes with it. Once collection is
    // automatic the count has no more to tell.
    crewLevelsText->GetObject().Parent()->SetActive(!capos.empty() && state == ManualCollection);
    crewLevelsText->SetText(
        Format("{0}/{1}", building->TotalCapoLevel(), building->Metadata().AutomationLevelRequirement));
    // The icons are set again only if the ids or their order have changed, as this runs several
    // times a second.
    std::vector<int> ids;
    for (const std::shared_ptr<Capo>& capo : capos)
        ids.push_back(capo->InstanceGUID.value_or(0));
    if (ids == shownCapos)
        return;
    shownCapos = std::move(ids);
    // Goes over the icons, not the capos: with one capo, the icons after the first are switched
    // off.
    for (size_t i = 0; i < capoIcons.size(); ++i)
    {
        capoIcons[i]->GetObject().SetActive(i < capos.size());
        if (i < capos.size())
            capoIcons[i]->SetIconDirectly(capos[i]->IconAddress(), capos[i]->CardRarity(), IconDisplayType::Rounded);
    }
}

SceneObject* UICityOverviewIncomeGenerator::FreeCapoSlot() const
{
    // Looks at the parents too, so a lesson never points at a slot inside hidden content.
    return freeCapoSlot->IsActiveInTree() ? freeCapoSlot.Get() : nullptr;
}

SceneObject* UICityOverviewIncomeGenerator::IconOfTino() const
{
    const std::vector<std::shared_ptr<Capo>> capos = building->AssignedCapos();
    const int place = UvUtils::FindIndex(capos, [](const auto& capo) { return CapoService::IsTino(*capo); });
    // The index serves for both lists because RefreshAssignedCapos puts capo i into icon i.
    return place < 0 ? nullptr : &capoIcons.at(size_t(place))->GetObject();
}

void UICityOverviewIncomeGenerator::UI_AssignCapo()
{
    EventManager::FireGuarded(Au_ShowCapoSelectCanvas{}, this);
    auto assign = [this, building = building](const PNL_CapoSelect::CapoList& capos)
    {
        // The choice is confirmed later, when the building may be gone or no longer owned.
        if (!building || !building->IsOwned())
            return;
        Service::Get<CityOverviewService>().AssignCapos(*building, capos);
        // An empty list is a valid choice and has been assigned like any other; only the event
        // differs.
        if (capos.empty())
            EventManager::FireGuarded(Au_NoCaposAssigned{}, this);
        else
            EventManager::FireGuarded(Au_AssignCapoToBuilding{}, this);
    };
    Service::Get<DunmarrowUIPanelService>().ShowCapoSelect(Ref<CityBuilding_Purchasable>(building),
                                                           CityBuilding_Block::AssignableCapos,
                                                           PNL_CapoSelect::OnConfirmed(assign));
}

void UICityOverviewIncomeGenerator::UI_SelectBuilding()
{
    static constexpr double doubleClickTime = 0.4; // he only wanted the money
    // After a collection at 12.0 seconds, taps before 12.4 do nothing, so a double tap doesn't
    // open the building as well. collectedAt starts at -1, which lets the very first tap through.
    if (CitySceneState::IsCityTransitionInProgress || Time::Unscaled() < collectedAt + doubleClickTime)
        return;
    if (CollectPayout() > 0)
        collectedAt = Time::Unscaled();
    else
        UI_OpenBuilding();
}

void UICityOverviewIncomeGenerator::UI_OpenBuilding()
{
    // Tested here again because the arrow calls this without passing through UI_SelectBuilding.
    if (!CitySceneState::IsCityTransitionInProgress)
        CityOverviewService::CityScene()->SelectBuilding(*building);
}
