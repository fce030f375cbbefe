#pragma once

#include "engine/loop/task.h"
#include "game/family/rewards/reward_settings.h"
#include "game/framework/services/service_kinds.h"
#include "game/records/bundle_reveal_data.h"
#include "game/records/card_details.h"

class BriefcaseService;
class CurrencyService;
class InventoryService;

// Shows somebody or something new, one at a time. Whoever can do that sets himself here.
class ICardReveal
{
public:
    virtual ~ICardReveal() = default;
    virtual Task<> RevealCapo(std::string characterId, bool showDossier) = 0;
    virtual Task<> RevealWeapon(std::string name) = 0;
    virtual Task<> RevealPerk(PerkId perk) = 0;

    static inline ICardReveal* Active = nullptr;
};

// What settled debts are worth. Whoever keeps the ladder of debts sets it in the RewardService.
struct DebtCollectorRewardData
{
    float MinutesOfRoses = 0;   // of the rate, for each debt
    float RoseCoeffiecient = 0; // of the rate's growth, beyond a rose a debt
    float RoseMultiplier = 0;
};

// What fights, missions and cases pay: decides it and grants it. Each grant is told as a RewardObject, for the screen
// that shows it.
class RewardService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<RewardService>& c);

    using Rewards = std::vector<RewardObject>;
    using BriefcaseRef = std::shared_ptr<BriefcaseData>;

    // Fights
    double GetShootoutRewards_Cash() const;
    static double GetShootoutRewards_Roses_DC(std::optional<int> settledDebts = {}); // a minute; else of the player's
    static double GetRosesForDebt(int ladderIndex);                                  // once, for settling this one
    static inline DebtCollectorRewardData DebtRewards;
    // A new case, that is nobody's yet
    static BriefcaseRef GetShootoutReward_BriefCase(EBriefcaseType type);
    static BriefcaseRef GetFixedReward_BriefCase(const BundleRevealData& content, EBriefcaseType type);

    // The cases are gone, their contents the player's, and both are saved at once. One that has nothing in it stays
    // closed, and the others go on. What other draws the game makes stays as it would have been.
    Rewards OpenBriefcases(const std::vector<BriefcaseRef>& briefcases);
    Rewards OpenBriefcase(BriefcaseRef briefcase) { return OpenBriefcases({std::move(briefcase)}); }
    const BriefcaseSetting& GetBriefcaseSettings(EBriefcaseType type) const; // throws when there is none

    // All that is in the bundle but its cases, switches and boosts, and cards of capos by rarity
    Rewards SelectCards(const BundleRevealData& bundle);
    // All that is in the bundle, whose specific capos were hired when it was made
    Rewards AddBundleItemsToSaveData(const BundleRevealData& bundle);

    // Who and what is new, one reveal after the other. As long as nobody can show it, it waits in the save.
    static bool HasQueuedReveals(); // of people
    Task<> ShowRewardQueue();
    static void ClearRewardQueue();

    // Lets each reward fly to its place on the HUD.
    void SendRewardFlyoutRequests(const Rewards& rewards, bool enqueue);

    // What the player bought in versions before 1.4.0 lies in his inventory at the back end, which is asked at each
    // login what of it has to come into the save.
    Task<> BakeInventoryToSaveData();

    void InitEssentials() override;
    void InitFinal() override {}

private:
    Rewards GrantContent(const BriefcaseData& briefcase);
    Rewards DrawContent(const BriefcaseSetting& setting); // of common cases

    Ref<RewardSettings> settings;

    static inline BriefcaseService* briefcaseService = nullptr;
    static inline CurrencyService* currencyService = nullptr;
    static inline InventoryService* inventoryService = nullptr;
};
