// What old purchases cost: 300 of them may add 5 ms to the login, whether the save has their things or not.
#include "benchmarks/busy_city.h"
#include "game/backend/server_service.h"
#include "game/server/back_end_operations.h"
#include "game/store/store_manager.h"
#include "game/store/store_service.h"

// Of the login itself, and of what it sets off.
BENCHMARK_DEFINE_F(BusyCity, LoginAfterPurchases)(benchmark::State& state)
{
    Account account = Accounts::Get(ServerService::User().UserData.UserMasterId);
    // The index keeps the ItemInstanceIds apart, so 300 entries count as 300 orders and not as
    // one.
    for (int i = 0; i < state.range(0); ++i)
        account.items.push_back(Json(Json::Members{{"ItemId", "pocket_money"},
                                                   {"ItemInstanceId", "an order of long ago " + std::to_string(i)},
                                                   {"ItemClass", "Gold"},
                                                   {"PurchaseDate", 0},
                                                   {"Price", 1},
                                                   {"Confirmed", true}}));
    Task<> saved = Accounts::Save(account, nullptr);
    // The first timed login must already find the purchases in the account.
    StepUntil([&] { return saved.IsDone(); });
    for (auto _ : state)
    {
        // With "known" at 0 this has to happen in every round: orders noted in the save by one
        // login would be known to the next.
        if (state.range(1) == 0)
            SaveGameService::SaveData().ReceivedOrders.clear();
        Task<> login = Service::Get<ServerService>().Login();
        StepUntil([&] { return login.IsDone(); });
        // Both tasks start once the login is done and then run side by side, so the round lasts as
        // long as the slower one.
        Task<bool> store = Service::Get<StoreManager>().SetupShopAsync();
        Task<bool> things = Service::Get<StoreService>().BakeInventoryToSaveData();
        StepUntil([&] { return store.IsDone() && things.IsDone(); });
    }
}
// The first pair is the base: what the other two take beyond it is the cost of the purchases.
BENCHMARK_REGISTER_F(BusyCity, LoginAfterPurchases)
    ->ArgNames({"purchases", "known"})
    ->Args({0, 1})
    ->Args({300, 1})
    ->Args({300, 0})
    ->Unit(benchmark::kMillisecond);
