/*
 * Brings a player into the city with a ready store, and lets the flag pays decide whether he
 * settles a bill. Purchase events are gathered as words in three strings, which a test compares
 * after buying. The helpers run the game until their task is done, because the task moves on only
 * while the game does.
 */
#pragma once

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/settings_assets.h"
#include "game/backend/server_service.h"
#include "game/framework/events/event_manager.h"
#include "game/records/game_events.h"
#include "game/server/back_end_operations.h"
#include "game/server/platform_store.h"
#include "game/store/platform_bill.h"
#include "game/store/store_manager.h"
#include "tests/program/game_test.h"

// A player with ¤5 in his purse, who pays whatever stands on a bill.
class StoreTest : public GameTest
{
protected:
    StoreTest()
    {
        // The flag is read at each bill, so a test can change it between purchases. The lambda
        // holds this, hence the destructor takes it away.
        PlatformBill::Buyer = [this](const IAPProduct&) { return pays; };
        Enter();
    }
    ~StoreTest() override { PlatformBill::Buyer = nullptr; }

    void Enter()
    {
        RunUntil([&] { return IsInCity() && Manager().IsStoreReady(); });
        // A test may enter again after a new start, so each record is emptied before its listener
        // is added.
        stages.clear();
        EventManager::Listen<PurchaseStageEvent>([this](const PurchaseStageEvent& event)
                                                 { stages += ToText(event.stage) + " "; });
        reports.clear();
        // Any status other than 1 is written as failed.
        EventManager::Listen<IAPEvent>([this](const IAPEvent& event)
                                       { reports += event.IAPStatus == 1 ? "bought " : "failed "; });
        arrived.clear();
        Manager().OnPurchaseSuccessful.Add([this](ProductRef product) { arrived += product->generalProductId + " "; });
    }
    static StoreManager& Manager() { return Service::Get<StoreManager>(); }
    static ProductRef Product(std::string_view id) { return SettingsAssets::Get<ProductCatalogue>()->Find(id); }

    bool Buy(std::string_view id)
    {
        Task<bool> purchase = Manager().BuyProductAsync(Product(id));
        RunUntil([&] { return purchase.IsDone(); });
        return purchase.Result();
    }
    void AskAgain()
    {
        Task<bool> setup = Manager().SetupShopAsync();
        RunUntil([&] { return setup.IsDone(); });
        Run(0.2);
    }
    PlatformStore::Answer Account()
    {
        Task<PlatformStore::Answer> answer = PlatformStore::Open(ServerService::Server().Ticket());
        RunUntil([&] { return answer.IsDone(); });
        return answer.Result();
    }
    void FillPurse(int amount)
    {
        ::Account account = Accounts::Get(ServerService::User().UserData.UserMasterId);
        // Only this balance is changed in the fetched account; the others are saved as they came.
        account.balances[PlatformStore::currencyCode] = amount;
        Task<> saved = Accounts::Save(account, nullptr);
        RunUntil([&] { return saved.IsDone(); });
    }
    // Paid, and nobody here knows of it yet.
    void BuyUnheard(const std::string& id, const std::string& order)
    {
        // Goes to the platform directly, past Manager(), and drops the answer: that keeps the
        // purchase unheard.
        Task<PlatformStore::Answer> purchase = PlatformStore::Buy(id, order, ServerService::Server().Ticket());
        RunUntil([&] { return purchase.IsDone(); });
    }

    bool pays = true;
    std::string stages;  // "Asking Paying Paid "
    std::string arrived; // "sock "
    std::string reports; // "bought "
};
