/*
 * Plays the game from the start to the second city by pressing its real buttons, and measures when
 * the milestones are reached. Live chooses one action at a time: close screens, claim a mission,
 * move on, fight, buy, send somebody, upgrade or collect. Each action presses what it needs and
 * lets frames pass, which moves the clock that the limits at the end are held against. Fights are
 * not played out: one side is knocked out and the time is added by hand. The first victory is also
 * replayed from saves kept on the way home.
 */
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/input.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/panels/ui_city_overview_income_generator.h"
#include "game/city/picker/pnl_capo_select.h"
#include "game/family/people/capo_service.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/shootout_service.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "tests/program/game_test.h"

#include <map>

// A new player in his first hour. He presses the buttons that he sees, and needs a moment for each.
class FirstHourTest : public GameTest
{
protected:
    static constexpr double longFrame = 0.25; // nobody looks
    static constexpr double secondsToPress = 1.5;

    void Pass(double seconds)
    {
        // Whole frames are played, so a span is rounded up: 1.5 seconds are six frames.
        for (double passed = 0; passed < seconds; passed += longFrame)
            Frame();
    }
    void Frame()
    {
        // Game and clock move together here. Run moves the game alone, so time spent there does
        // not count as played.
        Step(longFrame);
        played += longFrame;
    }
    void PassUntil(const std::function<bool()>& condition)
    {
        // 1200 frames of 0.25 seconds make five minutes of patience. The condition is asked once
        // more after the loop, so it must not change anything.
        for (int frame = 0; frame < 1200 && !condition(); ++frame)
            Frame();
        ASSERT_TRUE(condition()) << StatePath() << " after " << played << " s";
    }

    static bool CanPress(const SceneObject& object)
    {
        // A button can be seen and still be dead: it may be switched off itself, or a canvas group
        // may block it.
        return object.IsActiveInTree() && object.Need<Button>().IsInteractable() &&
               CanvasGroup::AllowsInteraction(object);
    }
    void Press(SceneObject& object, const std::string& where = "")
    {
        // A failure here is noted, but the click still follows.
        EXPECT_TRUE(CanPress(object)) << object.name;
        // Before the click, as the click may close the very screen that the picture is meant to
        // show.
        TakePicture(where + object.name);
        object.Need<Button>().Click();
        Pass(secondsToPress);
    }
    void Press(PanelID panel, std::string_view path) { Press(Part(panel, path), ToText(panel) + " "); }

    // FIRST_HOUR_PICTURES=FOLDER build/quick/tests/test_first_hour shows what he saw before he pressed something for
    // the first two times.
    void TakePicture(std::string pressed)
    {
        // Presses are counted only while pictures are wanted. Past this line the variable with the
        // folder is known to be set.
        if (!isSeen || ++pressedBefore[pressed] > 2)
            return;
        // A slash in a path would be read as a folder in the file name.
        std::ranges::replace(pressed, '/', '_');
        program->Draw();
        // Adding 100,000 keeps the seconds at six digits, so that the files sort by time: 95
        // seconds give 100095, 1200 give 101200.
        program->SaveScreenshot(
            Format("{0}/{1}_{2}.png", std::getenv("FIRST_HOUR_PICTURES"), 100'000 + int(played), pressed));
    }
    void PressWhenReady(PanelID panel, std::string_view path)
    {
        // The part is looked up anew for each frame, so no reference is held while the panel
        // changes.
        PassUntil([&] { return CanPress(Part(panel, path)); });
        Press(panel, path);
    }
    static SceneObject& Part(PanelID panel, std::string_view path)
    {
        // Both the panel and the path must exist. The part may still be inactive, which lets
        // callers find a button before it is shown.
        return *Service::Get<DunmarrowUIPanelService>().GetPanel(panel).GetObject().FindChild(path);
    }
    static bool IsScreenOpen() { return Service::Get<DunmarrowUIPanelService>().AnyPanelIsActive<DunmarrowUIPanel>(); }

    // City
    static CityOverviewService& City() { return Service::Get<CityOverviewService>(); }
    static CityOverviewScene& Scene() { return *CityOverviewService::CityScene(); }
    static double Cash() { return CurrencyService::SoftCurrency(); }
    static UICityOverviewIncomeGenerator& WidgetOf(const CityBuilding_Block& building)
    {
        for (UICityOverviewIncomeGenerator* widget : World::Current().FindAll<UICityOverviewIncomeGenerator>())
            if (&widget->Building() == &building)
                return *widget;
        throw InvalidOperationError("Nothing floats over " + building.GetObject().name);
    }
    void Choose(CityBuilding_Block& building)
    {
        SceneObject& widget = WidgetOf(building).GetObject();
        SceneObject* chosen = &widget;
        // If both arrows are there, the later one wins, and Max is pressed.
        for (const char* arrow : {"Owned/Disc/Single", "Owned/Disc/Max"}) // else a tap may only empty the till
            if (widget.FindChild(arrow)->IsActiveInTree())
                chosen = widget.FindChild(arrow);
        Press(*chosen);
        ASSERT_TRUE(building.IsSelected()) << building.GetObject().name;
    }

    static bool AreFit() // again, after a lost fight
    {
        // Everybody must be above nine tenths of his health; one wounded man puts off the next
        // fight.
        return std::ranges::all_of(CapoService::HiredCapos(),
                                   [](const auto& capo) { return capo->GetCurrentHealthNormalised() > 0.9; });
    }

    void Live();
    bool Collect();
    bool ClaimMission();
    bool SendSomebody();
    bool Upgrade(double secondsToSave);
    void Buy(CityBuilding_Block& building);
    void Fight(CityBuilding_Block& block, bool wins);
    void GoHome(int block, double cash, double roses);

    double played = 0;
    // The building of the latest fight, by which Live tells a first attempt from a second.
    int lastFought = 0;
    std::map<std::string, int> pressedBefore; // by name
    // Filled with try_emplace, so a later repetition does not overwrite the first time.
    std::map<std::string, double> firsts;     // seconds
};

static void KnockOut(ShootoutTeam team)
{
    // Reaches those who are alive now. Rivals in a later room need another call.
    for (Actor_Shootout* fighter : Service::Get<ShootoutService>().GetLivingActorsOnTeam(team))
        Service::Get<DamageService>().DoDamageDirect(1e9, *fighter);
}

// The next thing that a person would do.
void FirstHourTest::Live()
{
    // The label changes every three minutes: after 400 seconds it is "minute 6".
    TakePicture(Format("minute {0}", int(played / 180) * 3));
    for (int i = 0; i < 10 && IsScreenOpen(); ++i) // somebody has something to tell
    {
        TakePicture(ToText(*std::prev(Service::Get<DunmarrowUIPanelService>().ActivePanels().end())));
        // Some screens may answer to one key and not the other, so the two alternate. Ten tries
        // keep a screen that will not close from holding up the test for ever.
        Input::KeyDown(i % 2 == 0 ? "Escape" : "Return");
        Input::KeyUp(i % 2 == 0 ? "Escape" : "Return");
        Pass(secondsToPress);
    }
    // From here on the first action that succeeds ends the turn, as it may change what is sensible
    // next.
    if (ClaimMission())
        return;
    CityBuilding_Block* next = Scene().GetNextBuilding();
    if (SceneObject& nextCity = Part(UIPanelIds::HUD, "Missions/All/NextCity"); CanPress(nextCity))
    {
        Press(nextCity);
        Press(UIPanelIds::CityOverview_NextArea, "Window/Content/Confirm");
        return PassUntil([] { return Service::Get<DunmarrowUIPanelService>().PanelIsActive(UIPanelIds::ClaimReward); });
    }
    // With no building left there is nothing to save for, and the huge limit admits nearly any
    // upgrade. The chain stops at the first action that was possible.
    if (!next)
        return void(SendSomebody() || Upgrade(1e9) || Collect());
    const double price = next->Metadata().PurchaseCost;
    if (next->IsRivalOwned() && AreFit())
    {
        // The exchange stores this building and returns the one before. For building 7 the first
        // fight finds another number and is lost; the second finds 7 and is won. So each rival is
        // fought twice.
        const bool hasLost = next->InstanceGUID() == std::exchange(lastFought, next->InstanceGUID());
        return Fight(*next, hasLost);
    }
    if (!next->IsRivalOwned() && Cash() >= price)
        return Buy(*next);
    // With a price of 600, 100 in hand and 50 a minute, this is 600 seconds. The lower bound of 1
    // avoids dividing by nought while nothing is earned.
    const double secondsToSave = (price - Cash()) / std::max(1.0, City().CurrencyPerMinute()) * 60;
    if (SendSomebody() || Upgrade(next->IsRivalOwned() ? 300 : secondsToSave))
        return;
    Collect();
}

bool FirstHourTest::Collect()
{
    SceneObject& collect = *World::Current().FindObject("Widgets")->FindChild("OnTop/CollectAll");
    // If there is nothing to collect, a second passes all the same. Without it the clock would
    // stand still and the loop of the test would not end.
    CanPress(collect) ? Press(collect) : Pass(1);
    return true;
}

bool FirstHourTest::ClaimMission()
{
    for (const char* card : {"Missions/City", "Missions/Family", "Missions/Deeds"})
    {
        if (!Part(UIPanelIds::HUD, card).FindChild("Ready")->IsActiveInTree())
            continue;
        Press(UIPanelIds::HUD, card);
        return true;
    }
    return false;
}

void FirstHourTest::Buy(CityBuilding_Block& building)
{
    // Live has already seen that the cash covers the price, so the purchase is expected to
    // succeed.
    Choose(building);
    Press(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Unowned/Buy");
    EXPECT_TRUE(building.IsOwned());
    firsts.try_emplace("business", played);
}

bool FirstHourTest::SendSomebody()
{
    for (const Ref<CityBuilding_Block>& building : Scene().PurchasableBuildings())
    {
        SceneObject& free = *WidgetOf(*building).GetObject().FindChild("Owned/Crew/Free");
        if (!free.IsActiveInTree())
            continue;
        Press(free);
        auto& picker = Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_CapoSelect>();
        for (const Ref<UI_CapoSelectElement>& card : picker.CapoElements())
            if (card->GetState() == UI_CapoSelectElement::State::Empty)
            {
                Press(card->GetObject());
                // One man is enough, and the place is confirmed below.
                break;
            }
        Press(UIPanelIds::CapoSelect, "Window/Content/Foot/Confirm");
        // A man below the required level fills the place, but the business does not yet run by
        // itself.
        if (building->IsCapoLevelRequirementMet())
            firsts.try_emplace("runs by itself", played);
        return true;
    }
    return false;
}

// The one that earns its price back first, unless the next business is near.
bool FirstHourTest::Upgrade(double secondsToSave)
{
    CityBuilding_Block* best = nullptr;
    // Upgrades that pay back within 30 seconds are worth it even if the next business is nearer
    // than that.
    double fewest = std::max(secondsToSave, 30.0);
    for (const Ref<CityBuilding_Block>& building : Scene().PurchasableBuildings())
    {
        if (!building->IsOwned())
            continue;
        const BuildingMetadata& row = building->Metadata();
        const auto upgrade = City().GetAffordableUpgrade(row, building->Level(), building->LevelsToMilestone());
        const double gain =
            City().GetPayoutPerInterval(row, building->Level() + upgrade.Levels) - building->PayoutPerInterval();
        const double seconds =
            upgrade.Cost / gain * (building->PayoutInterval() + (building->IsCapoLevelRequirementMet() ? 0 : 3));
        // Where no level is affordable the quotient above means nothing, so such a building is
        // skipped whatever its seconds are.
        if (upgrade.Levels == 0 || seconds >= fewest)
            continue;
        fewest = seconds;
        best = building.Get();
    }
    if (!best)
        return false;
    const int level = best->Level();
    Choose(*best);
    Press(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Upgrade");
    EXPECT_GT(best->Level(), level);
    if (best->IsSelected()) // else a mission was met, and the city shows it
        Press(UIPanelIds::CityOverview_BuildingSelect, "Window/Close");
    return true;
}

void FirstHourTest::Fight(CityBuilding_Block& block, bool wins)
{
    // The city is loaded again after the fight, so the building must be found by its number and
    // the reference not used any more.
    const int id = block.InstanceGUID();
    const double cash = Cash(); // a weak rival may fall before anybody looks
    // The exact sum expected after a victory, noted while the building can still be asked.
    const double roses = CurrencyService::CapoCurrency() + block.Metadata().ShootoutRoseReward;
    Choose(block);
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Strongest");
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Fight");
    PassUntil([&] { return StatePath() == "ShootOut.Gameplay_Main"; });
    Run(1); // nobody has shot so far
    TakePicture("In the fight");
    played += 60; // as long as it takes two equal sides
    if (wins)
        return GoHome(id, cash, roses);

    KnockOut(ShootoutTeam::PlayersTeam);
    PressWhenReady(UIPanelIds::Shootout_Defeat, "Window/Content/Buttons/Lose");
    PressWhenReady(UIPanelIds::Shootout_PostCombatResults, "Window/Buttons/Claim");
    PassUntil([&] { return IsInCity(); });
    EXPECT_FALSE(Scene().GetBuildingByGUID(id)->IsOwned());
}

// The last rival falls. After the first victory the game ends once in each state on the way to the city.
void FirstHourTest::GoHome(int block, double cash, double roses)
{
    // True for the first victory alone; later ones skip the costly replays.
    const bool isFirst = firsts.try_emplace("victory", played).second;
    std::map<std::string, std::string> kept;
    KnockOut(ShootoutTeam::EnemyTeam_1);
    Run(0.1);
    SceneObject& claim = Part(UIPanelIds::Shootout_PostCombatResults, "Window/Buttons/Claim");
    for (int frame = 0; frame < 1200 && !IsInCity(); ++frame)
    {
        // Kept before the frame is played, so the copy belongs to the state under which it is
        // filed.
        if (isFirst && !kept.contains(StatePath()))
            kept[StatePath()] = KeepSave();
        Frame();
        if (StatePath() == "ShootOut.Gameplay_Main")
            KnockOut(ShootoutTeam::EnemyTeam_1); // in the next room, too
        if (StatePath() == "ShootOut.Gameplay_PostCombatResults" && claim.IsActiveInTree())
        {
            TakePicture("Results");
            // Clicked directly, because Press would let six frames go by in which a short state
            // could be missed.
            claim.Need<Button>().Click();
        }
    }
    EXPECT_EQ(kept.size(), isFirst ? 4 : 0) << "the room, the results, and two while the city is loaded";
    auto check = [&](const std::string& where)
    {
        EXPECT_TRUE(Scene().GetBuildingByGUID(block)->IsOwned()) << where;
        EXPECT_GT(Cash(), cash) << where;
        // Equality shows both a reward that was lost and one that was paid twice, whichever state
        // the game ended in.
        EXPECT_EQ(CurrencyService::CapoCurrency(), roses) << where;
    };
    check("at home");
    for (const auto& [state, copy] : kept)
    {
        // Each copy starts the game anew and must lead to the same result. The map is sorted by
        // state, so the hour goes on from the last name in that order.
        StartFrom(copy);
        check(state);
    }
}

TEST_F(FirstHourTest, ANewPlayerReachesSaintRocco)
{
    isSeen = std::getenv("FIRST_HOUR_PICTURES");
    if (isSeen)
        Start();
    PassUntil([&] { return IsInCity(); });
    // The wait for the city is not part of his hour.
    played = 0;
    // A failed assertion leaves only its own function, so failures are asked for here to end the
    // play early. The 3600 seconds end it for a player who gets stuck.
    while (City().CityIndex() == 0 && played < 3600 && !HasFailure())
        Live();
    firsts["Saint Rocco"] = played;
    EXPECT_EQ(City().CityIndex(), 1);
    EXPECT_LE(firsts["business"], 10);
    EXPECT_LE(firsts["runs by itself"], 5 * 60);
    EXPECT_LE(firsts["victory"], 8 * 60);
    EXPECT_LE(firsts["Saint Rocco"], 50 * 60) << "also for somebody who trains nobody";
    for (const auto& [what, seconds] : firsts)
        RecordProperty(what, ToText(int(seconds)));
    EXPECT_EQ(log.Errors(), "");
}
