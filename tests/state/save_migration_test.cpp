/*
 * Checks how SaveDataVersionHandler::LoadSaveData brings a stored save up to the running version.
 * OldSave fills a save with values that the migration touches, and the tests vary the version
 * stamped on it. The fixture supplies a static rarity lookup that knows a single weapon and
 * captures the log for the whole test. Older saves must come out converted, while the current
 * version stays as it is and newer or unreadable ones are refused with their contents intact.
 */
#include "engine/core/log.h"
#include "game/records/current_bundle_version.h"
#include "game/state/save_data_version_handler.h"

#include <gtest/gtest.h>

static UserCoreData OldSave(const std::string& version)
{
    UserCoreData save;
    save.version = version;
    save.Currency = {{CurrencyTypes::Soft, 70}, {CurrencyTypes::Mansion, 12}, {CurrencyTypes::Weapon, 5}};
    auto weapon = std::make_shared<WeaponInstance>();
    weapon->name = "oldfaithful";
    weapon->levelIndex = 59;
    save.weapons.push_back(weapon);
    auto perk = std::make_shared<PerkInstance>();
    perk->perk = PerkType::Taunt;
    perk->levelIndex = 39;
    save.perks.push_back(perk);
    save.PerkCards = {{PerkType::Rage, 7}};
    // The first two ids are replaced for all the old versions tested below, 1.4.x included:
    // CapoData_Rare_009 becomes CapoData_033 and CapoData_010 becomes CapoData_001. The empty one
    // has to pass through the same loading without an error in the log.
    for (const char* id : {"CapoData_Rare_009", "CapoData_010", ""})
    {
        save.hiredCapos.push_back(std::make_shared<Capo>());
        save.hiredCapos.back()->characterDataId = id;
    }
    save.TimedStoreItems_RefreshTime = 99;
    return save;
}

class SaveMigrationTest : public testing::Test
{
protected:
    SaveMigrationTest()
    {
        SaveDataVersionHandler::rarityOfWeapon = [](const std::string& name)
        { return name == "oldfaithful" ? std::optional(Rarity::Common) : std::nullopt; };
    }
    // The lookup is static and outlives the fixture, so it is cleared for whatever runs next.
    ~SaveMigrationTest() override { SaveDataVersionHandler::rarityOfWeapon = nullptr; }
    Log::Capture log;
};

TEST_F(SaveMigrationTest, EachVersionGetsWhatCameAfterIt)
{
    struct
    {
        const char* version;
        bool isBefore1_4;
    } cases[] = {{"1.0.0", true}, {"1.3.0", true}, {"1.3", true}, {"1.4.0", false}, {"1.4.5", false}};
    for (const auto& old : cases)
    {
        UserCoreData save = OldSave(old.version);
        SaveDataVersionHandler::LoadSaveData(save);
        EXPECT_EQ(save.version, CurrentBundleVersion::Version) << old.version;
        EXPECT_EQ(save.Currency[CurrencyTypes::Soft], 70) << old.version;
        // This asks with contains because operator[] would add a missing currency and so hide its
        // removal.
        EXPECT_EQ(save.Currency.contains(CurrencyTypes::Mansion), !old.isBefore1_4) << old.version;
        EXPECT_EQ(save.weapons[0]->levelIndex, old.isBefore1_4 ? 99 : 59) << old.version;
        EXPECT_EQ(save.perks[0]->id, old.isBefore1_4 ? PerkId::Perk_Rare_Taunt : PerkId::None) << old.version;
        EXPECT_EQ(save.perks[0]->levelIndex, old.isBefore1_4 ? 49 : 39) << old.version;
        EXPECT_EQ(save.PerkCardsById[PerkId::Perk_Common_Rage], old.isBefore1_4 ? 7 : 0) << old.version;
        EXPECT_EQ(save.BoolSaveData.contains(SaveDataVersionHandler::compensationDue), old.isBefore1_4) << old.version;
        EXPECT_EQ(save.hiredCapos[0]->characterDataId, "CapoData_033") << old.version;
        EXPECT_EQ(save.hiredCapos[1]->characterDataId, "CapoData_001") << old.version;
        EXPECT_EQ(save.TimedStoreItems_RefreshTime, 0) << old.version;
    }
    EXPECT_EQ(log.Errors(), ""); // an old save is part of a normal life
}

TEST_F(SaveMigrationTest, CurrentAndNewerOnesStayAsTheyAre)
{
    UserCoreData save = OldSave(std::string(CurrentBundleVersion::Version));
    SaveDataVersionHandler::LoadSaveData(save);
    EXPECT_EQ(save.hiredCapos[0]->characterDataId, "CapoData_Rare_009");
    const std::string current(CurrentBundleVersion::Version);
    // Besides a higher version there is the current one with a further part, one with an extra
    // zero (1.5.0 would become 1.05.0), a word and an empty text. Each must throw before the save
    // is changed.
    for (const std::string& version :
         {std::string("99.0.0"), current + ".1", "1.0" + current.substr(2), std::string("soon"), std::string()})
    {
        save.version = version;
        EXPECT_THROW(SaveDataVersionHandler::LoadSaveData(save), Error) << version;
        EXPECT_EQ(save.version, version);
        EXPECT_EQ(save.hiredCapos[0]->characterDataId, "CapoData_Rare_009");
    }
}
