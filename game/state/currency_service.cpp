/*
 * Keeps the player's balances in the save and tells the HUD and all subscribers of each change.
 * Gains, payments and direct settings first check that the new balance is finite, then write it,
 * and only then tell anyone. Gains that are still to be shown on screen are counted apart: the
 * balance has them at once, while the HUD gets the balance less these. The listeners and the
 * unseen gains are static and so outlive a single service object.
 */
#include "game/state/currency_service.h"

#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "engine/core/value_types.h"
#include "engine/device/http.h"
#include "engine/loop/guard.h"
#include "engine/loop/waits.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/records/game_events.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/hud.h"
#include "game/ui/texts/loc_struct.h"

#include <cmath>

DESCRIBE(CurrencyService)
{
    c.Extends<Component, IServiceStandard>();
}

// Who listens

static Signal<CurrencyTypes, double> onCurrencyChanged;
// Added and removed pass on the amount that moved, changed passes on the new balance. For one gain
// or payment the former is told first.
static Signal<CurrencyTypes, double> onCurrencyAdded;
static Signal<CurrencyTypes, double> onCurrencyRemoved;

static const CurrencyService::CurrencyCallback& Valid(const CurrencyService::CurrencyCallback& callback,
                                                      std::string_view signal)
{
    // An empty callback is refused here, where the caller can still be found, and not later when
    // the signal fires.
    if (callback == nullptr)
        throw GameException(Format("[CurrencyService] Trying to subscribe to {0} with an invalid callback", signal));
    return callback;
}

void CurrencyService::SubscribeToOnCurrencyChanged(CurrencyCallback callback)
{
    onCurrencyChanged.Add(Valid(callback, "OnCurrencyChanged"));
}

void CurrencyService::SubscribeToOnCurrencyAdded(CurrencyCallback callback)
{
    onCurrencyAdded.Add(Valid(callback, "OnCurrencyAdded"));
}

void CurrencyService::SubscribeToOnCurrencyRemoved(CurrencyCallback callback)
{
    onCurrencyRemoved.Add(Valid(callback, "OnCurrencyRemoved"));
}

void CurrencyService::UnsubscribeToOnCurrencyChanged(const CurrencyCallback& callback)
{
    onCurrencyChanged.Remove(Valid(callback, "OnCurrencyChanged"));
}

void CurrencyService::UnsubscribeToOnCurrencyAdded(const CurrencyCallback& callback)
{
    onCurrencyAdded.Remove(Valid(callback, "OnCurrencyAdded"));
}

void CurrencyService::UnsubscribeToOnCurrencyRemoved(const CurrencyCallback& callback)
{
    onCurrencyRemoved.Remove(Valid(callback, "OnCurrencyRemoved"));
}

// The money has changed hands already: nobody who hears of it may stop the one who pays.
static void Tell(const Signal<CurrencyTypes, double>& listeners, CurrencyTypes type, double amount)
{
    // Each listener is guarded by itself, so that one that throws does not keep the others from
    // hearing.
    listeners.ForEach([&](const CurrencyService::CurrencyCallback& listener)
                      { RunGuarded("a listener of the currencies", [&] { listener(type, amount); }); });
}

void CurrencyService::TellChange(CurrencyTypes type)
{
    // The HUD gets the seen balance, listeners the full one. With 150 owned and 100 still unseen,
    // the HUD shows 50 and listeners hear 150. Without a panel service, or a HUD that can show
    // currencies, listeners are told all the same.
    if (auto* panels = Service::TryGet<DunmarrowUIPanelService>())
        if (auto hud = dynamic_cast<IHud*>(&panels->GetPanel(UIPanelIds::HUD)))
            hud->SetCurrency(type, GetSeenCurrency(type));
    Tell(onCurrencyChanged, type, GetCurrency(type));
}

// Balances

static const double* FindBalance(CurrencyTypes type)
{
    const auto& balances = SaveGameService::SaveData().Currency;
    // Searched without creating an entry, because a missing entry means something of its own: see
    // IsCurrencyAvailable and the login.
    auto found = balances.find(type);
    return found == balances.end() ? nullptr : &found->second;
}

double CurrencyService::GetCurrency(CurrencyTypes type)
{
    const double* balance = FindBalance(type);
    return balance ? *balance : 0;
}

bool CurrencyService::IsCurrencyAvailable(CurrencyTypes type)
{
    // A balance of 0 counts as available. What matters is that the save has an entry.
    return FindBalance(type) != nullptr;
}

// Else it would spoil the save for good.
static bool IsSound(double newBalance, CurrencyTypes type, double amount)
{
    if (!std::isfinite(newBalance))
        Log::Error(Format("[CurrencyService] {0} {1} would leave no finite balance", amount, type));
    return std::isfinite(newBalance);
}

void CurrencyService::SetCurrency(CurrencyTypes type, double amount)
{
    if (!IsSound(amount, type, amount))
        return;
    // A negative amount becomes 0. The lifetime total is left alone, as this is no gain.
    SaveGameService::SaveData().Currency[type] = std::max(amount, 0.0);
    TellChange(type);
}

void CurrencyService::ResetAllCurrency()
{
    // The entries stay in the save with 0, so these currencies still count as available.
    for (const CurrencyKind& kind : CurrencyKind::All())
        SetCurrency(kind.type, 0);
}

// Gains

static OrderedMap<CurrencyTypes, double> unseenGains;

double CurrencyService::AddCurrencyQuick(CurrencyTypes type, double amount)
{
    const double newBalance = GetCurrency(type) + amount;
    // Checked before anything is written, so a refused gain changes neither the total nor the
    // balance.
    if (!IsSound(newBalance, type, amount))
        return GetCurrency(type);
    UserCoreData& save = SaveGameService::SaveData();
    // The total grows with gains and is not lowered by payments.
    save.CurrencyTotal[type] += amount;
    save.Currency[type] = newBalance;
    Tell(onCurrencyAdded, type, amount);
    TellChange(type);
    // While gains of this type are unseen, the sound waits for ShowUnseenGains.
    if (!unseenGains.contains(type))
        EventManager::FireGuarded(Au_AddSoftCurrency{}, this);
    return GetCurrency(type);
}

RewardObject CurrencyService::AddCurrency(CurrencyTypes type, double amount)
{
    AddCurrencyQuick(type, amount);
    return {.CardDetails = GetCurrencyCard(type), .Quantity = amount};
}

double CurrencyService::GetSeenCurrency(CurrencyTypes type)
{
    // Spending can take the balance below what is still unseen: 150 with 100 unseen, less 120,
    // would give -70. The HUD then shows 0.
    return std::max(0.0, GetCurrency(type) - UvUtils::GetOrDefault(unseenGains, type));
}

RewardObject CurrencyService::AddCurrencyUnseen(CurrencyTypes type, double amount)
{
    // Must come before the gain is added. Otherwise the HUD would jump to the full balance at once
    // and the sound would play too early.
    unseenGains[type] += amount;
    return AddCurrency(type, amount);
}

void CurrencyService::CountLater(CurrencyTypes type, double gained)
{
    // For a gain that is in the balance already: nothing is added, the HUD just goes back by this
    // much.
    unseenGains[type] += gained;
    TellChange(type);
}

void CurrencyService::ShowUnseenGains()
{
    // The list is emptied first, so that the HUD now gets the full balance. It also lets a
    // listener note new unseen gains while this loop runs over the old ones.
    for (const auto& [type, amount] : std::exchange(unseenGains, {}))
    {
        TellChange(type);
        EventManager::FireGuarded(Au_AddSoftCurrency{}, this);
    }
}

std::shared_ptr<const CurrencyCard> CurrencyService::GetCurrencyCard(CurrencyTypes type) const
{
    if (type == CurrencyTypes::Invalid)
        Log::Error("[CurrencyService] An invalid currency has no card; an empty one is used");
    return std::make_shared<CurrencyCard>(type);
}

// Payments

// Who sees the same text twice must not be told that he lacks something.
static bool ReadsLikeBalance(double cost, double balance)
{
    return UvUtils::AbbreviatedString(cost) == UvUtils::AbbreviatedString(balance);
}

bool CurrencyService::CanAfford(CurrencyTypes type, double cost, bool showStorePopup)
{
    const double balance = GetCurrency(type);
    // An infinite cost is not compared by its text, so it can't pass as equal to a large balance.
    if (cost <= balance || (std::isfinite(cost) && ReadsLikeBalance(cost, balance)))
        return true;
    if (showStorePopup && !BalanceBot::IsBalanceBotRunning)
        ShowNotEnough(type);
    return false;
}

bool CurrencyService::IsCashForFirstBusiness()
{
    // Looks at the buildings of the current city alone, not at how much cash there is.
    return SaveGameService::SaveData().CityData.CurrentCity().PurchasedBuildingsCount() == 0;
}

// A dead line is no reason to lose a purchase.
static Task<> SaveSoon()
{
    co_await RealDelay(5);
    // The network is checked after the delay, when the save is really due. Without it the save is
    // asked for locally.
    SaveGameService::SaveGame(Http::IsNetworkReachable() ? SaveType::None : SaveType::Local);
}

bool CurrencyService::Spend(CurrencyTypes type, double price, const std::string& what)
{
    if (!RemoveCurrency(type, price))
        return false;
    // Shared by all purchases. While one save is waiting, further purchases start no other, and it
    // writes whatever the save holds by then.
    static Task<> save; // of all that he buys until then: nothing puts it off
    if (save.IsDone())
        save = SaveSoon();
    // Something free is saved like any purchase but not reported.
    if (price > 0)
        Report(type, price, "Sink", "Purchase", what);
    return true;
}

void CurrencyService::Report(CurrencyTypes type, double amount, const std::string& mode, const std::string& kind,
                             const std::string& what)
{
    const std::string sender = "CurrencyService";
    // Hard currency is reported in whole numbers, so a fraction is cut off. The others keep
    // theirs.
    if (type == CurrencyTypes::Hard)
        EventManager::FireGuarded(HardCurrencyEvent{ToText(type), mode, int(amount), kind, what}, sender);
    else
        EventManager::FireGuarded(SoftCurrencyEvent{ToText(type), mode, amount, kind, what}, sender);
}

bool CurrencyService::RemoveCurrency(CurrencyTypes type, double amount)
{
    double newBalance;
    return RemoveCurrency(type, amount, newBalance);
}

bool CurrencyService::RemoveCurrency(CurrencyTypes type, double amount, double& newBalance)
{
    UserCoreData& save = SaveGameService::SaveData();
    // A currency without an entry gets one with 0, which stays even when the payment fails.
    auto [balance, isNew] = save.Currency.try_emplace(type, 0.0);
    if (isNew)
        Log::Warning("[CurrencyService] Trying to remove a currency that has not been collected!");

    // Set before the checks, so after a failed payment it holds what the balance would have been.
    // It is the real balance only when the result is true.
    newBalance = balance->second - amount;
    if (!IsSound(newBalance, type, amount))
        return false;
    // The same leniency as in CanAfford, or a price called affordable there could fail here. If
    // 1000.4 and 1000.2 read alike, the payment passes and leaves 0 instead of -0.2.
    if (newBalance < 0 && ReadsLikeBalance(amount, balance->second))
        newBalance = 0;
    if (newBalance < 0)
    {
        if (!BalanceBot::IsBalanceBotRunning)
            ShowNotEnough(type);
        return false;
    }
    // The full price is noted, even when the balance fell short of it by a rounding.
    save.CityData.CurrentCity().CurrencySpent[type] += amount;
    balance->second = newBalance;
    // The balance is written by now, so whoever is told and asks for it gets the new one.
    CurrencyKind::Of(type).paid(this);
    Tell(onCurrencyRemoved, type, amount);
    TellChange(type);
    return true;
}

// He is asked whether he wants more only where there is more. Of cash he is never told: it comes by itself.
void CurrencyService::ShowNotEnough(CurrencyTypes type)
{
    if (type == CurrencyTypes::Soft || !Service::TryGet<DunmarrowUIPanelService>())
        return;
    const LocStruct header("Currency_NotEnough_Header_BR48cJG", {LocID(CurrencyKind::Of(type).name)});
    if (!ICurrencyStore::Sells(type))
    {
        Service::Get<DunmarrowUIPanelService>().ShowInfoPopup(header, "Currency_NotEnough_Statement");
        return;
    }
    auto goToStore = [type](bool confirmed)
    {
        // The store is looked up when he answers, not when he is asked, as it may have closed in
        // between. The type is captured by value because this runs after the method has returned.
        if (confirmed && ICurrencyStore::Active)
            ICurrencyStore::Active->NavigateToCurrency(type);
    };
    Service::Get<DunmarrowUIPanelService>().ShowConfirmation(header, "Currency_NotEnough_Body_As8AAPJ", goToStore);
}

// The login

void CurrencyService::InitEssentials()
{
    // The list is static, so gains of an earlier session could otherwise still be held back from
    // the HUD.
    unseenGains.clear();
}

void CurrencyService::InitFinal()
{
    EventManager::Listen<UserLoggedInEvent>({this, &CurrencyService::OnUserLoggedIn});
}

void CurrencyService::OnUserLoggedIn()
{
    unseenGains.clear(); // whoever would have shown them has closed
    // Goes through all members of the enum, not just the kinds in the list. Setting a balance to
    // its own value is not idle: it lifts a negative one to 0 and brings the HUD up to date.
    // Starting cash is given only when there is no entry, so a player who has spent everything
    // doesn't get it again.
    for (const EnumTable::Member& member : EnumTableOf(CurrencyTypes()).Members())
    {
        const auto type = CurrencyTypes(member.value);
        // A broken balance is replaced by 0 here, since SetCurrency would refuse it and leave it
        // in the save. Hard currency is rounded up in the player's favour: 12.3 becomes 13.
        if (const double* balance = FindBalance(type))
            SetCurrency(type, !std::isfinite(*balance)      ? 0
                              : type == CurrencyTypes::Hard ? std::ceil(*balance) // old versions took parts of it
                                                            : *balance);
        else if (type == CurrencyTypes::Soft)
            SetCurrency(type, CityIncome::StartingCash);
    }
}
