/*
 * Checks what CurrencyService does to the balance, the totals and the listeners when money is
 * added, set or taken. The tests call the service and then look both at its answers and at the
 * save data behind it, which the fixture empties first. Callbacks for currency changes belong to
 * the class and not to one service object, so a test that subscribes has to unsubscribe as well.
 */
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/game_exception.h"
#include "game/records/audio_cues.h"
#include "game/records/game_events.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"

#include <gtest/gtest.h>
#include <limits>

class CurrencyServiceTest : public testing::Test
{
protected:
    using enum CurrencyTypes;

    CurrencyServiceTest()
    {
        EventManager::Init();
        SaveGameService::ReplaceSaveData({});
    }
    ~CurrencyServiceTest() override { EventManager::Init(); }

    static UserCoreData& Save() { return SaveGameService::SaveData(); }

    Log::Capture log;
    Ref<CurrencyService> money = New<CurrencyService>();
};

TEST_F(CurrencyServiceTest, EveryPaymentTakesTheMoneyOrDoesNothing)
{
    struct Case
    {
        double balance, price;
        bool isPaid;
        double left;
    };
    const Case cases[] = {
        {100, 40, true, 60},
        {100, 100, true, 0},
        {10, 11, false, 10},
        {1234000, 1234999, true, 0}, // both read 1.23M
        {1234000, 1240000, false, 1234000},
        {0, 0, true, 0},
        {50, -20, true, 70},
        {0, std::numeric_limits<double>::quiet_NaN(), false, 0},
        {5, std::numeric_limits<double>::infinity(), false, 5},
    };
    for (const Case& test : cases)
    {
        SCOPED_TRACE(test.price);
        Save() = {};
        money->SetCurrency(Soft, test.balance);
        EXPECT_EQ(money->CanAfford(Soft, test.price), test.isPaid);
        EXPECT_EQ(money->RemoveCurrency(Soft, test.price), test.isPaid);
        EXPECT_EQ(money->SoftCurrency(), test.left);
        // The full price is booked, even where the balance was a little lower.
        EXPECT_EQ(Save().CityData.CurrentCity().CurrencySpent[Soft], test.isPaid ? test.price : 0);
        // Neither SetCurrency nor a negative price counts as money collected.
        EXPECT_TRUE(Save().CurrencyTotal.empty());
    }
    EXPECT_FALSE(money->RemoveCurrency(Perk, 1));
    EXPECT_TRUE(money->IsCurrencyAvailable(Perk));
    EXPECT_TRUE(
        log.Has(Severity::Warning, "[CurrencyService] Trying to remove a currency that has not been collected!"));
}

TEST_F(CurrencyServiceTest, AFaultyListenerStopsNobody)
{
    // Static, because the callbacks capture nothing. It outlives the test, hence the clear for
    // repeated runs.
    static std::vector<std::string> heard;
    heard.clear();
    CurrencyService::CurrencyCallback faulty = [](CurrencyTypes, double) { throw Error("broken counter"); };
    CurrencyService::CurrencyCallback changed = [](CurrencyTypes type, double balance)
    { heard.push_back(Format("{0} is {1}", type, balance)); };
    CurrencyService::CurrencyCallback added = [](CurrencyTypes type, double amount)
    { heard.push_back(Format("{0} +{1}", type, amount)); };
    CurrencyService::CurrencyCallback removed = [](CurrencyTypes type, double amount)
    { heard.push_back(Format("{0} -{1}", type, amount)); };
    // The faulty callback is subscribed first, so the other one is reached only if its exception
    // is caught and logged.
    for (auto& callback : {faulty, changed})
        CurrencyService::SubscribeToOnCurrencyChanged(callback);
    CurrencyService::SubscribeToOnCurrencyAdded(added);
    CurrencyService::SubscribeToOnCurrencyRemoved(removed);
    EventManager::Listen<Au_AddSoftCurrency>([] { throw Error("broken loudspeaker"); });

    EXPECT_EQ(money->AddCurrencyQuick(Hard, 30), 30);
    EXPECT_TRUE(money->RemoveCurrency(Hard, 12));
    // Added and removed pass the amount, changed passes the new balance and comes after them.
    EXPECT_EQ(heard, (std::vector<std::string>{"Hard +30", "Hard is 30", "Hard -12", "Hard is 18"}));
    EXPECT_TRUE(log.Has(Severity::Error, "broken counter"));
    // The total counts what was collected; spending 12 does not lower it.
    EXPECT_EQ(Save().CurrencyTotal[Hard], 30);

    // Both loops pass copies out of a temporary list, so a callback is found again by its value
    // and not by its address.
    for (auto& callback : {faulty, changed})
        CurrencyService::UnsubscribeToOnCurrencyChanged(callback);
    CurrencyService::UnsubscribeToOnCurrencyAdded(added);
    CurrencyService::UnsubscribeToOnCurrencyRemoved(removed);
    money->AddCurrencyQuick(Hard, 1);
    EXPECT_EQ(heard.size(), 4u);
    EXPECT_THROW(CurrencyService::SubscribeToOnCurrencyAdded({}), GameException);
    EXPECT_TRUE(
        log.Has(Severity::Error, "[CurrencyService] Trying to subscribe to OnCurrencyAdded with an invalid callback"));
}

TEST_F(CurrencyServiceTest, NoAmountSpoilsTheSave)
{
    money->SetCurrency(Soft, -5);
    // A finite negative balance becomes 0.
    EXPECT_EQ(money->SoftCurrency(), 0);
    money->AddCurrencyQuick(Soft, 1e308);
    // A double ends near 1.8e308, so 1e308 on top of 1e308 would be infinite. Such a sum, infinity
    // and NaN leave the balance as it is, and the call returns that balance.
    for (double amount : {1e308, std::numeric_limits<double>::infinity(), std::numeric_limits<double>::quiet_NaN()})
    {
        EXPECT_EQ(money->AddCurrencyQuick(Soft, amount), 1e308);
        EXPECT_EQ(money->GetCurrency(Hard), 0);
        // Minus infinity is not cut to 0 like -5 but ignored, or the next round would not find
        // 1e308.
        money->SetCurrency(Soft, amount == 1e308 ? amount : -amount);
    }
    EXPECT_EQ(money->SoftCurrency(), 1e308);
    EXPECT_EQ(Save().CurrencyTotal[Soft], 1e308);

    Save().Currency[Hard] = 41.01; // as an old version left it
    money->InitFinal();
    EventManager::Fire(UserLoggedInEvent{}, money);
    // A fraction in the save is rounded up, so the player loses nothing: 41.01 becomes 42.
    EXPECT_EQ(money->GetCurrency(Hard), 42);
}
