// What the HUD costs a frame while nothing changes: it writes its labels each time, which may take 0.05 ms, and counts
// for its badges, which may take 0.1 ms. Whether the player is free is asked each frame too: 1 µs. All bubbles together
// may take 10 µs. And how long the player waits for his people: 10 ms; for the store with all its tiles: 2 ms; for the
// month's login rewards: 5 ms.
#include "benchmarks/busy_city.h"
#include "engine/ui/label.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/picker/pnl_capo_select.h"
#include "game/hud/offers/hud_notifications.h"
#include "game/hud/pnl_hud.h"
#include "game/hud/ui_notification.h"
#include "game/ui/panels/doorman.h"

BENCHMARK_DEFINE_F(BusyCity, Labels)(benchmark::State& state)
{
    HUD_Currency& currency = Panels().GetPanel<PNL_HUD>().CurrencyHud();
    for (auto _ : state)
        currency.RefreshCityLevel();
}
BENCHMARK_REGISTER_F(BusyCity, Labels)->Unit(benchmark::kMicrosecond);

BENCHMARK_DEFINE_F(BusyCity, Badges)(benchmark::State& state)
{
    const std::vector<UINotification*> badges = Panels().GetPanel<PNL_HUD>().GetObject().FindAll<UINotification>();
    for (auto _ : state)
        for (UINotification* badge : badges)
            badge->QueryNotifications();
}
BENCHMARK_REGISTER_F(BusyCity, Badges)->Unit(benchmark::kMicrosecond);

BENCHMARK_DEFINE_F(BusyCity, IsThePlayerFree)(benchmark::State& state)
{
    LetVisitorsIn();
    const auto& doorman = Service::Get<Doorman>();
    StepUntil([&] { return doorman.PlayerIsFree(); });
    for (auto _ : state)
        benchmark::DoNotOptimize(doorman.PlayerIsFree());
}
BENCHMARK_REGISTER_F(BusyCity, IsThePlayerFree)->Unit(benchmark::kNanosecond);

BENCHMARK_DEFINE_F(BusyCity, Bubbles)(benchmark::State& state)
{
    LetVisitorsIn();
    SaveGameService::SaveData().CityData.CityIndex = 1; // later on presents would come first
    EventManager::Fire("ShowStarterPack_01", &Panels());
    auto& bubbles = *Panels().GetPanel<PNL_HUD>().GetObject().FindInChildren<HUD_Notifications>();
    const Ref<SceneObject> last = bubbles.GetObject().FindChild("Column/FreeCash");
    StepUntil([&] { return last->IsActiveInTree(); });
    for (auto _ : state)
        bubbles.UpdateOffers();
}
BENCHMARK_REGISTER_F(BusyCity, Bubbles)->Unit(benchmark::kMicrosecond);

BENCHMARK_DEFINE_F(BusyCity, OpenCapoPicker)(benchmark::State& state)
{
    const Ref<CityBuilding_Purchasable> cafe(&*CityOverviewService::CityScene()->PurchasableBuildings().front());
    auto open = [&]
    {
        Panels().ShowCapoSelect(cafe, CityBuilding_Block::AssignableCapos,
                                PNL_CapoSelect::OnConfirmed([](const auto&) {}));
    };
    open(); // its cards are made once
    for (auto _ : state)
    {
        state.PauseTiming();
        Panels().Hide(UIPanelIds::CapoSelect);
        StepUntil([] { return !Panels().GetPanel(UIPanelIds::CapoSelect).IsOpen(); });
        state.ResumeTiming();
        open();
    }
}
BENCHMARK_REGISTER_F(BusyCity, OpenCapoPicker)->Unit(benchmark::kMillisecond);

BENCHMARK_DEFINE_F(BusyCity, OpenStore)(benchmark::State& state)
{
    MeasureOpening(state, UIPanelIds::Store);
}
BENCHMARK_REGISTER_F(BusyCity, OpenStore)->Unit(benchmark::kMillisecond);

BENCHMARK_DEFINE_F(BusyCity, OpenLoginRewards)(benchmark::State& state)
{
    const SceneObject& page = Panels().GetPanel(UIPanelIds::LoginRewards).GetObject();
    for (auto _ : state)
    {
        state.PauseTiming();
        Panels().Hide(UIPanelIds::LoginRewards);
        StepUntil([] { return Panels().GetPanel(UIPanelIds::LoginRewards).IsPanelClosed(); });
        SaveGameService::SaveData().loginRewards.reset(); // a new month
        SaveGameService::SaveData().loginRewards_Claimed.clear();
        state.ResumeTiming();
        Panels().Show(UIPanelIds::LoginRewards);
        for (const Label* text : page.FindAll<Label>(false))
            benchmark::DoNotOptimize(text->Info().lines.size());
    }
}
BENCHMARK_REGISTER_F(BusyCity, OpenLoginRewards)->Unit(benchmark::kMillisecond)->Iterations(100);
