/*
 * Checks the catalogues of weapons, perks, gear and gifts: how their lists and level tables are
 * read, how items are found, and what cards can make of them. A table given to Download replaces
 * the shipped one of that name, and the services then answer from it. What the player owns and how
 * many cards he has comes from the save, which Own and the tests fill by hand. Tables and save are
 * shared by the whole program, so the fixture puts both back after each test. Messages are
 * captured in log, where broken tables have to leave their traces.
 */
#include "engine/core/log.h"
#include "game/family/things/belongings.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/helpers/table_cells.h"

#include <gtest/gtest.h>

// The shipped tables, some of them replaced, and a player who owns nothing yet.
class CatalogueTest : public testing::Test
{
protected:
    CatalogueTest() { SaveGameService::ReplaceSaveData({}); }
    ~CatalogueTest() override
    {
        CSVLoader::ResetLoadedCSVs();
        SaveGameService::ReplaceSaveData({});
    }

    // A table of these lines, the first one with the columns' ids.
    static void Download(const std::string& name, const std::string& lines)
    {
        // As many commas as the line of ids has, so that the two lines put above it get the same
        // number of cells.
        std::string commas(std::ranges::count(lines.substr(0, lines.find('\n')), ','), ',');
        CSVLoader::AssignRemoteCSVs(name, name + commas + "\ntext" + commas + "\n" + lines);
    }

    // Works for each kind of item, because Item::kind tells which member of the instance holds the
    // key and which list of the save it belongs to. Level indices count from 0, so index 0 is
    // level 1.
    template <class Item>
    static void Own(const typename ItemCatalogue<Item>::Key& key, int levelIndex)
    {
        auto instance = std::make_shared<typename decltype(Item::kind)::Instance>();
        (*instance).*Item::kind.instanceKey = key;
        instance->levelIndex = levelIndex;
        (SaveGameService::SaveData().*Item::kind.instances).push_back(instance);
    }

    UserCoreData& Save() { return SaveGameService::SaveData(); }

    Log::Capture log;
};

TEST_F(CatalogueTest, AllThatIsShippedCanBeReadToItsLastLevel)
{
    EXPECT_EQ(WeaponService::All().size(), 12u);
    EXPECT_EQ(PerkService::All().size(), 20u);
    EXPECT_EQ(GearService::All().size(), 12u);
    EXPECT_EQ(GiftService::All().size(), 12u);
    // The default weapon is added by itself, as All() leaves it out.
    std::vector<std::shared_ptr<const CraftableObject>> items{WeaponService::Default()};
    items.insert(items.end(), WeaponService::All().begin(), WeaponService::All().end());
    items.insert(items.end(), PerkService::All().begin(), PerkService::All().end());
    items.insert(items.end(), GearService::All().begin(), GearService::All().end());
    items.insert(items.end(), GiftService::All().begin(), GiftService::All().end());
    for (const auto& item : items)
    {
        EXPECT_GE(item->GetMaxLevel(), 10) << item->csvId;
        // The index GetMaxLevel() - 1 has the last price; one further there is nothing to buy and
        // the cost is 0.
        EXPECT_GT(item->LevelUpCostAtLevelIndex(item->GetMaxLevel() - 1), 0) << item->csvId;
        EXPECT_EQ(item->LevelUpCostAtLevelIndex(item->GetMaxLevel()), 0) << item->csvId;
    }
    for (const auto& weapon : WeaponService::All())
        EXPECT_GT(weapon->DamagePerBulletAtLevel(100), weapon->DamagePerBulletAtLevel(1)) << weapon->Name;
    for (const auto& perk : PerkService::All())
        EXPECT_GT(perk->Fill(), 0) << perk->csvId;
    EXPECT_EQ(log.Errors(), "");
}

// Fights ask for the level above, also behind the last one that can be bought.
TEST_F(CatalogueTest, EachLevelOfPerksAndGearBringsMoreInFights)
{
    // Compares each level with the next one up to the highest, so two neighbours with equal values
    // point to a table that was not filled in.
    for (const CardRewardType kind : {CardRewardType::Perk, CardRewardType::Gear})
        for (const ThingRef& thing : Belongings::All(kind))
            for (int level = 1; level < thing->GetMaxLevel(); ++level)
                EXPECT_NE(Belongings::DescriptionValues(*thing, level),
                          Belongings::DescriptionValues(*thing, level + 1))
                    << thing->csvId << " at level " << level + 1;

    Capo capo;
    capo.TryEquipGear("Gear_BrassKnuckles");
    for (int level : {1, 10})
    {
        // Leaves a single instance in the save, so that the level read by the capo is sure to be
        // the one set here.
        Save().gear.clear();
        Own<GearData>("Gear_BrassKnuckles", level - 1);
        // What the effect does in a fight must be what its description promises at that level.
        EXPECT_EQ(capo.TryGetGearData()->Effects().at(0)->ParameterSubstrings(),
                  Belongings::DescriptionValues(*GearService::TryGet("Gear_BrassKnuckles"), level));
    }
}

TEST_F(CatalogueTest, ARarerGiftBringsItsBusinessMore)
{
    for (int levelIndex : {0, 9})
    {
        std::map<Rarity, std::vector<double>> worths;
        for (const GiftService::ItemRef& gift : GiftService::All())
        {
            // Makes different effects comparable by multiplying them. A raise of 0.2 is worth 1.2,
            // and a reduction of 0.2 is worth 1 ÷ 0.8 = 1.25, since the same money then buys that
            // much more.
            double worth = 1;
            // Whatever does not raise profit is taken as a reduction, so its value has to stay
            // below 1.
            for (const CityEffect& effect : GiftService::TryGetAtLevel(gift->Id, levelIndex)->Effects())
                worth *= effect.Type == CityEffectType::Raise_Profit_By_X ? 1 + double(effect.ModValue)
                                                                          : 1 / (1 - double(effect.ModValue));
            worths[gift->rarity].push_back(worth);
        }
        // The weakest gift of a rarity has to beat the strongest of the one below. Each rarity
        // needs at least one gift for this, since an empty list has no smallest or largest value.
        for (Rarity rarity : {Rarity::Rare, Rarity::Epic, Rarity::Legendary})
            EXPECT_GT(std::ranges::min(worths[rarity]), std::ranges::max(worths[Rarity(int(rarity) - 1)]))
                << int(rarity);
    }
}

TEST_F(CatalogueTest, BrokenRowsCostOnlyThemselves)
{
    // Row 0 has no usable id and is dropped. Row 2 is kept, with defaults for the cells that
    // cannot be read, and row 3 is dropped because it repeats an id.
    Download("Weapon_List", "name,id,isdefault,type,rarity,icon,prefab,locid,descriptionlocid,burstfirerate\n"
                            "Nameless,#REF!,false,SMG,Rare,a,b,1,c,0.1\n"
                            "Pea Shooter,Weapon_001,TRUE,Handgun,Common,a,b,1,c,0.1\n"
                            "Odd One,Weapon_002,perhaps,Catapult,Odd, ,ERROR,one,c,fast\n"
                            "Odd One,Weapon_002,false,SMG,Rare,a,b,1,c,0.1\n"
                            "Last One,Weapon_003,true,Sniper Rifle,Epic,a,b,7,N/A,0.5\n");
    // Two remain beside the default. The last row calls itself default too, but the first one to
    // do so keeps that place.
    ASSERT_EQ(WeaponService::All().size(), 2u);
    EXPECT_EQ(WeaponService::Default()->Name, "peashooter");
    const WeaponData& odd = *WeaponService::All()[0];
    // The unknown rarity becomes Common and the unknown type the first value; the burst rate,
    // given as a word, ends up at 0.1.
    EXPECT_EQ(odd.rarity, Rarity::Common);
    EXPECT_EQ(odd.WeaponType, WeaponType(0));
    EXPECT_EQ(odd.BurstFireRate, 0.1f);
    const WeaponData& last = *WeaponService::All()[1];
    EXPECT_EQ(last.WeaponType, WeaponType::SniperRifle);
    EXPECT_EQ(last.locTitle, 7);
    EXPECT_EQ(last.locDescription, 0);

    // Gear_A falls out for its csvid. Gear_B loses its first effect, because effect types must be
    // spelt with the right capitals.
    Download("Gear_List", "id,csvid,rarity,iconaddress,namelocid,descriptionlocid,effecttype1,effecttarget1,"
                          "effect1canstack,effecttype2,effecttarget2,effect2canstack\n"
                          "Gear_A,#REF!,Rare,a,b,c,Heal_X_Value,Self,true,N/A,N/A,N/A\n"
                          "Gear_B,B,Rare,a,b,c,heal_x_value,Self,true,Heal_X_Value,Self,TRUE\n");
    ASSERT_EQ(GearService::All().size(), 1u);
    ASSERT_EQ(GearService::All()[0]->effectDefinitions.size(), 1u);
    // The remaining effect still reads the second column of parameters: the number comes from its
    // place in the row and not from its place in the list.
    EXPECT_EQ(GearService::All()[0]->effectDefinitions[0].ParameterColumn, "effectparams2");

    // One perk is not available and one has an id that the game does not know. The third is found
    // by an old name and kept in spite of its bad cells.
    Download("Perk_List", "name,id,rarity,available,icon,pfxtemplate,looppfx,audiostring,namelocid,desclocid,effect,"
                          "effecttarget,canstack\n"
                          "Gone,Perk_Rare_Rage,Rare,FALSE,a,b,false,c,d,e,Heal_X_Value,Self,true\n"
                          "Unknown,Perk_Rare_Nap,Rare,true,a,b,false,c,d,e,Heal_X_Value,Self,true\n"
                          "Rage,Rage,Odd,true,a,N/A,often,c,d,e,Heal_X_Value,Self,true\n");
    ASSERT_EQ(PerkService::All().size(), 1u);
    EXPECT_EQ(PerkService::TryGet(PerkId::Perk_Common_Rage)->csvId, "Rage");
    EXPECT_EQ(PerkService::TryGet(PerkId::Perk_Common_Rage)->pfxAddress, "");

    // All complaints about a list are gathered into one message, so the lines below are looked for
    // as parts of these three. Rows are counted from 0, starting below the ids.
    EXPECT_EQ(log.Count(Severity::Error), 3); // one a list
    for (const char* line :
         {"Weapon_List is missing id for #REF! at row: 0", "isDefault for Weapon_002 at row: 2",
          "icon_address for Weapon_002", "prefab_address for Weapon_002", "weapon type for Weapon_002",
          "rarity for Weapon_002", "loc name for Weapon_002", "has Weapon_002 again at row: 3",
          "effect 1 for Gear_B at row: 1", "rarity for Rage at row: 2", "loopPfx for Rage at row: 2"})
        EXPECT_TRUE(log.Has(Severity::Error, line)) << line;
}

TEST_F(CatalogueTest, ADownloadedListCountsAtOnceUnlessItLacksWhatTheGameNeeds)
{
    const std::string columns = "name,id,isdefault,type,rarity,icon,prefab,locid,descriptionlocid,burstfirerate\n";
    // Kept over the download on purpose: whoever still holds an item goes on seeing the old
    // values, while a new search finds the new ones.
    WeaponService::ItemRef before = WeaponService::TryGet("Door Opener");
    ASSERT_TRUE(before);
    Download("Weapon_List", columns + "Sling,Weapon_900,true,Handgun,Common,a,b,1,c,0.1\n"
                                      "Door Opener,Weapon_003,false,Shotgun,Legendary,a,b,1,c,0.1\n");
    EXPECT_EQ(WeaponService::TryGet("Door Opener")->rarity, Rarity::Legendary);
    EXPECT_EQ(before->rarity, Rarity::Common);
    EXPECT_EQ(WeaponService::Default()->Name, "sling");

    // This list has no default weapon, so it is refused as a whole. Door Opener stays Legendary
    // instead of becoming Epic, and the earlier default remains.
    Download("Weapon_List", columns + "Door Opener,Weapon_003,false,Shotgun,Epic,a,b,1,c,0.1\n");
    EXPECT_EQ(WeaponService::TryGet("Door Opener")->rarity, Rarity::Legendary);
    EXPECT_EQ(WeaponService::Default()->Name, "sling");
    EXPECT_TRUE(log.Has(Severity::Error, "Weapon_List lacks"));
}

TEST_F(CatalogueTest, WeaponsAreFoundByAnySpellingAndByTheIdsOfTables)
{
    // Names are compared without regard to spaces and capitals, whereas ids have to match exactly.
    WeaponService::ItemRef opener = WeaponService::TryGet(" dOOr Op ener");
    ASSERT_TRUE(opener);
    EXPECT_EQ(WeaponService::TryGetByID("Weapon_003"), opener);
    EXPECT_EQ(WeaponService::TryGet("Water Pistol"), nullptr);
    EXPECT_EQ(WeaponService::TryGetByID("weapon_003"), nullptr);
    // An empty or blank name means the default weapon, while an unknown one finds nothing.
    for (const char* nothing : {"", "  ", "OLD FAITHFUL"})
        EXPECT_EQ(WeaponService::TryGet(nothing), WeaponService::Default());

    std::vector<AnyValue> values;
    // A weapon's id in a table cell is read as the weapon itself. If no weapon has that id, the
    // whole cell fails.
    ASSERT_TRUE(UvUtils::TryParseTypeMatrix("[Weapon_003|2]", "[", "]", '|', values));
    EXPECT_EQ(*values[0].As<WeaponService::ItemRef>(), opener);
    EXPECT_FALSE(UvUtils::TryParseTypeMatrix("[Weapon_999]", "[", "]", '|', values));
}

TEST_F(CatalogueTest, CardsMakeAnItemAndThenItsLevels)
{
    // Rows 1 and 3 have a price, N/A and the empty cell do not, so there are two levels: 10 cards
    // make the flask and 20 raise it.
    Download("Gear_HipFlask", "level,upgradematerial,effectparams1\n1,[10|1],1\n2,N/A,1\n3,[20|2],1\n4,,1\n");
    GearService::ItemRef flask = GearService::TryGet("Gear_HipFlask");
    EXPECT_EQ(flask->GetMaxLevel(), 2);
    EXPECT_EQ(flask->Level(), 1);
    EXPECT_FALSE(flask->CanCraft());
    Save().GearCards["Gear_HipFlask"] = 9;
    EXPECT_FALSE(flask->CanCraft());
    Save().GearCards["Gear_HipFlask"] = 10;
    EXPECT_TRUE(flask->CanCraft());
    // An item that is not owned cannot be raised, whatever the cards.
    EXPECT_FALSE(flask->CanLevelUp());

    Own<GearData>("Gear_HipFlask", 0);
    // Once it is owned it cannot be made again, and the 10 cards are too few for the next level.
    EXPECT_FALSE(flask->CanCraft());
    EXPECT_FALSE(flask->CanLevelUp());
    Save().GearCards["Gear_HipFlask"] = 20;
    EXPECT_TRUE(flask->CanLevelUp());
    Save().gear[0]->levelIndex = 1;
    EXPECT_EQ(flask->Level(), 2);
    // The 20 cards are still there, but level 2 is the last.
    EXPECT_FALSE(flask->CanLevelUp());
    EXPECT_EQ(log.Errors(), "");

    // Nobody gets something for nothing because its table is lost.
    Download("Gear_List", "id,csvid\nGear_HipFlask,Gear_Lost\n");
    // The cards stay and the flask is gone, so the lost table is the one thing that can prevent
    // the making.
    Save().gear.clear();
    EXPECT_FALSE(GearService::TryGet("Gear_HipFlask")->CanCraft());
}

TEST_F(CatalogueTest, CopiesAreAtTheirLevelWhateverThePlayerOwns)
{
    Own<GiftData>("Gift_MayorsPortrait", 1);
    GiftService::ItemRef portrait = GiftService::TryGet("Gift_MayorsPortrait");
    auto values = [](const GiftData& gift)
    { return Join(gift.GetDescriptionSubstrings(), " ", [](const LocSubstring& value) { return value.SubString(); }); };
    // The plain search follows the save, where index 1 stands for the second level.
    EXPECT_EQ(values(*portrait), "22% 5.5%");
    // Indices below zero are raised to 0, which gives the values of the first level.
    EXPECT_EQ(values(*GiftService::TryGetAtLevel("Gift_MayorsPortrait", -3)), "20% 5%");
    GiftService::ItemRef best = GiftService::TryGetAtLevel("Gift_MayorsPortrait", 41);
    // 41 is cut to GetMaxLevel(), one more than the last index that can be bought; its values are
    // those of the last level.
    EXPECT_EQ(best->LevelIndex(), best->GetMaxLevel());
    EXPECT_EQ(values(*best), values(*GiftService::TryGetAtLevel("Gift_MayorsPortrait", best->GetMaxLevel() - 1)));
    EXPECT_EQ(best->Effects()[1].Type, CityEffectType::Reduce_Building_Upgrade_Cost_By_X);
    // Equality is about which gift it is, not about its level.
    EXPECT_TRUE(best->Equals(portrait.get()));
    EXPECT_EQ(GiftService::TryGetAtLevel("Gift_Lost", 1), nullptr);

    EXPECT_EQ(PerkService::TryGet(PerkId::Perk_Common_Rage)->Level(), 2);
}

TEST_F(CatalogueTest, DuplicatesOfOldSavesAreWorthCards)
{
    Download("Weapon_003", "level,upgradematerial\n1,1\n2,3\n");
    WeaponInstance old;
    old.levelIndex = 1;
    // The fraction is dropped at the very end: 3.5 × 3 = 10.5 gives 10, where cutting 3.5 to 3
    // first would give 9. With the higher rank below, 0.7 × 3 = 2.1 gives 2 and not 0.
    EXPECT_EQ(WeaponService::TryGet("Door Opener")->GetDuplicatesToCardsPatchAmount(old, 7), 10); // 7 ÷ 2 × 3
    old.rankIndex = 9;
    EXPECT_EQ(WeaponService::TryGet("Door Opener")->GetDuplicatesToCardsPatchAmount(old, 7), 2); // 7 ÷ 10 × 3
}

TEST(PerkUtils, PerksAreReadByIdNumberAndOldType)
{
    EXPECT_EQ(PerkUtils::TryParseId("Perk_Epic_Rage"), PerkId::Perk_Epic_Rage);
    EXPECT_EQ(PerkUtils::TryParseId("24"), PerkId::Perk_Epic_Rage);
    // The old type carries no rarity, so the reader has to supply one, here Epic.
    EXPECT_EQ(PerkUtils::TryParseId("Headshot"), PerkId::Perk_Epic_Headshot);
    // An unknown type, a number without a perk, wrong capitals and an empty text all give no id
    // instead of some default.
    for (const char* nothing : {"Overdrive", "999", "perk_epic_rage", ""})
        EXPECT_EQ(PerkUtils::TryParseId(nothing), std::nullopt) << nothing;
}

TEST(FormatValue, ShowsTwoDecimalsAtMostAndNeverASign)
{
    using enum ModValueStringFormat;
    // Floats such as 0.3f are not exact as doubles and would show stray digits without rounding.
    // NormalisedPercentage multiplies by 100 and Percentage does not, so 0.5 stays 0.5%. Trailing
    // zeros are dropped, and large values must not turn into powers of ten.
    struct
    {
        double value;
        ModValueStringFormat format;
        const char* text;
    } cases[] = {{0.3f, NormalisedPercentage, "30%"},
                 {0.1f, NormalisedPercentage, "10%"},
                 {0.525f, NormalisedPercentage, "52.5%"},
                 {0.5, Percentage, "0.5%"},
                 {2.5, Multiplier, "×2.5"},
                 {1, Multiplier, "×1"},
                 {-15, Percentage, "15%"},
                 {7, Value, "7"},
                 {0.259, Value, "0.26"},
                 {0, Value, "0"},
                 {12000000, Value, "12000000"},
                 {999999.9, Value, "999999.9"},
                 {1e12, Value, "1000000000000"}};
    for (const auto& [value, format, text] : cases)
        EXPECT_EQ(FormatValue(value, format), text);
}
