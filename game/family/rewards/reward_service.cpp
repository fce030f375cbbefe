/*
 * Works out what fights and settled debts are worth, opens cases, reveals what is new and sends
 * icons to the HUD. OpenBriefcases takes each case through GrantContent, which prefers fixed
 * content, then a make that BriefcaseService opens, and last a draw from the settings here.
 * InitEssentials has to run before anything that reads those settings. New people, weapons and
 * perks wait in three queues of the save: ShowRewardQueue works them off, and the flyouts consult
 * them to see who was just made.
 */
#include "game/family/rewards/reward_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/settings_assets.h"
#include "game/backend/remote_config_service.h"
#include "game/family/cases/briefcase_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/state/boost_service.h"
#include "game/state/currency_service.h"
#include "game/state/flyout_service.h"

DESCRIBE(RewardService)
{
    c.Extends<IServiceStandard>();
    c.DependsOn<InventoryService>(); // it hears of a login first
}

void RewardService::InitEssentials()
{
    ITill::Active = this;
    settings = SettingsAssets::Get<RewardSettings>();
}

// Fights

double RewardService::GetShootoutRewards_Cash() const
{
    // Rounded up: a coefficient of 1.5 and a base of 25 give 37.5, so 38 is paid.
    return std::ceil(settings->CashIncomeLevelCoefficient * float(settings->CashIncomeRewardBaseAmount));
}

double RewardService::GetShootoutRewards_Roses_DC(std::optional<int> settledDebts)
{
    // Counts the debt that comes next. With 3 settled, a coefficient of 1.5 and a multiplier of 2,
    // next is 4 and the rate 4 + 5.0625 * 2 = 14.125.
    const int next = settledDebts.value_or(SaveGameService::SaveData().DebtCollectorIndex) + 1;
    const double rate = next + std::pow(double(DebtRewards.RoseCoeffiecient), next) * DebtRewards.RoseMultiplier;
    // Rounded down only after the remote multiplier: 14.125 times 10 gives 141, where rounding
    // first would give 140.
    return std::floor(rate * RemoteConfigService::Multiplier("economy_change_mansion_roses_multiplier"));
}

double RewardService::GetRosesForDebt(int ladderIndex)
{
    // The rate is whole by now: 14 roses a minute for 30 minutes make 420.
    return GetShootoutRewards_Roses_DC(ladderIndex) * DebtRewards.MinutesOfRoses;
}

BriefcaseDataRef RewardService::GetShootoutReward_BriefCase(EBriefcaseType type)
{
    return RewardBundles::MakeBriefcase(type);
}

BriefcaseDataRef RewardService::GetFixedReward_BriefCase(const BundleRevealData& content, EBriefcaseType type)
{
    BriefcaseDataRef briefcase = RewardBundles::MakeBriefcase(type);
    // The case gets a bundle of its own, so the caller's may change or go away afterwards.
    briefcase->OverrideContent = std::make_shared<BundleRevealData>(content);
    return briefcase;
}

// Cases

const BriefcaseSetting& RewardService::GetBriefcaseSettings(EBriefcaseType type) const
{
    const BriefcaseSetting* setting = settings->GetBriefcaseSetting(type);
    // GrantContent asks the settings directly instead, because there a missing entry means an
    // empty case and not an exception.
    if (!setting)
        throw GameException(Format("Nobody knows what is in a {0} case", type));
    return *setting;
}

template <class Item>
static std::vector<std::shared_ptr<const Item>> Pool(Rarity rarity)
{
    return UvUtils::GetOrDefault(ItemCatalogue<Item>::AllByRarity(), rarity);
}

static void Add(RewardService::Rewards& rewards, std::optional<RewardObject> reward)
{
    if (reward)
        rewards.push_back(std::move(*reward));
}

static bool CanBeDrawn(const RarityRewardTypeProbability& card)
{
    // People pass unchecked, weapons and perks need at least one item of the rarity, and other
    // kinds are refused. DrawContent relies on that when it treats whatever is neither weapon nor
    // perk as a person.
    return card.type == CardRewardType::Capo ||
           (card.type == CardRewardType::Weapon && !Pool<WeaponData>(card.rarity).empty()) ||
           (card.type == CardRewardType::Perk && !Pool<PerkData>(card.rarity).empty());
}

RewardService::Rewards RewardService::DrawContent(const BriefcaseSetting& setting)
{
    Rewards rewards;
    // Call this only after the checks in GrantContent: both weighted draws need a list with
    // something in it.
    const RarityRewardTypeProbability& card =
        UvUtils::GetWeightedRandomItem(setting.cardRewards, &RarityRewardProbability::probability);
    if (card.type == CardRewardType::Weapon)
        Add(rewards, Service::Get<InventoryService>().AddCardsOfAny<WeaponData>(card.rarity, card.quantity));
    else if (card.type == CardRewardType::Perk)
        Add(rewards, Service::Get<InventoryService>().AddCardsOfAny<PerkData>(card.rarity, card.quantity));
    else
        Add(rewards,
            Service::Get<InventoryService>().AddCards(CapoCardReward{{{card.quantity}, true, card.rarity}, ""}));

    auto addTokens = [&](const RarityRewardProbability& tokens)
    { rewards.push_back(Service::Get<InventoryService>().AddCharacterShard(tokens.rarity, tokens.quantity)); };
    addTokens(UvUtils::GetWeightedRandomItem(setting.tokenRewards, &RarityRewardProbability::probability));
    // These are rolled one by one, besides the weighted draw above, so none or several may come
    // along. A probability of 25 wins when the roll is below 25, about one time in four.
    for (const RarityRewardProbability& tokens : setting.tokenRewardsIndividuallyRolled)
        if (SharedRandom().Float(0, 100) < tokens.probability)
            addTokens(tokens);

    // An income of 200 a minute and 30 granted minutes make 6000. It is reported here because this
    // money doesn't go through Pay.
    const double cash = CityIncome::CurrencyPerMinute_NonZero * setting.minsCashGranted;
    CurrencyService::Report(CurrencyTypes::Soft, cash, "Source", "IAP",
                            Format("Briefcase: {0}", setting.BriefcaseType));
    rewards.push_back(Service::Get<CurrencyService>().AddCurrency(CurrencyTypes::Soft, cash));
    return rewards;
}

// Somebody who comes in a case brings tokens for stars along, as everybody does in a case of its make.
static RewardService::Rewards DrawMissingTokens(const BundleRevealData& content, const BriefcaseRef& make)
{
    // Content that brings tokens itself gets no more, and neither does content without cards of
    // people.
    if (!make || content.capoCards.empty() || !content.capoTokens.empty())
        return {};
    return make->RollItems(1, EBriefcaseItemTypes::Tokens);
}

RewardService::Rewards RewardService::GrantContent(const BriefcaseData& briefcase)
{
    const EBriefcaseTypes make = BriefcaseService::MakeOf(briefcase.Type);
    if (briefcase.OverrideContent)
    {
        Rewards rewards = Grant(*briefcase.OverrideContent);
        // Tokens are added only to content that was really granted. Otherwise they alone would
        // make the result look filled, and OpenBriefcases would remove a case whose content never
        // arrived.
        if (!rewards.empty())
            std::ranges::move(DrawMissingTokens(*briefcase.OverrideContent, BriefcaseService::TryGetBriefcase(make)),
                              std::back_inserter(rewards));
        return rewards;
    }
    if (make != EBriefcaseTypes::None)
        return Service::Get<BriefcaseService>().OpenBriefcase(make, 1);
    const BriefcaseSetting* setting = settings->GetBriefcaseSetting(briefcase.Type);
    // All is checked before the first draw, since a grant can't be taken back halfway. One entry
    // that can't be drawn keeps the whole case shut, however unlikely it is, so luck doesn't
    // decide whether a case opens.
    const bool canBeDrawn = setting && !setting->cardRewards.empty() && !setting->tokenRewards.empty() &&
                            std::ranges::all_of(setting->cardRewards, CanBeDrawn);
    return canBeDrawn ? DrawContent(*setting) : Rewards();
}

RewardService::Rewards RewardService::OpenBriefcases(const std::vector<BriefcaseDataRef>& briefcases)
{
    // Remembers the shared random state before the first Seed. The destructor puts it back on
    // every way out, also when an exception ends the loop.
    struct KeepRandom
    {
        ~KeepRandom() { SharedRandom().Restore(state); }
        const std::uint64_t state = SharedRandom().State();
    } keepRandom;
    Rewards all;
    for (const BriefcaseDataRef& briefcase : briefcases)
    {
        // Cases opened at the same clock reading would otherwise share a seed and draw the same.
        // At a reading of 1000 the first case gets 1001, the next 1002. Being static, the count
        // goes on from call to call.
        static int opened = 0; // several may be opened at one moment
        SharedRandom().Seed(int(Time::DeviceUtc()) + ++opened);
        Rewards rewards = GrantContent(*briefcase);
        if (rewards.empty())
        {
            Log::Error(Format("There is nothing in a {0} case: it stays closed", briefcase->Type));
            continue;
        }
        // Taken away only now that the content is granted, so a case that yields nothing isn't
        // lost.
        Service::Get<InventoryService>().RemoveBriefcase(briefcase);
        EventManager::FireGuarded(BriefcaseOpenEvent{BriefcaseService::MakeOf(briefcase->Type)}, this);
        std::ranges::move(rewards, std::back_inserter(all));
    }
    SaveGameService::SaveGame();
    return all;
}

// What is new

bool RewardService::HasQueuedReveals()
{
    return !SaveGameService::SaveData().CapoRevealQueue.empty();
}

void RewardService::ClearRewardQueue()
{
    // Forgets only what was still to be shown. What the player owns isn't touched.
    UserCoreData& save = SaveGameService::SaveData();
    save.CapoRevealQueue.clear();
    save.WeaponRevealQueue.clear();
    save.PerkRevealQueueById.clear();
}

// What comes in meanwhile is shown, too. Who is shown may leave the queue by himself.
template <class Key, class Show>
static Task<> ShowQueue(std::vector<Key> UserCoreData::*queue, Show show)
{
    while (!(SaveGameService::SaveData().*queue).empty())
    {
        // A copy, because the queue may change while the reveal is awaited. For the same reason
        // the save is read anew each round.
        const Key next = (SaveGameService::SaveData().*queue).front();
        Task<> reveal = show(next);
        co_await reveal;
        // Erased by value, not from the front: if the entry has already left, this does nothing,
        // where a pop would drop the next one unseen. An id that is queued twice is shown once.
        std::erase(SaveGameService::SaveData().*queue, next);
    }
}

Task<> RewardService::ShowRewardQueue()
{
    if (!ICardReveal::Active)
        co_return;
    // Copied, so that the loop doesn't depend on the settings' list while it is suspended. Each
    // queue is emptied before the next begins. What joins an earlier one meanwhile waits for
    // another call, unless the settings list that kind again.
    const std::vector<RewardQueueType> order = settings->rewardQueues;
    for (RewardQueueType type : order)
    {
        Task<> queue;
        if (type == RewardQueueType::Capo)
            queue = ShowQueue(&UserCoreData::CapoRevealQueue,
                              [](const std::string& id) { return ICardReveal::Active->RevealCapo(id, true); });
        else if (type == RewardQueueType::Weapon)
            queue = ShowQueue(&UserCoreData::WeaponRevealQueue,
                              [](const std::string& name) { return ICardReveal::Active->RevealWeapon(name); });
        else
            queue = ShowQueue(&UserCoreData::PerkRevealQueueById,
                              [](PerkId perk) { return ICardReveal::Active->RevealPerk(perk); });
        co_await queue;
    }
}

// On their way to the HUD

// Of somebody who was just made of his cards only those fly that are left.
template <class Item, class Queue>
static std::optional<int> CardsLeftAfterCrafting(const ICardDetails* card, const Queue& queue)
{
    auto item = dynamic_cast<const Item*>(card);
    // No value means that the card is of another kind or wasn't just made, and FlyingAmount asks
    // on. Zero is an answer of its own: all cards were used up, and none flies.
    if (!item || !UvUtils::Contains(queue, (*item).*Item::kind.key))
        return std::nullopt;
    return InventoryService::GetCardCount<Item>((*item).*Item::kind.key);
}

static int FlyingAmount(const RewardObject& reward)
{
    const UserCoreData& save = SaveGameService::SaveData();
    const ICardDetails* card = reward.CardDetails.get();
    if (auto cards = CardsLeftAfterCrafting<CharacterData>(card, save.CapoRevealQueue))
        return *cards;
    if (auto cards = CardsLeftAfterCrafting<WeaponData>(card, save.WeaponRevealQueue))
        return *cards;
    if (auto cards = CardsLeftAfterCrafting<PerkData>(card, save.PerkRevealQueueById))
        return *cards;
    // A fraction below one still sends an icon: 0.4 becomes 1, while 2.7 becomes 2.
    return reward.Quantity > 0 && reward.Quantity < 1 ? 1 : RewardBundles::ToCount(reward.Quantity);
}

void RewardService::SendRewardFlyoutRequests(const Rewards& rewards, bool enqueue, std::optional<glm::vec2> from)
{
    for (const RewardObject& reward : rewards)
    {
        // A reward without a card has neither picture nor target, so it is skipped like an amount
        // of zero or less.
        const int amount = reward.CardDetails ? FlyingAmount(reward) : 0;
        if (amount > 0)
            EventManager::FireGuarded(
                FlyoutService::FlyoutEvent_RequestPlay{.rewardType = reward.CardDetails->FlyoutTarget(),
                                                       .amount = amount,
                                                       .startPos = from,
                                                       .sprite = reward.CardDetails->IconAddress(),
                                                       .enqueue = enqueue},
                this);
    }
}
