/*
 * Opens the mansion's windows and the HUD, taps their controls and compares the labels with the
 * state of rooms, capos and currencies. RoomWindowTest keeps the id of one window, and Part, Text,
 * Press and IsOpen all work on that one, so a test calls Open or sets the id before it uses them.
 * Most steps let half a second run after a change, so that the panels have caught up before they
 * are read.
 */
#include "engine/ui/label.h"
#include "game/family/cards/item_select.h"
#include "game/family/people/capo_service.h"
#include "game/framework/events/event_manager.h"
#include "game/hud/pnl_hud.h"
#include "game/mansion/mansion_text.h"
#include "game/mansion/panels/pnl_mansion_room_assignment.h"
#include "game/mansion/panels/pnl_mansion_rooms_list.h"
#include "tests/mansion/mansion_test.h"

using enum MansionRoomType;

// The house as far as its windows know it.
class HouseStandIn : public IMansionScene
{
public:
    // Its lifetime is the visit to the house: Active points to it from here until the destructor
    // sets it back to null, so two of them must not overlap.
    HouseStandIn() { Active = this; }
    ~HouseStandIn() override { Active = nullptr; }
    void UpdateScene() override {}
    void ApplyShootoutResults(const ShootoutResult&) override {}
    void SelectRoom(MansionRoomType) override {}
    bool ClearSelection() override { return false; }
    void SetCameraInputsActive(bool) override {}
    Task<> RefreshSingleRoom(MansionRoomType) override { return {}; }
    Task<> UpgradeFlow(MansionRoomType, bool) override { return {}; }
};

class RoomWindowTest : public MansionTest
{
protected:
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    // The panel is asked of the service and not fixed by the type of the room, since a change in
    // the settings can give a room another panel, as ARoomMayFollowTheCity shows.
    void Open(MansionRoomType room)
    {
        window = MansionService::GetPanelOfRoom(Room(room));
        Mansion().ShowPanelOfRoom(Room(room));
        Run(0.5);
    }
    // The path must exist under "Window", as the result of FindChild is dereferenced unchecked.
    // Hidden parts are found too, which lets tests ask whether they are active.
    SceneObject& Part(const std::string& path)
    {
        return *Panels().GetPanel(window).GetObject().FindChild("Window/" + path);
    }
    // A part that is hidden, itself or through a parent, reads as empty, so joined texts also
    // prove that a piece is absent.
    std::string Text(const std::string& path)
    {
        SceneObject& part = Part(path);
        return part.IsActiveInTree() ? part.Need<Label>().Text() : "";
    }
    void Press(const std::string& path) { TapControl(Part(path)); }
    bool IsOpen() { return Panels().GetPanel(window).IsOpen(); }

    PanelID window;
};

TEST(MansionTextTest, RatesHaveDecimalsAndTimesHaveWholeMinutes)
{
    // Below ten a rate keeps up to two decimals without trailing zeros, so 9.999 rounds to "10";
    // from ten on it is whole, and thousands are shortened.
    const std::pair<double, std::string> rates[] = {{0.3, "0.3"},  {0.40000002, "0.4"}, {0.75, "0.75"},
                                                    {9.999, "10"}, {12.4, "12"},        {1234, "1.23K"}};
    for (const auto& [rate, text] : rates)
        EXPECT_EQ(MansionText::Rate(rate), text);
    // Given in minutes: 194.2 is rounded up to 195, which is 3 * 60 + 15, while half a minute is
    // told in seconds.
    const std::pair<double, std::string> times[] = {
        {195, "3 h 15 min"}, {194.2, "3 h 15 min"}, {1440 * 2, "2 d"}, {0.5, "30 s"}, {0, "0 s"}};
    for (const auto& [minutes, text] : times)
        EXPECT_EQ(MansionText::Duration(minutes), text);
    // Amounts are rounded down, yet a value that misses a whole number only by floating-point
    // noise still counts as that number.
    EXPECT_EQ(MansionText::Amount(119.99999), "120");
    EXPECT_EQ(MansionText::Amount(8.9), "8");
}

TEST_F(RoomWindowTest, FurnitureIsBoughtAndSkippedByItsButtons)
{
    HireCapos(28);
    Mansion().UnlockRoom(Room(Armory));
    Open(Armory);
    EXPECT_EQ(Text("Name"), "Armoury");
    // A newly unlocked room starts with 10 waiting, more than the 4 it holds later, and no limit
    // is shown beside it.
    EXPECT_EQ(Text("Stock/Amount"), "10") << "the first time";
    EXPECT_EQ(Text("Rows/AnHour/Amounts/Amount"), "0.3");
    EXPECT_EQ(Text("Rows/NextLevel/Name"), "At level 2");
    // The second part is the gain over the present rate: 0.35 - 0.3 = 0.05.
    EXPECT_EQ(Text("Rows/NextLevel/Amounts/Amount") + Text("Rows/NextLevel/Amounts/More"), "0.35+0.05");
    EXPECT_EQ(Text("Rows/Capos/Name") + Text("Rows/Capos/Amounts/Amount"), "With 28 capos, holds14 h");
    EXPECT_EQ(Text("Rows/Use/Text"), "Improves your weapons.");
    EXPECT_EQ(Text("Furnish/Price/Amount"), "50");
    EXPECT_FALSE(Part("Furnish").Need<Button>().IsInteractable()) << "without silver";

    // A tap on its bubble meanwhile
    Mansion().CollectRoomCurrency(Room(Armory));
    Give(CurrencyTypes::Mansion, 60);
    Wait(60);
    // At 0.3 an hour, 14 hours make 4.2, shown as 4; the 0.3 made in the hour just passed shows as
    // 0.
    EXPECT_EQ(Text("Stock/Amount"), "0 / 4");
    EXPECT_EQ(Text("Stock/FullIn"), "Full in 13 h");
    auto work = [&] { return Text("Rows/Work/Name") + " " + Text("Rows/Work/Amounts/Amount"); };
    EXPECT_EQ(work(), "The work takes 1 h");
    Press("Furnish");
    EXPECT_FALSE(Part("Furnish").IsActive());
    EXPECT_EQ(work(), "Ready in 1 h");
    // The hour of work is added to the 13 hours that were left, as the room makes nothing while it
    // is being furnished.
    EXPECT_EQ(Text("Stock/FullIn"), "Full in 14 h");
    EXPECT_EQ(Text("Skip/Row/Price/Amount"), "5");
    Press("Skip");
    // The failed tap brings up the Info panel, which is closed before the next try.
    EXPECT_TRUE(IsOpen()) << "he has no gold";
    Panels().Hide(UIPanelIds::Info);
    Run(0.5);
    Give(CurrencyTypes::Hard, 6);
    Press("Skip");
    // A paid skip finishes the work at once, raises the level and closes the window.
    EXPECT_EQ(Record(Armory).level, 2);
    EXPECT_FALSE(IsOpen());

    // The level is written straight into the record, so the window has to be opened again to show
    // it. At level 10 there is no next one, and all that belongs to furnishing disappears.
    Record(Armory).level = 10;
    Open(Armory);
    EXPECT_EQ(Text("Level"), "Level 10");
    for (const char* part : {"Furnish", "Skip", "Rows/NextLevel", "Rows/Work"})
        EXPECT_FALSE(Part(part).IsActive()) << part;

    HireCapos(1);
    Mansion().UnlockRoom(Room(Library));
    Open(Library);
    EXPECT_EQ(Text("Rows/Capos/Name"), "With 1 capo, holds");
    EXPECT_EQ(Text("Rows/Use/Text"), "Improves perks, gear and gifts. Nobody learns without coffee.");
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(RoomWindowTest, TheOfficeHasNeitherLevelsNorFurniture)
{
    Open(Office);
    // The level is hidden here, so it adds nothing to the name.
    EXPECT_EQ(Text("Name") + Text("Level"), "Office");
    EXPECT_EQ(Text("Rows/AnHour/Amounts/Amount"), "10");
    for (const char* part : {"Furnish", "Skip", "Rows/NextLevel", "Rows/Work", "Rows/Capos", "Rows/Use"})
        EXPECT_FALSE(Part(part).IsActive()) << part;
    Press("Close");
    Run(0.5);
    EXPECT_FALSE(IsOpen());
}

// None of ours does.
TEST_F(RoomWindowTest, ARoomMayFollowTheCity)
{
    auto settings = SettingsAssets::Get<MansionSettings>();
    for (MansionRoomSettings& room : settings->roomSettings)
        if (room.type == Library)
            room.category = MansionRoomCategory::Currency_LevelBased;
    for (auto& made : settings->currencyGenerationSettingsManual)
        if (made.currency == CurrencyTypes::Perk)
        {
            // The payout now follows the level of the city: 0.1 from level 1 and 0.2 from level 3,
            // with no entry for level 2.
            made.useCityLevel = true;
            made.manualPayoutValues = {{1, 0.1}, {3, 0.2}};
        }
    Mansion().UnlockRoom(Room(Library));
    Open(Library);
    EXPECT_EQ(window, UIPanelIds::Mansion_DonsOffice);
    // Two labels joined, "Level 1" and "6": a payout of 0.1 a minute makes 6 an hour. In the next
    // line "At level 3" and "12" come from 0.2 in the same way, level 2 being passed over because
    // it changes nothing.
    EXPECT_EQ(Text("Level") + Text("Rows/AnHour/Amounts/Amount"), "Level 16");
    EXPECT_EQ(Text("Rows/NextLevel/Name") + Text("Rows/NextLevel/Amounts/Amount"), "At level 312");
    EXPECT_FALSE(Part("Furnish").IsActive());
}

TEST_F(RoomWindowTest, TheHudBelongsToThePlace)
{
    Save().hudEnabled = true;
    PNL_HUD& hud = Panels().GetPanel<PNL_HUD>();
    auto part = [&](std::string_view path) -> SceneObject& { return *hud.GetObject().FindChild(path); };
    // Puts the HUD into one line: the name of the place, the visible counters in their order on
    // screen, and the tabs that lead elsewhere.
    auto seen = [&]
    {
        Run(0.5);
        std::string names = part("Place/Title/Name").Need<Label>().Text() + ":";
        for (const Ref<SceneObject>& counter : part("Currencies").Children())
            names += counter->IsActive() ? " " + counter->name : "";
        for (const char* tab : {"City", "Mansion"})
            names += part(std::string("Navigation/") + tab).IsActive() ? std::string(", to the ") + tab : "";
        return names;
    };
    const HUDElements common = HUDElements::Currency | HUDElements::Settings | HUDElements::Missions;
    EXPECT_EQ(seen(), "Little Harbour: Soft Capo Hard, to the Mansion");
    {
        // The house must outlive the trip to the inventory, for the HUD has to find its way back
        // to the mansion when that panel is hidden.
        HouseStandIn house;
        Panels().ShowHUD(common | HUDElements::Mansion);
        EXPECT_EQ(seen(), "Mansion: Mansion Capo Hard, to the City");
        EXPECT_FALSE(part("Place/Earned").IsActive());
        part("Navigation/Inventory").Need<Button>().Click();
        Run(0.5);
        Panels().Hide(UIPanelIds::Inventory);
        EXPECT_EQ(seen(), "Mansion: Mansion Capo Hard, to the City");
        EXPECT_FALSE(part("Navigation/City").Need<UI_NavButton>().IsSelected()) << "else he couldn't go there";
    }
    Panels().ShowHUD(common | HUDElements::CityOverview);
    EXPECT_EQ(seen(), "Little Harbour: Soft Capo Hard, to the Mansion");
}

TEST_F(RoomWindowTest, TheTabCountsWhatAVisitIsWorth)
{
    // Opening the war room takes one off the count, as does emptying the office, hence 5. Garden
    // and armoury each stop counting as closed but start counting as full, so the number drops
    // only when they are collected.
    EXPECT_EQ(Mansion().CountWaiting(), 7) << "six rooms to open, and an office that is full";
    Mansion().CollectRoomCurrency(Room(Office));
    Mansion().UnlockRoom(Room(WarRoom));
    EXPECT_EQ(Mansion().CountWaiting(), 5);
    for (MansionRoomType made : {Garden, Armory})
    {
        Mansion().UnlockRoom(Room(made));
        EXPECT_EQ(Mansion().CountWaiting(), made == Garden ? 5 : 4) << "the first that it makes waits at once";
        Mansion().CollectRoomCurrency(Room(made));
    }
    EXPECT_EQ(Mansion().CountWaiting(), 3);
    Wait(60 * 13);
    // Three rooms are still closed, and the office, garden and armoury have something waiting
    // again.
    EXPECT_EQ(Mansion().CountWaiting(), 6);
}

TEST_F(RoomWindowTest, AMeetingNeedsFourPeopleAndItsPrice)
{
    HireCapos(0);
    // Exactly four known capos, one for each place, so that the cards in the grid can be picked by
    // index.
    for (const char* id : {"CapoData_001", "CapoData_002", "CapoData_003", "CapoData_004"})
        Service::Get<CapoService>().GenerateCapoFromId(id, true, true);
    Save().CapoRevealQueue.clear();
    int meetings = 0;
    EventManager::Listen<MansionEvent>([&] { ++meetings; });
    window = UIPanelIds::Mansion_RoomAssignment;
    Panels().Show(window);
    auto& meeting = Panels().GetPanel<PNL_MansionRoomAssignment>();
    meeting.ShowRoom(Room(Lounge), 70);
    Give(CurrencyTypes::Soft, 100);
    // Start is tried with none to three places filled and must do nothing each time. The names of
    // the places count from 1, the cards from 0.
    for (int place = 0; place < 4; ++place)
    {
        Press("Content/Start");
        EXPECT_EQ(meetings, 0);
        Press(Format("Content/Places/{0}/Tap", place + 1));
        // Part looks only in the current window, so the id is switched to the selection panel and
        // back again.
        window = UIPanelIds::Mansion_RoomCapoSelect;
        Part("Content/Grid").Need<ItemSelect>().Cards()[size_t(place)]->UI_ItemClicked();
        window = UIPanelIds::Mansion_RoomAssignment;
        Run(0.5);
    }
    Press("Content/Start");
    EXPECT_EQ(meetings, 1);
    // The 70 given to ShowRoom is the price, taken once when the meeting starts: 100 - 70 = 30.
    EXPECT_EQ(Balance(CurrencyTypes::Soft), 30);
    EXPECT_TRUE(Service::Get<CapoService>().GetCaposAssignedToRoom(Lounge)[3]);
    meeting.ClearAssignments();
    EXPECT_FALSE(Service::Get<CapoService>().GetCaposAssignedToRoom(Lounge)[3]);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(MansionTest, AListShowsAllRoomsAndWhatCanBeFurnished)
{
    Mansion().UnlockRoom(Room(MansionRoomType::Armory));
    // Exactly the price of the armoury's first furnishing, so one card can be afforded and no
    // other.
    Give(CurrencyTypes::Mansion, 50);
    auto& list = dynamic_cast<PNL_MansionRoomsList&>(
        Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Mansion_RoomsList));
    list.Refresh();
    const auto cards = list.GetObject().FindAll<UIMansionRoom>(false);
    // Closed rooms have a card too, though only the armoury was unlocked here.
    EXPECT_EQ(cards.size(), Mansion().Settings().roomSettings.size());
    EXPECT_EQ(std::ranges::count_if(cards, &UIMansionRoom::CanAfford), 1);
}
