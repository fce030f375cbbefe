// Kills the game at a random moment of each purchase, and starts it again: killed_purchases [COUNT] [SEED]
// It ends with 1 where money or a thing was lost, or had twice.
#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "engine/loop/time.h"
#include "engine/scene/settings_assets.h"
#include "game/backend/server_service.h"
#include "game/framework/services/service.h"
#include "game/program/program.h"
#include "game/records/global_state.h"
#include "game/server/back_end.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/store/platform_bill.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <set>
#include <unistd.h>

static constexpr int daysApart = 2;  // from one purchase to the next
static constexpr int mostSteps = 33; // in which a purchase changes the disk

// One player's account and data folder, carried through many runs of the game. BuyAndDie places an
// order, has DieAtStep cut it off, starts the game again and compares the account before and
// after. The folder stays, so each purchase begins with what the last one left.
class Trial
{
public:
    explicit Trial(int seed) : random(seed)
    {
        TutorialState::BypassFTUE = true;
        PlatformBill::Buyer = [](const IAPProduct&) { return true; };
        std::filesystem::remove_all(folder);
        Start();
    }
    ~Trial()
    {
        // The program goes before its folder, as it may still write on its way out.
        program.reset();
        std::filesystem::remove_all(folder);
    }

    // Whether he paid. Throws what is wrong afterwards.
    bool BuyAndDie()
    {
        const ProductRef product = Choose();
        const int price = int(product->GetOverridableMetaData().price);
        // Int doesn't reach its upper bound, as Choose relies on too. So one purchase in four
        // meets a broken server, with 0, 1 or 2 seconds given, and half of those lose the answer.
        if (random.Int(0, 4) == 0)
            BackEnd::Break("BuyItem", {.seconds = double(random.Int(0, 3)), .losesAnswer = random.Int(0, 2) == 1});
        // Steps 0 to 32: at 0 the disk stays as it was before the order's first change.
        DieAtStep(random.Int(0, mostSteps), [&] { Store().BuyProductAsync(product).Forget(); });
        today += daysApart;
        const PlatformStore::Answer before = std::exchange(account, {});
        Start();

        const int bought = int(account.purchases.size()) - int(before.purchases.size());
        // One coin a day is expected, with the purse capped at 30 after the price is taken. From
        // 29, an order of 5 leaves 29 - 5 + 2 = 26; without the order, 31 is cut to 30.
        const int purse = std::min(before.purse - bought * price + daysApart, 30);
        if (bought < 0 || bought > 1 || account.purse != purse)
            throw Error(Format("{0} things for an order of ¤{1}, and ¤{2} left of ¤{3}", bought, price, account.purse,
                               before.purse + daysApart));
        // Compares with the whole account and not just this order, so gold that was paid for but
        // never arrived shows up, as does gold given twice.
        if (CurrencyService::HardCurrency() != GoldOfPurchases())
            throw Error(Format("{0} gold instead of {1}", CurrencyService::HardCurrency(), GoldOfPurchases()));
        return bought == 1;
    }

private:
    static StoreManager& Store() { return Service::Get<StoreManager>(); }

    ProductRef Choose()
    {
        std::vector<ProductRef> products = SettingsAssets::Get<ProductCatalogue>()->products;
        std::erase_if(products, [&](const ProductRef& product)
                      { return product->GetOverridableMetaData().price > float(account.purse); });
        // If the purse can't pay for anything the list is empty, and at() throws instead of
        // reading past it.
        return products.at(random.Int(0, int(products.size())));
    }

    // All that the account ever bought, with the bonus of each first time
    double GoldOfPurchases() const
    {
        double gold = 0;
        std::set<std::string> had;
        for (const PlatformStore::Purchase& purchase : account.purchases)
        {
            const RewardBundle& bundle =
                SettingsAssets::Get<ProductCatalogue>()->Find(purchase.productId)->rewardBundle;
            gold += bundle.Payout(CurrencyTypes::Hard);
            // insert reports true only for the first purchase of a product. With 50 gold and a
            // bonus of 20, buying it twice gives 50 + 20 + 50 = 120.
            if (had.insert(purchase.productId).second)
                gold += bundle.FirstTimeBonusGold;
        }
        return gold;
    }

    void Start()
    {
        SaveGameService::ReplaceSaveData({}); // what only the memory knew is gone
        Preferences::Reload();
        program = std::make_unique<Program>(ProgramOptions{.headless = true, .dataFolder = folder});
        // Counted from the fixed first day, not from the present clock: after three purchases it
        // is six days later.
        Time::SetDeviceUtc(firstDay + today * TimeSpan::ticksPerDay);
        StepUntil([] { return Service::TryGet<StoreManager>() && Store().IsStoreReady(); });
        auto hasAll = [this] { return std::ranges::all_of(account.purchases, &PlatformStore::Purchase::isConfirmed); };
        // Asks at least once, because an account without purchases passes hasAll. Each answer
        // replaces the account, until all purchases in it are confirmed.
        do
        {
            const auto asked = PlatformStore::Open(ServerService::Server().Ticket());
            StepUntil([&] { return asked.IsDone(); });
            account = asked.Result();
        } while (!hasAll());
    }

    void StepUntil(const std::function<bool()>& condition)
    {
        for (int frame = 0; !condition(); ++frame)
        {
            // 3600 steps of 1/60 second are one minute of game time.
            if (frame > 60 * 60)
                throw Error("Nothing happens any more");
            program->Step(1.0 / 60);
        }
    }

    // What lies on the disk right before one of the changes that the work makes there is all that the next start knows.
    void DieAtStep(int step, const std::function<void()>& work)
    {
        const std::string left = folder + "-left";
        // step counts down with each change. From 2, the first two calls leave 1 and 0, and the
        // third copies the folder and leaves -1, so no second copy is made.
        Files::SetStepHook(
            [&](Files::Step, const std::string&)
            {
                if (step-- == 0)
                    std::filesystem::copy(folder, left, std::filesystem::copy_options::recursive);
                return 0;
            });
        work();
        // Ends early once the copy is taken; otherwise the work gets three seconds of game time.
        for (int frame = 0; frame < 60 * 3 && step >= 0; ++frame)
            program->Step(1.0 / 60);
        // The hook refers to locals of this method, and would also count what the program writes
        // while it ends, so it goes first.
        Files::SetStepHook(nullptr);
        BackEnd::Mend();
        program.reset();
        // The work made fewer changes than step asked for: the folder stays as the program left
        // it.
        if (!std::filesystem::exists(left))
            return;
        std::filesystem::remove_all(folder);
        std::filesystem::rename(left, folder);
    }

    const std::string folder =
        std::filesystem::temp_directory_path() / ("dunmarrow-purchases-" + std::to_string(getpid()));
    // Read while the members are built, before the first Start sets the device clock.
    const std::int64_t firstDay = Time::DeviceUtc();
    Log::Capture quiet;
    std::unique_ptr<Program> program;
    Random random;
    int today = 0;
    PlatformStore::Answer account; // as it was after the last start
};

int main(int argumentCount, char** arguments)
{
    const int count = argumentCount > 1 ? std::atoi(arguments[1]) : 200;
    Trial trial(argumentCount > 2 ? std::atoi(arguments[2]) : 1);
    int paid = 0;
    for (int purchase = 1; purchase <= count; ++purchase)
        try
        {
            paid += trial.BuyAndDie();
        }
        catch (const std::exception& error)
        {
            std::printf("Purchase %d: %s\n", purchase, error.what());
            // Stops at the first fault, since later purchases would be checked against an account
            // that is already wrong.
            return 1;
        }
    std::printf("The game was killed in %d purchases; %d were paid, and all of them had once\n", count, paid);
    return 0;
}
