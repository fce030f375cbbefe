/*
 * Checks how the capo service keeps the family in order: who is hired, who can be made or improved
 * with cards, who carries which thing, and who works where. Most tests change the save or a capo
 * and then ask the service, which has to agree with the save at once. Hired capos are known by
 * their InstanceGUID, and the records of buildings hold those same ids. The last test runs a list
 * of steps that build on each other, so their order matters.
 */
#include "game/records/building_metadata.h"
#include "tests/family/capo_test.h"

#include <functional>

TEST_F(CapoTest, HiringPutsSomebodyIntoTheFamilyOnce)
{
    int sounds = 0;
    EventManager::Listen<Au_HireCapo>([&] { ++sounds; });
    // The second argument decides about hiring: with false he remains a candidate, while the
    // fixture's Hire passes true.
    auto candidate = Capos().GenerateCapoFromId("CapoData_001", false, true);
    EXPECT_FALSE(candidate->IsHired());
    // Whole minutes, as the division drops the rest; a stay of 54 minutes and some seconds would
    // still pass.
    const std::int64_t minutes = (candidate->LeavingTime - candidate->ArrivalTime) / TimeSpan::ticksPerMinute;
    EXPECT_GE(minutes, 16);
    EXPECT_LE(minutes, 54);
    Save().unhiredCapos = {candidate};

    Capos().HireCapo(candidate);
    // Hiring him again must add no second entry, no second count for his rarity and no second
    // sound.
    Capos().HireCapo(candidate);
    EXPECT_TRUE(candidate->IsHired());
    EXPECT_TRUE(candidate->InstanceGUID); // else he would be lost to the business that he works at
    EXPECT_EQ(Save().hiredCapos, std::vector{candidate});
    EXPECT_TRUE(Save().unhiredCapos.empty());
    EXPECT_EQ(Save().CityData.CurrentCity().hiredCapos[Rarity::Common], 1);
    EXPECT_EQ(sounds, 1);
    EXPECT_EQ(Capos().GetHiredCapo(*candidate->InstanceGUID), candidate);
    EXPECT_EQ(Capos().GetHiredCapo(-5), nullptr);
}

TEST_F(CapoTest, PeopleOfOldSavesWithoutAnIdGetOne)
{
    // Made without the service, so neither has an InstanceGUID until the save is loaded again.
    Save().hiredCapos = {std::make_shared<Capo>(), std::make_shared<Capo>()};
    SaveGameService::SaveGame();
    Run(0.5);
    Start();
    EnterCity();
    ASSERT_EQ(Capos().NumHiredCapos(), 2);
    EXPECT_TRUE(Capos().HiredCapos()[0]->InstanceGUID);
    EXPECT_NE(Capos().HiredCapos()[0]->InstanceGUID, Capos().HiredCapos()[1]->InstanceGUID);
}

TEST_F(CapoTest, CardsMakeOnlyWhomThePlayerLacks)
{
    auto ask = [&](const char* id)
    {
        CapoService::CraftingInfo info = Capos().CanCraftCapo(id);
        return std::pair(info.canCraft, info.cost);
    };
    // A cost of -1 means that there is nothing to make: here he has no cards at all, further down
    // he is already hired. With 19 cards the price of 20 is told although it cannot be paid.
    EXPECT_EQ(ask("CapoData_001"), std::pair(false, -1));
    Save().CapoCards = {{"CapoData_001", 19}, {"CapoData_002", 20}};
    EXPECT_EQ(ask("CapoData_001"), std::pair(false, 20));
    EXPECT_EQ(ask("CapoData_002"), std::pair(true, 20));
    EXPECT_FALSE(Capos().GetRankUpInfo("CapoData_002"));
    // This hiring takes no cards, so all 20 are still there for the star, which costs 10.
    Hire("CapoData_002");
    EXPECT_EQ(ask("CapoData_002"), std::pair(false, -1));
    EXPECT_EQ(Capos().GetRankUpInfo("CapoData_002")->cardsOwned, 20);
    EXPECT_EQ(Capos().GetRankUpInfo("CapoData_002")->cardCost, 10);
}

TEST_F(CapoTest, ThingsAreFoundWithThoseWhoCarryThem)
{
    auto tino = Hire("CapoData_001");
    auto otis = Hire("CapoData_002");
    // Otis alone carries things and Tino comes first in the family, so each search has to pass
    // over somebody without the thing.
    otis->EquippedWeapon = Capo::EquippedWeaponData{"thetypewriter", 1};
    otis->EquippedPerks[1] = {PerkId::Perk_Common_Rage, 1};
    otis->TryEquipGear("Gear_HipFlask");
    otis->TryEquipGift("Gift_Parrot");
    // The search takes the display name, although the capo holds the weapon under its name without
    // spaces and capitals.
    EXPECT_EQ(Capos().GetCapoThatOwnsWeapon("The Typewriter"), otis);
    EXPECT_EQ(Capos().GetCapoThatOwnsPerk(PerkId::Perk_Common_Rage), otis);
    EXPECT_EQ(Capos().GetCapoThatOwnsGear("Gear_HipFlask"), otis);
    EXPECT_EQ(Capos().GetCapoThatOwnsGift("Gift_Parrot"), otis);
    EXPECT_EQ(Capos().GetCapoThatOwnsGift("Gift_TiePin"), nullptr);
    EXPECT_TRUE(tino->HasDefaultWeapon());
    EXPECT_FALSE(otis->HasDefaultWeapon());
    EXPECT_FALSE(otis->HasPerkEquipped());

    // The new name takes the place of the old one, which no longer finds him.
    otis->SetOverrideName("The Pike");
    EXPECT_EQ(Capos().TryGetCapoData("The Pike"), otis);
    EXPECT_EQ(Capos().TryGetCapoData("Otis Pike"), nullptr);

    otis->AssignPatrolBuilding(7);
    Capos().ClearAssignedCapos();
    EXPECT_EQ(otis->Job, Capo::JobType::None);
    EXPECT_FALSE(otis->AssignedBuildingGUID);
}

TEST_F(CapoTest, ThePoliticianHelpsOneClassForFourHours)
{
    CapoService::ApplyPoliticianModifier(Rarity::Rare, Capo::Stats::Hustler, 0.1f);
    CapoService::ApplyPoliticianModifier(Rarity::Epic, Capo::Stats::Hustler, 0.2f);
    // Each rarity keeps one bonus: this call replaces the 0.2 for Epic, while the one for Rare
    // stays.
    CapoService::ApplyPoliticianModifier(Rarity::Epic, Capo::Stats::Enforcer, 0.3f);
    // Three calls still make one span of four hours, not twelve.
    EXPECT_EQ(Save().PoliticianBribeEndTime_Ticks - Save().PoliticianBribeStartTime_Ticks, 4 * TimeSpan::ticksPerHour);
    EXPECT_EQ((*Save().StatIncreasePercent)[Rarity::Rare][Capo::Stats::Hustler], 0.1f);
    EXPECT_EQ((*Save().StatIncreasePercent)[Rarity::Epic].size(), 1u);
}

TEST_F(CapoTest, WhoeverComesOrGoesChangesHisBusinessAndItsRecordInOneStep)
{
    auto& records = Save().CityData.CurrentCity().BuildingData;
    for (int id : {7, 8})
        records[id] = BuildingData(id, 1, BuildingStates::Owned);
    // The café needs 5. The two men have levels 3 and 2, so they reach it exactly together and
    // neither does alone.
    const BuildingMetadata cafe{.Guid = 7, .AutomationLevelRequirement = 5};
    const auto otis = Hire("CapoData_001", 3);
    const auto other = Hire("CapoData_002", 2);
    const int idOfOtis = *otis->InstanceGUID;
    const int idOfOther = *other->InstanceGUID;
    // Each step starts from where the last one left people, and the lists say who should then be
    // at building 7 and at building 8.
    const struct
    {
        const char* what;
        std::function<void()> step;
        std::vector<int> atCafe, elsewhere;
        bool runsByItself = false;
    } steps[] = {
        {"one comes", [&] { otis->AssignPatrolBuilding(7); }, {idOfOtis}, {}},
        {"both are there", [&] { other->AssignPatrolBuilding(7); }, {idOfOtis, idOfOther}, {}, true},
        {"one moves", [&] { otis->AssignPatrolBuilding(8); }, {idOfOther}, {idOfOtis}},
        {"one is arrested", [&] { other->AssignJobType(Capo::JobType::Jail); }, {}, {idOfOtis}},
        {"he travels on", [] { Capos().ClearAssignedCapos(); }, {}, {}},
    };
    for (const auto& [what, step, atCafe, elsewhere, runsByItself] : steps)
    {
        SCOPED_TRACE(what);
        // No time runs between the step and the checks, so the service and the saved records must
        // both be right immediately.
        step();
        EXPECT_EQ(CapoService::GetCaposAt(7).size(), atCafe.size());
        EXPECT_EQ(CapoService::RunsByItself(cafe), runsByItself);
        // The order counts too: ids stand in the order in which the people came.
        EXPECT_EQ(records[7].Capos, atCafe);
        EXPECT_EQ(records[8].Capos, elsewhere);
    }
}
