/*
 * Turns a day's reward, as written in the settings, into what is paid and what its tile shows.
 * Contents switches on the reward type and fills a BundleRevealData, with Payout working out money
 * and CardsOfPerson working out people. IconAddress and AmountText handle the special cases first
 * and otherwise describe the first item that RewardService promises for the same Contents. The two
 * settings classes find the pool of a day, and the calendar picks an entry from it.
 */
#include "game/store/login_rewards.h"

#include "engine/core/value_types.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/ui/widgets/ui_constant_settings.h"

DESCRIBE(LoginReward)
{
    FIELDS(rewardType, currencyType, currencyPayoutType, currencyToAward, minutesOfCurrency, currencyFallback,
           briefcases, capoCards, specificCapoCharacterId, random, weapons, perks, gearCards, giftCards);
}

// What it holds

double LoginReward::Payout() const
{
    // Hard currency is passed on as a plain amount even if its payout type says earnings per
    // minute, because IsPaidByTime rules it out.
    const RewardBundle::Earnings earnings{.payoutType = IsPaidByTime() ? currencyPayoutType : PayoutType::Amount,
                                          .amount = currencyToAward,
                                          .minutes = minutesOfCurrency,
                                          .fallback = currencyFallback};
    const double payout = earnings.Payout(currencyType);
    // A payout of 0 or less is replaced by the fallback, so a money reward with an amount left
    // blank still pays something.
    return payout > 0 ? payout : currencyFallback;
}

// Whoever is in the family already gets a few for his next rank.
CapoCardReward LoginReward::CardsOfPerson() const
{
    static constexpr int cardsForRank = 10;
    std::string id = specificCapoCharacterId;
    // A named person is taken as he is. Otherwise somebody unused of the wanted rarity is looked
    // for, and the id stays empty if there is nobody.
    if (id.empty())
        if (const CharacterRef newcomer = Service::Get<CharacterDataService>().FindUnusedCharacter(random.rarity))
            id = newcomer->id;
    const auto crafting = InventoryService::GetCraftingInfo<CharacterData>(id);
    // Somebody new brings as many cards as his crafting costs. It is 10 if he has a capo already,
    // or if no crafting info is found for the id.
    const bool isNew = crafting && !Service::Get<CapoService>().GetCapoOfCharacter(id);
    // The id is tested after the search, so the flag is set only when no person was found.
    return {{{isNew ? crafting->cost : cardsForRank}, id.empty(), random.rarity}, id};
}

BundleRevealData LoginReward::Contents() const
{
    BundleRevealData contents;
    switch (rewardType)
    {
    case RewardType::None:
        break;
    case RewardType::Currency:
        return RewardBundles::Money(currencyType, Payout());
    case RewardType::Briefcase:
        return RewardBundles::Cases(briefcases.type);
    case RewardType::CapoCard:
        // Tokens are counted by rarity and belong to no particular person.
        contents.capoTokens[capoCards.rarity] = capoCards.quantity;
        break;
    case RewardType::Capo:
        contents.capoCards = {CardsOfPerson()};
        break;
    case RewardType::Weapon:
        contents.weaponCards = {weapons};
        break;
    case RewardType::Perk:
        contents.perkCards = {perks};
        break;
    case RewardType::GearCard:
        contents.gearCards = {gearCards};
        break;
    case RewardType::GiftCard:
        contents.giftCards = {giftCards};
        break;
    }
    return contents;
}

// On its tile

std::string LoginReward::IconAddress() const
{
    if (rewardType == RewardType::Currency && currencyType == CurrencyTypes::Soft)
        return Constants().GetSoftCurrencyBundleIconAddress(Payout());
    // Contents may draw a different person with each call, so the tile shows the blank picture of
    // the rarity and names nobody.
    if (rewardType == RewardType::Capo && specificCapoCharacterId.empty())
        return Constants().rarities[size_t(random.rarity)].genericEmptyCapo;
    const RewardService::Rewards promised = RewardService::Promise(Contents());
    return promised.empty() ? "" : promised.front().CardDetails->IconAddress();
}

LocSubstring LoginReward::AmountText() const
{
    // 480 minutes give 8 and 100 give 2. This has to come before the general currency case, which
    // would show the sum instead.
    if (rewardType == RewardType::Currency && IsPaidByTime())
        return {LocID("LoginRewards_Hours"), {ToText(std::nearbyint(minutesOfCurrency / 60))}}; // halves to even
    if (rewardType == RewardType::Currency)
        return UvUtils::AbbreviatedString(Payout());
    // Taken from the setting, because Contents passes on only the type of the case.
    if (rewardType == RewardType::Briefcase)
        return Format("×{0}", briefcases.quantity);
    const RewardService::Rewards promised = RewardService::Promise(Contents());
    return promised.empty() ? "" : Format("×{0}", promised.front().Quantity);
}

// Calendars

DESCRIBE(LoginRewardsSettings)
{
    c.Extends<RemoteSettingsAsset>();
}

DESCRIBE(MonthlyLoginRewardsSettings)
{
    c.Extends<LoginRewardsSettings>();
    FIELDS(tier0Rewards, tier1Rewards, tier2Rewards, tier3Rewards, loginRewards);
}

std::span<const LoginReward> MonthlyLoginRewardsSettings::GetRewardPoolAtDayIndex(int dayIndex) const
{
    // In the order of LoginRewardTier, whose value is the index here. A new tier needs its pool at
    // the same place.
    const std::vector<LoginReward>* pools[] = {&tier0Rewards, &tier1Rewards, &tier2Rewards, &tier3Rewards};
    // The row is the day of the week and the column is the week: day 9 is row 2, column 1. From
    // day 28 on, the column is out of range and at() throws.
    const LoginRewardTier tier = loginRewards.at(size_t(dayIndex % daysPerWeek)).at(size_t(dayIndex / daysPerWeek));
    return *pools[size_t(tier)];
}

DESCRIBE(StaticLoginRewardsSettings)
{
    c.Extends<LoginRewardsSettings>();
    FIELDS(loginRewards);
}

std::span<const LoginReward> StaticLoginRewardsSettings::GetRewardPoolAtDayIndex(int dayIndex) const
{
    // The pool is a view of the one entry in the list, not a copy. Past the last day it is empty,
    // which the calendar turns into a reward of type None.
    return dayIndex < DayCount() ? std::span(&loginRewards[size_t(dayIndex)], 1) : std::span<const LoginReward>();
}
