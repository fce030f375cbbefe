/*
 * Turns the player's save into JSON and back, answers a few questions about what it holds, and
 * decides which of two saves is further on. The descriptions tie each field to a short key, which
 * ToSaveText and FromSaveText rely on. Two saves are compared mainly by their visits: every visit
 * has a name and the highest number of saves noted for it, so a save that knows all that counts of
 * another's visits goes on from it. NoteVisit and NoteVisitsOf keep that list, and Continues and
 * CompareProgress read it. File names are compared separately, by the version at their end.
 */
#include "game/state/user_core_data.h"

#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/device/bytes.h"
#include "game/framework/helpers/game_exception.h"
#include "game/records/boost.h"
#include "game/state/openings.h"

#include <algorithm>

// Saves that are already written carry these keys, so a changed key no longer finds its old value.
// Keys differ by case alone in several places: "c" is the currency and "C" the character shards,
// "p" the play time and "P" the perks. A new key must differ from all the others here.
DESCRIBE(UserCoreData)
{
    c.Field("V", &UserCoreData::version);
    c.Field("CD", &UserCoreData::CityData);
    c.Field("MOP", &UserCoreData::mansionOperationProgress);
    c.Field("HSDC", &UserCoreData::HasSeenDebtCollector);
    c.Field("DCI", &UserCoreData::DebtCollectorIndex);
    c.Field("DCIFPT", &UserCoreData::DebtCollectorInstantFightPremiumToday);
    c.Field("p", &UserCoreData::TotalPlayTimeTicks);
    // The last thing that CompareProgress looks at, when neither visits nor cities decide.
    c.Field("S", &UserCoreData::LastSavePlayTimeTicks);
    c.Field("u", &UserCoreData::LastUploadTimeTicks);
    c.Field("VI", &UserCoreData::Visits);
    c.Field("h", &UserCoreData::SaveSyncHashedState);
    c.Field("c", &UserCoreData::Currency);
    c.Field("CT", &UserCoreData::CurrencyTotal);
    c.Field("BUST", &UserCoreData::buildingUpgradeSingleTotal);
    c.Field("BUMT", &UserCoreData::buildingUpgradeMaxTotal);
    c.Field("ST", &UserCoreData::shootoutTotal);
    c.Field("SWT", &UserCoreData::shootoutWinsTotal);
    c.Field("DCT", &UserCoreData::debtCollectorTotal);
    c.Field("DCWT", &UserCoreData::debtCollectorWinsTotal);
    c.Field("WT", &UserCoreData::weaponsTotal);
    c.Field("PT", &UserCoreData::perksTotal);
    c.Field("GT", &UserCoreData::gearTotal);
    c.Field("TT", &UserCoreData::giftsTotal);
    c.Field("M", &UserCoreData::mansionXp);
    c.Field("r", &UserCoreData::mansionRooms);
    c.Field("LCLR", &UserCoreData::lastClaimedLevelReward);
    c.Field("l", &UserCoreData::lastCapoArrivalTicks);
    c.Field("L", &UserCoreData::lastCapoArrivalCheckTicks);
    c.Field("U", &UserCoreData::unhiredCapos);
    // The length of this list sets how long the ledger counts an absence (WatchedTimeAway); while
    // it is empty, EarnsAlone is false and nothing is added.
    c.Field("H", &UserCoreData::hiredCapos);
    c.Field("I", &UserCoreData::currentCapoRarityChances);
    c.Field("CA", &UserCoreData::collectedCars);
    c.Field("GL", &UserCoreData::garageLevel);
    c.Field("GC", &UserCoreData::lastGarageCost);
    c.Field("C", &UserCoreData::characterShards);
    c.Field("W", &UserCoreData::weapons);
    c.Field("P", &UserCoreData::perks);
    c.Field("Tr", &UserCoreData::gifts);
    c.Field("Ge", &UserCoreData::gear);
    c.Field("B", &UserCoreData::briefcases);
    c.Field("PB", &UserCoreData::pendingBriefcasesToOpen);
    c.Field("BT", &UserCoreData::briefcasesTotal);
    c.Field("ECOI", &UserCoreData::EquipmentCaseOpenedItems);
    c.Field("ECDAW", &UserCoreData::EquipmentCaseDailyAdWatches);
    c.Field("HCPM", &UserCoreData::HighestCurrencyPerMinute);
    c.Field("SIP", &UserCoreData::StatIncreasePercent);
    c.Field("PBS_T", &UserCoreData::PoliticianBribeStartTime_Ticks);
    c.Field("PBE_T", &UserCoreData::PoliticianBribeEndTime_Ticks);
    c.Field("AREA", &UserCoreData::cityArea);
    c.Field("HUD", &UserCoreData::hudEnabled);
    c.Field("BST", &UserCoreData::boosts);
    c.Field("BSTE", &UserCoreData::boostExtraRewardCounter);
    c.Field("T_FC", &UserCoreData::nextFreeCashAdTime);
    c.Field("T_IB", &UserCoreData::nextIncomeBoostAdTime);
    c.Field("T_RTC", &UserCoreData::nextRewardedTrafficCarTime);
    c.Field("T_SP", &UserCoreData::starterPackOfferEndTime_Ticks);
    c.Field("T_SPHUD", &UserCoreData::starterPackHUDOfferLastShowTime_Ticks);
    c.Field("T_PSP", &UserCoreData::purchasedStarterPacks);
    c.Field("B_SP", &UserCoreData::hasSeenStarterPackOffer);
    c.Field("B_SPC", &UserCoreData::hasSeenStarterPackContents);
    c.Field("A_SOE_SO", &UserCoreData::SendShootoutOpenAnalyticEvent);
    c.Field("A_SOE_DC", &UserCoreData::SendDebtCollectorOpenAnalyticEvent);
    c.Field("AD_OWID", &UserCoreData::adOfferWallRewardId);
    c.Field("LRATS", &UserCoreData::lastRewardedAdTimeStamp);
    c.Field("T_TAP", &UserCoreData::timedAdProducts);
    c.Field("T_TSI", &UserCoreData::TimedStoreItems);
    c.Field("TSI_RT", &UserCoreData::TimedStoreItems_RefreshTime);
    c.Field("TSI_TRT", &UserCoreData::TimedStoreItems_TotalRefreshesToday);
    c.Field("TSI_MRT", &UserCoreData::TimedStoreItems_ManualRefreshesToday);
    c.Field("TSI_RTS", &UserCoreData::TimedStoreItems_RandomToSpecifics);
    c.Field("G_INTS", &UserCoreData::IntSaveData);
    c.Field("G_BOOLS", &UserCoreData::BoolSaveData);
    c.Field("G_STRS", &UserCoreData::StringSaveData);
    c.Field("C_FTUE", &UserCoreData::CompletedFTUEs);
    c.Field("C_FTUE_G", &UserCoreData::CompletedFtueGuids);
    c.Field("IP_FTUE_G", &UserCoreData::RunningFtueGuids);
    c.Field("P_FTUE_G", &UserCoreData::FtueProgress);
    c.Field("C_DFTUE", &UserCoreData::CompletedDynamicFTUEs);
    c.Field("OWTC", &UserCoreData::Offerwall_Total_Collected);
    c.Field("OWRQ", &UserCoreData::Offerwall_Rewards_Queue);
    c.Field("LCCPS", &UserCoreData::LastContentCompletePopupShown);
    // The start of the next absence: TimeService::OnCityChanged counts from here. At zero
    // EndAbsence adds no pay.
    c.Field("ACT_T", &UserCoreData::AppCloseTime_Ticks);
    c.Field("RP", &UserCoreData::HasRestoredPurchases);
    c.Field("VNHL", &UserCoreData::viewedNarrativeHashList);
    c.Field("SLU", &UserCoreData::shootoutLineUp);
    c.Field("SLU_DC", &UserCoreData::shootoutLineUp_DC);
    c.Field("LR", &UserCoreData::loginRewards);
    c.Field("LR_C", &UserCoreData::loginRewards_Claimed);
    c.Field("LR_LTC", &UserCoreData::loginRewards_LastTimeClaimed);
    c.Field("LRFW_C", &UserCoreData::loginRewards_FirstWeekClaimed);
    c.Field("LRFW_LTC", &UserCoreData::loginRewards_FirstWeekLastTimeClaimed);
    c.Field("IAP_RO", &UserCoreData::ReceivedOrders);
    c.Field("FPGB", &UserCoreData::FirstPurchaseGoldBonus);
    c.Field("FPSB", &UserCoreData::FirstPurchaseSilverBonus);
    c.Field("LIAPPT", &UserCoreData::lastIAPPurchaseTime_Ticks);
    c.Field("DEV_ABG", &UserCoreData::DEV_ABGroup);
    c.Field("L_EP", &UserCoreData::lifetimeEquippedPerks);
    c.Field("L_EW", &UserCoreData::lifetimeEquippedWeapons);
    c.Field("L_EG", &UserCoreData::lifetimeEquippedGear);
    c.Field("L_ET", &UserCoreData::lifetimeEquippedGifts);
    c.Field("PATCH_C", &UserCoreData::hasCardsPatchBeenApplied);
    c.Field("L_MC", &UserCoreData::lifetimeMissionsCompleted);
    c.Field("FF", &UserCoreData::ftueFlags);
    c.Field("LL_T", &UserCoreData::LastLessonTime_Ticks);
    c.Field("LL_D", &UserCoreData::DeedsBeforeLastLesson);
    c.Field("CRD_C", &UserCoreData::CapoCards);
    c.Field("CRD_W", &UserCoreData::WeaponCards);
    c.Field("CRD_P", &UserCoreData::PerkCards);
    c.Field("CRD_PI", &UserCoreData::PerkCardsById);
    c.Field("CRD_G", &UserCoreData::GearCards);
    c.Field("CRD_T", &UserCoreData::GiftCards);
    c.Field("TEQCIOL", &UserCoreData::TotalEquipmentCaseItemsObtainedOverLifetime);
    c.Field("ECSU", &UserCoreData::EquipmentCasesSeenUnlocked);
    c.Field("ECSE", &UserCoreData::EquipmentCasesSeenEquipped);
    c.Field("CQ_C", &UserCoreData::CapoRevealQueue);
    c.Field("CQ_W", &UserCoreData::WeaponRevealQueue);
    c.Field("CQ_P", &UserCoreData::PerkRevealQueue);
    c.Field("CQ_PI", &UserCoreData::PerkRevealQueueById);
    c.Field("IAP_NI", &UserCoreData::IAP_NoInterstitials);
    c.Field("IAP_FRA", &UserCoreData::IAP_FreeRewardedAds);
    c.Field("IAP_PCP", &UserCoreData::IAP_PurchasedCityPacks);
    c.Field("PLST", &UserCoreData::PopupLastShownTimes);
    c.Field("WNSV", &UserCoreData::WhatsNewSeenVersions);
    c.Field("RV_C", &UserCoreData::RewardedVideoDailyWatchCounts);
    c.Field("HUD_SV", &UserCoreData::surveyDone);
    c.Field("HUD_SV_1_4_0", &UserCoreData::surveyDone_1_4_0);
    c.Field("HUD_SV_1_5_0", &UserCoreData::surveyDone_1_5_0);
    c.Field("MISC_TL", &UserCoreData::TotalLogins);
    c.Field("MISC_TCO", &UserCoreData::TotalCasesOpened);
    c.Field("IUS", &UserCoreData::IsUpgradingSingle);
}

// True as soon as one product is neither bought nor turned down by the callback, which isn't asked
// about bought ones. An empty list gives false.
bool UserCoreData::StarterPackAvailable(std::span<const std::string> productIds,
                                        const std::function<bool(const std::string&)>& beginsWithAvailableBundle) const
{
    return std::ranges::any_of(
        productIds, [&](const std::string& id)
        { return std::ranges::count(purchasedStarterPacks, id) == 0 && beginsWithAvailableBundle(id); });
}

bool UserCoreData::CityPackAvailable() const
{
    // A pack serves three cities, the last one all that follow.
    constexpr int citiesPerPack = 3, packs = 5;
    // CityIndex counts from zero, hence the 1. With index 9 and the packs opening in city 3 this
    // is 7, and 7 / 3 + 1 gives the third pack.
    const int cities = CityData.CityIndex + 1 - Openings::CityOf(Feature::CityPacks); // since the first pack
    // Must come before the division, which rounds towards zero: -1 / 3 + 1 would already offer the
    // first pack.
    if (cities < 0)
        return false;
    int pack = std::min(cities / citiesPerPack + 1, packs);
    // Looks at the pack of the present city alone; an earlier one that wasn't bought doesn't
    // count. The zero in the name is fixed, so it fits numbers of one digit.
    return std::ranges::count(IAP_PurchasedCityPacks, Format("city_pack_0{0}", pack)) == 0;
}

bool UserCoreData::HasPoliticianModifierApplied(DateTime now) const
{
    // The end itself no longer counts, and the start isn't looked at.
    return now.ticks < PoliticianBribeEndTime_Ticks;
}

void UserCoreData::SetPopupLastShownTime(const std::string& panelId, DateTime now)
{
    PopupLastShownTimes[panelId] = now.ticks;
}

// Makes -1, 0 or 1 of the result of a <=> comparison.
static int Sign(auto order)
{
    return order > 0 ? 1 : order < 0 ? -1 : 0;
}

static constexpr size_t mostVisits = 1000; // about a year

// From the first of another save's visits that tells something. A full list has dropped its oldest ones, and whatever
// the other has before the first that both know may be among them.
static auto FirstThatCounts(const OrderedMap<std::string, int>& own, const OrderedMap<std::string, int>& others)
{
    auto isKnown = [&](const auto& visit) { return own.contains(visit.first); };
    // Say the own list is full and knows B, but neither A nor C. Of another save's A, B, C the
    // search then starts at B: A is passed over as perhaps dropped, while C still counts as
    // unknown. When no visit is shared, the result is the end.
    return own.size() < mostVisits ? others.begin() : std::ranges::find_if(others, isKnown);
}

// Whether this save contains all that counts of the other one. With x at 3 saves and y at 2 it
// continues a save with x at 3, but not one with x at 4, which was saved again elsewhere. If
// nothing counts, as with an empty list or a full one that shares no visit, the answer is false.
bool UserCoreData::Continues(const UserCoreData& other) const
{
    auto isKnown = [this](const auto& visit)
    {
        auto known = Visits.find(visit.first);
        return known != Visits.end() && known->second >= visit.second;
    };
    const auto first = FirstThatCounts(Visits, other.Visits);
    return first != other.Visits.end() && std::all_of(first, other.Visits.end(), isKnown);
}

void UserCoreData::NoteVisit(const std::string& visit, int saves)
{
    // A new visit starts from 0, and a known one never falls back to a smaller number, so noting
    // the same visit twice does no harm.
    Visits[visit] = std::max(Visits[visit], saves);
    // A call adds at most one visit, so dropping one is enough to keep the limit.
    if (Visits.size() > mostVisits)
        Visits.erase(Visits.begin());
}

// Takes over the other save's visits, so that this one can count as its continuation.
void UserCoreData::NoteVisitsOf(const UserCoreData& other)
{
    auto visit = FirstThatCounts(Visits, other.Visits);
    // A full list that shares no visit with the other would take over nothing, and Continues would
    // go on saying no. With the last visit noted, the two share one from which it can start. An
    // empty list has no last visit to step back to.
    if (visit == other.Visits.end() && !other.Visits.empty())
        --visit; // the last one stands for all
    for (; visit != other.Visits.end(); ++visit)
        NoteVisit(visit->first, visit->second);
}

std::string UserCoreData::NewVisit()
{
    // Six bytes make exactly eight characters of Base64, without padding.
    return Bytes::ToBase64(Bytes::Random(6));
}

// Positive when a is further on, negative when b is, and 0 when nothing tells them apart. A save
// beats a missing one, and two missing ones are equal. Visits come first, then the city, then the
// play time at the last save; a later step counts only if the earlier ones leave the matter open.
int UserCoreData::CompareProgress(const UserCoreData* a, const UserCoreData* b)
{
    if (!a || !b)
        return (a != nullptr) - (b != nullptr);
    // Decides only when exactly one of them continues the other, and then even against a higher
    // city. If both do, they know the same; if neither does, they have parted, and the city is
    // asked next.
    if (const bool goesOn = a->Continues(*b); goesOn != b->Continues(*a))
        return goesOn ? 1 : -1;
    if (a->CityData.CityIndex != b->CityData.CityIndex)
        return Sign(a->CityData.CityIndex <=> b->CityData.CityIndex);
    return Sign(a->LastSavePlayTimeTicks <=> b->LastSavePlayTimeTicks);
}

// Cuts the version behind the last underscore at its dots: "CoreData_1.10.0" gives "1", "10" and
// "0". The parts point into the given text, which has to outlive them.
static std::vector<std::string_view> FileNameParts(std::string_view fileName)
{
    // Without an underscore rfind returns npos, and adding 1 wraps it to 0, so the whole name
    // stays.
    fileName.remove_prefix(fileName.rfind('_') + 1);
    std::vector<std::string_view> parts;
    for (size_t end; (end = fileName.find('.')) != std::string_view::npos; fileName.remove_prefix(end + 1))
        parts.push_back(fileName.substr(0, end));
    // No dot follows the last part, so the loop leaves it over.
    parts.push_back(fileName);
    return parts;
}

// The sign of the result tells the order. Parts are compared as numbers, so 1.10.0 comes after
// 1.9.0, though as text it would come before.
int UserCoreData::CompareFileNameVersions(std::string_view a, std::string_view b)
{
    // The first builds wrote no version.
    constexpr std::string_view unversioned = "CoreData", first = "CoreData_1.0.0";
    // Without this the name itself would be taken for a version part, and reading it as a number
    // would fail.
    a = a == unversioned ? first : a;
    b = b == unversioned ? first : b;

    std::vector<std::string_view> partsOfA = FileNameParts(a), partsOfB = FileNameParts(b);
    for (size_t i = 0; i < std::min(partsOfA.size(), partsOfB.size()); ++i)
    {
        // Equal parts are passed over as text and never parsed, so a part that is no number
        // matters only where the names differ.
        if (partsOfA[i] == partsOfB[i])
            continue;
        try
        {
            return ParseInvariantCulture::Int(partsOfA[i]) - ParseInvariantCulture::Int(partsOfB[i]);
        }
        catch (const Error& error)
        {
            throw GameException(Format("{0}@ error parsing versions [{1}]/[{2}] part at index {3}\n{4}", "UserCoreData",
                                       a, b, i, error.what()));
        }
    }
    // All shared parts are equal, so the longer version is the later one: 1.2 against 1.2.1 gives
    // -1. The sizes are unsigned and are cast before the subtraction, so that it can go below
    // zero.
    return int(partsOfA.size()) - int(partsOfB.size());
}

std::string UserCoreData::ToSaveText() const
{
    return ToJson(*this).Dump();
}

UserCoreData UserCoreData::FromSaveText(std::string_view text)
{
    return FromSave(Json::Parse(text, "save"));
}

UserCoreData UserCoreData::FromSave(const Json& json)
{
    // Valid JSON may also be a list or a bare number. Such a text is refused here with an error
    // that names its kind, before any field is read.
    if (!json.IsObject())
        throw JsonError(Format("A save is an object, not {0}", json.KindName()));
    return FromJson<UserCoreData>(json);
}

DESCRIBE(TimedAdProduct)
{
    c.Field("T", &TimedAdProduct::time);
    c.Field("N", &TimedAdProduct::name);
}

// Keys have to be unique within their own type only, so "N" can stand for the name here and in
// TimedAdProduct.
DESCRIBE(TimedStoreItem)
{
    c.Field("N", &TimedStoreItem::name);
    c.Field("A", &TimedStoreItem::active);
    c.Field("S", &TimedStoreItem::skipped);
    c.Field("P", &TimedStoreItem::purchased);
    c.Field("D", &TimedStoreItem::normalizedDiscount);
}
