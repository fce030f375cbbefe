#pragma once

#include "engine/loop/task.h"
#include "game/family/rewards/reward_settings.h"
#include "game/framework/helpers/active_interface.h"
#include "game/framework/services/service_kinds.h"
#include "game/records/bundle_reveal_data.h"
#include "game/records/card_details.h"
#include "game/state/currency_service.h"

#include <glm/vec2.hpp>

// Shows somebody or something new, one at a time. Whoever can do that sets himself here.
class ICardReveal : public ActiveInterface<ICardReveal>
{
public:
    virtual Task<> RevealCapo(std::string characterId, bool showDossier) = 0;
    virtual Task<> RevealWeapon(std::string name) = 0;
    virtual Task<> RevealPerk(PerkId perk) = 0;
};

// What settled debts are worth. Whoever keeps the ladder of debts sets it in the RewardService.
struct DebtCollectorRewardData
{
    float MinutesOfRoses = 0;   // of the rate, for each debt
    float RoseCoeffiecient = 0; // of the rate's growth, beyond a rose a debt
    float RoseMultiplier = 0;
};

// Who pays: as the reports name him, and where on the screen the reward sets off.
struct RewardSource
{
    std::string name;              // "Shootout"
    std::string item;              // of money, if that is told more exactly: "Debt Collector Shootout"
    std::optional<glm::vec2> from; // a pixel: icons fly from there to their counters, and none without it
    bool countersWait = false;     // until somebody calls ShowUnseenGains
    std::string kind = "Gameplay"; // of income, or "IAP"
    std::string received;          // in words of his own; else as RewardBundles::Describe has it
};

// What fights, missions and cases pay: decides it and grants it. Each grant is told as a RewardObject, for the screen
// that shows it.
class RewardService : public Object, public IServiceStandard, public ITill
{
public:
    static void Describe(Class<RewardService>& c);

    using Rewards = std::vector<RewardObject>;

    // The till. Whoever gives something to the player calls this alone: it is his, counted, reported, and saved
    // together with all that has changed in this frame. What nobody knows is logged, and the rest is paid.
    Rewards Pay(const BundleRevealData& reward, const RewardSource& source);
    void PayMoney(CurrencyTypes type, double amount, const std::string& kind, const std::string& what) override;
    // What Pay would return, for a screen that promises it. What is drawn by luck shows a card of its rarity.
    static Rewards Promise(const BundleRevealData& reward);

    // Fights
    double GetShootoutRewards_Cash() const;
    static double GetShootoutRewards_Roses_DC(std::optional<int> settledDebts = {}); // a minute; else of the player's
    static double GetRosesForDebt(int ladderIndex);                                  // once, for settling this one
    static inline DebtCollectorRewardData DebtRewards;
    // A new case, that is nobody's yet
    static BriefcaseDataRef GetShootoutReward_BriefCase(EBriefcaseType type);
    static BriefcaseDataRef GetFixedReward_BriefCase(const BundleRevealData& content, EBriefcaseType type);

    // The cases are gone, their contents the player's, and both are saved at once. One that has nothing in it stays
    // closed, and the others go on. What other draws the game makes stays as it would have been.
    Rewards OpenBriefcases(const std::vector<BriefcaseDataRef>& briefcases);
    Rewards OpenBriefcase(BriefcaseDataRef briefcase) { return OpenBriefcases({std::move(briefcase)}); }
    const BriefcaseSetting& GetBriefcaseSettings(EBriefcaseType type) const; // throws when there is none

    // Who and what is new, one reveal after the other. As long as nobody can show it, it waits in the save.
    static bool HasQueuedReveals(); // of people
    Task<> ShowRewardQueue();
    static void ClearRewardQueue();

    // Lets each reward fly to its place on the HUD, from a pixel or the middle of the screen.
    void SendRewardFlyoutRequests(const Rewards& rewards, bool enqueue, std::optional<glm::vec2> from = {});

    void InitEssentials() override;
    void InitFinal() override {}

private:
    struct Part;
    template <class Item, class Key>
    static Part CardsPart(const ItemCardReward& cards, const Key& key);
    template <class Item, class Key>
    static Part WholePart(const Key& key);
    static std::vector<Part> PartsOf(const BundleRevealData& bundle, bool countersWait);
    static Rewards Grant(const BundleRevealData& bundle, bool countersWait = false);

    Rewards GrantContent(const BriefcaseData& briefcase);
    Rewards DrawContent(const BriefcaseSetting& setting); // of common cases

    Ref<RewardSettings> settings;
};
