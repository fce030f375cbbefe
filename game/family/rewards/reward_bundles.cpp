/*
 * Builds, searches, describes and joins bundles of rewards. Make turns a record of purchases into
 * a bundle: it creates the cases and capos, turns minutes of income into sums and starts the
 * boosts at the present time. Money, Cases and FixedCase build small bundles directly. Describe
 * and Merge walk the lists that ListsOf yields, so they depend on its order and on the types in
 * it.
 */
#include "game/family/rewards/reward_bundles.h"

#include "engine/core/number_text.h"
#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/state/time_service.h"

#include <climits>

// Some keys differ only in case: "c" is for sums of money and "C" for capos, "p" for minutes of
// income and "P" for perks. Whatever reads them must tell the cases apart.
DESCRIBE(HashedSaveSync_1_4_0)
{
    c.Field("c", &HashedSaveSync_1_4_0::amountCurrencies);
    c.Field("p", &HashedSaveSync_1_4_0::instantCurrencies);
    c.Field("B", &HashedSaveSync_1_4_0::briefcases);
    c.Field("C", &HashedSaveSync_1_4_0::specificCapos);
    c.Field("W", &HashedSaveSync_1_4_0::weapons);
    c.Field("P", &HashedSaveSync_1_4_0::perks);
    c.Field("CT", &HashedSaveSync_1_4_0::capoTokens);
    c.Field("CC", &HashedSaveSync_1_4_0::capoCards);
    c.Field("RCC", &HashedSaveSync_1_4_0::randomisedCapoCards);
    c.Field("NI", &HashedSaveSync_1_4_0::noInterstitials);
    c.Field("FRA", &HashedSaveSync_1_4_0::freeRewardedAds);
    c.Field("BI", &HashedSaveSync_1_4_0::buildingIncomeMultiplier);
    c.Field("OEC", &HashedSaveSync_1_4_0::offlineEarningsMultiplier);
}

DESCRIBE(HashedSaveSync_1_4_0::MinutesOfCurrency)
{
    c.Field("Item1", &MinutesOfCurrency::type);
    c.Field("Item2", &MinutesOfCurrency::minutes);
    c.Field("Item3", &MinutesOfCurrency::atLeast);
}

DESCRIBE(HashedSaveSync_1_4_0::CurrencyBoost)
{
    FIELDS(amount, minsDuration);
}

int RewardBundles::ToCount(double amount)
{
    // NaN is caught first because clamp would let it through, and turning it into an int is
    // undefined. Fractions are cut off, so 3.9 gives 3, and 1e12 gives the largest int.
    return std::isnan(amount) ? 0 : int(std::clamp<double>(amount, INT_MIN, INT_MAX));
}

BriefcaseDataRef RewardBundles::MakeBriefcase(EBriefcaseType type)
{
    auto briefcase = std::make_shared<BriefcaseData>();
    briefcase->Type = type;
    // Each case takes its own seed from the shared generator, so two of the same type can be told
    // apart. Cases below does not draw one.
    briefcase->Seed = SharedRandom().Int(-INT_MAX, INT_MAX);
    return briefcase;
}

static void AddWeapon(BundleRevealData& bundle, const std::string& name)
{
    // A name that the service does not know is dropped without a word. The bundle gets the
    // weapon's own key, not the name passed in.
    if (WeaponService::ItemRef weapon = WeaponService::TryGet(name))
        bundle.newWeapons.push_back({weapon->Key()});
}

static void AddPerk(BundleRevealData& bundle, PerkId id)
{
    if (PerkService::TryGet(id))
        bundle.newPerks.push_back({id});
}

static Boost MakeBoost(BoostType type, const HashedSaveSync_1_4_0::CurrencyBoost& boost)
{
    // Minutes become whole milliseconds before they become ticks: 1.5 minutes are 90000
    // milliseconds. Rounding comes before the cast, which would cut 5999.99 down to 5999.
    const double milliseconds = std::round(boost.minsDuration * 60000.0);
    const std::int64_t now = Service::Get<TimeService>().TimeUTC().ticks;
    return {.type = ToText(type),
            .minAmount = boost.amount,
            .time = Boost::TimeRange{now, std::int64_t(milliseconds) * TimeSpan::ticksPerMillisecond}};
}

static double IncomePerMinute(CurrencyTypes type)
{
    if (type == CurrencyTypes::Soft)
        return CityIncome::CurrencyPerMinute_NonZero;
    // Roses count as income only for a player who has the garden. For him without it, and for the
    // other currencies, the result is 0, so Make falls back on the guaranteed amount.
    const bool isMade =
        type == CurrencyTypes::Capo && SaveGameService::SaveData().mansionRooms.contains(MansionRoomType::Garden);
    return isMade ? RewardService::GetShootoutRewards_Roses_DC() : 0;
}

BundleRevealData RewardBundles::Make(const HashedSaveSync_1_4_0& purchases)
{
    BundleRevealData bundle;
    // A count of 0 or less adds no case.
    for (const auto& [type, count] : purchases.briefcases)
        for (int i = 0; i < count; ++i)
            bundle.newBriefcases.push_back(MakeBriefcase(type));
    for (const auto& [rarity, amount] : purchases.capoTokens)
        bundle.capoTokens[rarity] += ToCount(amount);
    for (const auto& [id, amount] : purchases.capoCards)
    {
        CapoCardReward& card = bundle.capoCards.emplace_back();
        card.capoId = id;
        card.quantity = ToCount(amount);
    }
    // Each capo is new and has only his character's id set; his other fields keep their defaults.
    for (const std::string& id : purchases.specificCapos)
        bundle.newSpecificCapos.emplace_back(std::make_shared<Capo>())->characterDataId = id;
    for (const auto& [rarity, amount] : purchases.randomisedCapoCards)
    {
        RarityReward& card = bundle.randomCapoCard.emplace_back();
        card.rarity = rarity;
        card.quantity = ToCount(amount);
    }
    // The set drops repeated names and puts the rest in alphabetical order, so a weapon listed
    // twice is given once. Perks below are not filtered like this.
    for (const std::string& weapon : std::set(purchases.weapons.begin(), purchases.weapons.end()))
        AddWeapon(bundle, weapon);
    for (PerkId perk : purchases.perks)
        AddPerk(bundle, perk);
    for (const auto& [type, minutes, atLeast] : purchases.instantCurrencies)
    {
        // The buyer gets the larger of the two: 60 minutes at 50 a minute are 3000, but with at
        // least 5000 promised he gets 5000. The sum depends on his income at the moment of this
        // call.
        bundle.amountCurrencies.push_back({type, std::max(IncomePerMinute(type) * minutes, atLeast)});
    }
    // A currency that also came from minutes gets a second entry here; the two are not added up.
    for (const auto& [type, amount] : purchases.amountCurrencies)
        bundle.amountCurrencies.push_back({type, amount});
    bundle.noInterstitials = purchases.noInterstitials;
    bundle.freeRewardedAds = purchases.freeRewardedAds;
    if (purchases.buildingIncomeMultiplier)
        bundle.buildingIncomeMultiplier = MakeBoost(BoostType::IAP_BuildingIncome, *purchases.buildingIncomeMultiplier);
    if (purchases.offlineEarningsMultiplier)
        bundle.offlineEarningsCapMultiplier =
            MakeBoost(BoostType::IAP_OfflineEarningsCap, *purchases.offlineEarningsMultiplier);
    return bundle;
}

BundleRevealData RewardBundles::Money(CurrencyTypes type, double amount)
{
    BundleRevealData bundle;
    bundle.amountCurrencies = {{type, amount}};
    return bundle;
}

BundleRevealData RewardBundles::Cases(EBriefcaseType type, int count)
{
    BundleRevealData bundle;
    for (int i = 0; i < count; ++i)
        bundle.newBriefcases.push_back(std::make_shared<BriefcaseData>(BriefcaseData{.Type = type}));
    return bundle;
}

BundleRevealData RewardBundles::FixedCase(EBriefcaseType type, BundleRevealData content)
{
    BundleRevealData bundle = Cases(type);
    // Cases must make at least one case when no count is given, or front would have nothing to
    // return. The content moves into the case and does not show in the outer lists.
    bundle.newBriefcases.front()->OverrideContent = std::make_shared<BundleRevealData>(std::move(content));
    return bundle;
}

bool RewardBundles::HasCardsOf(const BundleRevealData& bundle, const std::string& capoId)
{
    // A case with fixed content is searched too, and so are the cases inside it. Cards of a random
    // capo do not count, since only their rarity is known here.
    return UvUtils::Exists(bundle.capoCards, [&](const CapoCardReward& cards) { return cards.capoId == capoId; }) ||
           UvUtils::Exists(bundle.newBriefcases, [&](const BriefcaseDataRef& briefcase)
                           { return briefcase->OverrideContent && HasCardsOf(*briefcase->OverrideContent, capoId); });
}

std::string RewardBundles::Describe(const BundleRevealData& bundle)
{
    // A random card has no item yet, so its rarity stands in the place of the id.
    auto cardsOf = [](std::string_view kind, const ItemCardReward& cards, const auto& key)
    { return Format("{0}={1}", kind, cards.isRandom ? ToText(cards.rarity) : ToText(key)); };
    // One entry for each type of element in ListsOf; a new type there does not compile until it
    // has its own line here. Only money shows its amount. Tokens and random cards both read
    // "capoCard=" and the rarity.
    const Overloaded describe{
        [](const CurrencyQuantity& money) { return Format("{0}={1}", money.key, ToText(money.value, "E")); },
        [](const BriefcaseDataRef& briefcase) { return Format("briefcase={0}", briefcase->Type); },
        [](const std::pair<const Rarity, int>& tokens) { return Format("capoCard={0}", tokens.first); },
        [](const RarityReward& cards) { return Format("capoCard={0}", cards.rarity); },
        [&](const CapoCardReward& cards) { return cardsOf("capo", cards, cards.capoId); },
        [&](const WeaponCardReward& cards) { return cardsOf("weapon", cards, cards.weaponId); },
        [&](const PerkCardReward& cards) { return cardsOf("perk", cards, cards.id); },
        [&](const GearCardReward& cards) { return cardsOf("gear", cards, cards.id); },
        [&](const GiftCardReward& cards) { return cardsOf("gift", cards, cards.id); },
        [](const std::shared_ptr<Capo>& capo) { return Format("capo={0}", capo->characterDataId); },
        [](const BundleRevealData::NamedWeapon& weapon) { return Format("weapon={0}", weapon.Name); },
        [](const BundleRevealData::NamedPerk& perk) { return Format("perk={0}", perk.id); }};
    std::vector<std::string> words;
    // The lists are taken one after another, so the words follow the order of ListsOf.
    auto add = [&](const auto&... list) { (std::ranges::transform(list, std::back_inserter(words), describe), ...); };
    std::apply(add, ListsOf(bundle));
    return Join(words, ",", std::identity());
}

template <class T>
static void Append(std::vector<T>& list, const std::vector<T>& added)
{
    list.insert(list.end(), added.begin(), added.end());
}

// Tokens are counted by rarity, so the counts are added: 2 and 3 of the same rarity make 5. The
// vectors above just grow longer and keep repeated entries.
static void Append(OrderedMap<Rarity, int>& tokens, const OrderedMap<Rarity, int>& added)
{
    for (const auto& [rarity, count] : added)
        tokens[rarity] += count;
}

void RewardBundles::Merge(BundleRevealData& bundle, const BundleRevealData& other)
{
    // The two applies unpack both bundles side by side, so each list meets its counterpart. Cases
    // and capos are held by pointer, and after the merge both bundles share them.
    auto append = [&](auto&... list)
    { std::apply([&](const auto&... added) { (Append(list, added), ...); }, ListsOf(other)); };
    std::apply(append, ListsOf(bundle));
    bundle.noInterstitials |= other.noInterstitials;
    bundle.freeRewardedAds |= other.freeRewardedAds;
    // Two boosts are not combined. The bundle's own stays if it has a time, and the other one is
    // taken only where there is none.
    for (auto boost : {&BundleRevealData::buildingIncomeMultiplier, &BundleRevealData::offlineEarningsCapMultiplier})
        if (!(bundle.*boost).time)
            bundle.*boost = other.*boost;
}
