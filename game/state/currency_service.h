#pragma once

#include "engine/core/callback.h"
#include "engine/scene/component.h"
#include "game/framework/helpers/active_interface.h"
#include "game/framework/services/service_kinds.h"
#include "game/state/currency_card.h"

#include <vector>

// Who sells money, as those know him who find that some is missing.
class ICurrencyStore : public ActiveInterface<ICurrencyStore>
{
public:
    virtual bool SellsCurrency(CurrencyTypes type) const = 0; // in the player's city
    virtual void NavigateToCurrency(CurrencyTypes type) = 0;  // opens over whatever he looks at

    static bool Sells(CurrencyTypes type) { return Active && Active->SellsCurrency(type); }
};

// The till (RewardService), for those below it who pay money.
class ITill : public ActiveInterface<ITill>
{
public:
    // For the reports: what kind of income it is ("Ad"), and what exactly ("OfferWall").
    virtual void PayMoney(CurrencyTypes type, double amount, const std::string& kind, const std::string& what) = 0;
};

// The player's money: whoever pays or charges him does it here, and then asks for a save. An amount that is no finite
// number is refused, with an error in the log.
class CurrencyService : public Component, public IServiceStandard
{
public:
    static void Describe(Class<CurrencyService>& c);

    static double GetCurrency(CurrencyTypes type);
    static double SoftCurrency() { return GetCurrency(CurrencyTypes::Soft); } // cash
    static double HardCurrency() { return GetCurrency(CurrencyTypes::Hard); } // gold
    static double CapoCurrency() { return GetCurrency(CurrencyTypes::Capo); } // roses
    static double PerkCurrency() { return GetCurrency(CurrencyTypes::Perk); }
    static double WeaponCurrency() { return GetCurrency(CurrencyTypes::Weapon); }
    static double MansionCurrency() { return GetCurrency(CurrencyTypes::Mansion); }
    static bool IsCurrencyAvailable(CurrencyTypes type); // he has had some

    // A price that reads like the balance can be paid. On request the player is told what he lacks, and led to where
    // it is sold; for cash never.
    static bool CanAfford(CurrencyTypes type, double cost, bool showStorePopup = false);

    // Without a business in his city he earns nothing, and needs his cash for the first one. So whoever else takes cash
    // there refuses it.
    static bool IsCashForFirstBusiness();

    // Whoever sells something calls this alone: the price is paid and reported, or the player told what he lacks.
    bool Spend(CurrencyTypes type, double price, const std::string& what);

    // For the reports: "Source" or "Sink", what kind of it, and what exactly.
    static void Report(CurrencyTypes type, double amount, const std::string& mode, const std::string& kind,
                       const std::string& what);

    // Takes the money, or does nothing but tell the player what he lacks.
    bool RemoveCurrency(CurrencyTypes type, double amount);
    bool RemoveCurrency(CurrencyTypes type, double amount, double& newBalance); // which may be a debt when it fails

    // These report nothing, and save nothing: payouts go through the till, RewardService::Pay. Only who tells of the
    // money himself adds it here: the houses, whose income comes too often for the till, a case that gives its price
    // back, what an old save is owed, and trials.
    double AddCurrencyQuick(CurrencyTypes type, double amount);  // the new balance
    RewardObject AddCurrency(CurrencyTypes type, double amount); // for screens that show what was won
    // Is his at once, but his counters wait until somebody shows them what he has gained.
    RewardObject AddCurrencyUnseen(CurrencyTypes type, double amount);
    void CountLater(CurrencyTypes type, double gained); // takes back what his counters have said already
    void ShowUnseenGains();
    static double GetSeenCurrency(CurrencyTypes type);   // what his counter says
    void SetCurrency(CurrencyTypes type, double amount); // no gain and no payment; at least 0
    void ResetAllCurrency();

    std::shared_ptr<const CurrencyCard> GetCurrencyCard(CurrencyTypes type) const;

    // Called in the order of subscription; an error in one is logged and stops neither the others nor the buyer.
    using CurrencyCallback = Callback<void(CurrencyTypes type, double amount)>;
    static void SubscribeToOnCurrencyChanged(CurrencyCallback callback); // with the new balance
    static void SubscribeToOnCurrencyAdded(CurrencyCallback callback);
    static void SubscribeToOnCurrencyRemoved(CurrencyCallback callback);
    static void UnsubscribeToOnCurrencyChanged(const CurrencyCallback& callback);
    static void UnsubscribeToOnCurrencyAdded(const CurrencyCallback& callback);
    static void UnsubscribeToOnCurrencyRemoved(const CurrencyCallback& callback);

    void InitEssentials() override;
    void InitFinal() override;

private:
    void OnUserLoggedIn();
    static void TellChange(CurrencyTypes type);
    static void ShowNotEnough(CurrencyTypes type);
};
