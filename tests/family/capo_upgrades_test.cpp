/*
 * Checks the numbers behind a capo: what his table gives for each level and star, how upgrades are
 * refused, and how buffs change his attributes. Tables set by a test stand in for the shipped
 * ones, so the results can be worked out by hand. Base figures come from a row, the capo's
 * multipliers are applied to some of them, and a fight's buffs act on the attributes taken from
 * him, not on the capo.
 */
#include "game/family/people/capo_attributes.h"
#include "game/family/things/skill_effect.h"
#include "tests/family/capo_test.h"

TEST_F(CapoTest, FiguresComeFromHisOwnTable)
{
    // The hp of level 2 cannot be read, which matters only at the end of the test.
    SetTable("CapoData_001",
             "level,hp,attack,powerlevel,cashmultiplier,upgradecost,upgradematerial\n"
             "1,100,10,20,1.5,7,[0|0]\n2,much,11,30,2,9,[10|5]\n3,300,12,40,3,11,[15]\n4,400,13,50,4,13,N/A\n");
    auto capo = Hire("CapoData_001");
    capo->HealthMultiplier = 2;
    capo->ProgressionMultiplier = 1.5f;
    // 100 × 2 × 1.5 = 300. Attack below takes just the progression: 13 × 1.5 = 19.5.
    EXPECT_EQ(capo->MaxHP(), 300);
    EXPECT_EQ(capo->GetAttackAtLevel(4), 19.5f);
    EXPECT_EQ(capo->IncomeMultiplier(), 1.5);
    EXPECT_EQ(capo->CurrentLevelUpCost(), 7);
    EXPECT_EQ(capo->Power(), 20);
    EXPECT_EQ(capo->NextPower(), 30);
    capo->Level = 4;
    // There is no row after the fourth, so the next power is that of the last one.
    EXPECT_EQ(capo->NextPower(), 50);

    // Each star reads the next entry, and the last one from there on.
    for (auto [rank, cards, tokens] : {std::array{0, 10, 5}, {1, 15, 0}, {2, 15, 0}, {7, 0, 0}})
    {
        // Rank 0 reads [10|5]. Rank 1 reads [15], where the missing second number means no tokens.
        // N/A is no entry, so rank 2 stays with 15, and rank 7 is beyond the last star and costs
        // nothing.
        capo->rankIndex = rank;
        EXPECT_EQ(capo->CurrentUpgradeCardsRequired(), cards);
        EXPECT_EQ(capo->CurrentUpgradeTokensRequired(), tokens);
    }
    EXPECT_EQ(log.Errors(), "");

    // An unreadable cell counts as 0 and is reported once, however often it is asked for. The
    // check for an empty log therefore has to come before this.
    for (int frame = 0; frame < 3; ++frame)
        EXPECT_EQ(capo->GetMaxHPAtLevel(2), 0);
    EXPECT_EQ(log.Count(Severity::Error), 1);
    EXPECT_TRUE(log.Has(Severity::Error, "[Capo] No MaxHP for capo: Tino Marrow in CSV: CapoData_001"));
}

TEST_F(CapoTest, ABossHasTheLevelOfHisRow)
{
    SetTable("Capo_Boss_List", "name,capolevel,hp\nDon Ottavio,10,4005\n");
    Capo boss;
    boss.characterDataId = "CapoData_Boss_002";
    EXPECT_EQ(boss.Name(), "Don Ottavio");
    // The hp of his row holds whatever level is asked for, and his own level is taken from the row
    // as well.
    EXPECT_EQ(boss.GetMaxHPAtLevel(1), 4005);
    EXPECT_EQ(boss.Level, 10);
}

TEST_F(CapoTest, UpgradesThatAreRefusedChangeNothing)
{
    auto capo = Hire("CapoData_001", 10);
    // Returns the message of the refusal, or "none" if the upgrade went through. The save is
    // compared as text before and after, so a price taken too early would show.
    auto refusal = [&](auto upgrade)
    {
        const std::string before = Save().ToSaveText();
        std::string reason = "none";
        try
        {
            upgrade();
        }
        catch (const GameException& error)
        {
            reason = error.what();
        }
        EXPECT_EQ(Save().ToSaveText(), before);
        return reason;
    };
    auto level = [&] { capo->LevelUp(); };
    auto star = [&] { capo->UpgradeStars(); };
    // Money is plentiful, so that the star level is the one reason left. At level 9 below it is
    // the other way round.
    Save().Currency[CurrencyTypes::Capo] = 1e6;
    EXPECT_EQ(refusal(level), "Cannot level up Tino Marrow to 11 due to it's star level!");
    Save().Currency[CurrencyTypes::Capo] = 0;
    capo->Level = 9;
    EXPECT_EQ(refusal(level), "Not enough currency to upgrade Tino Marrow to level 10!");
    // Cards are lacking as well, but tokens are checked first.
    EXPECT_EQ(refusal(star), "Not enough tokens to upgrade Tino Marrow to 2 stars!");
    Save().characterShards[Rarity::Common] = 100;
    EXPECT_EQ(refusal(star), "Not enough cards to upgrade Tino Marrow to 2 stars!");
    capo->rankIndex = 4;
    EXPECT_EQ(refusal(star), "Cannot upgrade Tino Marrow to 6 stars due to it's rarity!");
}

TEST_F(CapoTest, AttributesTakeBuffsAndGiveThemBack)
{
    auto capo = Hire("CapoData_001", 5);
    CapoAttributes attributes = capo->Attributes();
    EXPECT_EQ(attributes.MaxHP, 630);
    EXPECT_EQ(capo->Attributes(0).MaxHP, 500);
    EXPECT_EQ(attributes.GetWeaponRarityMultiplier(Rarity::Epic), 1);
    int changes = 0;
    // Added before the base value is set, yet the count below is 3: the buffs are heard and the
    // setting of the base is not.
    attributes.Attack.OnChanged.Add([&] { ++changes; });
    auto buff = [&](CapoAttribute& attribute, AttributeOffsetType type, double value, int index = 0)
    { attributes.AddBuff(SkillEffect(), attribute, type, value, index); };

    attributes.Attack.BaseValue = 10;
    buff(attributes.Attack, AttributeOffsetType::PercentageOfBase, 0.2);
    buff(attributes.Attack, AttributeOffsetType::PercentageOfBase, 0.3);
    buff(attributes.Attack, AttributeOffsetType::Value, 3);
    // Shares of the base are added up and not multiplied: 10 + 10 × (0.2 + 0.3) + 3 = 18.
    EXPECT_EQ(attributes.Attack, 18);
    EXPECT_EQ(changes, 3);
    EXPECT_EQ(attributes.Attack.DebugString(), "ATK: 10.00 (<color=#00FF93>50%</color>)(<color=#00FF93>3</color>)");
    // Takes away the buffs and leaves the base value.
    attributes.Attack.Clear();
    EXPECT_EQ(attributes.Attack, 10);
    // The index picks the rarity that gets the bonus, so Rare stays at 1.
    buff(attributes.WeaponRarityBonus, AttributeOffsetType::PercentageOfBase, 0.5, int(Rarity::Epic));
    EXPECT_EQ(attributes.GetWeaponRarityMultiplier(Rarity::Epic), 1.5);
    EXPECT_EQ(attributes.GetWeaponRarityMultiplier(Rarity::Rare), 1);
}
