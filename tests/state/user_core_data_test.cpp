/*
 * Checks that a UserCoreData keeps its content and its exact format on the way to save text and
 * back, and that two saves can be ranked. The format is pinned in two ways: by literal texts for
 * chosen values, and by Generated, which walks the class descriptions and fills the members they
 * name, so that new members are covered without new test code. ExpectSame then compares what was
 * given with what was written. The remaining tests deal with damaged input, visits made on two
 * devices, file versions, offers of packs, and the one live model behind SaveGameService.
 */
#include "game/state/user_core_data.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/framework/helpers/game_exception.h"
#include "game/records/boost.h"
#include "game/records/bundle_reveal_data.h"
#include "game/state/generic_save_data.h"
#include "game/state/save_game_service.h"
#include "tests/state/late_game_model.h"

#include <algorithm>
#include <gtest/gtest.h>

// The members that differ from those of a new model.
static std::string Changes(const UserCoreData& model)
{
    Json changes = ToJson(model);
    const Json fresh = ToJson(UserCoreData());
    // Only members of the top level are dropped. One that differs anywhere inside stays whole, so
    // the expected texts below also show defaults such as "LT":null within "CD".
    std::erase_if(changes.All(), [&](const auto& member) { return member.second == fresh[member.first]; });
    return changes.Dump();
}

TEST(UserCoreData, IsWrittenInTheFormatThatSavesHave)
{
    UserCoreData model;
    model.CityData.CityIndex = 2;
    CityData& city = model.CityData.CurrentCity();
    // Map keys become text in JSON, and a negative one must keep its sign.
    city.BuildingData[-77] = BuildingData(-77, 0, BuildingStates::Owned);
    city.completeMissions = {"2_1"};
    auto progress = std::make_shared<ShootoutWinProgress>();
    progress->winsAccumulated = 3;
    // A mission without progress is written with an empty object, not with null.
    city.activeMissions = {{"2_4", progress}, {"2_5", nullptr}};
    // 1e21 is more than a 64-bit integer can hold, so amounts have to be written as floating-point
    // numbers.
    model.Currency = {{CurrencyTypes::Soft, 1e21}, {CurrencyTypes::Hard, 12}};
    // A float has to be written in its own short form: widened to a double first, 0.1f would come
    // out as 0.10000000149.
    model.StatIncreasePercent.emplace()[Rarity::Epic][Capo::Stats::Hustler] = 0.1f;
    model.weapons.push_back(std::make_shared<WeaponInstance>());
    model.weapons[0]->name = "tommygun";
    model.collectedCars.push_back(std::make_shared<CarData>());
    // Two flags together have no single name, so the value is written as the number 6, while an
    // enumeration used as a map key, as in the line below, is written by name.
    model.EquipmentCasesSeenUnlocked = EBriefcaseTypes::Perk | EBriefcaseTypes::Weapon;
    model.TotalCasesOpened[EBriefcaseTypes::Leather] = 4;
    // Beyond 2^53 a double can't hold every integer. Near this value its steps are 128 wide, so
    // the final 1 survives only if the number stays an integer throughout.
    model.LastUploadTimeTicks = 638'000'000'000'000'001;

    // The text is compared as a whole, so the order of the members counts as well as their names
    // and values.
    EXPECT_EQ(Changes(model),
              R"({"CD":{"CityIndex":2,"LT":null,"City":{"2":{"HSC":null,)"
              R"("Buildings":{"-77":{"ID":-77,"L":1,"S":1,"C":[],"PS":null,"SP":0.0,"IP":0.0,"RTB":null,"HBA":false,)"
              R"("RC_S":null}},)"
              R"("MA":[{"N":"2_4","D":{"$type":"Missions.ShootoutWin+Data, Dunmarrow.PlayMode","winsAccumulated":3}},)"
              R"({"N":"2_5","D":{}}],)"
              R"("CMU":[],"MC":["2_1"],"CS":{},"BUSC":0,"BUMC":0,"BOb":{},"BOp":{},"AVG_DPS":0.0,"AVG_HLT":0.0,)"
              R"("AVG_LVL":0,"CH":{},"WO":{},"PO":{},"GO":{},"TO":{},"SC":0,"SWC":0,"DCC":0,"DCWC":0}},"PCPM":null},)"
              R"("u":638000000000000001,"c":{"Soft":1e+21,"Hard":12.0},)"
              R"("CA":[{"Level":1,"AssignedBuildingGUID":null}],)"
              R"("W":[{"L":0,"R":0,"Q":0,"N":"tommygun"}],"SIP":{"Epic":{"Hustler":0.1}},"ECSU":6,)"
              R"("MISC_TCO":{"Leather":4}})");

    // Nulls, zeros and other defaults are written too; nothing is left out for being unset.
    EXPECT_EQ(ToJson(Capo()).Dump(),
              R"({"ID":null,"D":null,"NO":null,"L":1,"H":0.0,"h":0,"re":0,"S":[0,0,0],"s":0,"l":0.0,"A":0,"E":0,)"
              R"("W":null,"P":[null,null],"ET":null,"EG":null,"AOE_D":1.0,"AOE_R":1.0,"AOE_P":"FX_Dynamite_AOE",)"
              R"("IR":false,"J":0,"JR":0,"JC":0.0,"AST":0,"AET":0,"HET":0,"B":null,"AMR":null,"IsBoss":false,)"
              R"("RankLocHash":-647911880})");
}

// Makes a value for each member that the descriptions name. No two numbers or texts are alike.
class Generated
{
public:
    // Every flag gets this same value, so one pass can't tell a flag that was read from one whose
    // default happens to match. That is why the test for all members runs with both.
    explicit Generated(bool flag) : flag(flag) {}

    // Calls itself through Value for records inside records. The name stays in open for as long as
    // its members are being made, which lets Value see what it is nested in.
    Json Record(const ClassInfo& type)
    {
        open.push_back(type.Name());
        Json record = Json::NewObject();
        for (const FieldInfo& field : type.Fields())
        {
            // Setting a name twice would hide one of the two members, so a clash is reported here.
            EXPECT_FALSE(record.Find(field.name)) << type.Name() << " has two members " << field.name;
            if (field.type)
                record.Set(field.name, Value(field.type->Name()));
        }
        open.pop_back();
        return record;
    }

private:
    // Takes a description apart from the left: "a list of a number" loses its prefix, and the rest
    // goes through here again, once for each element. What matches no phrase is looked up as a
    // class.
    Json Value(std::string_view type)
    {
        // Gives an empty text when the prefix doesn't match, which the callers below take as "not
        // this kind".
        auto part = [&](std::string_view start)
        { return type.starts_with(start) ? type.substr(start.size()) : std::string_view(); };
        if (type == "a flag")
            return flag;
        // A half is exact in binary, so these numbers come back unchanged from a float as well as
        // from a double.
        if (type == "a number")
            return ++number + 0.5;
        if (type == "a text")
            return Format("text {0}", ++number);
        // The concrete class of a progress is chosen by "$type", so a description alone isn't
        // enough to make one and a fixed sample is used.
        if (type == "the progress of a mission")
            return Json::Parse(R"({"$type":"Missions.CapoHire+Data, Dunmarrow.PlayMode","caposAccumulated":7})");
        if (auto element = part("2 times "); !element.empty())
            return Value(element);
        if (auto element = part("a list of "); !element.empty())
            return Json::Array{Value(element), Value(element)};
        if (auto element = part("a map of "); !element.empty())
            return Json::Members{{"0", Value(element)}}; // 0 is a key of every kind
        const ClassInfo* record = ClassRegistry::Find(type);
        if (!record)
            return ++number; // a whole number or an enumeration
        // A bundle within a bundle becomes null. Without this the recursion would have no end.
        bool isInside = type == "BundleRevealData" && std::ranges::count(open, type);
        return isInside ? Json() : Record(*record);
    }

    std::vector<std::string> open; // a bundle may hold cases that hold bundles: one is enough
    // The first value made is 101, well away from defaults such as 0 and 1, so a member that
    // wasn't read shows up as a difference.
    int number = 100;
    bool flag;
};

// Keys are written by name and some members never read, so the values are compared, and only where they were given.
static void ExpectSame(const Json& given, const Json& written, const std::string& path)
{
    if (given.IsObject())
    {
        // Generated gives its maps the single key "0", which marks them here. The key may come
        // back as the name of an enumeration, so the only entry written is taken, whatever it is
        // called.
        bool isMap = given.Find("0");
        for (const auto& [name, value] : given.All())
            ExpectSame(value, isMap && written.All().size() == 1 ? written.All()[0].second : written[name],
                       path + "/" + name);
    }
    else if (given.IsArray())
    {
        // An ASSERT leaves just this call, which is enough to keep the loop from reading past the
        // end of the shorter list.
        ASSERT_EQ(given.Elements().size(), written.Elements().size()) << path;
        for (size_t i = 0; i < given.Elements().size(); ++i)
            ExpectSame(given.Elements()[i], written.Elements()[i], path);
    }
    else
        EXPECT_EQ(given.Dump(), written.Dump()) << path;
}

TEST(UserCoreData, EveryMemberIsWrittenAndReadBack)
{
    for (bool flag : {true, false})
    {
        Json given = Generated(flag).Record(ClassOf<UserCoreData>());
        // Record skips fields without a type, and this makes sure that there was none at the top
        // level, so that no member goes untested unnoticed.
        ASSERT_EQ(given.All().size(), ClassOf<UserCoreData>().Fields().size());
        int errors = Log::ErrorCount();
        UserCoreData model = UserCoreData::FromSaveText(given.Dump());
        EXPECT_EQ(Log::ErrorCount(), errors);
        ExpectSame(given, ToJson(model), "");
    }
}

TEST(BundleRevealData, MergedIntoAnEmptyOneNothingOfItIsLost)
{
    BundleRevealData full, merged;
    LenientReader reader;
    // The values are all different from each other, flags aside, so a member that Merge forgets or
    // mixes up changes the text. Both sides are written from models, so that keys have the same
    // form.
    FromJson(full, Generated(true).Record(ClassOf<BundleRevealData>()), reader);
    RewardBundles::Merge(merged, full);
    EXPECT_EQ(ToJson(merged).Dump(), ToJson(full).Dump());
}

TEST(UserCoreData, ALateGameSurvivesWritingAndReading)
{
    std::string text = LateGameModel().ToSaveText();
    // Keeps the sample honest: a model that had shrunk to a few members would pass the comparison
    // below without proving much.
    EXPECT_GT(text.size(), 900'000u);
    EXPECT_EQ(UserCoreData::FromSaveText(text).ToSaveText(), text);
}

TEST(UserCoreData, MissingAndUnknownMembersAreNoProblem)
{
    Log::Capture log;
    auto model = UserCoreData::FromSaveText(R"({"V":"9.1.0","Casinos":[{"Name":"Lucky"}],"CD":{"CityIndex":4,"X":1}})");
    EXPECT_EQ(log.Errors(), "");
    EXPECT_EQ(Changes(model), R"({"V":"9.1.0","CD":{"CityIndex":4,"LT":null,"City":{},"PCPM":null}})");
}

TEST(UserCoreData, BrokenMembersKeepTheirDefaults)
{
    Log::Capture log;
    // Each broken piece is dropped by itself and its surroundings stay: the null capo goes but the
    // one of level 7 remains, "Pebbles" goes but "Soft" remains, and city "Rome" goes while city 1
    // is kept in spite of its bad member.
    auto model = UserCoreData::FromSaveText(R"({"GL":"three","H":[null,{"L":7,"s":null}],"W":17,"M":1e99,"A_SOE_SO":[],
        "c":{"Soft":5,"Pebbles":9},"CD":{"City":{"Rome":{},"1":{"HSC":"yes"}}},"T_TSI":null,"mansionXp":3})");
    EXPECT_EQ(log.Count(Severity::Error), 8);
    EXPECT_TRUE(log.Has(Severity::Error, "save:1: expected a whole number, found 'three'"));
    EXPECT_TRUE(log.Has(Severity::Error, "'Pebbles' is no key of a map of a number"));
    EXPECT_EQ(model.garageLevel, 1);
    ASSERT_EQ(model.hiredCapos.size(), 1u);
    EXPECT_EQ(model.hiredCapos[0]->Level, 7);
    EXPECT_TRUE(model.SendShootoutOpenAnalyticEvent);
    EXPECT_EQ(model.Currency.size(), 1u);
    EXPECT_EQ(model.CityData.Data.size(), 1u);

    // Nothing can be kept from a text that is cut off or isn't an object, so these throw instead
    // of passing for a new game.
    for (const char* text : {"", "null", "[]", "{\"V\":"})
        EXPECT_THROW(UserCoreData::FromSaveText(text), JsonError) << text;
}

TEST(UserCoreData, ProgressIsTheCityFirstAndThenTheTimePlayed)
{
    auto save = [](int city, std::int64_t hours)
    {
        UserCoreData model;
        model.CityData.CityIndex = city;
        model.LastSavePlayTimeTicks = hours * TimeSpan::ticksPerHour;
        return model;
    };
    UserCoreData later = save(3, 1), longer = save(2, 10), same = save(2, 10);
    // City 3 after one hour beats city 2 after ten: the time played decides only between equal
    // cities.
    EXPECT_EQ(UserCoreData::CompareProgress(&later, &longer), 1);
    EXPECT_EQ(UserCoreData::CompareProgress(&longer, &later), -1);
    EXPECT_EQ(UserCoreData::CompareProgress(&longer, &same), 0);

    // Whoever goes on with a save is further than it, though the other device lay open for a night.
    longer.NoteVisit("Monday", 3);
    // One hour less than the other save, but it knows that save's Monday and adds a Tuesday, so it
    // ranks higher.
    same = save(2, 9);
    same.NoteVisit("Monday", 3);
    same.NoteVisit("Tuesday", 1);
    EXPECT_EQ(UserCoreData::CompareProgress(&same, &longer), 1);
    EXPECT_EQ(UserCoreData::CompareProgress(&longer, &same), -1);
    // Now one save has the later Monday and the other has the Tuesday. Neither goes on from the
    // other, so the hours decide again, 10 against 9.
    longer.NoteVisit("Monday", 4);
    EXPECT_EQ(UserCoreData::CompareProgress(&longer, &same), 1) << "both were played on";
    // No save at all ranks below any save, and two missing ones are equal.
    EXPECT_EQ(UserCoreData::CompareProgress(nullptr, &same), -1);
    EXPECT_EQ(UserCoreData::CompareProgress(&same, nullptr), 1);
    EXPECT_EQ(UserCoreData::CompareProgress(nullptr, nullptr), 0);
}

TEST(UserCoreData, AfterYearsOfPlayingInTurnASaveStillGoesOnFromTheOther)
{
    OrderedMap<std::string, int> visits[2]; // of the save on each device
    for (int day = 0; day < 2500; ++day)
    {
        UserCoreData copy, own;
        // The device of the day takes over the save that the other one left the day before, while
        // own is what it still has from its last turn.
        copy.Visits = visits[(day + 1) % 2];
        own.Visits = visits[day % 2];
        // On the first two days the device's own list is still empty, so there is nothing to go on
        // from.
        ASSERT_TRUE(day < 2 || copy.Continues(own)) << day;
        ASSERT_FALSE(own.Continues(copy)) << day;
        copy.NoteVisit("Day " + std::to_string(day), 1);
        visits[day % 2] = copy.Visits;
    }

    // Both were played on. Whoever hears of the other's visits forgets none of his last ones.
    UserCoreData desk, couch, stranger;
    // Day 2499 is odd, so visits[1] is the later of the two lists and holds it.
    desk.Visits = couch.Visits = visits[1];
    desk.NoteVisit("Desk", 1);
    for (int evening = 0; evening < 3; ++evening)
        couch.NoteVisit("Couch " + std::to_string(evening), 1);
    stranger.NoteVisit("Stranger", 1);
    // The couch shares the long history and the stranger shares none of it. In both cases taking
    // over the visits must be enough for Continues, without pushing out the desk's own latest
    // ones.
    for (const UserCoreData* other : {&couch, &stranger})
    {
        EXPECT_FALSE(desk.Continues(*other));
        desk.NoteVisitsOf(*other);
        EXPECT_TRUE(desk.Continues(*other));
        EXPECT_TRUE(desk.Visits.contains("Desk"));
        EXPECT_TRUE(desk.Visits.contains("Day 2499"));
    }
}

TEST(UserCoreData, RemoteCopiesAreOrderedByVersion)
{
    struct
    {
        const char *a, *b;
        int order;
    } cases[] = {
        {"CoreData", "CoreData_1.0.0", 0},          {"CoreData_1.4", "CoreData_1.4.0", -1},
        {"CoreData_1.10.0", "CoreData_1.9.0", 1},   {"CoreData_1.01.0", "CoreData_1.1.5", 0},
        {"CoreData_1.5.0.1", "CoreData_1.5.0", 1},  {"CoreData_1.4.0", "CoreData_2.1.0", -1},
        {"My_CoreData_1.4.0", "CoreData_1.4.0", 0},
    };
    for (auto& [a, b, order] : cases)
        EXPECT_EQ(UserCoreData::CompareFileNameVersions(a, b), order) << a << " " << b;

    Log::Capture log;
    // The first parts are equal, so the comparison gets as far as "x", at index 1 counted from 0.
    EXPECT_THROW(UserCoreData::CompareFileNameVersions("CoreData_1.x.0", "CoreData"), GameException);
    EXPECT_TRUE(log.Has(Severity::Error, "UserCoreData@ error parsing versions [CoreData_1.x.0]/[CoreData_1.0.0] "
                                         "part at index 1\n"));
}

TEST(UserCoreData, PacksAreOfferedUntilTheyAreBought)
{
    UserCoreData model;
    // A pack belongs to a range of cities: 5 and 7 share the first, 8 has the next, and from 17 on
    // it stays the fifth, even at 40. Below 5 there is none.
    std::pair<int, const char*> packs[] = {{5, "city_pack_01"},  {7, "city_pack_01"},  {8, "city_pack_02"},
                                           {16, "city_pack_04"}, {17, "city_pack_05"}, {40, "city_pack_05"}};
    model.CityData.CityIndex = 4;
    EXPECT_FALSE(model.CityPackAvailable());
    for (auto [city, pack] : packs)
    {
        model.CityData.CityIndex = city;
        // Owning some other pack mustn't hide the one for this city.
        model.IAP_PurchasedCityPacks = {"city_pack_09"};
        EXPECT_TRUE(model.CityPackAvailable()) << city;
        model.IAP_PurchasedCityPacks.push_back(pack);
        EXPECT_FALSE(model.CityPackAvailable()) << city;
    }

    std::string products[] = {"starter_small", "starter_large"};
    auto large = [](const std::string& id) { return id == "starter_large"; };
    EXPECT_TRUE(model.StarterPackAvailable(products, large));
    // Whoever has the large one is offered no starter pack any more, the small one included.
    model.purchasedStarterPacks = {"starter_large"};
    EXPECT_FALSE(model.StarterPackAvailable(products, large));
}

TEST(SaveGameService, ALoadReplacesTheOneLiveModel)
{
    // The live model is shared by the whole program, so whatever earlier tests left in it has to
    // go first.
    SaveGameService::ReplaceSaveData({});
    EXPECT_EQ(GenericSaveData::GetInt("debts", -1), -1);
    EXPECT_TRUE(GenericSaveData::GetBool("open", true));
    // 0 and false are stored on purpose: they must be told apart from a missing entry, for which
    // the caller's default is returned.
    GenericSaveData::SetInt("debts", 0);
    GenericSaveData::SetBool("open", false);
    GenericSaveData::SetString("boss", "Sal");
    GenericSaveData::SetString("boss", "Vera");
    EXPECT_EQ(Changes(SaveGameService::SaveData()),
              R"({"G_INTS":{"debts":0},"G_BOOLS":{"open":false},"G_STRS":{"boss":"Vera"}})");
    EXPECT_EQ(GenericSaveData::GetInt("debts", -1), 0);
    EXPECT_FALSE(GenericSaveData::GetBool("open", true));

    SaveGameService::ReplaceSaveData({});
    EXPECT_EQ(GenericSaveData::GetString("boss", "nobody"), "nobody");
}
