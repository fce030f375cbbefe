/*
 * Turns a bundle into parts, each with the card that a screen may promise and the function that
 * gives it, and pays them out. Promise reads the first half of each part, Grant runs the second.
 * Pay grants first, then sets switches and boosts, reports, saves, and at last starts the icons
 * and notifications, which look at what the grant has left in stock. Parts are guarded one by one,
 * so one that fails doesn't stop the others.
 */
#include "engine/core/value_types.h"
#include "engine/loop/guard.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/state/boost_service.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/hud.h"

// Everything in a bundle is a part: how a screen shows it beforehand, and how it is given. So both are the same.
struct RewardService::Part
{
    // Made as soon as the parts are listed, while give does nothing until Grant calls it.
    RewardObject promise;
    std::function<Rewards()> give;
};

// A grant without a result becomes an empty list, so it adds nothing to what Grant collects.
static RewardService::Rewards AsList(std::optional<RewardObject> reward)
{
    return reward ? RewardService::Rewards{std::move(*reward)} : RewardService::Rewards();
}

// Of the one that is named, or of any of the rarity.
template <class Item, class Key>
RewardService::Part RewardService::CardsPart(const ItemCardReward& cards, const Key& key)
{
    // Luck decides only when give runs, so until then the promise can show no more than the
    // rarity.
    if (cards.isRandom)
        return {{std::make_shared<AnyCard>(Item::kind.type, cards.rarity), double(cards.quantity), true},
                [cards]
                {
                    // Chosen at compile time: people are drawn by AddCards from the whole reward,
                    // other items by AddCardsOfAny from its single values.
                    if constexpr (std::is_same_v<Item, CharacterData>)
                        return AsList(Service::Get<InventoryService>().AddCards(CapoCardReward{cards, ""}));
                    else
                        return AsList(Service::Get<InventoryService>().AddCardsOfAny<Item>(cards.rarity, cards.quantity,
                                                                                           cards.isNew));
                }};
    // Looked up while the parts are listed, not when they are given. An unknown key throws inside
    // the guard of PartsOf, so the part is missing from Promise and from Grant alike.
    const CardRef card = InventoryService::FindCard<Item>(key);
    if (!card)
        throw ArgumentError(Format("Nobody knows what {0} cards of {1} are", cards.quantity, key));
    return {{card, double(cards.quantity), true}, [key, quantity = cards.quantity] {
                return AsList(Service::Get<InventoryService>().AddCards<Item>(key, quantity));
            }};
}

// As many cards as make it
template <class Item, class Key>
RewardService::Part RewardService::WholePart(const Key& key)
{
    // The price of crafting serves as the quantity: with a cost of 30, the part promises and gives
    // 30 cards of this item.
    const auto info = InventoryService::GetCraftingInfo<Item>(key);
    if (!info)
        throw ArgumentError(Format("Nobody knows what {0} is", key));
    return CardsPart<Item>(ItemCardReward{{info->cost}}, key);
}

// The same bundle may be paid twice: each time there are new cases, with luck of their own.
static InventoryService::Briefcases NewCases(const InventoryService::Briefcases& models)
{
    // Only the type and the fixed content are carried over. The content is shared with the model,
    // not copied, so a change made through one would show in the other.
    InventoryService::Briefcases briefcases;
    for (const auto& model : models)
    {
        briefcases.push_back(RewardBundles::MakeBriefcase(model->Type));
        briefcases.back()->OverrideContent = model->OverrideContent;
    }
    return briefcases;
}

// What makes one part each: the entries of a list, and all cases of a grade, the lowest one first.
static const auto& PartsIn(const auto& list)
{
    return list;
}

// Being no template, this overload is preferred for a list of cases. Two Silver cases and a Gold
// one make two entries, and so two parts, with quantities 2 and 1.
static auto PartsIn(const InventoryService::Briefcases& briefcases)
{
    std::map<EBriefcaseType, InventoryService::Briefcases> grades;
    for (const BriefcaseDataRef& briefcase : briefcases)
        grades[briefcase->Type].push_back(briefcase);
    return grades;
}

std::vector<RewardService::Part> RewardService::PartsOf(const BundleRevealData& bundle, bool countersWait)
{
    // The type of an entry picks the overload, at compile time. A new list in ListsOf needs one
    // here that accepts its entries, or the code won't build.
    const Overloaded makePart{
        [&](const CurrencyQuantity& money)
        {
            return Part{{Service::Get<CurrencyService>().GetCurrencyCard(money.key), money.value},
                        [money, countersWait]
                        {
                            // The choice is about money alone: no other part looks at
                            // countersWait.
                            return Rewards{
                                countersWait ? Service::Get<CurrencyService>().AddCurrencyUnseen(money.key, money.value)
                                             : Service::Get<CurrencyService>().AddCurrency(money.key, money.value)};
                        }};
        },
        [](const BundleRevealData::NamedWeapon& weapon) { return WholePart<WeaponData>(weapon.Name); },
        [](const std::shared_ptr<Capo>& capo) { return WholePart<CharacterData>(capo->characterDataId); },
        [](const BundleRevealData::NamedPerk& perk) { return WholePart<PerkData>(perk.id); },
        [](const CapoCardReward& cards) { return CardsPart<CharacterData>(cards, cards.capoId); },
        [](const RarityReward& cards) {
            // Marked as random, the cards take the first branch of CardsPart, where the key isn't
            // looked up.
            return CardsPart<CharacterData>(ItemCardReward{cards, true, cards.rarity}, std::string());
        },
        [](const WeaponCardReward& cards) { return CardsPart<WeaponData>(cards, cards.weaponId); },
        [](const PerkCardReward& cards) { return CardsPart<PerkData>(cards, cards.id); },
        [](const GearCardReward& cards) { return CardsPart<GearData>(cards, cards.id); },
        [](const GiftCardReward& cards) { return CardsPart<GiftData>(cards, cards.id); },
        [](const std::pair<const Rarity, int>& tokens)
        {
            const auto [rarity, count] = tokens;
            return Part{{std::make_shared<CapoToken>(rarity), double(count)},
                        [=] { return Rewards{Service::Get<InventoryService>().AddCharacterShard(rarity, count)}; }};
        },
        [](const std::pair<const EBriefcaseType, InventoryService::Briefcases>& cases)
        {
            const auto& [type, briefcases] = cases;
            // The list is copied into give, because the map it comes from is gone by the time
            // Grant calls.
            return Part{{std::make_shared<BriefcaseRewardData>(type), double(briefcases.size())},
                        [briefcases = briefcases]
                        { return Service::Get<InventoryService>().AddBriefcase(NewCases(briefcases)); }};
        }};

    std::vector<Part> parts;
    auto add = [&](const auto& list)
    {
        // The guard is inside the loop, so an entry that throws costs only its own part. A map
        // made by PartsIn lives just as long as this loop, so no part may keep a reference to
        // entry.
        for (const auto& entry : PartsIn(list))
            RunGuarded("a reward", [&] { parts.push_back(makePart(entry)); });
    };
    // Goes through the lists in the order of ListsOf, which is therefore also the order of the
    // promised cards and of the grants.
    std::apply([&](const auto&... list) { (add(list), ...); }, ListsOf(bundle));
    return parts;
}

RewardService::Rewards RewardService::Grant(const BundleRevealData& bundle, bool countersWait)
{
    // Guarded once more, because give can fail even where the promise could be made. What earlier
    // parts gave stays given, and the result names only what came through.
    Rewards granted;
    for (const Part& part : PartsOf(bundle, countersWait))
        RunGuarded("a reward", [&] { std::ranges::move(part.give(), std::back_inserter(granted)); });
    return granted;
}

RewardService::Rewards RewardService::Promise(const BundleRevealData& reward)
{
    Rewards promised;
    for (const Part& part : PartsOf(reward, false))
        promised.push_back(part.promise);
    return promised;
}

// Switches and boosts, which no screen shows as a card.

static void AddTimedBoost(const Boost& boost, BoostType type)
{
    // A boost without a type or a time counts as none, so bundles that bring no boost can pass
    // through here, too.
    if (boost.type.empty() || !boost.time)
        return;
    // ToCount cuts the fraction off: 90.5 minutes become 90.
    const double minutes = TimeSpan{boost.time->duration}.TotalMinutes();
    Service::Get<BoostService>().AddBoost(type, boost.minAmount, RewardBundles::ToCount(minutes),
                                          BoostService::noLimit);
}

static void SetSwitches(const BundleRevealData& bundle)
{
    // Or-ing can only switch these on. A later bundle without them takes nothing away from a
    // player who has them already.
    SaveGameService::SaveData().IAP_NoInterstitials |= bundle.noInterstitials;
    SaveGameService::SaveData().IAP_FreeRewardedAds |= bundle.freeRewardedAds;
    AddTimedBoost(bundle.buildingIncomeMultiplier, BoostType::IAP_BuildingIncome);
    AddTimedBoost(bundle.offlineEarningsCapMultiplier, BoostType::IAP_OfflineEarningsCap);
}

// The till

// What flies by is named. Whoever joins introduces himself.
static void Tell(const RewardObject& paid)
{
    // Things without a stock entry get no line.
    const auto stock = InventoryService::StockOf(*paid.CardDetails);
    if (!stock)
        return;
    const LocSubstring name = NameOf(*paid.CardDetails);
    // Asked after the grant, so the stock already includes these cards. If 30 came and 5 are left,
    // they went into making it. If 30 came and 42 are there, it was made earlier or not at all,
    // and the line counts the cards.
    const bool isMade = stock->made && stock->cards < paid.Quantity; // of some of these cards
    if (!isMade)
    {
        const LocID cards = paid.Quantity == 1 ? "Mission_CardCame" : "Mission_CardsCame";
        // A notification has one value: the whole line.
        const LocSubstring line(cards, {name, ToText(paid.Quantity)});
        EventManager::FireGuarded(TextNotificationData{"Mission_Reward_Case", line, 5}, {});
    }
    else if (!dynamic_cast<const CharacterData*>(paid.CardDetails.get()))
        EventManager::FireGuarded(TextNotificationData{"City_BlockWon", name, 5}, {});
}

RewardService::Rewards RewardService::Pay(const BundleRevealData& reward, const RewardSource& source)
{
    // Has to come first: Tell and the flyouts read the stock and the reveal queues as the grant
    // leaves them.
    const Rewards paid = Grant(reward, source.countersWait);
    SetSwitches(reward);
    for (const CurrencyQuantity& money : reward.amountCurrencies)
        CurrencyService::Report(money.key, money.value, "Source", source.kind,
                                source.item.empty() ? source.name : source.item);
    const std::string received = source.received.empty() ? RewardBundles::Describe(reward) : source.received;
    EventManager::FireGuarded(RewardEvent{source.name, received}, this);
    // Comes after the grant, the switches and the event, so that what listeners change at once is
    // saved as well.
    SaveGameService::SaveGame();
    // Without a starting point there are neither icons nor notifications, which suits a caller
    // that shows the reward in its own way.
    if (source.from)
    {
        SendRewardFlyoutRequests(paid, false, source.from);
        std::ranges::for_each(paid, Tell);
    }
    return paid;
}

void RewardService::PayMoney(CurrencyTypes type, double amount, const std::string& kind, const std::string& what)
{
    // The other fields keep their defaults: the money is added by AddCurrency, no icon flies, and
    // the event gets its words from RewardBundles::Describe.
    Pay(RewardBundles::Money(type, amount), {.name = what, .kind = kind});
}
