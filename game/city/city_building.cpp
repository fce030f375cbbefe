/*
 * Keeps a city's businesses in step with the save, from being bought and worked to being lost to a
 * rival. Ownership, level and till are looked up through Record at every question, so a change in
 * the save counts at once. PassTime fills the till and CollectIncome empties it. Which house is
 * shown is remembered apart from the save, in houseIsAlive, so that an animation can follow a
 * change of owner. A block adds the rival's side: it can be challenged, and a victory can be
 * entered in the save before it is shown.
 */
#include "game/city/city_building.h"

#include "engine/core/value_types.h"
#include "engine/scene/animator.h"
#include "game/city/building_effects.h"
#include "game/city/city_events.h"
#include "game/city/city_missions.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/fsm_city_overview.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"
#include "game/ui/motion/tween_animator.h"

#include <cmath>

DESCRIBE(CityBuilding)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(row);
}

int CityBuilding::InstanceGUID() const
{
    // Save records and assigned capos are found under this number. Without a Guid it comes from
    // the row's name, so renaming such a row cuts the building off from its progress.
    return metadata.Guid != 0 ? metadata.Guid : LocKeyHash(row);
}

DESCRIBE(CityBuilding_GunSmith)
{
    c.Extends<CityBuilding>();
    c.Namespace("Dunmarrow.City");
}

void CityBuilding_GunSmith::UI_SelectBuilding()
{
    if (!CitySceneState::IsCityTransitionInProgress)
        CityOverviewService::CityScene()->SelectBuilding(*this);
}

void CityBuilding_GunSmith::OnSelected()
{
    CityBuilding::OnSelected();
    FSM_CityOverview::FSM().ChangeState("SelectGunSmith");
}

DESCRIBE(CityBuilding_Purchasable)
{
    c.Extends<CityBuilding>();
    c.Namespace("Dunmarrow.City");
    FIELDS(requiredMissionGUID, house, levelUpHop, effects);
}

void CityBuilding_Purchasable::Init(const BuildingMetadata& row)
{
    // Comes first: the capos and the record below are looked up by InstanceGUID, which reads the
    // metadata set here.
    CityBuilding::Init(row);
    for (const std::shared_ptr<Capo>& capo : AssignedCapos())
        if (capo->UnitClass() != row.TargetStats)
            capo->ClearJobType(); // it takes another class by now
    BuildingData* record = Record();
    // Runs after the capos are sorted out, since PayoutPerInterval depends on who still works
    // here. The exchange empties PayoutStacks, so the conversion happens once. Three payouts of 50
    // become 150, unless the till already holds more.
    if (record && record->PayoutStacks) // old saves count payouts
    {
        const int payouts = *std::exchange(record->PayoutStacks, std::nullopt);
        record->StoredPayout = std::max(record->StoredPayout, PayoutPerInterval() * payouts);
    }
    // Starts houseIsAlive off in agreement with the save, so that ChangeHouse reacts only to what
    // happens from now on.
    houseIsAlive = IsOwned();
    if (house && houseIsAlive)
        house->Play("Build", 0, 1);
}

void CityBuilding_Purchasable::Tell(std::string action) const
{
    EventManager::FireGuarded(BuildingEvent{Metadata().Index, Level(), std::move(action)}, this);
}

// Whose it is

BuildingData* CityBuilding_Purchasable::Record() const
{
    // Looked up with find, so that merely asking about a building never enters a record for it.
    auto& records = CityOverviewService::cityData().BuildingData;
    auto record = records.find(InstanceGUID());
    return record == records.end() ? nullptr : &record->second;
}

BuildingStates CityBuilding_Purchasable::State() const
{
    // Holds both for a building without a record and for a record without a state. It is never
    // Owned, so whoever has checked IsOwned may use Record without a null test.
    const BuildingStates defaultState = Metadata().HasShootout() ? BuildingStates::Rival : BuildingStates::Unowned;
    const BuildingData* record = Record();
    return record ? record->State.value_or(defaultState) : defaultState;
}

bool CityBuilding_Purchasable::IsInteractable() const
{
    // Buildings open in the order of their index: with two bought, those with index 0, 1 and 2 can
    // be used. The missions are asked only for a building that names one.
    return CityOverviewService::cityData().PurchasedBuildingsCount() >= Metadata().Index &&
           (requiredMissionGUID.empty() || ICityMissions::Active->HasCompletedMission(requiredMissionGUID));
}

int CityBuilding_Purchasable::Level() const
{
    const BuildingData* record = Record();
    return record ? record->Level.value_or(0) : 0;
}

// Capos

std::vector<std::shared_ptr<Capo>> CityBuilding_Purchasable::AssignedCapos() const
{
    return CapoService::GetCaposAt(InstanceGUID());
}

int CityBuilding_Purchasable::TotalCapoLevel() const
{
    return CapoService::GetLevelsAt(InstanceGUID());
}

bool CityBuilding_Purchasable::IsCapoLevelRequirementMet() const
{
    return CapoService::RunsByItself(Metadata());
}

void CityBuilding_Purchasable::AssignCapos(const std::vector<std::shared_ptr<Capo>>& capos)
{
    // Those who aren't on the new list are released, then everybody on it is assigned, including
    // those who were here before. An empty list sends all of them away.
    for (const std::shared_ptr<Capo>& capo : AssignedCapos())
        if (!UvUtils::Contains(capos, capo))
            capo->ClearJobType();
    for (const std::shared_ptr<Capo>& capo : capos)
        capo->AssignPatrolBuilding(InstanceGUID());
}

// The till

void CityBuilding_Purchasable::PassTime(double seconds)
{
    if (!IsOwned() || seconds <= 0)
        return;
    BuildingData& record = *Record();
    const bool runsByItself = IsCapoLevelRequirementMet();
    // The exchange leaves the mark set in the record, so this is told once for a building and not
    // again after a restart from a save.
    if (runsByItself && !std::exchange(record.HasBeenAutomated, true))
        Tell("FirstAutomated");
    percentElapsed = 1; // a full till waits
    // Returns before any progress is counted: the time that passes while a full till waits is lost
    // to a business that doesn't run by itself.
    if (!runsByItself && record.StoredPayout > 0)
        return;
    const float interval = ringSeconds = PayoutInterval();
    if (interval <= 0)
        return;
    // Whole intervals become payouts and the rest stays as progress. With an interval of 10, a
    // progress of 4 and 27 seconds passed, elapsed is 31: three payouts, a progress of 1 and a
    // ring at 0.1.
    const double before = record.IntervalProgress;
    const double elapsed = before + seconds;
    const double payouts = std::floor(elapsed / interval);
    record.IntervalProgress = float(elapsed - payouts * interval);
    percentElapsed = record.IntervalProgress / interval;
    if (payouts < 1)
        return;
    // Without enough capo levels only one payout is made, however long the time was.
    const double count = runsByItself ? payouts : 1;
    // The span runs from the start of the time passed to the moment of the last payout counted, so
    // that boosts are weighed over the time that earned the money. In the example above it ends 3
    // * 10 - 4 = 26 seconds after the start, one second before now.
    const DateTime from = Service::Get<TimeService>().TimeUTC() + TimeSpan::FromSeconds(-seconds);
    record.StoredPayout += Service::Get<CityOverviewService>().GetPayouts(
        Metadata(), Level(), count, from, from + TimeSpan::FromSeconds(count * interval - before));
    // What went beyond the single payout is dropped, so the next interval starts from nothing once
    // the till is emptied.
    if (!runsByItself)
        record.IntervalProgress = 0;
}

double CityBuilding_Purchasable::Payout() const
{
    const BuildingData* record = Record();
    return record ? record->StoredPayout : 0;
}

double CityBuilding_Purchasable::PayoutPerInterval() const
{
    return Service::Get<CityOverviewService>().GetPayoutPerInterval(Metadata(), Level());
}

float CityBuilding_Purchasable::PayoutInterval() const
{
    return Service::Get<CityOverviewService>().GetPayoutInterval(Metadata());
}

double CityBuilding_Purchasable::CollectIncome(bool savesGame)
{
    // An amount above 0 also means that there is a record, which is why it can be used below
    // without a test. An empty till sends no events and saves nothing.
    const double amount = Payout();
    if (amount <= 0)
        return 0;
    Tell("CollectIncome");
    // Emptied before the money is added and the income events go out, so that whoever collects
    // again in answer to them finds nothing left.
    Record()->StoredPayout = 0;
    Service::Get<CurrencyService>().AddCurrencyQuick(CurrencyTypes::Soft, amount);
    EventManager::FireGuarded(SoftCurrencyEvent{"Soft", "Source", amount, "Gameplay", "BuildingIncome"}, this);
    EventManager::FireGuarded(Au_CollectIncome{}, this);
    EventManager::FireGuarded(CollectIncomeEvent{this, amount}, this);
    // A caller who passes false has to save afterwards, or the save still holds the full till.
    if (savesGame)
        SaveGameService::SaveGame();
    return amount;
}

int CityBuilding_Purchasable::LevelsToMilestone() const
{
    // With a milestone every 25 levels, level 30 is 20 away from the next. Without milestones
    // NextMilestone returns the level itself, and the difference of 0 is raised to 1.
    return std::max(1, CityEconomy::NextMilestone(Metadata(), Level()) - Level());
}

// What is seen and heard

void CityBuilding_Purchasable::OnUpdate()
{
    // A building can do without house and levelUpHop, which are tested before use, but it needs
    // its effects.
    effects->ShowBoost(IsOwned());
}

void CityBuilding_Purchasable::ChangeHouse()
{
    // The trigger only says that something changed, not to what, so it is set just when the owner
    // and the house shown disagree. The save has to be changed before this is called; a second
    // call does nothing.
    if (houseIsAlive == IsOwned())
        return;
    houseIsAlive = !houseIsAlive;
    if (house)
        house->SetTrigger("Change");
}

void CityBuilding_Purchasable::FoldHouse()
{
    // Says card even of a house that is his by now. The next ChangeHouse then sees a difference
    // and builds it up.
    houseIsAlive = false;
    if (house)
        house->Play("Fold", 0, 1);
}

void CityBuilding_Purchasable::ShowPurchase()
{
    ChangeHouse();
    effects->PlayShaderAnim_Purchase();
    EventManager::FireGuarded(Au_PurchaseBuilding{}, this);
    Tell("BuildingOwned");
}

void CityBuilding_Purchasable::ShowUpgrade()
{
    if (levelUpHop && !levelUpHop->IsAnimating()) // a house that trembles would flicker
        levelUpHop->Play();
    effects->PlayLevelUp();
    // With a milestone every 25 levels this is passed at 25, 50 and so on, where the milestone's
    // sound replaces the usual one. Testing for 0 first keeps the remainder from dividing by it.
    if (Metadata().LevelMilestone <= 0 || Level() % Metadata().LevelMilestone != 0)
        return EventManager::FireGuarded(Au_UpgradeBuilding{}, this);
    effects->PlayMilestone();
    EventManager::FireGuarded(Au_UpgradeBuildingMilestone{}, this);
}

void CityBuilding_Purchasable::OnSelected()
{
    CityBuilding::OnSelected();
    effects->PlayShaderAnim_Bounce();
    EventManager::FireGuarded("OnBuildingSelected", this);
    FSM_CityOverview::FSM().ChangeState("SelectBuilding");
    EventManager::FireGuarded(Au_BuildingSelected{}, this);
    effects->PlayAmbience(Metadata().NameLocId);
    effects->Tell("Music");
}

void CityBuilding_Purchasable::OnUnselected()
{
    CityBuilding::OnUnselected();
    // Has to name the ambience by the same NameLocId with which OnSelected started it.
    BuildingEffects::StopAmbience(Metadata().NameLocId);
}

// Rivals

DESCRIBE(CityBuilding_Block)
{
    c.Extends<CityBuilding_Purchasable>();
    c.Namespace("Dunmarrow.City");
    FIELDS(unownedContent, rivalOwnedContent);
}

void CityBuilding_Block::OnSelected()
{
    if (!IsRivalOwned())
        return CityBuilding_Purchasable::OnSelected();
    // Goes past the parent class to CityBuilding, so a rival's house is marked as selected but
    // neither bounces nor plays its ambience, and leads to the shootout instead of the building's
    // own screen.
    CityBuilding::OnSelected();
    EventManager::FireGuarded("OnRivalBuildingSelected", this);
    EventManager::FireGuarded(Au_SetRivalBuildingSelected{}, this);
    FSM_CityOverview::FSM().ChangeState("PreShootout");
}

void CityBuilding_Block::RunOfflineCalculations(double secondsAway)
{
    // The till is filled before the challenge is looked at: once the building is challenged it is
    // no longer owned, and PassTime would pay nothing for the time away.
    PassTime(secondsAway);
    BuildingData* record = Record();
    if (!IsOwned() || !record->TimeUntilRivalContention_Seconds)
        return;
    // The countdown leaves the record whatever comes of it. With 600 seconds left and 200 away,
    // the business stays his and isn't challenged here later; with 600 or more away, it is
    // challenged now.
    const int secondsLeft = *std::exchange(record->TimeUntilRivalContention_Seconds, std::nullopt);
    if (secondsAway >= secondsLeft)
        SetChallenged();
}

void CityBuilding_Block::Init(const BuildingMetadata& row)
{
    CityBuilding_Purchasable::Init(row);
    ShowOwner();
}

void CityBuilding_Block::ShowOwner()
{
    // A hidden victory counts as the rival's here although the save already calls the building
    // owned.
    const bool isRivals = IsRivalOwned() || isVictoryHidden;
    if (unownedContent)
        unownedContent->SetActive(!isRivals);
    if (rivalOwnedContent)
        rivalOwnedContent->SetActive(isRivals);
}

void CityBuilding_Block::SetChallenged()
{
    // Needs a record, so it is for a building that has been his. The state is written before
    // ChangeHouse and ShowOwner, which both read it back, and the game is saved when all is done.
    AssignCapos({});
    Record()->State = BuildingStates::Challenged;
    ChangeHouse();
    ShowOwner();
    SaveGameService::SaveGame();
}

void CityBuilding_Block::HideVictory()
{
    // Set before ShowOwner, which would otherwise go by the save and put the rival's content away.
    isVictoryHidden = true;
    FoldHouse();
    ShowOwner();
}

void CityBuilding_Block::ShowVictory()
{
    // HideVictory left houseIsAlive false, so ChangeHouse within ShowPurchase now finds a house to
    // build.
    isVictoryHidden = false;
    ShowPurchase();
}
