/*
 * Tests how cards, tokens and briefcases become things the player owns, how cards raise an item's
 * level, and how old or interrupted saves are read back. The fixture leaves one weapon and one
 * perk in the save, which tests reach as weapons[0] and perks[0]. A test then calls
 * InventoryService or the upgrade functions and checks the returned reward, the counts in Save()
 * and the text that Hear gathers from fired events. Hear records from its call onwards, so the
 * setup has to come before it.
 */
#include "engine/device/files.h"
#include "game/family/people/power_level_service.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/item_upgrade.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/records/game_events.h"
#include "tests/family/capo_test.h"

// With a first gun and a first perk.
class InventoryTest : public NewPlayerTest
{
protected:
    InventoryTest()
    {
        Inventory().AddCards<WeaponData>("The Typewriter", 1);
        Inventory().AddCards<PerkData>(PerkId::Perk_Common_Regenerate, 1);
    }
    static InventoryService& Inventory() { return Service::Get<InventoryService>(); }

    // What is fired from now on, in order.
    void Hear()
    {
        // The listeners copy note, because they run after Hear has returned and its local is gone.
        // Clearing heard starts a new list without a leading comma.
        auto note = [this](const std::string& text) { heard += (heard.empty() ? "" : ", ") + text; };
        EventManager::Listen<Au_AddWeaponCard>([=] { note("added"); });
        EventManager::Listen<Au_RemoveWeaponCard>([=] { note("removed"); });
        EventManager::Listen<Au_AddCharacterCard>([=] { note("added"); });
        EventManager::Listen<Au_RemoveCharacterCard>([=] { note("removed"); });
        EventManager::Listen<CardEvent>(
            [=](const CardEvent& e)
            { note(Format("{0} {1} {2} {3}", e.CardAmount, e.CardRarity, e.CardType, e.CardId)); });
        EventManager::Listen<CraftEvent>([=](const CraftEvent& e)
                                         { note(Format("{0} made {1}", e.CardAmount, e.CardId)); });
        // The amount is the sum over the levels gained, so a jump from 1 to 3 is one event and not
        // two.
        EventManager::Listen<ItemUpgradeEvent>(
            [=](const ItemUpgradeEvent& e) {
                note(
                    Format("{0} {1} {2}: {3} to {4}", e.CardAmount, e.CardType, e.CardId, e.PreviousLevel, e.NewLevel));
            });
    }

    std::string heard;
};

// Built on NewPlayerTest, because InventoryTest would put a weapon and a perk in the save. The
// first pass looks at the new game, the next two at what another Start and EnterCity leave.
TEST_F(NewPlayerTest, ANewGameBeginsWithTinoAloneAndTheNextStartAddsNothing)
{
    for (int start = 0; start < 3; ++start)
    {
        ASSERT_EQ(Save().hiredCapos.size(), 1u);
        EXPECT_EQ(Save().hiredCapos[0]->Name(), "Tino Marrow");
        EXPECT_EQ(Save().weapons.size() + Save().perks.size(), 0u);
        EXPECT_EQ(InventoryService::GetCardCount<CharacterData>("CapoData_001"), 0);
        EXPECT_TRUE(Save().CapoRevealQueue.empty());
        EXPECT_EQ(Save().CityData.CurrentCity().hiredCapos[Rarity::Common], 1);
        Start();
        EnterCity();
    }
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(InventoryTest, EnoughCardsBecomeTheThingItself)
{
    Hear();
    // The name is reduced to the key dooropener. Of three cards, one is spent on making the weapon
    // and two stay. The event for the three comes last, after those of the making.
    auto reward = Inventory().AddCards<WeaponData>(" Door OPENER ", 3);
    EXPECT_EQ(heard,
              "added, removed, -1 Common Weapon dooropener, added, 1 made dooropener, 3 Common Weapon dooropener");
    ASSERT_TRUE(reward);
    EXPECT_TRUE(reward->CardDetails->Equals(WeaponService::TryGet("Door Opener").get()));
    EXPECT_EQ(reward->Quantity, 3);
    EXPECT_TRUE(reward->IsCard && reward->IsNew);
    EXPECT_EQ(Save().WeaponCards["dooropener"], 2);
    EXPECT_FALSE(Inventory().AddCards<WeaponData>("Door Opener", 1)->IsNew);

    heard.clear();
    // He costs 20 cards. 19 leave him unmade; 6 more give 25, of which 20 are spent and 5 stay.
    Inventory().AddCards<CharacterData>("CapoData_002", 19);
    EXPECT_FALSE(FindInstance<CharacterData>("CapoData_002"));
    Inventory().AddCards<CharacterData>("CapoData_002", 6);
    EXPECT_EQ(heard, "added, 19 Common Capo CapoData_002, added, removed, -20 Common Capo CapoData_002, "
                     "20 made CapoData_002, 6 Common Capo CapoData_002");
    auto capo = FindInstance<CharacterData>("CapoData_002");
    ASSERT_TRUE(capo);
    EXPECT_TRUE(capo->IsHired() && capo->InstanceGUID);
    EXPECT_EQ(capo->Level, 1);
    EXPECT_EQ(Inventory().GetCraftingInfo<CharacterData>("CapoData_002")->owned, 5);
    EXPECT_EQ(Inventory().GetCraftingInfo<CharacterData>("CapoData_002")->cost, 20);
    EXPECT_FALSE(Inventory().Craft<CharacterData>("CapoData_002", 0));

    Inventory().AddCards<GearData>("Gear_HipFlask", 1);
    Inventory().AddCards<GiftData>("Gift_Parrot", 1);
    EXPECT_EQ(Save().gear.size() + Save().gifts.size(), 2u);
    EXPECT_EQ(Save().gearTotal.size() + Save().giftsTotal.size(), 2u);
}

TEST_F(InventoryTest, CardsAndTokensThatLeadNowhereAreCounted)
{
    Hear();
    // Zero cards give neither a reward nor an event. Seven cards of an unknown weapon are still
    // counted under its key, but bring no reward and no CardEvent.
    EXPECT_FALSE(Inventory().AddCards<WeaponData>("Water Pistol", 0));
    EXPECT_EQ(heard, "");
    EXPECT_FALSE(Inventory().AddCards<WeaponData>("Water Pistol", 7));
    EXPECT_FALSE(Inventory().AddCards<CharacterData>("CapoData_999", 70));
    EXPECT_EQ(heard, "added, added");
    EXPECT_EQ(Save().WeaponCards["waterpistol"], 7);
    EXPECT_EQ(Save().hiredCapos.size(), 1u);
    EXPECT_FALSE(Inventory().GetCraftingInfo<WeaponData>("Water Pistol"));

    heard.clear();
    // Weapon cards stop at zero: 2 - 5 leaves 0, though the event says -5. Tokens, further down,
    // don't stop there: 3 - 5 leaves -2.
    Save().WeaponCards["thetypewriter"] = 2;
    Inventory().AddCards<WeaponData>("The Typewriter", -5);
    EXPECT_EQ(heard, "removed, -5 Common Weapon thetypewriter");
    EXPECT_EQ(Save().WeaponCards["thetypewriter"], 0);

    EXPECT_TRUE(Inventory().AddCharacterShard(Rarity::Epic, 3).IsNew);
    RewardObject spent = Inventory().AddCharacterShard(Rarity::Epic, -5);
    EXPECT_FALSE(spent.IsNew || spent.IsCard);
    EXPECT_TRUE(CapoToken(Rarity::Epic).Equals(spent.CardDetails.get()));
    EXPECT_FALSE(CapoToken(Rarity::Rare).Equals(spent.CardDetails.get()));
    EXPECT_EQ(Inventory().GetCapoUpgradeShardCount(Rarity::Epic), -2);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(InventoryTest, UnnamedCardsAreOfThingsThatHeLacks)
{
    // With a rarity and no name, the card is for an epic weapon he doesn't own. After three rounds
    // none is left, so the fourth returns nothing.
    WeaponCardReward weapon;
    weapon.quantity = 1;
    weapon.rarity = Rarity::Epic;
    for (int count = 0; count < 3; ++count)
        EXPECT_TRUE(Inventory().AddCards(weapon));
    EXPECT_EQ(Save().weaponsTotal[Rarity::Epic], 3);
    EXPECT_FALSE(Inventory().AddCards(weapon));

    PerkCardReward perk;
    perk.quantity = 1;
    perk.id = PerkId::Perk_Epic_Headshot;
    EXPECT_TRUE(Inventory().AddCards(perk));
    EXPECT_TRUE(FindInstance<PerkData>(PerkId::Perk_Epic_Headshot));
    perk.id = PerkId::None;
    perk.rarity = Rarity::Epic;
    // Ends when AddCards returns nothing, which happens once he has the last epic perk. The total
    // includes the headshot perk added by its id, so it equals the number of epic perks.
    while (Inventory().AddCards(perk))
        ;
    EXPECT_EQ(size_t(Save().perksTotal[Rarity::Epic]), PerkService::AllByRarity()[Rarity::Epic].size());

    CapoCardReward capo;
    capo.quantity = 20;
    capo.rarity = Rarity::Legendary;
    EXPECT_EQ(Inventory().AddCards(capo)->CardDetails->CardRarity(), Rarity::Legendary);
    EXPECT_EQ(Save().hiredCapos.size(), 2u);
}

TEST_F(InventoryTest, CardsRaiseAnItemAndWhoeverCarriesItIsStrongerAtOnce)
{
    // A row's upgradematerial is the price of reaching that row's level. From level 1, 25 cards
    // pay 5 for level 2 and 10 for level 3; the 10 left don't cover the 20 for level 4.
    SetTable("Weapon_002", "level,upgradematerial,attack,powerlevel,bulletsperburst,burstspersecond\n"
                           "1,1,30,30,1,1\n2,5,40,40,1,1\n3,10,50,50,1,1\n4,20,60,60,1,1\n");
    Capo& tino = *Save().hiredCapos[0];
    tino.EquipWeapon(WeaponService::TryGet("The Typewriter").get(), 1, true);
    // The carried weapon has a level of its own, so his power rises at once just if that level is
    // raised along with the one in the save.
    const double power = PowerLevelService::GetCapoPowerLevel(tino);
    Hear();
    EXPECT_FALSE(UpgradeItem<WeaponData>("thetypewriter", "a screen"));
    Save().WeaponCards["thetypewriter"] = 25;
    EXPECT_TRUE(WeaponService::TryGet("The Typewriter")->CanLevelUp());
    EXPECT_TRUE(UpgradeItemAndCarrier<WeaponData>("thetypewriter", "a screen"));
    EXPECT_EQ(heard, "15 Weapon thetypewriter: 1 to 3");
    EXPECT_EQ(Save().WeaponCards["thetypewriter"], 10);
    EXPECT_EQ(tino.EquippedWeapon->level, 3);
    EXPECT_GT(PowerLevelService::GetCapoPowerLevel(tino), power);
    EXPECT_FALSE(UpgradeItemAndCarrier<WeaponData>("thetypewriter", "a screen"));
    Save().WeaponCards["thetypewriter"] = 1000;
    EXPECT_TRUE(UpgradeItemAndCarrier<WeaponData>("The Typewriter", "a screen"));
    EXPECT_EQ(Save().WeaponCards["thetypewriter"], 980); // there are no further levels
    EXPECT_FALSE(UpgradeItem<WeaponData>("dooropener", "a screen"));

    // For money, level by level.
    Inventory().LevelUp<WeaponData>("The Typewriter");
    EXPECT_EQ(tino.EquippedWeapon->level, 5);
    tino.EquipPerk(*PerkService::TryGet(PerkId::Perk_Common_Regenerate), 1, 1, true);
    Inventory().LevelUp<PerkData>(PerkId::Perk_Common_Regenerate);
    EXPECT_EQ(tino.EquippedPerks[1]->level, 2);

    // A cell that can't be read is no present.
    SetTable("Gear_HipFlask", "level,upgradematerial,effectparams1\n1,1,1\n2,many,1\n3,1,1\n");
    // If the word many were read as 0, level 2 would cost nothing. UpgradeItem refuses instead,
    // although the row for level 3 can be read.
    Inventory().AddCards<GearData>("Gear_HipFlask", 9);
    EXPECT_FALSE(UpgradeItem<GearData>("Gear_HipFlask", "a screen"));
}

TEST_F(InventoryTest, ACardTellsWhatThePlayerHasOfIt)
{
    Save().hiredCapos[0]->Level = 4;
    Save().weapons[0]->levelIndex = 6;
    // A table entry gives the same answer as the hired capo it belongs to. Things he lacks have no
    // level and aren't crafted; a token has no level either, yet counts as crafted.
    struct
    {
        CardRef card;
        std::optional<int> level;
        bool isCrafted;
    } cases[] = {
        {Save().hiredCapos[0], 4, true},
        {Service::Get<CharacterDataService>().FindInTables("CapoData_001"), 4, true},
        {Service::Get<CharacterDataService>().FindInTables("CapoData_002"), {}, false},
        {WeaponService::TryGet("The Typewriter"), 6, true},
        {WeaponService::TryGet("Door Opener"), {}, false},
        {PerkService::TryGet(PerkId::Perk_Common_Rage), {}, false},
        {std::make_shared<CapoToken>(Rarity::Rare), {}, true},
    };
    for (const auto& [card, level, isCrafted] : cases)
    {
        EXPECT_EQ(Inventory().GetItemInstanceDetails(card.get()), level) << card->IconAddress();
        EXPECT_EQ(Inventory().IsItemCrafted(*card), isCrafted) << card->IconAddress();
    }
    EXPECT_EQ(Inventory().GetItemInstanceDetails(nullptr), std::nullopt);

    // Maps a name to levels and their counts. The callback says how many of a level a capo uses,
    // here the level itself, and there is one capo. So level 1 gives 2 - 1 = 1 and level 2 gives 0
    // - 2 = -2.
    OrderedMap<std::string, OrderedMap<int, int>> guns{{"thetypewriter", {{1, 2}, {2, 0}}}, {"none", {}}};
    auto unused = Inventory().GetUnusedCardDict(guns, [](const Capo&, const std::string&, int level) { return level; });
    EXPECT_EQ(unused, (decltype(guns){{"thetypewriter", {{1, 1}, {2, -2}}}, {"none", {}}}));
}

TEST_F(InventoryTest, CasesAreHeldAndCounted)
{
    auto briefcase = [](EBriefcaseType type)
    {
        auto made = std::make_shared<BriefcaseData>();
        made->Type = type;
        return made;
    };
    using enum EBriefcaseType;
    auto rewards = Inventory().AddBriefcase({briefcase(Silver), briefcase(Gold), briefcase(Silver)});
    ASSERT_EQ(rewards.size(), 2u);
    EXPECT_EQ(rewards[0].Quantity, 2);
    EXPECT_TRUE(rewards[0].IsNew);
    EXPECT_EQ(rewards[0].CardDetails->IconAddress(), "S_Icn_Briefcase_02");
    EXPECT_EQ(rewards[1].CardDetails->NameLocId(), 1978641423);
    EXPECT_TRUE(Inventory().CanGetBriefcases());
    // There is room with three cases held and none with four.
    EXPECT_FALSE(Inventory().AddBriefcase({briefcase(Gold)})[0].IsNew);
    EXPECT_FALSE(Inventory().CanGetBriefcases());
    // Held are silver, gold, silver, gold; removing the one at index 1 moves the later gold to
    // index 2. The removal counts as opened, and the totals obtained stay as they were.
    Inventory().RemoveBriefcase(Save().briefcases[1]);
    EXPECT_EQ(Save().briefcases.size(), 3u);
    EXPECT_EQ(Save().briefcases[2]->Type, Gold);
    EXPECT_EQ(Save().briefcasesTotal[Gold], 2);
    EXPECT_EQ(Save().CityData.CurrentCity().briefcasesObtained[Silver], 2);
    EXPECT_EQ(Save().CityData.CurrentCity().briefcasesOpened[Gold], 1);
}

TEST_F(InventoryTest, OldSavesArePaidOnceForTheirDuplicates)
{
    SetTable("Weapon_003", "level,upgradematerial\n1,10\n2,10\n");
    Save().weapons[0]->name = "Door Opener"; // as it was once written
    Save().weapons[0]->quantity = 6;
    Save().weapons[0]->rankIndex = 1; // four duplicates a rank
    Save().perks[0]->quantity = 5;
    // Two spellings of one weapon, whose 2 and 1 cards have to end up under one key. The other 15
    // of the expected 18 are the payment for the duplicates.
    Save().WeaponCards = {{"Door Opener", 2}, {"dooropener", 1}};
    Save().hiredCapos[0]->EquippedWeapon->name = "Door Opener";
    Save().hasCardsPatchBeenApplied = false;
    for (int login = 0; login < 2; ++login)
    {
        EventManager::Fire(UserLoggedInEvent{}, "a test");
        EXPECT_EQ(Save().WeaponCards, (OrderedMap<std::string, int>{{"dooropener", 18}}));
        EXPECT_EQ(Save().weapons[0]->name, "dooropener");
        EXPECT_EQ(Save().weapons[0]->quantity + Save().perks[0]->quantity, 0);
        EXPECT_EQ(Save().hiredCapos[0]->EquippedWeapon->name, "dooropener");
    }
}

// From one step on nothing reaches the disk any more, as if the game had been killed there.
TEST_F(InventoryTest, AKillNeverLeavesACapoAndTheCardsHeWasMadeOf)
{
    Inventory().AddCards<CharacterData>("CapoData_002", 19);
    int outcomes[2] = {0, 0};
    bool wasKilled = true;
    // lastStep is how many file steps succeed before the disk fails. It grows by one a pass until
    // a pass meets no failure, so the cut moves through the whole write.
    for (int lastStep = 0; wasKilled; ++lastStep)
    {
        SaveGameService::SaveGame();
        Run(0.1);
        SaveGameService::FinishWriting();
        wasKilled = false;
        int step = 0;
        Files::SetStepHook(
            [&](Files::Step, const std::string&)
            {
                // Comes before step is raised, so both lines judge the same step. With lastStep 2,
                // steps 0 and 1 succeed, and 2 and later get EIO.
                wasKilled |= step >= lastStep;
                return step++ >= lastStep ? EIO : 0;
            });
        Inventory().AddCards<CharacterData>("CapoData_002", 1);
        Run(0.1);
        SaveGameService::FinishWriting();
        // Saving is off while the program closes, so that closing adds no write of its own. The
        // hook has to go before Start, which needs a working disk.
        SaveGameService::SetSaveGameToDiskEnabled(false);
        program.reset();
        Files::SetStepHook(nullptr);
        SaveGameService::SetSaveGameToDiskEnabled(true);
        Start();
        EnterCity();
        const bool isHired = FindInstance<CharacterData>("CapoData_002") != nullptr;
        // Either the new save arrived whole, with him hired and 0 cards, or the old one still
        // holds, without him and with 19.
        EXPECT_EQ(Save().CapoCards["CapoData_002"], isHired ? 0 : 19);
        ++outcomes[isHired];
        Save().hiredCapos.resize(1);
        Save().CapoCards["CapoData_002"] = 19;
        ASSERT_LT(lastStep, 100);
    }
    EXPECT_GT(outcomes[0], 0);
    EXPECT_GT(outcomes[1], 0);
}
