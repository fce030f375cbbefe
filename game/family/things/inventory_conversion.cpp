// Things that players own at the back end since versions before 1.4.0, and that belong into the save today.
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "game/backend/server_service.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/records/global_state.h"
#include "game/state/hashed_dict.h"
#include "game/state/save_game_service.h"

// Sends the hashed state to a server script and pays out what the answer lists. Nothing is sent or
// paid while the balance bot runs.
Task<> RewardService::BakeInventoryToSaveData()
{
    if (BalanceBot::IsBalanceBotRunning)
        co_return;
    Log::Info("Updating save data...");
    UserCoreData& save = SaveGameService::SaveData();
    if (save.SaveSyncHashedState.empty())
        save.SaveSyncHashedState = HashedDict::EmptyState(); // the same one is sent at every login
    // Saved locally before the call, so that a state made just now is not lost if the call fails.
    SaveGameService::SaveGame(SaveType::Local, false);
    Ref<ServerScriptAdapter> scripts = ServerService::Server().ServerScript;
    // A copy, because it is moved into the call while the save keeps its own.
    Json state = save.SaveSyncHashedState;
    std::string answer = co_await scripts->ExecuteFunctionAsync("BakeInventoryToSaveData_1_4_0", std::move(state));

    HashedDict::Decoded decoded = HashedDict::Decode(answer, LoadResult::Modified | LoadResult::Error);
    // Any result but Loaded ends here, before the answer's values are read or anything is paid.
    if (decoded.result != LoadResult::Loaded)
    {
        Log::Warning(Format("Local data load resulted in [{0}] state!", decoded.result));
        co_return;
    }
    HashedSaveSync_1_4_0 purchases;
    LenientReader reader;
    FromJson(purchases, Json::Parse(decoded.values["SaveSync"].AsText()), reader);
    const BundleRevealData bought = RewardBundles::Make(purchases);
    if (bought.TotalItems() > 0)
        Pay(bought, {.name = "SaveDataMigration"});
}
