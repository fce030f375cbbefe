/*
 * Plays the arrival of guests at the door, their hiring, and the way into jail and out again.
 * Waiting is mostly faked: the tests move saved ticks or the device clock, and the next Run or
 * CheckForNewCapoArrival acts on the difference. Guests are drawn by the weights in
 * currentCapoRarityChances from people who aren't in the family yet. A lost fight or
 * ArrestAfterFight puts somebody in jail, and he comes out by PickUp, with or without bail.
 */
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "game/family/things/inventory_service.h"
#include "game/records/shootout_result.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/doorman.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/hud.h"
#include "tests/family/capo_test.h"

// In the fourth city, where people come to the door.
class DoorTest : public CapoTest
{
protected:
    // CityIndex counts from 0, so 3 is the fourth city. The arrival timers are reset last, when
    // the city and the business are in place.
    DoorTest()
    {
        Save().CityData.CityIndex = 3;
        OwnBusiness();
        Capos().ResetCapoArrivalTimers();
    }
    // The game's own clock in ticks, the unit of the saved arrival times, so the two can be
    // compared and subtracted.
    static std::int64_t Now() { return Service::Get<TimeService>().TimeUTC().ticks; }
};

TEST_F(DoorTest, WhoeverIsPassedOverComesSooner)
{
    // These are weights by rarity, and with {1, 0, 0, 0} the draw can only be Common. Afterwards
    // the rarities that stood at 0 have 0.02 and 0.005, so they have a chance at the next draw.
    Save().currentCapoRarityChances = {1, 0, 0, 0};
    std::shared_ptr<Capo> capo = Capos().GetNewUnhiredCapo();
    EXPECT_EQ(capo->CardRarity(), Rarity::Common);
    EXPECT_FLOAT_EQ(Save().currentCapoRarityChances->at(0), 1.1f);
    EXPECT_FLOAT_EQ(Save().currentCapoRarityChances->at(1), 0.02f);
    EXPECT_FLOAT_EQ(Save().currentCapoRarityChances->at(3), 0.005f);
    // Without any weight there is nothing to draw from, and that throws instead of picking
    // somebody.
    Save().currentCapoRarityChances = {0, 0, 0, 0};
    EXPECT_THROW(Capos().GetNewUnhiredCapo(), GameException);
}

TEST_F(DoorTest, SomebodyWaitsAfterALongNightAndNobodyForEver)
{
    // A hundred days of missed visits bring two guests, not a crowd.
    Save().lastCapoArrivalTicks = Save().lastCapoArrivalCheckTicks = Now() - 100 * TimeSpan::ticksPerDay;
    Run(0.1);
    EXPECT_EQ(CapoService::UnhiredCapos().size(), 2u);

    // Times that were noted while the clock was ahead don't keep the door shut.
    const std::int64_t ahead = Now() + 100 * TimeSpan::ticksPerDay;
    Save().lastCapoArrivalTicks = Save().lastCapoArrivalCheckTicks = ahead;
    for (const auto& capo : CapoService::UnhiredCapos())
    {
        capo->ArrivalTime = ahead;
        // Taken as they stand, these times would keep the guests for a hundred days and a second;
        // two seconds must be enough to see them off.
        capo->LeavingTime = ahead + TimeSpan::ticksPerSecond;
    }
    Run(2);
    EXPECT_TRUE(CapoService::UnhiredCapos().empty());
    EXPECT_LE(Save().lastCapoArrivalCheckTicks, Now());
}

// Else a game hangs that goes on from the automated player: his clock begins in the year 1.
TEST_F(DoorTest, WhenEverybodyIsInTheFamilyOneLookAtTheDoorIsEnough)
{
    // With every player character hired, a draw finds nobody, however long the door has been
    // waiting.
    for (const CharacterRef& character :
         Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player))
        Hire(character->id);
    Save().currentCapoRarityChances = {1, 0, 0, 0};
    Save().lastCapoArrivalTicks = Save().lastCapoArrivalCheckTicks = Now() - 100 * TimeSpan::ticksPerDay;
    Run(0.1);
    EXPECT_TRUE(CapoService::UnhiredCapos().empty());
    // One draw raises this weight from 0 to 0.005. A second look for the same hundred days would
    // have raised it again.
    EXPECT_FLOAT_EQ(Save().currentCapoRarityChances->at(3), 0.005f) << "one draw";
}

// What the rates of the settings come to, with three visits a day.
TEST_F(DoorTest, AtMostVisitsSomebodyWaitsAndMoreThanHalfAreCommon)
{
    static constexpr int visits = 3000;
    int visitsWithGuests = 0;
    std::map<Rarity, double> guests;
    // A double, so that the shares below aren't cut off by integer division.
    double all = 0;
    for (int visit = 0; visit < visits; ++visit)
    {
        // The last visit's guests go first, or they would be counted again and take the places of
        // new ones.
        while (!CapoService::UnhiredCapos().empty()) // nobody waits for eight hours
            Capos().DespawnUnhiredCapo(0);
        // Both times move back together by a third of a day while the clock stands nearly still,
        // so 3000 visits stand for 1000 days.
        Save().lastCapoArrivalTicks -= 8 * TimeSpan::ticksPerHour;
        Save().lastCapoArrivalCheckTicks -= 8 * TimeSpan::ticksPerHour;
        Capos().CheckForNewCapoArrival(Now());
        visitsWithGuests += !CapoService::UnhiredCapos().empty();
        for (const auto& capo : CapoService::UnhiredCapos())
        {
            ++guests[capo->CardRarity()];
            ++all;
        }
    }
    // That is more than 2250 of the 3000 visits.
    EXPECT_GT(visitsWithGuests, visits * 3 / 4);
    // The shares are of guests, not of visits, and add up to 1. The margins leave room for chance.
    EXPECT_NEAR(guests[Rarity::Common] / all, 0.58, 0.04);
    EXPECT_NEAR(guests[Rarity::Rare] / all, 0.24, 0.04);
    EXPECT_NEAR(guests[Rarity::Epic] / all, 0.11, 0.03);
    EXPECT_NEAR(guests[Rarity::Legendary] / all, 0.07, 0.02);
}

TEST_F(DoorTest, NobodyComesTwice)
{
    for (const CharacterRef& character :
         Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player))
        if (character->rarity != Rarity::Legendary)
            Hire(character->id);
    Save().currentCapoRarityChances = {1, 0, 0, 0};
    // The weights ask for a Common one, but none is left, so the draw has to move on to a rarity
    // that still has somebody.
    EXPECT_EQ(Capos().GetNewUnhiredCapo()->CardRarity(), Rarity::Legendary) << "all others are here";
    for (const CharacterRef& character :
         Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player, Rarity::Legendary))
        Hire(character->id);
    EXPECT_EQ(CapoService::NumHiredCapos(), 32);
    // With nobody left to come, the call must simply leave the door empty.
    Capos().SpawnUnhiredCapo();
    EXPECT_TRUE(CapoService::UnhiredCapos().empty());
}

TEST_F(DoorTest, NobodyAsksForGoldWhomThisCityBringsForNothing)
{
    // By a mission, when he moves on, and by an errand
    const std::string sabine = "CapoData_029", ada = "CapoData_026", walt = "CapoData_011";
    // Only these three are left to draw, so a null below means that all of them are held back. The
    // equal weights rule out rarity as the reason.
    for (const CharacterRef& character :
         Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player))
        if (character->id != sabine && character->id != ada && character->id != walt)
            Hire(character->id);
    Run(0.1);
    Save().currentCapoRarityChances = {1, 1, 1, 1};
    EXPECT_EQ(Capos().GetNewUnhiredCapo(), nullptr);

    // One city earlier the three may still come, and one of them does.
    Save().CityData.CityIndex = 2;
    Run(0.1);
    Capos().SpawnUnhiredCapo();
    Run(0.1);
    EXPECT_EQ(CapoService::UnhiredCapos().size(), 1u) << "the next city is days away";
    // Moving on also sends away the guest who is already waiting, not just those still to be
    // drawn.
    Save().CityData.CityIndex = 3;
    Run(0.1);
    EXPECT_TRUE(CapoService::UnhiredCapos().empty());

    // What the claimed errand brought can't come that way again, so Walt may ask for gold. The
    // other two are still held back, and the draw can only be him.
    MansionOperationQuestProgress claimed;
    claimed.questClaimed = true; // and he was sent away since
    Save().mansionOperationProgress.emplace_back().mainQuests.emplace(3, claimed);
    EXPECT_EQ(Capos().GetNewUnhiredCapo()->characterDataId, walt);
}

TEST_F(DoorTest, WhoeverTapsAFolderAwayThatHasJustClosedHiresNobody)
{
    const DoNotDisturb noNews;
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Hard, 1000);
    Save().lastCapoArrivalTicks = Save().lastCapoArrivalCheckTicks = Now() - TimeSpan::ticksPerDay;
    Run(1);
    const std::shared_ptr<Capo> guest = CapoService::UnhiredCapos().front();
    guest->OnSelected();
    // The folder closes by itself here. The tap that follows half a second later was meant for the
    // folder but lands on the button beneath.
    RunUntil([&] { return !panels.GetPanel(UIPanelIds::Mansion_Dossier).IsOpen(); });
    Run(0.5);
    SceneObject& hire =
        *panels.GetPanel(UIPanelIds::Mansion_CapoHired).GetObject().FindChild("Window/Content/Figures/Hire");
    Pointer::Tap(hire);
    Run(1);
    EXPECT_FALSE(guest->IsHired());
    // The same tap a second later does hire, so it was the moment that stopped the first one, not
    // the price or the button.
    Pointer::Tap(hire);
    Run(0.1);
    EXPECT_TRUE(guest->IsHired());
}

TEST_F(DoorTest, CardsLetInWhoeverWaitsOutside)
{
    const std::shared_ptr<Capo> capo = Capos().GenerateCapoFromId("CapoData_005", false, true);
    CapoService::UnhiredCapos() = {capo};
    Service::Get<InventoryService>().AddCards<CharacterData>("CapoData_005", 20);
    EXPECT_TRUE(CapoService::UnhiredCapos().empty());
    // Shared pointers are equal when they point to the same object: the guest himself moves in,
    // not a second man with his id.
    EXPECT_EQ(CapoService::HiredCapos(), std::vector{capo});
}

TEST_F(DoorTest, ALostFightBringsTheWeakestIdlerToJail)
{
    const std::shared_ptr<Capo> strong = Hire("CapoData_001", 9);
    const std::shared_ptr<Capo> weak = Hire("CapoData_002", 3);
    const std::shared_ptr<Capo> atWork = Hire("CapoData_003");
    atWork->AssignPatrolBuilding(4);
    // All three are in the line-up, so it is their level and their job that decide who is taken.
    Save().shootoutLineUp = {*strong->InstanceGUID, *weak->InstanceGUID, *atWork->InstanceGUID};
    auto lose = [](int fightFor)
    { EventManager::Fire(ShootoutResultEvent{{.BuildingGUID = fightFor}}, std::string("a fight")); };
    // The building number tells what was fought for; of these three values only the block leads to
    // an arrest.
    constexpr int nothing = 0, debt = -1, block = 5;
    Save().CityData.CityIndex = 0;
    lose(block);
    EXPECT_EQ(weak->Job, Capo::JobType::None) << "not in the first city";
    Save().CityData.CityIndex = 1;
    lose(nothing);
    lose(debt);
    EXPECT_EQ(weak->Job, Capo::JobType::None) << "they weren't even there";
    // The first defeat takes the weak one at level 3. The second takes nobody, because he is still
    // inside.
    lose(block);
    lose(block);
    EXPECT_EQ(weak->Job, Capo::JobType::Jail);
    EXPECT_EQ(strong->Job, Capo::JobType::None) << "one at a time";
    // His time is up though nobody has picked him up, and that is enough to make room for the next
    // arrest.
    weak->ArrestedEndTime = Now();
    lose(block);
    EXPECT_EQ(strong->Job, Capo::JobType::Jail) << "the other has served his time";
    EXPECT_EQ(CapoService::TicksInJail(*weak), 0);
    EXPECT_EQ(atWork->Job, Capo::JobType::Patrol);
}

// Also by a player who closes the game at the defeat, and by one who stays away for longer.
TEST_F(NewPlayerTest, EachPieceOfNewsFromJailIsToldOnceWheneverHeLeaves)
{
    std::vector<std::string> told;
    // The listener is set up anew after each start and before EnterCity, so that news told on the
    // way in is heard.
    auto enter = [&]
    {
        Run(0.1);
        EventManager::Listen<TextNotificationData>([&](const TextNotificationData& message)
                                                   { told.push_back(LocSubstring(message.locId).SubString()); });
        EnterCity();
        Run(2);
    };
    // The program is thrown away and started again from the save. The later time is worked out
    // before the start and set before he enters, so the game finds the absence already over.
    auto quitFor = [&](double minutes)
    {
        told.clear();
        program.reset();
        const std::int64_t later = Time::DeviceUtc() + TimeSpan::FromMinutes(minutes).ticks;
        Start();
        Time::SetDeviceUtc(later);
        enter();
    };
    // The [0] is where the name goes; the listener looks the text up by its id, so the place stays
    // unfilled.
    const std::vector<std::string> arrest{"[0] has been arrested"}, release{"You can pick up [0] from jail"}, nothing;
    Save().CityData.CityIndex = 1;
    // Back at once, he hears of the arrest, and of the release when the two minutes have run.
    // After five minutes the term is over, so he hears of the release alone. In both rounds a
    // further start tells nothing.
    for (const bool isBackSoon : {true, false})
    {
        SCOPED_TRACE(isBackSoon);
        Service::Get<CapoService>().ArrestAfterFight({*CapoService::HiredCapos().front()->InstanceGUID});
        ASSERT_EQ(CapoService::HiredCapos().front()->Job, Capo::JobType::Jail);
        // What isn't saved is lost with the program, the arrest included.
        SaveGameService::SaveGame();
        Run(0.1);
        quitFor(isBackSoon ? 0 : 5);
        EXPECT_EQ(told, isBackSoon ? arrest : release);
        quitFor(0);
        EXPECT_EQ(told, nothing);
        Run(120);
        EXPECT_EQ(told, isBackSoon ? release : nothing);
        quitFor(0);
        EXPECT_EQ(told, nothing);
        // He has to be free again for the arrest of the second round.
        Service::Get<CapoService>().PickUp(CapoService::HiredCapos().front());
    }
}

TEST_F(DoorTest, AClockThatIsSetBackKeepsNobodyInJailOrInBed)
{
    const std::shared_ptr<Capo> capo = Hire("CapoData_002");
    // The healing and the term both begin ten days ahead, so their ends lie far in the future once
    // the clock is set back. The poll makes the game take over the device's time, and the short
    // Run lets it finish.
    Time::SetDeviceUtc(Now() + 10 * TimeSpan::ticksPerDay);
    Service::Get<TimeService>().PollServerTime_UTC().Forget();
    Run(0.1);
    capo->SetHealth(1);
    const std::int64_t untilWell = capo->GetTicksUntilHealed();
    Capos().ArrestAfterFight({*capo->InstanceGUID});
    capo->CurrencyPerMinuteAtArrest = 100;

    Time::SetDeviceUtc(Now() - 10 * TimeSpan::ticksPerDay);
    Service::Get<TimeService>().PollServerTime_UTC().Forget();
    Run(0.1);
    EXPECT_LE(capo->GetTicksUntilHealed(), untilWell);
    // 100 a minute for two minutes makes 200. With the ten days added it would be about 1,440,200.
    EXPECT_NEAR(CapoService::GetBailCost(*capo), 200, 1);
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, 1000);
    EXPECT_TRUE(Capos().PayBail(*capo));
    // Another step back after the payment must not bring the term or its price back.
    Time::SetDeviceUtc(Now() - TimeSpan::ticksPerDay);
    Service::Get<TimeService>().PollServerTime_UTC().Forget();
    Run(0.1);
    EXPECT_EQ(CapoService::GetBailCost(*capo), 0) << "he has paid";
}

TEST_F(DoorTest, PaidBailIsntLostBeforeHeIsPickedUp)
{
    const std::shared_ptr<Capo> capo = Hire("CapoData_002");
    Capos().ArrestAfterFight({*capo->InstanceGUID});
    capo->CurrencyPerMinuteAtArrest = 100;
    EXPECT_NEAR(CapoService::GetBailCost(*capo), 200, 1);
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    // Looks the card up at each call, so nothing is held on to when the panel is closed, shown
    // again or redrawn. The return type is written out because a plain auto would return a copy.
    auto card = [&]() -> SceneObject& {
        return *panels.GetPanel(UIPanelIds::CapoJail).GetObject().FindChild("Window/Content/People/Row")->Children()[0];
    };
    auto& money = Service::Get<CurrencyService>();
    money.SetCurrency(CurrencyTypes::Soft, 10);
    panels.Show(UIPanelIds::CapoJail);
    Run(0.5);
    EXPECT_EQ(card().FindChild("Name")->Need<Label>().Text(), capo->Name());
    // 10 doesn't cover a bail of about 200, so nothing is taken.
    card().FindChild("Bail")->Need<Button>().Click();
    EXPECT_EQ(CurrencyService::SoftCurrency(), 10);
    money.SetCurrency(CurrencyTypes::Soft, 1000);
    card().FindChild("Bail")->Need<Button>().Click();
    // The second click must be free: 1000 less one bail is 800, less two it would be 600. The
    // margin is there because bail falls while time passes.
    card().FindChild("Bail")->Need<Button>().Click();
    EXPECT_NEAR(CurrencyService::SoftCurrency(), 800, 5);
    panels.Hide(UIPanelIds::CapoJail);
    Run(0.5);
    // On this panel paying doesn't let him out yet. He stays in jail until PickUp, and the payment
    // has to outlast the closing of the panel.
    EXPECT_EQ(capo->Job, Capo::JobType::Jail);

    panels.Show(UIPanelIds::CapoJail);
    Run(0.5);
    EXPECT_TRUE(card().FindChild("PickUp")->IsActive());
    card().FindChild("PickUp")->Need<Button>().Click();
    EXPECT_EQ(capo->Job, Capo::JobType::None);
    Run(0.5);
    // With the last prisoner gone the panel closes by itself.
    EXPECT_FALSE(panels.PanelIsActive(UIPanelIds::CapoJail));
}
