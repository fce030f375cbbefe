/*
 * Plays the way from the choice of a team through a fight to its results and back to the city, and
 * checks what the player sees, hears, pays and wins. The fixture's constructor brings a new game
 * into the city with three blocks bought, a small family and 1000 gold, so the tests can count on
 * these numbers. OpenBlock leads to the choice of a team; from there a test presses buttons, lets
 * time run, and ends a fight by knocking out one side. Several tests skip the city and start a
 * trial fight by a change of state, or fill a panel with their own data. The save, the services
 * and the panels are shared by game and test, so a test may change them directly and then has to
 * let some frames pass before it looks.
 */
#include "engine/device/app_focus.h"
#include "engine/loop/time.h"
#include "engine/scene/world.h"
#include "engine/sound/sound_player.h"
#include "engine/ui/button.h"
#include "engine/ui/form.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/city/camera/camera_controller.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/power_level_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/shootout/actors/actor_appearance.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/damage_service.h"
#include "game/shootout/panels/hud_shootout.h"
#include "game/shootout/panels/pnl_post_combat_results.h"
#include "game/shootout/panels/pnl_pre_shootout.h"
#include "game/shootout/panels/ui_character_locator.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/widgets/ui_constant_settings.h"
#include "tests/backend/remote_value.h"
#include "tests/program/game_test.h"
#include "tests/program/refusals.h"
#include "tests/shootout/fake_lessons.h"
#include "tests/shootout/fight_player.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <set>

// Goes the way through a fight as a player does: by the buttons.
class FightWayTest : public FightPlayer<GameTest>
{
protected:
    static const auto& Blocks() { return CityOverviewService::CityScene()->PurchasableBuildings(); }

    // GoogleTest makes a new fixture for each test, so this runs before each of them. Nothing may
    // be bought or hired before the city is there.
    FightWayTest()
    {
        RunUntil([&] { return IsInCity(); });
        // Blocks 0 to 2 become his, which leaves index 3 as the first one to fight for. That is
        // why the tests open block 3.
        for (size_t i = 0; i < 3; ++i)
            City().PurchaseBuilding(*Blocks()[i]);
        auto& capos = Service::Get<CapoService>();
        // These three join whoever the save already holds. A test below asserts that there are at
        // least four then, and the advice after a defeat counts on exactly four.
        for (const char* who : {"CapoData_002", "CapoData_003", "CapoData_006"})
            capos.HireCapo(capos.MakeCapo(Rarity::Common, 1, who));
        SetGold(1000);
    }

    static CityOverviewService& City() { return Service::Get<CityOverviewService>(); }
    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    // In these tests gold means the Hard currency, roses mean Capo, and cash means the soft one.
    static double Gold() { return CurrencyService::GetCurrency(CurrencyTypes::Hard); }
    static double Roses() { return CurrencyService::GetCurrency(CurrencyTypes::Capo); }
    static void SetGold(double amount) { Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Hard, amount); }

    // While the fanfare begins. What fades out counts, too.
    void ExpectOnlyTheFanfare(std::string_view fanfare)
    {
        Run(0.31);
        EXPECT_TRUE(Sound::IsPlaying(fanfare));
        // The playbacks themselves are walked, because IsPlaying already tells false while a track
        // fades: the long test below expects just that after the last shot. Here even a fading
        // track would fail.
        for (const Ref<Playback>& playback : SoundPlayer::Current().playbacks)
            EXPECT_NE(playback->Item().name, "Music_Shootout");
    }

    static PNL_PreShootout& Choice()
    {
        // A cast to a reference throws if the panel is of another type, so a wrong panel ends the
        // test at once instead of giving a null pointer.
        return dynamic_cast<PNL_PreShootout&>(Panel(UIPanelIds::CityOverview_PreShootout));
    }
    static std::string ShownHud() // its parts and its counters
    {
        // Gives the names of the visible parts in the order of this list, then those of the active
        // counters, each followed by a space. While a team is chosen that is "Currencies Hard ",
        // and with nothing visible it is an empty string.
        const SceneObject& hud = Panel(UIPanelIds::HUD).GetObject();
        std::string names;
        for (const char* part : {"Place", "Menu", "Navigation", "Shootout", "Currencies"})
            names += hud.FindChild(part)->IsActiveInTree() ? std::string(part) + " " : "";
        // A counter is asked for its own flag alone, which can stay set while its parent is
        // hidden. Without this condition such counters would be listed though nobody sees them.
        if (hud.FindChild("Currencies")->IsActiveInTree())
            for (const Ref<SceneObject>& counter : hud.FindChild("Currencies")->Children())
                names += counter->IsActive() ? counter->name + " " : "";
        return names;
    }
    // Has to match ShownHud to the letter: the parts in the order of its list, then the counters
    // in the order of the children, and the space at the end.
    static constexpr const char* cityHud = "Place Menu Navigation Currencies Soft Capo Hard ";
    void OpenBlock(size_t index)
    {
        // The index counts from 0. The camera and the panel get half a second before the state is
        // checked.
        CityOverviewService::CityScene()->SelectBuilding(*Blocks()[index]);
        Run(0.5);
        // A failed ASSERT leaves just this helper; the test that called it goes on, and its later
        // failures are then a consequence of this one.
        ASSERT_EQ(StatePath(), "CityOverview.PreShootout");
    }
};

TEST_F(FightWayTest, ATapTellsAllAboutAFighterAndTheCrossSendsHimBack)
{
    OpenBlock(3);
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Strongest");
    // A shared pointer to the very fighter whom the panel shows, so the level set below changes
    // him and not a copy.
    const std::shared_ptr<Capo> fighter = Choice().AssignedCapos().at(0);
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Team/Slot1");
    ASSERT_TRUE(Panel(UIPanelIds::Mansion_CapoDetails).IsOpen());
    Run(0.5);
    EXPECT_TRUE(Panel(UIPanelIds::Mansion_CapoDetails).GetObject().FindChild("Window/Others")->IsActive())
        << "to the whole family";
    // His level changes while the details lie over the choice. The power in the choice must be
    // right again after they close, so it can't be a number kept from the first opening.
    fighter->Level = 9;
    Panel(UIPanelIds::Mansion_CapoDetails).UI_ClosePopup_Cancel();
    Run(0.5);
    const SceneObject& ours = *Panel(UIPanelIds::CityOverview_PreShootout).GetObject().FindChild("Window/Powers/Ours");
    EXPECT_EQ(ours.FindInChildren<Label>()->Text(), ToText(int(Choice().PlayerPowerLevel())));
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Team/Slot1/Taken/Remove");
    EXPECT_TRUE(Choice().AssignedCapos().empty());
    // Created right before the tap, so the list holds what this one tap has caused. The place is
    // empty by now, and the place itself has to refuse.
    const Refusals refusals;
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Team/Slot1");
    EXPECT_EQ(refusals.By(), std::vector{Choice().GetObject().FindChild("Window/Team/Slot1")}) << "nobody stands there";
}

TEST_F(FightWayTest, KeysStayWithTheFaceThatTheyHaveChosen)
{
    OpenBlock(3);
    const SceneObject& window = *Choice().GetObject().FindChild("Window");
    // Frames run between down and up, so the game sees a whole key press; the frames after it let
    // the panel react before the next check.
    auto pressReturn = [&]
    {
        Input::KeyDown("Return");
        Run(0.05);
        Input::KeyUp("Return");
        Run(0.05);
    };
    // The first control in the roster. The focus is put there by hand, so the test doesn't depend
    // on where it was.
    Control* face = window.FindChild("Roster/Content")->FindInChildren<Control>();
    const size_t before = Choice().AssignedCapos().size();
    Form::Focus(*face);
    pressReturn();
    // Return toggles: whoever stands in the team leaves it, and whoever doesn't joins it. The test
    // doesn't care which comes first, so it asks for a different size here and for the old one
    // after the second press.
    EXPECT_NE(Choice().AssignedCapos().size(), before);
    EXPECT_EQ(Form::Focused(), face);
    pressReturn();
    EXPECT_EQ(Choice().AssignedCapos().size(), before);

    // Needs at least one fighter in the team, as before is unsigned and 0 minus 1 would wrap
    // round. With one fighter, last is 0: the index of his place, and also the size that must
    // remain once he is sent away.
    const size_t last = before - 1;
    SceneObject& slot = *window.FindChild("Team")->Children()[last];
    Form::Focus(slot.FindChild("Taken/Remove")->Need<Control>());
    pressReturn();
    EXPECT_EQ(Choice().AssignedCapos().size(), last);
    // The cross belongs to the taken place and has nothing to do once that is empty. The focus
    // must go on to the place itself, or the keys would have nowhere to start from.
    EXPECT_EQ(Form::Focused(), &slot.Need<Control>());
    EXPECT_EQ(StatePath(), "CityOverview.PreShootout");
}

TEST_F(FightWayTest, TheRosterBeginsWithTheStrongestAndRefusesWhoeverHasNoPlace)
{
    auto& capos = Service::Get<CapoService>();
    // Five more faces make the roster longer than its view, so that there is something to scroll.
    for (const char* who : {"CapoData_004", "CapoData_005", "CapoData_007", "CapoData_008", "CapoData_009"})
        capos.HireCapo(capos.MakeCapo(Rarity::Common, 1, who));
    OpenBlock(3);
    auto& roster = Choice().GetObject().FindChild("Window/Roster")->Need<ScrollView>();
    roster.SetNormalizedPosition({1, 0});
    // Proves that the roster has really moved. Otherwise the check for 0 after reopening would
    // pass without telling anything.
    EXPECT_GT(roster.NormalizedPosition().x, 0.9f);
    Panel(UIPanelIds::CityOverview_PreShootout).UI_ClosePopup_Cancel();
    Run(1);
    Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::CityOverview_PreShootout);
    Run(0.5);
    EXPECT_EQ(roster.NormalizedPosition().x, 0);

    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Strongest");
    // The next steps need a full team. One place and one fighter in it mean that any further card
    // has to be refused.
    ASSERT_EQ(Choice().AssignedCapos().size(), 1u) << "one against one";
    // The cards are sorted by strength, and index 0 is the fighter who has just been chosen. Index
    // 1 is therefore somebody who isn't in the team.
    SceneObject& second = *roster.GetObject().FindChild("Content")->Children()[1]->FindChild("Size/Card");
    const Refusals refusals;
    TapControl(second);
    SceneObject& cross = *Choice().GetObject().FindChild("Window/Team/Slot1/Taken/Remove");
    // Both have to answer, and in this order: first the card that was tapped, then the cross of
    // the taken place.
    EXPECT_EQ(refusals.By(), (std::vector{&second, &cross})) << "there room can be made";
    EXPECT_EQ(Choice().AssignedCapos().size(), 1u);
}

TEST_F(FightWayTest, TheTeamFightsWithTheHealthThatItShows)
{
    for (const std::shared_ptr<Capo>& capo : Save().hiredCapos)
    {
        capo->TryEquipGear("Gear_SmokingJacket"); // raises his health by a share of it
        // Comes after the gear, because MaxHP is read with the gear's share in it. The other way
        // round he would have half of a smaller maximum.
        capo->SetHealth(capo->MaxHP() / 2);
    }
    OpenBlock(3);
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Strongest");
    const SceneObject& choice = Panel(UIPanelIds::CityOverview_PreShootout).GetObject();
    // For a maximum of 121 the half is 60.5, shown as 60. This text is read before the fight, as
    // the panel goes with the change of scene.
    const std::string shown = choice.FindChild("Window/Health/Text")->Need<Label>().Text(); // "60 / 121"
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Fight");
    WaitFor("Gameplay_Main");
    const ActorHealth& health =
        Service::Get<ShootoutService>().GetAllActorsOnTeam(ShootoutTeam::PlayersTeam).front()->Health();
    // stoi reads "60" and stops at the space. For the maximum the text is cut after the slash, and
    // stoi skips the blank before "121". The wide tolerance of 5 is for health that returns with
    // time, the 1 below for the rounding of the text.
    EXPECT_NEAR(std::stoi(shown), health.CurrentHealth(), 5) << "it heals on";
    EXPECT_NEAR(std::stoi(shown.substr(shown.find('/') + 1)), health.MaxHealth(), 1);
}

TEST_F(FightWayTest, HeSeesWhoBeatsWhom)
{
    // Turns a picture back into a class: the place of its entry in the list of attributes is taken
    // as the number of the class. It holds as long as that list is in the order of Capo::Stats and
    // the picture is in it; one that isn't would give the length of the list.
    auto shown = [](const SceneObject& sign)
    {
        const auto& signs = Constants().attributes;
        const auto found = std::ranges::find(signs, sign.Need<Image>().PictureName(),
                                             &UI_ConstantSettings::AttributeConstants::diamondIcon);
        return Capo::Stats(found - signs.begin());
    };
    OpenBlock(3);
    const SceneObject& rivals = *World::Current().FindObject("Rivals");
    // The first index is the room, the second the rival in it. The sign beside the first figure
    // must show the class of the rival who will really be fought.
    EXPECT_EQ(shown(*rivals.FindChild("Place1/Class")), Choice().Fight().RivalCapos.RivalData[0][0]->UnitClass());
    EXPECT_FALSE(rivals.FindChild("Place2/Class")->IsActive()) << "one against one";

    std::set<Capo::Stats> winners;
    const SceneObject& rule = *Panel(UIPanelIds::CityOverview_PreShootout).GetObject().FindChild("Window/Rule");
    // Neighbours in the row of signs are compared: the first beats the second, the second the
    // third, the third the fourth. A modifier above 1 from the damage service is what counts as
    // beating, so the picture can't differ from the rules of the fight.
    for (const auto& [winner, loser] : {std::pair("Sign1", "Sign2"), {"Sign2", "Sign3"}, {"Sign3", "Sign4"}})
    {
        winners.insert(shown(*rule.FindChild(winner)));
        EXPECT_GT(Service::Get<DamageService>().GetAttributeDamageModifier(shown(*rule.FindChild(winner)),
                                                                           shown(*rule.FindChild(loser))),
                  1)
            << winner;
    }
    // A set drops duplicates, so 3 means that three different classes win, and not one of them
    // several times.
    EXPECT_EQ(winners.size(), 3u);
    // Against an ordinary rival the rule stands at its usual place. The loop below checks that it
    // moves to the left for a boss.
    EXPECT_EQ(rule.Need<Rect>().Offset().x, 0);
    Panel(UIPanelIds::CityOverview_PreShootout).UI_ClosePopup_Cancel();

    auto& choice = dynamic_cast<PNL_PreShootout_Fullscreen_DC&>(Panel(UIPanelIds::Mansion_PreShootout_DC));
    // The boss comes first on purpose: the ordinary rival after him uses the same panel, so the
    // test also sees the rule come back from the left.
    for (bool isBoss : {true, false})
    {
        const PreGeneratedCapoData rival{.characterDataId = "CapoData_Boss_002", .IsBoss = isBoss};
        choice.AssignShootoutData({.rooms = {{"rooms/bare", "rooms/bare_layout", {rival}}}});
        Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Mansion_PreShootout_DC);
        Run(0.5);
        EXPECT_EQ(choice.GetObject().FindChild("Window/Rule")->Need<Rect>().Offset().x < 0, isBoss)
            << "his head is there";
        Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::Mansion_PreShootout_DC);
        Run(0.5);
    }
}

TEST_F(FightWayTest, PickHealFightLoseReviveWinAndClaim)
{
    Sound::Capture sounds;
    std::string told;
    // The names are gathered in the order in which the events come, so one comparison below checks
    // number and order together. The name is captured by value because the loop's variable is gone
    // when the event is fired.
    for (const char* event : {"OnShootoutLost", "OnShootoutWon", "FTUE_Results"})
        EventManager::Listen(event, [&told, event] { told += std::string(event) + " "; });
    // With the free healing used up, the button with a price is the one on offer.
    Save().ftueFlags = FTUEFlags::freeHealing; // he has had that
    for (const std::shared_ptr<Capo>& capo : Save().hiredCapos)
        capo->SetHealth(1);
    OpenBlock(3);
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Strongest");
    ASSERT_EQ(Choice().AssignedCapos().size(), 1u) << "one against one";
    const std::shared_ptr<Capo> fighter = Choice().AssignedCapos().front();
    // What the victory will pay: ten minutes of the city's income, rounded up. It is taken before
    // the fight, while the fourth block can't yet add to the rate.
    const double tenMinutes = std::ceil(10 * City().CurrencyPerMinute());
    const double before = Gold();
    SetGold(0);
    Run(0.1);
    const auto& heal = *Panel(UIPanelIds::CityOverview_PreShootout).GetObject().FindChild("Window/Heal");
    EXPECT_EQ(heal.Need<Image>().statePicture, "button_disabled") << "he can't pay for it";
    SetGold(before);
    Run(0.1);
    EXPECT_EQ(heal.Need<Image>().statePicture, "");
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Heal");
    EXPECT_LT(Gold(), before);
    EXPECT_EQ(fighter->GetCurrentHealth(), fighter->GetMaxHealth());
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Fight");
    // Called directly, as the panel may already be on its way out. The count of sounds at the end
    // must still show a single start of the fight.
    Choice().UI_OnStartShootout(); // a second fast tap

    WaitFor("Gameplay_Main");
    Run(2);
    KnockOut(ShootoutTeam::PlayersTeam);
    WaitFor("Gameplay_DefeatScreen");
    // Read after the healing has been paid, so later differences come from the revival alone.
    const double gold = Gold();
    // The panel has been there for about 0.6 seconds at the first tap, which must do nothing. The
    // press after another half second, at about 1.1, is the one that counts.
    Run(0.6);
    Pointer::Tap(*Panel(UIPanelIds::Shootout_Defeat).GetObject().FindChild("Window/Content/Buttons/Revive"));
    Run(0.5);
    EXPECT_EQ(Gold(), gold) << "he was tapping at a fighter";
    Press(UIPanelIds::Shootout_Defeat, "Window/Content/Buttons/Revive");
    WaitFor("Gameplay_Main");
    EXPECT_EQ(Gold(), gold) << "it isn't over yet";

    Run(1);
    // Read right before the last shot. With just 0.05 seconds until the checks, the differences
    // are the winnings and not income from waiting.
    const double roses = Roses(), cash = CurrencyService::SoftCurrency();
    KnockOut(ShootoutTeam::EnemyTeam_1);
    Run(0.05);
    EXPECT_EQ(Roses(), roses + 30) << "with the last shot";
    // The 10 for the revival go now that the fight is decided. Up to here the gold was untouched,
    // although he had been revived long before.
    EXPECT_EQ(Gold(), gold - 10);
    EXPECT_FALSE(Sound::IsPlaying("Music_Shootout")) << "it fades while they walk out";
    // The defeat is told when the team falls, even if a revival follows. A fight with a revival
    // therefore tells of a defeat and then of a victory.
    EXPECT_EQ(told, "OnShootoutLost OnShootoutWon ");
    EXPECT_EQ(CurrencyService::SoftCurrency() - cash, tenMinutes);
    WaitFor("Gameplay_PostCombatResults");
    ExpectOnlyTheFanfare("SHOOTOUT_ShootoutResultsWin");
    auto& results = dynamic_cast<PNL_PostCombatResults&>(Panel(UIPanelIds::Shootout_PostCombatResults));
    RunUntil([&] { return results.GetObject().FindChild("Window/Buttons/Claim")->IsActive(); });
    // The real amount already holds the 30 roses, as checked above. What the counter shows is kept
    // apart and follows only when he claims.
    EXPECT_EQ(CurrencyService::GetSeenCurrency(CurrencyTypes::Capo), roses) << "his counter waits for him";
    SaveGameService::SaveData().hudEnabled = true; // as in later cities
    EXPECT_FALSE(ICurrencyStore::Sells(CurrencyTypes::Hard)) << "the store's tabs would lead him out of the fight";
    EXPECT_EQ(told, "OnShootoutLost OnShootoutWon FTUE_Results ");
    // Claimed three times: now, at once again, and once more when he is back in the city. The
    // winnings were booked with the last shot, so claiming may move the counter but must not pay
    // again.
    results.OnClaim();
    EXPECT_EQ(CurrencyService::GetSeenCurrency(CurrencyTypes::Capo), roses + 30);
    results.OnClaim();
    RunUntil(
        [&]
        {
            // Stands inside the condition so that it is checked again and again on the way home,
            // and not just on arrival, when the strip could have flashed up and gone.
            EXPECT_FALSE(Service::Get<DunmarrowUIPanelService>().IsHUDActive(HUDElements::Shootout))
                << "nobody sees the strip of the fight again";
            return IsInCity();
        });
    results.OnClaim();
    EXPECT_EQ(Roses(), roses + 30) << "once, however often he taps";
    EXPECT_TRUE(Blocks()[3]->IsOwned());
    EXPECT_EQ(ShownHud(), cityHud);
    // The block is already his in the save while the scene still hides it. Were it shown by now,
    // the wait below would end at once and prove nothing.
    ASSERT_TRUE(Blocks()[3]->IsVictoryHidden()) << "he shall see it happen";
    RunUntil([&] { return !Blocks()[3]->IsVictoryHidden(); });
    const Camera& eye = CityOverviewService::CityScene()->CityCamera().GameCamera();
    // The middle of the view is (0.5, 0.5). A distance below 0.2 means that the camera has turned
    // to the block before the victory is shown there.
    EXPECT_LT(glm::distance(glm::vec2(eye.WorldToViewport(Blocks()[3]->GetObject().Position())), glm::vec2(0.5f)),
              0.2f);
    Run(0.5);
    const SceneObject& banner = *Panel(UIPanelIds::HUD).GetObject().FindChild("Banners/Banner/Slide/Text");
    EXPECT_EQ(banner.Need<Label>().Text(), "Harbour Garage is yours");
    EXPECT_TRUE(banner.IsActiveInTree());
    EXPECT_GT(fighter->GetCurrentHealth(), 0);
    EXPECT_EQ(log.Errors(), "");
    // Each sound must come exactly once. This also catches a second start or a second revival from
    // the taps that should have done nothing.
    for (const char* step : {"CAPO_AssignCapoToShootout", "SHOOTOUT_StartShootout", "SHOOTOUT_PanelDefeatUp",
                             "SHOOTOUT_ReviveCapo", "SHOOTOUT_ShootoutResultsWin", "SHOOTOUT_ShootoutComplete"})
        EXPECT_EQ(std::ranges::count(sounds.Played(), step), 1) << step;
}

TEST_F(FightWayTest, TheTeamCanLetWoundsEndWithTheFight)
{
    // Needs a name: a temporary would be destroyed at the end of this very line, before the fight
    // begins.
    const RemoteValue on("city_shootouts_reset_health", "1");
    for (const std::shared_ptr<Capo>& capo : Save().hiredCapos)
        capo->SetHealth(capo->GetMaxHealth() / 2);
    OpenBlock(3);
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Strongest");
    // A fight that begins with full health leaves nothing to sell, so no healing may be offered
    // even to a fighter with half of it.
    EXPECT_FALSE(Panel(UIPanelIds::CityOverview_PreShootout).GetObject().FindChild("Window/Heal")->IsActive());
    const std::shared_ptr<Capo> fighter = Choice().AssignedCapos().front();
    const double before = fighter->GetCurrentHealth();
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Fight");
    WaitFor("Gameplay_Main");
    const auto team = Service::Get<ShootoutService>().GetAllActorsOnTeam(ShootoutTeam::PlayersTeam);
    // He goes in with full health although he has half of it at home. The fight uses a health of
    // its own and leaves the saved one alone.
    EXPECT_EQ(team.front()->Health().HealthNormalised(), 1);
    KnockOut(ShootoutTeam::PlayersTeam);
    WaitFor("Gameplay_DefeatScreen");
    // Not less than before, though he has just been knocked out. It may be more, as he heals with
    // time.
    EXPECT_GE(fighter->GetCurrentHealth(), before);
}

TEST_F(FightWayTest, TheFirstHealingOfBadWoundsIsFreeUntilItIsTaken)
{
    int wounds = 0;
    EventManager::Listen("FTUE_HealAll", [&] { ++wounds; });
    auto wound = [](double share)
    {
        for (const std::shared_ptr<Capo>& capo : Save().hiredCapos)
            capo->SetHealth(share * capo->GetMaxHealth());
    };
    // Found before the panel is opened for the first time. The panel's objects outlive its
    // closing, so the reference serves for the whole test.
    const SceneObject& window = *Panel(UIPanelIds::CityOverview_PreShootout).GetObject().FindChild("Window");
    auto offered = [&]
    {
        // The buttons follow the health with the next frames, so they need a moment after each
        // change. The result is "paid ", "free", both joined, or an empty string if nothing is
        // offered.
        Run(0.05);
        return std::string(window.FindChild("Heal")->IsActive() ? "paid " : "") +
               (window.FindChild("HealFree")->IsActive() ? "free" : "");
    };
    wound(0.6);
    OpenBlock(3);
    // The panel may open with a team already chosen. The button is pressed only if somebody is
    // missing, since the offers need a wounded fighter in the team.
    if (Choice().AssignedCapos().empty())
        Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Strongest");
    EXPECT_EQ(wounds, 0) << "not worth a lesson";
    EXPECT_EQ(offered(), "paid ");
    wound(0.4);
    // The wounds were changed from outside, so the team is chosen again to make the panel judge
    // them. At 0.6 nothing was free, at 0.4 it is: the limit lies between the two.
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Strongest");
    EXPECT_GT(wounds, 0);
    EXPECT_EQ(offered(), "free");
    wound(0.6);
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Strongest");
    // The same 0.6 gave the paid offer before. Once bad wounds have brought the free one, it stays
    // until he takes it, whatever his health does.
    EXPECT_EQ(offered(), "free") << "though time has healed some of it";

    const double gold = Gold();
    Press(UIPanelIds::CityOverview_PreShootout, "Window/HealFree");
    EXPECT_EQ(Choice().AssignedCapos()[0]->GetCurrentHealthNormalised(), 1);
    EXPECT_EQ(Gold(), gold);
    EXPECT_EQ(offered(), "");
    // As bad as the wounds that made it free, but the free healing has been taken by now.
    wound(0.4);
    EXPECT_EQ(offered(), "paid ");
    Choice().UI_HealAllFree(); // a second fast tap
    // Wounded to 0.4 and still below 0.5: the second call of the free healing must not heal him
    // again.
    EXPECT_LT(Choice().AssignedCapos()[0]->GetCurrentHealthNormalised(), 0.5);

    SetGold(0);
    // The lesson has to give just what the healing costs. He starts with 0, can pay, and has 0
    // again afterwards; any other gift would show in the last line.
    EventManager::Fire("FTUE_GiveCurrency_HealAll");
    Run(0.5); // no double click
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Heal");
    EXPECT_EQ(Choice().AssignedCapos()[0]->GetCurrentHealthNormalised(), 1);
    EXPECT_EQ(Gold(), 0);
}

TEST_F(FightWayTest, WhatALessonLightsBeforeAFightGoesOutWithThePanel)
{
    FakeLessons lessons;
    EventManager::Fire("FTUE_RequestSelect_FightButton");
    EXPECT_TRUE(lessons.lit.empty()) << "it isn't open";
    // Each entry is one way to leave the panel. The fight has to be last, because the loop doesn't
    // lead home from there.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"closed", [] { Choice().GetObject().FindChild("Window/Close")->Need<Button>().Click(); }},
        {"another scene", [] { GameFSM::FSM().ChangeState("Mansion"); }},
        {"back to the login", [] { EventManager::Fire(BootBackToLoginEvent{}, std::string("the line")); }},
        {"the fight", [] { Choice().UI_OnStartShootout(); }},
    };
    // Two different lessons light something each time, so the check after leaving would notice if
    // just the latest light were put out.
    for (const auto& [name, leave] : ways)
    {
        SCOPED_TRACE(name);
        OpenBlock(3);
        Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Strongest");
        EventManager::Fire("FTUE_RequestSelect_SecondCapo");
        EXPECT_EQ(lessons.lit.size(), 1u);
        EventManager::Fire("FTUE_RequestSelect_FightButton");
        EXPECT_TRUE(lessons.lit.contains(Choice().GetObject().FindChild("Window/Buttons/Fight")));
        leave();
        Run(0.2);
        EXPECT_TRUE(lessons.lit.empty());
        // From the Mansion nothing leads back by itself, so the test asks for the city. After the
        // login the game finds its own way and just has to be waited for.
        if (StatePath().starts_with("Mansion"))
            GameFSM::FSM().ChangeState("CityOverview");
        if (!StatePath().starts_with("ShootOut"))
            RunUntil([&] { return IsInCity(); });
    }
}

// Whatever ends the game then: his save is of before the last shot, or he has everything.
TEST_F(FightWayTest, WheneverTheGameIsKilledABlockAndItsWinningsGoTogether)
{
    Run(1);
    // The number is kept instead of the block, because after a new start the scene has other
    // objects.
    const int block = Blocks()[3]->InstanceGUID();
    OpenBlock(3);
    SendStrongest(UIPanelIds::CityOverview_PreShootout);
    Run(2);
    const double roses = Roses(), cash = CurrencyService::SoftCurrency();
    KnockOut(ShootoutTeam::EnemyTeam_1);
    // The condition is run against the game as it comes back from its save. It accepts two
    // outcomes: the block isn't his and roses and cash are as before, or it is his and both have
    // grown. A block without winnings, or winnings without a block, fails.
    const int won = KillAtEachFrame(
        [&]
        {
            const bool isWon = CityOverviewService::CityScene()->GetBuildingByGUID(block)->IsOwned();
            EXPECT_EQ(Roses(), roses + (isWon ? 30 : 0));
            EXPECT_EQ(CurrencyService::SoftCurrency() > cash, isWon);
            return isWon;
        });
    EXPECT_GE(won, 4) << "it takes no more than a moment";
}

// No save holds the fight: whoever leaves it has paid for nothing.
TEST_F(FightWayTest, ARevivalIsPaidWhenItsFightHasEnded)
{
    const double gold = Gold();
    // The order matters, as the gold is read once before the loop. The first two ends must cost
    // nothing; the lost fight takes 10 and so has to come last.
    for (const char* end : {"killed", "closed", "lost"})
    {
        SCOPED_TRACE(end);
        OpenBlock(3);
        SendStrongest(UIPanelIds::CityOverview_PreShootout);
        Run(2);
        KnockOut(ShootoutTeam::PlayersTeam);
        WaitFor("Gameplay_DefeatScreen");
        Run(1);
        Press(UIPanelIds::Shootout_Defeat, "Window/Content/Buttons/Revive");
        WaitFor("Gameplay_Main");
        AppFocus::Set(false); // so the game is saved
        Run(1);
        // Taken after the revival and in the middle of the fight: the save that would remain if
        // the game were killed now.
        const std::string killed = KeepSave();
        AppFocus::Set(true);
        Run(1);
        // The loop's variable is a plain pointer, and comparing two of those would compare
        // addresses. The string makes it a comparison of the text.
        if (end == std::string("killed"))
            StartFrom(killed);
        else if (end == std::string("closed"))
            Start();
        else
        {
            // The second defeat goes straight to the results, without asking about a revival. That
            // ends the fight, and the 10 gold are due.
            KnockOut(ShootoutTeam::PlayersTeam);
            WaitFor("Gameplay_PostCombatResults");
            Start();
        }
        RunUntil([&] { return IsInCity(); });
        EXPECT_EQ(Gold(), gold - (end == std::string("lost") ? 10 : 0));
    }
}

// The line is cut during the last shot, and he closes the game.
TEST_F(FightWayTest, AVictoryWithoutALineIsHisToo)
{
    OpenBlock(3);
    // Kept as a number, as the block is looked up in a new scene after the start.
    const int block = Blocks()[3]->InstanceGUID();
    SendStrongest(UIPanelIds::CityOverview_PreShootout);
    Run(2);
    const double roses = Roses();
    // The line goes before the last shot, so the victory has to be kept on the device. It comes
    // back before the new start, since the way to the city leads through the login.
    Http::SetNetworkReachable(false);
    KnockOut(ShootoutTeam::EnemyTeam_1);
    EventManager::Fire(ConnectionInteruptEvent{}, std::string("the clock"));
    Run(1);
    EXPECT_TRUE(Panel(UIPanelIds::Account_Disconnect).IsOpen());
    Http::SetNetworkReachable(true);
    Start();
    RunUntil([&] { return IsInCity(); });
    EXPECT_TRUE(CityOverviewService::CityScene()->GetBuildingByGUID(block)->IsOwned());
    EXPECT_EQ(Roses(), roses + 30);
}

// The line is lost.
TEST_F(FightWayTest, WhateverAFightHasOpenedClosesWithIt)
{
    auto openPanels = []
    {
        std::set<std::string> names;
        for (PanelID id : Service::Get<DunmarrowUIPanelService>().ActivePanels())
            names.insert(ToText(id));
        return names;
    };
    Run(1);
    // What is open in the city anyway, such as the HUD, is the measure. Each fight must lead back
    // to exactly this set.
    const std::set<std::string> inCity = openPanels();
    const PreGeneratedCapoData us{.characterDataId = "CapoData_001"};
    const PreGeneratedCapoData boss{.characterDataId = "CapoData_Boss_002", .IsBoss = true};
    auto fight = [&](const PreGeneratedCapoData& rival, PanelID panel)
    {
        GameFSM::FSM().ChangeState("ShootOut",
                                   ShootoutInfo::ForTrial({us}, {{"rooms/bare", "rooms/bare_layout", {rival}}}));
        // The boss's card opens before anybody shoots, so there is no fight to end. In the other
        // cases the panel that is wanted decides who falls: his own team for the defeat, the
        // rivals for the results.
        if (!rival.IsBoss)
        {
            WaitFor("Gameplay_Main");
            Run(1);
            KnockOut(panel == UIPanelIds::Shootout_Defeat ? ShootoutTeam::PlayersTeam : ShootoutTeam::EnemyTeam_1);
        }
        RunUntil([&] { return Panel(panel).IsOpen(); });
    };
    for (const auto& [rival, panel] :
         {std::pair(us, UIPanelIds::Shootout_Defeat), std::pair(boss, UIPanelIds::Shootout_BossEncounter),
          std::pair(us, UIPanelIds::Shootout_PostCombatResults)})
    {
        fight(rival, panel);
        // Sent while the panel is open, so the panel doesn't get its usual end by a button.
        EventManager::Fire(BootBackToLoginEvent{}, std::string("the line"));
        RunUntil([&] { return IsInCity(); });
        Run(1);
        EXPECT_EQ(openPanels(), inCity) << ToText(panel);
    }
}

TEST_F(FightWayTest, WhoeverComesInPersonIsIntroducedBeforeAnybodyShoots)
{
    LocManager::SetLanguage(LocLanguages::German);
    const PreGeneratedCapoData us{.characterDataId = "CapoData_001"};
    const PreGeneratedCapoData boss{.characterDataId = "CapoData_Boss_002", .IsBoss = true};
    const PreGeneratedCapoData debtor{.characterDataId = "CapoData_Debtor_004"};
    const UIPanel& card = Panel(UIPanelIds::Shootout_BossEncounter);
    auto text = [&](const char* part) { return card.GetObject().FindChild(part)->Need<Label>().Text(); };
    struct Case
    {
        PreGeneratedCapoData rival;
        std::string line, name; // none: he isn't introduced
    };
    // The boss comes twice, the second time after somebody without a card, so the test sees that
    // the card works again and with the right text.
    for (const Case& c : {Case{boss, "Der Boss ist da", "Don Ottavio"},
                          {debtor, "Höchstpersönlich", "Halbpreis-Harvey"},
                          {us, "", ""},
                          {boss, "Der Boss ist da", "Don Ottavio"}})
    {
        SCOPED_TRACE(c.name);
        // The one in question stands between two ordinary rivals, so he must be found wherever he
        // stands in the room.
        GameFSM::FSM().ChangeState(
            "ShootOut", ShootoutInfo::ForTrial({us}, {{"rooms/bare", "rooms/bare_layout", {us, c.rival, us}}}));
        WaitFor("Gameplay_Main");
        const ShootoutScene& scene = *Service::Get<ShootoutService>().ActiveShootoutScene;
        // Whichever comes first ends the wait. An ordinary rival has no card, and a wait for the
        // card alone would never end for him.
        RunUntil([&] { return card.IsOpen() || scene.IsFighting(); });
        EXPECT_EQ(card.IsOpen(), !c.name.empty());
        if (card.IsOpen())
        {
            EXPECT_FALSE(scene.IsFighting());
            EXPECT_EQ(text("Window/Line"), c.line);
            EXPECT_EQ(text("Window/Name"), c.name);
        }
        // The card must go by itself, since nobody presses anything here. The fight begins only
        // after that.
        RunUntil([&] { return scene.IsFighting(); });
        EXPECT_FALSE(card.IsOpen());
        GameFSM::FSM().ChangeState("CityOverview");
        RunUntil([&] { return IsInCity(); });
    }
    // The language is set for the whole program and not for this test, and other tests compare
    // English texts.
    LocManager::SetLanguage(LocLanguages::English);
}

// As much as if they all stood in one room.
TEST_F(FightWayTest, TheChoiceOfATeamTellsTheHealthOfTheRivalsInAllRooms)
{
    const PreGeneratedCapoData rival{.characterDataId = "CapoData_003", .Level = 7};
    auto room = [&](size_t rivals) {
        // Round brackets make a vector of that many equal rivals. Curly ones would be read as a
        // list of its elements.
        return ShootoutRoomInfo{"rooms/bare", "rooms/bare_layout", std::vector(rivals, rival)};
    };
    auto& choice = dynamic_cast<PNL_PreShootout_Fullscreen_DC&>(Panel(UIPanelIds::Mansion_PreShootout_DC));
    auto promise = [&](std::vector<ShootoutRoomInfo> rooms)
    {
        // Hidden first, because the panel takes up new data when it is shown. Without this the
        // second promise could be the text of the first.
        Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::Mansion_PreShootout_DC);
        choice.AssignShootoutData({.rooms = std::move(rooms), .HealthMultiplier = 1.5f});
        Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Mansion_PreShootout_DC);
        Run(0.5);
        return choice.GetObject().FindChild("Window/RivalHealth/Text")->Need<Label>().Text();
    };
    // Two rivals and one in separate rooms must add up to the same as three in one room. The strip
    // in the fight has to show the same text once more.
    const std::string promised = promise({room(2), room(1)});
    EXPECT_EQ(promise({room(3)}), promised);
    SendStrongest(UIPanelIds::Mansion_PreShootout_DC);
    Run(1);
    EXPECT_EQ(Panel(UIPanelIds::HUD).GetObject().FindChild("Shootout/Top/TheirHealth")->Need<Label>().Text(), promised);
}

TEST_F(FightWayTest, ALightShowsWhoRecoversFromAFightUntilHeIsWell)
{
    auto& results = dynamic_cast<PNL_PostCombatResults&>(Panel(UIPanelIds::Shootout_PostCombatResults));
    auto isLit = [&](int place)
    { return results.GetObject().FindChild(Format("Window/Team/Place{0}/Healing", place))->IsActive(); };
    // Sorted as the results sort them, so that team[1] is the one at Place2. The places count from
    // 1, the vector from 0.
    const PNL_PostCombatResults::Team team =
        PowerLevelService::StrongestFirst({Save().hiredCapos.begin(), Save().hiredCapos.begin() + 2});
    team[1]->SetHealth(team[1]->GetMaxHealth() / 2);
    results.ApplyShootoutResults({}, team);
    Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Shootout_PostCombatResults);
    Run(0.1);
    EXPECT_FALSE(isLit(2)) << "he hasn't been called yet";
    // Long enough for both to be called. The healthy one at the first place must stay without a
    // light.
    Run(3);
    EXPECT_FALSE(isLit(1));
    EXPECT_TRUE(isLit(2));
    // Healed from outside while the panel is open. The light can go out only if the panel keeps
    // looking at his health.
    team[1]->SetHealth(team[1]->GetMaxHealth());
    Run(0.1);
    EXPECT_FALSE(isLit(2));
    Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::Shootout_PostCombatResults);
}

// Who comes in wounded gets up with more than he had, and at triple speed the question stands as long as always.
TEST_F(FightWayTest, ARevivalCountsInTheStripAndTheQuestionTakesItsTime)
{
    auto& strip = *Panel(UIPanelIds::HUD).GetObject().FindInChildren<HUD_Shootout>();
    auto setSpeed = [&](float scale)
    {
        // Presses until the scale is reached, but at most three times, so a speed that isn't on
        // offer can't hang the test. The first press from 1 gives 1.5, so 2 takes more than one.
        for (int press = 0; press < 3 && Time::Scale() != scale; ++press)
            strip.UI_ToggleShootoutSpeed();
    };
    Sound::Capture sounds;
    const PreGeneratedCapoData us{.characterDataId = "CapoData_001"};
    ShootoutInfo info = ShootoutInfo::ForTrial({us}, {{"rooms/bare", "rooms/bare_layout", {us}}});
    // He belongs to the info and is the same one who fights, so his maximum can still be read at
    // the end of the test.
    Capo& fighter = *info.PlayerCapos[0];
    fighter.SetHealth(fighter.GetMaxHealth() / 4);
    Save().CityData.CityIndex = 4; // where one can choose the speed
    GameFSM::FSM().ChangeState("ShootOut", info);
    WaitFor("Gameplay_Main");
    Run(1.5);
    EXPECT_GE(std::ranges::count(sounds.Played(), "CapoRun_2"), 1) << "they run";
    // One pause and its end, both in the same name. Each has to make its own sound exactly once.
    for (bool paused : {true, false})
        EventManager::Fire(Shootout_PauseRequest{.paused = paused}, std::string("somebody who has to say something"));
    for (const char* pause : {"SHOOTOUT_ShootoutPauseIn", "SHOOTOUT_ShootoutPauseOut"})
        EXPECT_EQ(std::ranges::count(sounds.Played(), pause), 1) << pause;

    setSpeed(2);
    KnockOut(ShootoutTeam::PlayersTeam);
    WaitFor("Gameplay_DefeatScreen");
    // The chosen speed gives way to the normal one while the question is open, or its time would
    // run twice as fast. After the revival the 2 has to be back without another press.
    EXPECT_EQ(Time::Scale(), 1);
    Run(1);
    Press(UIPanelIds::Shootout_Defeat, "Window/Content/Buttons/Revive");
    WaitFor("Gameplay_Main");
    Run(0.5);
    EXPECT_EQ(Time::Scale(), 2);
    // He came in with a quarter of his health. More than half in the strip shows both that the
    // revival gives more than he had and that the strip counts it.
    EXPECT_GT(std::stod(strip.GetObject().FindChild("Top/OurHealth")->Need<Label>().Text()),
              fighter.GetMaxHealth() / 2);
    setSpeed(1); // for the next test
}

TEST_F(FightWayTest, HeMayGiveUpAfterTwoSecondsOrOneWithoutGoldAndLeaveWithATap)
{
    const SceneObject& giveUp =
        *Panel(UIPanelIds::Shootout_Defeat).GetObject().FindChild("Window/Content/Buttons/Lose");
    const PreGeneratedCapoData us{.characterDataId = "CapoData_001"};
    auto begin = [&]
    {
        GameFSM::FSM().ChangeState("ShootOut",
                                   ShootoutInfo::ForTrial({us}, {{"rooms/bare", "rooms/bare_layout", {us}}}));
        WaitFor("Gameplay_Main");
        Run(1);
    };
    // With 1000 gold the button comes after 2 seconds, with none after 1. Each time is checked
    // from both sides: at 1.9 and 2.1, or at 0.9 and 1.1.
    for (const auto& [gold, seconds] : {std::pair(1000, 2.0), {0, 1.0}})
    {
        SetGold(gold);
        begin();
        KnockOut(ShootoutTeam::PlayersTeam);
        // The time counts from the opening of the panel, so the wait ends there and not at the
        // change of state.
        RunUntil([&] { return Panel(UIPanelIds::Shootout_Defeat).IsOpen(); });
        Run(seconds - 0.1);
        EXPECT_FALSE(giveUp.IsActive()) << gold;
        Run(0.2);
        EXPECT_TRUE(giveUp.IsActive()) << gold;
        GameFSM::FSM().ChangeState("CityOverview");
        RunUntil([&] { return IsInCity(); });
    }

    OpenBlock(3);
    SendStrongest(UIPanelIds::CityOverview_PreShootout);
    Run(1);
    KnockOut(ShootoutTeam::EnemyTeam_1);
    const SceneObject& results = Panel(UIPanelIds::Shootout_PostCombatResults).GetObject();
    // Asks for the whole branch, as the button's own flag may be set while the panel is still
    // closed.
    RunUntil([&] { return results.FindChild("Window/Buttons/Claim")->IsActiveInTree(); });
    Run(1);
    // Two taps 0.1 seconds apart at the same spot. The first claims and takes the button away, the
    // second must not close the results.
    for (int press = 0; press < 2; ++press)
    {
        Pointer::Tap(*results.FindChild("Window/Buttons/Claim"));
        Run(0.1);
    }
    EXPECT_FALSE(results.FindChild("Window/Buttons/Claim")->IsActive());
    EXPECT_EQ(StatePath(), "ShootOut.Gameplay_PostCombatResults") << "a double click lets him see the money";
    Run(0.4);
    // Away from the button: once the moment for a double click is over, a tap at any such place
    // leads on.
    Pointer::Tap(glm::vec2(100, 300));
    Run(0.1);
    EXPECT_NE(StatePath(), "ShootOut.Gameplay_PostCombatResults");
}

TEST_F(FightWayTest, WhoDeclinesTheRevivalHasLostAndKeepsHisGold)
{
    OpenBlock(3);
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Strongest");
    const std::shared_ptr<Capo> fighter = Choice().AssignedCapos().front();
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Fight");
    WaitFor("Gameplay_Main");
    Run(2);
    KnockOut(ShootoutTeam::PlayersTeam);
    WaitFor("Gameplay_DefeatScreen");
    // No healing was bought here, and the revival is declined. So this amount must still be there
    // at the end, in contrast to the fight that was lost after a revival.
    const double gold = Gold();
    const double roses = Roses();
    // Well past the 2 seconds after which giving up is allowed. The music must last as long as he
    // can still choose to go on.
    Run(3.5);
    EXPECT_TRUE(Sound::IsPlaying("Music_Shootout")) << "it may go on";
    Press(UIPanelIds::Shootout_Defeat, "Window/Content/Buttons/Lose");
    WaitFor("Gameplay_PostCombatResults");
    ExpectOnlyTheFanfare("SHOOTOUT_ShootoutResultsLose");
    EXPECT_LT(fighter->GetCurrentHealthNormalised(), 0.2) << "he takes his wounds home";
    auto& results = dynamic_cast<PNL_PostCombatResults&>(Panel(UIPanelIds::Shootout_PostCombatResults));
    RunUntil([&] { return results.GetObject().FindChild("Window/Buttons/Claim")->IsActive(); });
    const std::string advice = results.GetObject().FindChild("Window/Defeat/Text")->Need<Label>().Text();
    EXPECT_EQ(advice, "You lost the shootout") << "no gun lies free, and nobody else could have come";
    // Begins right before the press, so the first sound in it belongs to that press: the ordinary
    // one of a button, and not that of a claim.
    const Sound::Capture sounds;
    Press(UIPanelIds::Shootout_PostCombatResults, "Window/Buttons/Claim");
    EXPECT_EQ(sounds.Played().front(), "UI_In") << "there is nothing to claim";
    RunUntil([&] { return IsInCity(); });
    EXPECT_FALSE(Blocks()[3]->IsOwned());
    EXPECT_EQ(ShownHud(), cityHud);
    EXPECT_EQ(Gold(), gold);
    EXPECT_EQ(Roses(), roses);
}

TEST_F(FightWayTest, ADefeatBringsTheOnePieceOfAdviceThatHelpsMost)
{
    auto& results = dynamic_cast<PNL_PostCombatResults&>(Panel(UIPanelIds::Shootout_PostCombatResults_DC));
    // A copy of the list, but of the same fighters. A level changed here changes the family too,
    // while taking somebody out of this list merely leaves him at home.
    std::vector<std::shared_ptr<Capo>> team = CapoService::HiredCapos();
    auto advice = [&]
    {
        // The advice is worked out anew with each call, so the cases below can change one thing at
        // a time and ask again.
        results.ApplyShootoutResults({.result = {.BuildingGUID = -1}}, team);
        return results.GetObject().FindChild("Window/Defeat/Text")->Need<Label>().Text();
    };
    EXPECT_EQ(advice(), "You lost the shootout");

    auto& capos = Service::Get<CapoService>();
    const int highest = capos.Settings().GetMaxLevel(0);
    const std::shared_ptr<Capo> fifth = capos.MakeCapo(Rarity::Common, highest + 5, "CapoData_005");
    capos.HireCapo(fifth);
    fifth->rankIndex = 1;
    // With the whole team at the highest level of its rank, nothing about it can be improved, and
    // the fifth is the only one left to talk about.
    for (const std::shared_ptr<Capo>& capo : team)
        capo->Level = highest;
    EXPECT_EQ(advice(), "Somebody stronger stayed at home: " + fifth->Name());
    // Two levels below the others he is no longer stronger, and without enough roses he can't
    // become so: no advice. The roses alone then bring him up again, and jail rules him out
    // whatever they could do.
    fifth->Level = highest - 2;
    EXPECT_EQ(advice(), "You lost the shootout");
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Capo, 1000);
    EXPECT_EQ(advice(), "Can be improved: " + fifth->Name()) << "roses make him stronger than one of the four";
    fifth->Job = Capo::JobType::Jail;
    EXPECT_EQ(advice(), "You lost the shootout");
    // Now somebody of the team itself can be improved, and the roses are still there.
    team.front()->Level = 1;
    EXPECT_EQ(advice(), "Can be improved: " + team.front()->Name());
    // Takes the fifth out of the family again, so that the last one there is the last one of the
    // team, too.
    CapoService::HiredCapos().pop_back();

    // The first fighter could still be improved, but the gun is named. Below, a free place comes
    // before the gun in turn, and with the one at home in jail the gun is back.
    Service::Get<InventoryService>().AddCards<WeaponData>("Castanets", 1);
    EXPECT_EQ(advice(), "A gun that nobody carries: Castanets");
    const std::string reserve = team.back()->Name();
    team.pop_back();
    EXPECT_EQ(advice(), "There is room for one more: " + reserve);
    CapoService::HiredCapos().back()->Job = Capo::JobType::Jail;
    EXPECT_EQ(advice(), "A gun that nobody carries: Castanets");
}

TEST_F(FightWayTest, AWoundedTeamIsComparedAsItIsAndTellsWhenItIsWell)
{
    OpenBlock(3);
    const SceneObject& window = *Panel(UIPanelIds::CityOverview_PreShootout).GetObject().FindChild("Window");
    auto looks = [&](double health)
    {
        // Sets a share of the maximum for each fighter in the team, so that the same call serves
        // for healthy and wounded.
        for (const std::shared_ptr<Capo>& capo : Choice().AssignedCapos())
            capo->SetHealth(health * capo->GetMaxHealth());
        Run(0.05);
        return std::string(window.FindChild("Powers/Ours/Weaker")->IsActive() ? "weaker" : "as strong") +
               (window.FindChild("WellAgain")->IsActive() ? ", not well" : "");
    };
    EXPECT_EQ(looks(1), "as strong");
    EXPECT_EQ(looks(0.2), "weaker, not well");
    // Just the beginning is compared, since the time that follows depends on how long he needs to
    // heal.
    EXPECT_TRUE(window.FindChild("WellAgain")->Need<Label>().Text().starts_with("Well again in "));
}

TEST_F(FightWayTest, TheStrongestWhoAreFitTakeThePlacesThatTheLastTeamLeavesFree)
{
    // With these two, blocks 0 to 4 are his, and block 5 is the next one. Its fight has room for
    // two.
    City().PurchaseBuilding(*Blocks()[3]);
    City().PurchaseBuilding(*Blocks()[4]);
    const auto& capos = Save().hiredCapos;
    ASSERT_GE(capos.size(), 4u);
    Save().shootoutTotal = 1;
    Save().shootoutLineUp = {*capos[0]->InstanceGUID};
    // The strongest of all, but in hospital, and with an end so far away that he can't be released
    // during the test. Number 2 with level 20 is the best of those who are fit.
    capos[1]->Level = 30;
    capos[1]->Job = Capo::JobType::Hospitalised;
    capos[1]->HospitalisedEndTime = std::numeric_limits<std::int64_t>::max();
    capos[2]->Level = 20;
    OpenBlock(5);
    // The one from the last team comes first although he is weaker, and the free place goes to the
    // strongest who is fit.
    EXPECT_EQ(Choice().AssignedCapos(), (std::vector{capos[0], capos[2]}));

    // Leaves the block, so that the next opening chooses the team from the changed save.
    City().ClearCameraFocus();
    Save().shootoutLineUp.clear();
    OpenBlock(5);
    EXPECT_TRUE(Choice().AssignedCapos().empty()) << "without a last team he chooses himself";
}

TEST_F(FightWayTest, NobodyIsSentWhoCannotFight)
{
    for (const std::shared_ptr<Capo>& capo : Save().hiredCapos)
    {
        capo->Job = Capo::JobType::Hospitalised;
        // The end of his stay has to lie in the future, or he could be released before the team is
        // chosen. The largest number leaves no doubt.
        capo->HospitalisedEndTime = std::numeric_limits<std::int64_t>::max();
    }
    OpenBlock(3);
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Strongest");
    EXPECT_TRUE(Choice().AssignedCapos().empty());
    // Called directly, so that the refusal is tested in the start itself and not just in the look
    // of the button.
    Choice().UI_OnStartShootout();
    Run(1);
    EXPECT_EQ(StatePath(), "CityOverview.PreShootout") << "four strangers would go in his place";
}

TEST_F(FightWayTest, NobodyShootsAtHisOwnPeople)
{
    // A mask is recognised by its object below the head; FindChild gives null for a face without
    // one.
    auto isMasked = [](const CharacterArt& figure)
    { return figure.GetObject().FindChild("Body/Chest/Head/Scarf") != nullptr; };
    OpenBlock(3);
    Press(UIPanelIds::CityOverview_PreShootout, "Window/Buttons/Strongest");
    std::map<std::string, int> masked, all; // by side
    // Places without a figure are skipped. The others are counted by the name of their parent, so
    // the two sides are kept apart, and a bool adds 0 or 1 to the masked ones.
    for (const auto* place : World::Current().FindAll<UI_CharacterLocator>())
        if (const auto* figure = place->GetObject().FindInChildren<CharacterArt>())
        {
            const std::string side = place->GetObject().Parent()->name;
            ++all[side];
            masked[side] += isMasked(*figure);
        }
    // Without this the next line would hold even if nobody stood there, as a missing entry in the
    // map counts as 0.
    EXPECT_GT(all["Ours"], 0);
    EXPECT_EQ(masked["Ours"], 0);
    EXPECT_GT(all["Rivals"], 0);
    EXPECT_EQ(masked["Rivals"], all["Rivals"]);

    // Bosses and debtors show their faces.
    for (const char* who : {"CapoData_Boss_002", "CapoData_Debtor_001"})
    {
        const auto rival = PreGeneratedCapoData{.characterDataId = who}.MakeCapo();
        SceneObject& place = World::Current().NewObject("Place");
        EXPECT_FALSE(isMasked(ActorApperance::MakeFigure(*rival, *rival->GetWeaponData(), place, true))) << who;
    }
}

TEST_F(FightWayTest, TheHudBelongsToWhatHeSeesHoweverHeCameThere)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    Run(0.1);
    EXPECT_EQ(ShownHud(), cityHud);
    OpenBlock(3);
    EXPECT_EQ(ShownHud(), "Currencies Hard ");
    // A panel that opens and closes on top of the choice must bring back the HUD of the choice,
    // and not that of the city.
    panels.Show(UIPanelIds::Shootout_Inventory);
    Run(0.5);
    panels.Hide(UIPanelIds::Shootout_Inventory);
    Run(0.5);
    EXPECT_EQ(ShownHud(), "Currencies Hard ");
    City().ClearCameraFocus();
    // Checked without letting any time run: the HUD has to change together with the focus.
    EXPECT_EQ(ShownHud(), cityHud);

    OpenBlock(3);
    SendStrongest(UIPanelIds::CityOverview_PreShootout);
    Run(0.5);
    EXPECT_EQ(ShownHud(), "Shootout ");
    // The line is lost in the middle of a fight, so the strip must go although the fight never
    // comes to its end.
    EventManager::Fire(ConnectionInteruptEvent{}, std::string("the line"));
    Run(0.5);
    Press(UIPanelIds::Account_Disconnect, "Window/Content/Buttons/Continue");
    RunUntil([&] { return StatePath().starts_with("Login"); });
    EXPECT_EQ(ShownHud(), "") << "it would lie over the office";
    RunUntil([&] { return IsInCity(); });
    EXPECT_EQ(ShownHud(), cityHud);
}

// Two in one room, the same on every rung.
struct Ladder : IDebtLadder
{
    // Notes which rung was asked for and gives the same fight for any of them, so the test can
    // tell the rungs apart by the list alone.
    ShootoutData GetShootout(int ladderIndex) const override
    {
        asked.push_back(ladderIndex);
        const PreGeneratedCapoData rival{.characterDataId = "CapoData_001"};
        return {.ID = "Debt",
                .DebtCollectionType = DebtCollectionType::Regular,
                .rooms = {{"rooms/warehouse", "rooms/layouts/crates", {rival, rival}}}};
    }

    LocID DebtorOf(int) const override { return "Debts"; }

    // Mutable, because the interface asks through a const method and the calls still have to be
    // noted.
    mutable std::vector<int> asked;
};

TEST_F(FightWayTest, ThreeDebtsAreFoughtForWithoutAWayHome)
{
    Ladder ladder;
    // The pointer leads to a local object. It is set back to null at the end, before the ladder is
    // destroyed, so that later tests can't reach it.
    IDebtLadder::Active = &ladder;
    auto& choice = dynamic_cast<PNL_PreShootout_Fullscreen_DC&>(Panel(UIPanelIds::Mansion_PreShootout_DC));
    choice.AssignShootoutData(ladder.GetShootout(0));
    Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Mansion_PreShootout_DC);
    Run(0.5);
    // Rungs 0 and 1 lead by Next to the following choice, rung 2 ends with Claim. The city isn't
    // seen in between.
    for (int rung = 0; rung < 3; ++rung)
    {
        Press(UIPanelIds::Mansion_PreShootout_DC, "Window/Buttons/Strongest");
        // Four may go although there are just two rivals: the places here don't follow the number
        // of the other side.
        EXPECT_EQ(choice.AssignedCapos().size(), 4u);
        // Health of 1 would leave the bar almost empty if it counted. The bar has to be full both
        // for the team and on the cards of the roster.
        choice.AssignedCapos().front()->SetHealth(1);
        Run(0.1);
        EXPECT_EQ(choice.GetObject().FindChild("Window/Health/Filled")->Need<Image>().Fill(), 1)
            << "wounds don't count";
        for (const UI_InventoryItem* card : choice.GetObject().FindChild("Window/Roster")->FindAll<UI_InventoryItem>())
        {
            const SceneObject* health = card->GetObject().FindChild("Health/Filled");
            // A card without a bar is all right; one that has it must show it full.
            EXPECT_TRUE(!health || health->Need<Image>().Fill() == 1);
        }
        Press(UIPanelIds::Mansion_PreShootout_DC, "Window/Buttons/Fight");
        WaitFor("Gameplay_Main");
        Run(2);
        KnockOut(ShootoutTeam::EnemyTeam_1);
        WaitFor("Gameplay_PostCombatResults");
        SceneObject& next =
            *Panel(UIPanelIds::Shootout_PostCombatResults_DC).GetObject().FindChild("Window/Buttons/Next");
        RunUntil([&] { return next.IsActive(); });
        if (rung < 2)
            Press(UIPanelIds::Shootout_PostCombatResults_DC, "Window/Buttons/Next");
        Run(0.5);
    }
    // Checked before he claims: three victories have moved the index from 0 to 3 by themselves.
    EXPECT_EQ(Save().DebtCollectorIndex, 3) << "a debt is settled with the last shot";
    // The 0 comes from the test's own call above, the 1 and the 2 from the game, which asks for
    // each following rung once.
    EXPECT_EQ(ladder.asked, std::vector({0, 1, 2}));
    Press(UIPanelIds::Shootout_PostCombatResults_DC, "Window/Buttons/Claim");
    RunUntil([&] { return StatePath().starts_with("Mansion"); });
    IDebtLadder::Active = nullptr;
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(FightWayTest, LaterCitiesHaveSwitchesForSpeedAndPerks)
{
    auto* strip = Panel(UIPanelIds::HUD).GetObject().FindInChildren<HUD_Shootout>();
    auto shown = [&](int city)
    {
        // Cities are counted from 1 here and from 0 in the save: shown(4) sets 3. The strip
        // decides about its switches when it is shown, so Show has to follow the change.
        Save().CityData.CityIndex = city - 1;
        strip->Show();
        return std::pair(strip->GetObject().FindChild("Speed")->IsActive(),
                         strip->GetObject().FindChild("Auto")->IsActive());
    };
    EXPECT_EQ(shown(3), std::pair(false, false));
    EXPECT_EQ(shown(4), std::pair(true, false));
    EXPECT_EQ(shown(5), std::pair(true, true));
    strip->UI_ToggleShootoutSpeed();
    // One press from the normal speed is the first step. The switches are still visible from the
    // call for the fifth city.
    EXPECT_EQ(Time::Scale(), 1.5f);
    strip->UI_ToggleAutoPerkUsage();
    EXPECT_TRUE(Service::Get<ShootoutService>().UsePerksAutomatically);
}
