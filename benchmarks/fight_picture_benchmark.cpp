// What a player sees of a fight, without a graphics card. Shall be 30 pictures a second.
#include "benchmarks/busy_city.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/panels/pnl_pre_shootout.h"
#include "game/shootout/shootout_service.h"
#include "game/tutorial/panels/pnl_darkenator.h"

static constexpr glm::ivec2 window = {1280, 720};

// Four rivals in each room.
static ShootoutData FightWith(int rooms)
{
    // A count and a value in braces make that many copies, so each room has four equal rivals and
    // FightWith(3) gives twelve.
    PreGeneratedCapoData rival;
    rival.WeaponLevel = 10;
    const ShootoutRoomInfo room{"rooms/warehouse", "rooms/layouts/crates", {4, rival}};
    return {.ID = "Benchmark", .rooms = {size_t(rooms), room}};
}

// Runs the preparation before each step, also in the untimed ones, so that it can hold the game in
// the state to be measured. The picture is saved after the loop and shows where the measuring
// ended.
static void Measure(
    benchmark::State& state, BusyGame& game, const std::string& name, const std::function<void()>& prepare = [] {})
{
    auto show = [&]
    {
        prepare();
        game.Step();
        game.Draw();
    };
    for (int i = 0; i < 300; ++i)
    {
        prepare();
        game.Step();
    }
    // One frame is drawn untimed, because the 300 steps before it draw nothing and the first
    // drawing may have extra work to do.
    show();
    for (auto _ : state)
        show();
    state.counters["frames"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
    game.SavePicture(name);
}

// Four against four.
static void BeginFight(BusyGame& game)
{
    // The rooms and the rival team come from the same data, so they agree on who is there. The
    // player's side is the first four hired, so at least four have to be hired.
    ShootoutInfo fight;
    const ShootoutData rivals = FightWith(1);
    fight.ShootoutRooms = rivals.rooms;
    fight.RivalCapos = ShootoutRivalData(rivals);
    fight.PlayerCapos.assign(CapoService::HiredCapos().begin(), CapoService::HiredCapos().begin() + 4);
    GameFSM::FSM().ChangeState("ShootOut", fight);
    // The change of state takes some steps. Only after them are there fighters to heal or to
    // light.
    game.StepUntil([] { return BusyGame::IsIn("ShootOut.Gameplay_Main"); });
}

static void KeepEverybodyOnHisFeet()
{
    // Run before each step, this keeps damage from adding up, so the fight goes on with all its
    // figures however many passes are timed.
    for (ShootoutTeam team : {ShootoutTeam::PlayersTeam, ShootoutTeam::EnemyTeam_1})
        for (Actor_Shootout* fighter : Service::Get<ShootoutService>().GetAllActorsOnTeam(team))
            fighter->Health().SetHealthNormalised(1);
}

static void PictureOfAFight(benchmark::State& state)
{
    BusyGame game(window);
    BeginFight(game);
    Measure(state, game, "fight", &KeepEverybodyOnHisFeet);
}
BENCHMARK(PictureOfAFight)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

// The same while a lesson lights one side.
static void PictureOfADarkFight(benchmark::State& state)
{
    BusyGame game(window);
    BeginFight(game);
    std::vector<SceneObject*> rivals;
    for (Actor_Shootout* fighter : Service::Get<ShootoutService>().GetAllActorsOnTeam(ShootoutTeam::EnemyTeam_1))
        rivals.push_back(&fighter->GetObject());
    // The targets are bare pointers to the rivals' objects, collected once the fight has begun and
    // set before the darkness is switched on.
    PNL_Darkenator::SetDarkenatorTargets(rivals, EPointerPosition::Top);
    auto& darkness = Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_Darkenator>();
    // Nobody waits for the task here; it goes on during the untimed steps of Measure.
    darkness.EnableMultiple(EDarkenatorType::Darkenate | EDarkenatorType::Point).Forget();
    Measure(state, game, "dark fight", &KeepEverybodyOnHisFeet);
}
BENCHMARK(PictureOfADarkFight)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

// Sixteen figures on their stage, above the cards.
static void PictureOfATeamChoice(benchmark::State& state)
{
    BusyGame game(window);
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    // A cast to a reference throws if the panel is of another type, so no null has to be checked.
    auto& choice = dynamic_cast<PNL_PreShootout_Fullscreen_DC&>(panels.GetPanel(UIPanelIds::Mansion_PreShootout_DC));
    // The rivals are handed over before the panel is shown, and the team is assigned only once it
    // is open.
    choice.AssignShootoutData(FightWith(3));
    panels.Show(UIPanelIds::Mansion_PreShootout_DC);
    choice.UI_AutoAssignTeamMembers();
    Measure(state, game, "choice");
}
BENCHMARK(PictureOfATeamChoice)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();
