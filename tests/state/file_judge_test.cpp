/*
 * Checks which edits of the shipped tables and settings FileJudge takes: an empty answer means the
 * text is taken, otherwise it lists the faults. TakesTable and TakesSettings replace one piece of
 * a shipped text and judge the whole result, so their cases depend on that piece still standing in
 * the shipped data. The list of settings cases passes small JSON texts that name just the members
 * to change. The last test goes the other way and judges what the game itself writes for its
 * concrete remote settings types, one member at a time.
 */
#include "game/state/file_judge.h"

#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/world.h"
#include "game/city/roads/city_car_service.h"
#include "game/family/people/capo_settings.h"
#include "game/mansion/mansion_operation.h"
#include "game/state/boost_service.h"
#include "game/state/mansion_settings.h"
#include "game/state/remote_settings_service.h"

#include <gtest/gtest.h>

struct FileJudgeTest : testing::Test
{
    // The shipped table with a piece of its text replaced
    static bool TakesTable(const std::string& name, const std::string& old, const std::string& changed)
    {
        std::string text = Content::ReadText("tables/" + name + ".csv").value();
        // An empty old text means "append": the position is then the end of the text, and
        // replacing nothing there adds a row, as the Weapon_001 case does.
        const size_t at = old.empty() ? text.size() : text.find(old);
        // This doesn't end the test. If the piece is missing, replace below gets npos and throws
        // std::out_of_range, so this message is what tells which piece it was.
        EXPECT_NE(at, text.npos) << old;
        return FileJudge::JudgeTable(name, text.replace(at, old.size(), changed)).empty();
    }

    static bool TakesSettings(const ClassInfo& type, const std::string& old, const std::string& changed)
    {
        std::string text = Content::ReadText("settings/" + type.Name() + ".json").value();
        // The first match is the one replaced, so a text that occurs more often must bring its
        // surroundings along, as "Favor" does with its startUnlocked. Unlike in TakesTable, an
        // empty old text would insert at the front.
        const size_t at = text.find(old);
        EXPECT_NE(at, text.npos) << old;
        return FileJudge::JudgeSettings(type, text.replace(at, old.size(), changed)).empty();
    }

    // Members are made in this order and destroyed in reverse, so the capture hears the loop and
    // the world from their start to their end.
    Log::Capture log;
    FrameLoop loop;
    World world;
};

TEST_F(FileJudgeTest, TablesChangeTheirFiguresAndKeepTheRest)
{
    // The 3 may become 30 but not 31, nor 0, nor a text, as the cases below show: the pair 30 and
    // 31 pins the upper edge at ten times the shipped figure.
    EXPECT_TRUE(TakesTable("Ad_List", "CITY_FREE_CASH,3", "CITY_FREE_CASH,30"));
    EXPECT_TRUE(TakesTable("Shootout_City01", "CapoData_007,1", "CapoData_008,2"));
    // A further row is fine for this table, while the row added to Capo_List below is refused.
    EXPECT_TRUE(TakesTable("Weapon_001", "", "101,30,2,1.2,30,1\n"));

    EXPECT_FALSE(TakesTable("Ad_List", "CITY_FREE_CASH,3", "CITY_FREE_CASH,31"));
    EXPECT_FALSE(TakesTable("Ad_List", "CITY_FREE_CASH,3", "CITY_FREE_CASH,N/A"));
    EXPECT_FALSE(TakesTable("Ad_List", "CITY_FREE_CASH,3", "CITY_FREE_CASH,0"));
    // The line break goes with the row, so what is refused is the missing row and not an empty
    // line left behind.
    EXPECT_FALSE(TakesTable("Ad_List", "CITY_FREE_CASH,3\n", ""));
    EXPECT_FALSE(TakesTable("Shootout_City01", "CapoData_007,1", "CapoData_999,1")); // nobody knows him
    EXPECT_FALSE(TakesTable("Shootout_City01", "CapoData_007,1", "CapoData_Boss_002,1"));
    EXPECT_FALSE(TakesTable("Shootout_City01", "[1]", "[5]"));              // there is no room for them
    EXPECT_FALSE(TakesTable("City_LittleHarbour", "60,1.12", "60,0.9"));    // prices would fall
    EXPECT_FALSE(TakesTable("Perk_Rare_Rampage", ",16,15\n", ",16,1.5\n")); // there are no half bullets
    // From 36 to 40 is a small step, far below the tenfold that Ad_List allows, and is refused all
    // the same: not every figure may move.
    EXPECT_FALSE(TakesTable("Mission_Master", "36", "40"));
    EXPECT_FALSE(TakesTable("Capo_List", "", "CapoData_099,Nobody\n"));
    // An empty text and a table name that isn't known both have to come back as faults, not as an
    // empty answer that would pass for approval.
    EXPECT_FALSE(FileJudge::JudgeTable("Ad_List", "").empty());
    EXPECT_FALSE(FileJudge::JudgeTable("Nothing", "a\nb\nc\n").empty());
}

TEST_F(FileJudgeTest, SettingsChangeTheirFiguresAndKeepTheRest)
{
    const ClassInfo& cars = ClassOf<CityCarSettings>();
    const ClassInfo& capos = ClassOf<CapoSettings>();
    const ClassInfo& mansion = ClassOf<MansionSettings>();
    struct Case
    {
        const ClassInfo& type;
        const char* text;
        bool isTaken;
    };
    // Naming one or two members is enough, and a comment after the object does no harm. A
    // misspelled member is refused rather than passed over, and so are a null or an empty list of
    // templates, a number out of range (1.5 is taken for the interval, 61 isn't) and a text in
    // place of a number. mansionUnlockLevel is refused even with a plain 3. The last two aren't
    // objects at all.
    for (const Case& c : std::initializer_list<Case>{
             {cars, R"({ "spawnCarInterval": 1.5 })", true},
             {cars, R"({ "haveTraffic": false, "maxRewardedTrafficCars": 1 } // fewer of them)", true},
             {cars, R"({ "patrolCarTemplate": null })", false},
             {cars, R"({ "patrolCarTemplate": "template:panels/HUD" })", false},
             {cars, R"({ "trafficCarTemplates": [] })", false},
             {cars, R"({ "spawnCarInterval": 61 })", false},
             {cars, R"({ "spawnCarInterval": "NaN" })", false},
             {cars, R"({ "spawnCarIntervall": 6 })", false},
             {capos, R"({ "healthRegenAmount": 150 })", true},
             {capos, R"({ "healthRegenAmount": 1e30 })", false},
             {capos, R"({ "maxLevelsPerStar": [10, 20, 30, 40, 60] })", false},
             {capos, R"({ "statMultipliers": [{ "Stats": "Enforcer" }] })", false},
             {ClassOf<MultiTierBoostSettings>(),
              R"({ "boostTiers": [{ "minutesPerBoost": 60, "maxMinutes": 120, "boostMultiplier": 3 },
                                  { "minutesPerBoost": 60, "maxMinutes": 480, "boostMultiplier": 4 }] })",
              true},
             {ClassOf<BoostSettings>(), R"({ "type": 7 })", false},
             {ClassOf<ProductionBuildVersionSettings>(),
              R"({ "productionBuildVersions": ["1.4.0", "1.5.0", "1.6.0"] })", true},
             {ClassOf<ProductionBuildVersionSettings>(), R"({ "productionBuildVersions": ["1.5.0"] })", false},
             {mansion, R"({ "mansionUnlockLevel": 3 })", false},
             {mansion, R"([])", false},
             {mansion, "", false}})
        EXPECT_EQ(FileJudge::JudgeSettings(c.type, c.text).empty(), c.isTaken) << c.text;
}

// One switch may be turned on, the other three have to keep their shipped values. So a boolean
// can't be waved through merely because its type is right.
TEST_F(FileJudgeTest, SwitchesThatDecideWhatIsBuiltStay)
{
    const ClassInfo& mansion = ClassOf<MansionSettings>();
    // The first brace opens the outermost object, so the new member lands at its front, and the
    // comma joins it to the shipped ones.
    EXPECT_TRUE(TakesSettings(mansion, "{", "{ \"dontChargeForCapos\": true,"));
    EXPECT_FALSE(TakesSettings(mansion, "\"Favor\", \"startUnlocked\": true", "\"Favor\", \"startUnlocked\": false"));
    EXPECT_FALSE(TakesSettings(mansion, "\"visualUnlockOnly\": true", "\"visualUnlockOnly\": false"));
    EXPECT_FALSE(TakesSettings(ClassOf<MansionOperationSettings>(), "\"isRandom\": true", "\"isRandom\": false"))
        << "then nobody knows whose cards they are";
}

// As a developer gets them who changes them in the running game and uploads them.
TEST_F(FileJudgeTest, SettingsAreTakenAsTheGameWritesThem)
{
    for (const ClassInfo* type : ClassRegistry::All())
    {
        // An abstract class has no object that could be read and written.
        if (!type->Is<RemoteSettingsAsset>() || type->IsAbstract())
            continue;
        const Ref<Object> asset = SettingsAssets::ReadShipped(*type);
        // WriteFields takes an untyped address. The dynamic_cast to void* yields the start of the
        // complete object, which need not be where its Object part lies.
        const Json written = type->WriteFields(dynamic_cast<void*>(asset.Get()));
        for (const auto& [name, value] : written.All())
        {
            // The search runs over the dumped text, so a null deep inside a list or a nested
            // object also skips the whole member.
            if (value.Dump().find("null") != std::string::npos)
                continue; // templates have no text
            // One member per call, so that a fault can be pinned on it and the others are still
            // judged.
            Json members = Json::NewObject();
            members.Set(name, value);
            const std::vector<std::string> faults = FileJudge::JudgeSettings(*type, members.Dump());
            // The message is built only when the check fails, so front() isn't called on an empty
            // list.
            EXPECT_TRUE(faults.empty()) << type->Name() << ": " << faults.front();
        }
    }
}
