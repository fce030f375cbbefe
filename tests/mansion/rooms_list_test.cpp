/*
 * Opens the list of mansion rooms with one room unlocked and 50 of the mansion currency in hand,
 * then counts the cards it holds and those whose CanAfford says yes.
 */
#include "game/mansion/panels/pnl_mansion_rooms_list.h"
#include "tests/mansion/mansion_test.h"

TEST_F(MansionTest, AListShowsAllRoomsAndWhatCanBeFurnished)
{
    Mansion().UnlockRoom(Room(MansionRoomType::Armory));
    Give(CurrencyTypes::Mansion, 50);
    auto& list = dynamic_cast<PNL_MansionRoomsList&>(
        Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::Mansion_RoomsList));
    list.Refresh();
    const auto cards = list.GetObject().FindAll<UIMansionRoom>(false);
    EXPECT_EQ(cards.size(), Mansion().Settings().roomSettings.size());
    EXPECT_EQ(std::ranges::count_if(cards, &UIMansionRoom::CanAfford), 1);
}
