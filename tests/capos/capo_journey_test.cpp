/*
 * Hires a capo in a running game, saves, starts the program again and checks that he is loaded
 * from the save.
 */
#include "game/capos/capo_service.h"
#include "game/capos/character_data_service.h"
#include "game/framework/services/service.h"
#include "tests/program/game_test.h"

class CapoJourneyTest : public GameTest
{
protected:
    CapoJourneyTest() { EnterCity(); }
    void EnterCity()
    {
        RunUntil([&] { return IsInCity(); });
    }
    static CapoService& Capos() { return Service::Get<CapoService>(); }
};

TEST_F(CapoJourneyTest, ACapoOutlivesTheProgram)
{
    auto tino = Capos().GenerateCapoFromId("CapoData_001", true, true);
    EXPECT_EQ(tino->Name(), "Tino Marrow");
    EXPECT_EQ(tino->MaxHP(), 500);
    tino->SetHealth(100);
    SaveGameService::SaveGame();
    Run(0.5);
    // The constructor waited for the city of the first start only, so it has to be reached again
    // before the capos are counted.
    Start();
    EnterCity();
    ASSERT_EQ(Capos().NumHiredCapos(), 1);
    EXPECT_EQ(Capos().HiredCapos()[0]->characterDataId, "CapoData_001");
    EXPECT_EQ(log.Count(Severity::Error), 0);
}
