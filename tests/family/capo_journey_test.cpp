/*
 * Plays one capo's life through the real services: levels, a star, a weapon, gear, a wound, and
 * then two returns to the saved game. Each step builds on the one before, because the star needs
 * cards and tokens, level 11 needs the star, and the healing time follows from that level. After
 * saving, the game is started anew with a later device clock, and the capo is read from what was
 * kept.
 */
#include "game/family/people/power_level_service.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/weapon_service.h"
#include "tests/family/capo_test.h"

// What the player does with one capo, over two evenings.
TEST_F(CapoTest, ACapoGrowsGetsHurtAndIsWellAgainTheNextEvening)
{
    auto tino = Hire("CapoData_001");
    EXPECT_EQ(tino->Name(), "Tino Marrow");
    const double powerAtFirst = PowerLevelService::GetCapoPowerLevel(*tino);

    Save().Currency[CurrencyTypes::Capo] = 1000;
    while (tino->CanLevelUp())
        tino->LevelUp();
    EXPECT_EQ(tino->Level, 10); // one star leads no further
    EXPECT_LT(Save().Currency[CurrencyTypes::Capo], 1000);
    EXPECT_FALSE(tino->CanRankUp());
    // The star takes 10 cards and 5 shards, so 2 cards and no shards are left.
    Save().CapoCards["CapoData_001"] = 12;
    Save().characterShards[Rarity::Common] = 5;
    EXPECT_TRUE(tino->CanRankUp());
    tino->UpgradeStars();
    EXPECT_EQ(Save().CapoCards["CapoData_001"], 2);
    EXPECT_EQ(Save().characterShards[Rarity::Common], 0);
    tino->LevelUp();

    Save().weapons.push_back(std::make_shared<WeaponInstance>());
    Save().weapons[0]->name = "thetypewriter";
    Save().weapons[0]->levelIndex = 7;
    // He is given level 1 although the player's weapon has index 7. The event below makes him take
    // over the owned level, 8.
    tino->EquipWeapon(WeaponService::TryGet("The Typewriter").get(), 1, true);
    Service::Get<InventoryService>().AddCards<GearData>("Gear_HipFlask", 1);
    tino->TryEquipGear("Gear_HipFlask");
    const double power = PowerLevelService::GetCapoPowerLevel(*tino);
    EXPECT_GT(power, powerAtFirst);
    EventManager::Fire(CapoWeaponLeveledUpEvent{"The Typewriter"}, "a screen");
    EXPECT_EQ(tino->EquippedWeapon->level, 8);
    EXPECT_GT(PowerLevelService::GetCapoPowerLevel(*tino), power);

    tino->SetHealth(0);
    // From zero he needs 15 seconds for each of his 11 levels, 165 in all.
    EXPECT_EQ(tino->GetTicksUntilHealed(), 11 * 15 * TimeSpan::ticksPerSecond);
    SaveGameService::SaveGame();
    Run(0.1);
    const std::int64_t left = Time::DeviceUtc();

    for (auto [seconds, health] : {std::pair(82.5, 0.5), std::pair(3600.0, 1.0)})
    {
        Start();
        // 82.5 seconds are half of those 165; an hour is more than enough. The clock is set before
        // the city is entered, so the time away has already passed there.
        Time::SetDeviceUtc(left + std::int64_t(seconds * TimeSpan::ticksPerSecond));
        EnterCity();
        ASSERT_EQ(Capos().NumHiredCapos(), 1);
        const Capo& found = *Capos().HiredCapos()[0];
        EXPECT_EQ(found.Level, 11);
        EXPECT_EQ(found.rankIndex, 1);
        EXPECT_EQ(found.EquippedWeapon->name, "thetypewriter");
        EXPECT_TRUE(found.TryGetGearData());
        EXPECT_NEAR(found.GetCurrentHealthNormalised(), health, 0.05);
    }
    EXPECT_EQ(log.Errors(), "");
}
