// What a player sees of a fight, without a graphics card. Shall be 30 pictures a second.
#include "game/family/people/capo_service.h"
#include "game/framework/services/service.h"
#include "game/framework/start/game_framework_bootstrapper.h"
#include "game/program/program.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/panels/pnl_pre_shootout.h"
#include "game/shootout/shootout_service.h"
#include "game/tutorial/panels/pnl_darkenator.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <functional>

// In the city, with 32 people.
static std::unique_ptr<Program> StartSeen()
{
    const std::string folder = std::filesystem::temp_directory_path() / "dunmarrow-fight-pictures";
    std::filesystem::remove_all(folder);
    auto program = std::make_unique<Program>(ProgramOptions{.headless = true,
                                                            .dataFolder = folder,
                                                            .screenshot = "unnamed.png",
                                                            .size = glm::ivec2(1280, 720),
                                                            .log = Severity::Error});
    while (!GameFSM::Exists() || GameFSM::FSM().CurrentStatePath() != "CityOverview.Overview")
        program->Step(1.0 / 30);
    auto& capos = Service::Get<CapoService>();
    while (CapoService::NumHiredCapos() < 32)
        capos.HireCapo(capos.MakeCapo(Rarity::Common));
    return program;
}

// Four rivals in each room.
static ShootoutData FightWith(int rooms)
{
    PreGeneratedCapoData rival;
    rival.WeaponLevel = 10;
    const ShootoutRoomInfo room{"rooms/warehouse", "rooms/layouts/crates", {4, rival}};
    return {.ID = "Benchmark", .rooms = {size_t(rooms), room}};
}

static void Measure(
    benchmark::State& state, Program& program, const std::string& name, const std::function<void()>& prepare = [] {})
{
    auto show = [&]
    {
        prepare();
        program.Step(1.0 / 30);
        program.Draw();
    };
    for (int i = 0; i < 150; ++i)
    {
        prepare();
        program.Step(1.0 / 30);
    }
    show();
    for (auto _ : state)
        show();
    state.counters["frames"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
    if (const char* file = getenv("PICTURE"))
        program.SaveScreenshot(file + name + ".png");
}

// Four against four.
static void BeginFight(Program& program)
{
    ShootoutInfo fight;
    const ShootoutData rivals = FightWith(1);
    fight.ShootoutRooms = rivals.rooms;
    fight.RivalCapos = ShootoutRivalData(rivals);
    fight.PlayerCapos.assign(CapoService::HiredCapos().begin(), CapoService::HiredCapos().begin() + 4);
    GameFSM::FSM().ChangeState("ShootOut", fight);
    while (GameFSM::FSM().CurrentStatePath() != "ShootOut.Gameplay_Main")
        program.Step(1.0 / 30);
}

static void KeepEverybodyOnHisFeet()
{
    for (ShootoutTeam team : {ShootoutTeam::PlayersTeam, ShootoutTeam::EnemyTeam_1})
        for (Actor_Shootout* fighter : Service::Get<ShootoutService>().GetAllActorsOnTeam(team))
            fighter->Health().SetHealthNormalised(1);
}

static void PictureOfAFight(benchmark::State& state)
{
    const std::unique_ptr<Program> program = StartSeen();
    BeginFight(*program);
    Measure(state, *program, "fight", &KeepEverybodyOnHisFeet);
}
BENCHMARK(PictureOfAFight)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

// The same while a lesson lights one side.
static void PictureOfADarkFight(benchmark::State& state)
{
    const std::unique_ptr<Program> program = StartSeen();
    BeginFight(*program);
    std::vector<SceneObject*> rivals;
    for (Actor_Shootout* fighter : Service::Get<ShootoutService>().GetAllActorsOnTeam(ShootoutTeam::EnemyTeam_1))
        rivals.push_back(&fighter->GetObject());
    PNL_Darkenator::SetDarkenatorTargets(rivals, EPointerPosition::Top);
    auto& darkness = Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_Darkenator>();
    darkness.EnableMultiple(EDarkenatorType::Darkenate | EDarkenatorType::Point).Forget();
    Measure(state, *program, "dark fight", &KeepEverybodyOnHisFeet);
}
BENCHMARK(PictureOfADarkFight)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

// Sixteen figures on their stage, above the cards.
static void PictureOfATeamChoice(benchmark::State& state)
{
    const std::unique_ptr<Program> program = StartSeen();
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    auto& choice = dynamic_cast<PNL_PreShootout_Fullscreen_DC&>(panels.GetPanel(UIPanelIds::Mansion_PreShootout_DC));
    choice.AssignShootoutData(FightWith(3));
    panels.Show(UIPanelIds::Mansion_PreShootout_DC);
    choice.UI_AutoAssignTeamMembers();
    Measure(state, *program, "choice");
}
BENCHMARK(PictureOfATeamChoice)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();
