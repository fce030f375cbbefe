/*
 * Works out what a bundle gives this player at this moment, as much of it depends on his income,
 * his rooms and what he has bought before. One table describes the currencies, and nearly all the
 * money methods walk through it or look a row up. Contents gathers everything except the
 * first-time bonus. Whoever hands a bundle out adds that with AddFirstTimeBonus and only then
 * calls NoteFirstTimeBonus, after which it is no longer due.
 */
#include "game/store/reward_bundle.h"

#include "engine/core/value_types.h"
#include "game/backend/remote_config_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"

DESCRIBE(RewardBundle)
{
    FIELDS(name, cash, goldToAward, FirstTimeBonusGold, silverToAward, FirstTimeBonusSilver, capoCurrency, perkCurrency,
           weaponCurrency, briefcases, CapoTokens, CapoCards, WeaponCards, PerkCards, hasLimitedTime,
           limitedTime_Minutes, hasLimitedProgress, limitedProgress_CityIndex_Min, limitedProgress_CityIndex_Max,
           miscRewards, BuildingIncomeMultiplier, BuildingIncomeMultiplierDuration, OfflineEarningsCapAddedHours,
           OfflineEarningsCapMultiplierDuration);
}

DESCRIBE(RewardBundle::Earnings)
{
    FIELDS(payoutType, amount, minutes, minimum, fallback);
}

DESCRIBE(RewardBundle::BriefcaseReward)
{
    FIELDS(type, quantity);
}

// Money

// What differs between the currencies in a bundle, in the order in which they are shown
struct BundleCurrency
{
    CurrencyTypes type;
    // A row has either earnings or an amount. Payout counts on it: without earnings it reads the
    // amount unchecked.
    RewardBundle::Earnings RewardBundle::*earnings = nullptr;
    double RewardBundle::*amount = nullptr; // of one that nobody earns by the minute
    // The bonus and the list of those already paid go together; a row with one needs the other.
    double RewardBundle::*bonus = nullptr;
    std::vector<std::string> UserCoreData::*paidBonuses = nullptr;
};
// The order has a meaning beyond display, since Quantity takes the first currency that pays
// something.
static constexpr BundleCurrency currencies[] = {
    {.type = CurrencyTypes::Soft, .earnings = &RewardBundle::cash},
    {.type = CurrencyTypes::Hard,
     .amount = &RewardBundle::goldToAward,
     .bonus = &RewardBundle::FirstTimeBonusGold,
     .paidBonuses = &UserCoreData::FirstPurchaseGoldBonus},
    {.type = CurrencyTypes::Mansion,
     .amount = &RewardBundle::silverToAward,
     .bonus = &RewardBundle::FirstTimeBonusSilver,
     .paidBonuses = &UserCoreData::FirstPurchaseSilverBonus},
    {.type = CurrencyTypes::Capo, .earnings = &RewardBundle::capoCurrency},
    {.type = CurrencyTypes::Perk, .earnings = &RewardBundle::perkCurrency},
    {.type = CurrencyTypes::Weapon, .earnings = &RewardBundle::weaponCurrency},
};

// Null for a currency that has no row, so callers check before they read.
static const BundleCurrency* Find(CurrencyTypes type)
{
    return UvUtils::Find(currencies, [type](const BundleCurrency& currency) { return currency.type == type; });
}

// What all rooms of the player make of it together; none while he has no such room.
static std::optional<double> MadePerMinute(CurrencyTypes type)
{
    const auto& mansion = Service::Get<MansionService>();
    // No value and 0 differ: the first means that he has no such room, the second that his rooms
    // make nothing. HasItsRooms depends on it.
    std::optional<double> made;
    for (const MansionRoomSettings& room : mansion.Settings().roomSettings)
        if (room.currencyType == type && MansionService::GetRoomData(room.type))
            made = made.value_or(0) + mansion.GetCurrencyPerMinuteForRoom(room);
    return made;
}

// Screens cut off what is less than a whole, so rooms give no parts. A hair less is none, either.
static double EarnedIn(double minutes, CurrencyTypes type)
{
    // Soft money comes from the city, not from rooms, and isn't rounded.
    if (type == CurrencyTypes::Soft)
        return CityIncome::CurrencyPerMinute_NonZero * minutes;
    // At 0.5 a minute, 25 minutes make 12.5 and give 13. The small deduction keeps 12.00001, a
    // mere rounding error, from becoming 13. Without a room the result is 0.
    return std::ceil(MadePerMinute(type).value_or(0) * minutes - 1e-4);
}

double RewardBundle::Earnings::Payout(CurrencyTypes type) const
{
    if (payoutType == PayoutType::Amount)
        return amount;
    const double earned = EarnedIn(minutes, type);
    // The minimum lifts only what is earned: 40 with a minimum of 100 gives 100. Whoever earns
    // nothing gets the fallback, even if the minimum is higher.
    return earned > 0 ? std::max(earned, minimum) : fallback;
}

double RewardBundle::Payout(CurrencyTypes type) const
{
    const BundleCurrency* currency = Find(type);
    if (!currency)
        return 0;
    return currency->earnings ? (this->*currency->earnings).Payout(type) : this->*currency->amount;
}

double RewardBundle::Hours(CurrencyTypes type) const
{
    const BundleCurrency* currency = Find(type);
    const Earnings none, &earnings = currency && currency->earnings ? this->*currency->earnings : none;
    // Only pay by the minute has hours, so 120 minutes give 2. A fixed amount gives 0.
    return earnings.payoutType == PayoutType::EarningsPerMinute ? earnings.minutes / 60 : 0;
}

// The first time

double RewardBundle::FirstTimeBonus(CurrencyTypes type) const
{
    const BundleCurrency* currency = Find(type);
    // The bonus comes only on top of an amount of the same currency. Testing it first also makes
    // sure that the row has an amount to read.
    return currency && currency->bonus && this->*currency->amount > 0 ? this->*currency->bonus : 0;
}

bool RewardBundle::IsFirstTimeBonusDue(CurrencyTypes type) const
{
    // A bonus above 0 proves that the row exists and has its list, so Find is used unchecked after
    // it. The bundle's name in that list means that the bonus has been paid.
    return FirstTimeBonus(type) > 0 && !UvUtils::Contains(SaveGameService::SaveData().*Find(type)->paidBonuses, name);
}

void RewardBundle::AddFirstTimeBonus(BundleRevealData& contents) const
{
    for (const BundleCurrency& currency : currencies)
        if (IsFirstTimeBonusDue(currency.type))
        {
            const double bonus = FirstTimeBonus(currency.type);
            auto isSame = [&](const CurrencyQuantity& money) { return money.key == currency.type; };
            // The bonus joins money of its currency that is already there: 500 and a bonus of 500
            // become one entry of 1000.
            if (CurrencyQuantity* money = UvUtils::Find(contents.amountCurrencies, isSame))
                money->value += bonus;
            else
                contents.amountCurrencies.push_back({currency.type, bonus});
        }
}

void RewardBundle::NoteFirstTimeBonus() const
{
    for (const BundleCurrency& currency : currencies)
        if (IsFirstTimeBonusDue(currency.type))
            (SaveGameService::SaveData().*currency.paidBonuses).push_back(name);
}

std::optional<RewardObject> RewardBundle::Promise() const
{
    BundleRevealData contents = Contents();
    // The bonus is added so that he is promised what he would really get now.
    AddFirstTimeBonus(contents);
    const RewardService::Rewards rewards = RewardService::Promise(contents);
    // Several rewards can't be told as one, so two or more give nothing, just as none does.
    return rewards.size() == 1 ? std::optional(rewards.front()) : std::nullopt;
}

// Everything

static Boost BoostFor(BoostType type, double amount, float minutes)
{
    // The time runs from this call on, so contents that are made early and handed out late have
    // lost some of it.
    const std::int64_t now = Service::Get<TimeService>().TimeUTC().ticks;
    // Parts of a minute are cut off: 90.5 minutes last 90.
    return {.type = ToText(type),
            .minAmount = amount,
            .time = Boost::TimeRange{now, std::int64_t(minutes) * TimeSpan::ticksPerMinute}};
}

BundleRevealData RewardBundle::Contents() const
{
    BundleRevealData contents;
    for (const BundleCurrency& currency : currencies)
        if (const double amount = Payout(currency.type); amount > 0)
            contents.amountCurrencies.push_back({currency.type, amount});
    for (const BriefcaseReward& briefcase : briefcases)
        RewardBundles::Merge(contents, RewardBundles::Cases(briefcase.type, briefcase.quantity));
    for (const RarityReward& tokens : CapoTokens)
        contents.capoTokens[tokens.rarity] += tokens.quantity;
    contents.capoCards = CapoCards;
    contents.weaponCards = WeaponCards;
    contents.perkCards = PerkCards;
    // A bundle has one value here, so at most one of the four favours below is set.
    contents.noInterstitials = miscRewards == MiscRewards::NoInterstitials;
    contents.freeRewardedAds = miscRewards == MiscRewards::FreeRewardedAds;
    if (miscRewards == MiscRewards::BuildingIncomeMultiplier)
        contents.buildingIncomeMultiplier =
            BoostFor(BoostType::IAP_BuildingIncome, BuildingIncomeMultiplier, BuildingIncomeMultiplierDuration);
    if (miscRewards == MiscRewards::OfflineEarningsCapMultiplier)
        contents.offlineEarningsCapMultiplier = BoostFor(
            BoostType::IAP_OfflineEarningsCap, OfflineEarningsCapAddedHours, OfflineEarningsCapMultiplierDuration);
    return contents;
}

double RewardBundle::Quantity() const
{
    double quantity = 0;
    // The first currency that pays something is taken, and later ones are passed over. Soft money
    // doesn't count.
    for (const BundleCurrency& currency : currencies)
        if (quantity <= 0 && currency.type != CurrencyTypes::Soft)
            quantity = Payout(currency.type);
    auto count = [&quantity](const auto& cards)
    {
        // Each list that isn't empty starts again from 0, so the last such list decides. With 50
        // gold, 3 tokens and 2 capo cards, the steps are 50, 3 and 2.
        if (!cards.empty())
            quantity = 0;
        for (const QuantityReward& card : cards)
            quantity += card.quantity;
    };
    count(CapoTokens);
    count(CapoCards);
    count(PerkCards);
    count(WeaponCards);
    return quantity;
}

bool RewardBundle::IsAvailable() const
{
    const UserCoreData& save = SaveGameService::SaveData();
    const int city = save.CityData.CityIndex;
    // The end is that of the starter pack offer in his save. The moment of the end itself is
    // already too late.
    const bool isInTime =
        !hasLimitedTime || Service::Get<TimeService>().TimeUTC().ticks < save.starterPackOfferEndTime_Ticks;
    // Both bounds belong to the range: from 2 to 4, cities 2, 3 and 4 qualify.
    return isInTime &&
           (!hasLimitedProgress || (limitedProgress_CityIndex_Min <= city && city <= limitedProgress_CityIndex_Max));
}

bool RewardBundle::HasItsRooms() const
{
    auto lacksRoom = [this](const BundleCurrency& currency)
    {
        // A fallback or fixed amount can pay even without a room, so Payout alone doesn't tell.
        // Such a bundle fails here, as he would get a currency that none of his rooms makes. Soft
        // money needs no room, and plain amounts aren't tested.
        return currency.earnings && currency.type != CurrencyTypes::Soft && Payout(currency.type) > 0 &&
               !MadePerMinute(currency.type);
    };
    return !UvUtils::Exists(currencies, lacksRoom);
}

// In place of another

DESCRIBE(ReplacedProduct)
{
    FIELDS(product, abTestingTarget);
}

bool ReplacedProduct::IsNow(std::string_view id) const
{
    return product == id && (abTestingTarget.empty() || RemoteConfigService::IsOn(abTestingTarget));
}
