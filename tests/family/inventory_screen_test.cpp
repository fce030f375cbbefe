/*
 * Tests the inventory and the panels around it: the lists for choosing a thing for a capo, the
 * overview where levels are sold, and the summary after upgrading everything. A test puts things
 * into the save with Own, opens a panel, presses parts of it by path, and compares its labels with
 * what the services say. Many expected numbers are computed by those services, so a change of
 * prices or cards in the tables need not break a test. Presses don't advance the game here, so a
 * test calls Run itself wherever a panel needs time to load or refresh.
 */
#include "engine/sound/sound.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "game/family/cards/item_select.h"
#include "game/family/panels/pnl_capo_details.h"
#include "game/family/panels/pnl_inventory.h"
#include "game/family/panels/pnl_item_equip.h"
#include "game/family/panels/pnl_item_overview.h"
#include "game/family/panels/pnl_popup_items_select.h"
#include "game/family/panels/pnl_popup_merge_items_summary.h"
#include "game/family/panels/ui_thing_list.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/state/currency_service.h"
#include "game/state/remote_settings_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/interstitials.h"
#include "game/ui/widgets/ui_constant_settings.h"
#include "tests/family/capo_test.h"

#include <set>

class InventoryScreenTest : public CapoTest
{
protected:
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static SceneObject& Part(PanelID panel, std::string_view path)
    {
        return *Panels().GetPanel(panel).GetObject().FindChild(path);
    }
    // A hidden part gives "-", so a test can tell it from a label that is shown but empty, which
    // gives "".
    static std::string Text(PanelID panel, const std::string& path)
    {
        SceneObject& part = Part(panel, path);
        return part.IsActive() ? part.Need<Label>().Text() : "-";
    }
    void Press(PanelID panel, const std::string& path) { TapControl(Part(panel, path)); }

    // The player has it, at a level and with cards for more.
    template <class Item>
    static ThingRef Own(const typename decltype(Item::kind)::Key& key, int level = 1, int cards = 0)
    {
        // This local is the service, and hides the panel id of the same name below.
        auto& inventory = Service::Get<InventoryService>();
        // Crafting comes first, as the next line needs an instance to exist. Level indices count
        // from zero: Own with level 3 and 7 cards leaves levelIndex 2 and 7 cards unspent.
        inventory.Craft<Item>(key, 0);
        FindInstance<Item>(Item::NormalKey(key))->levelIndex = level - 1;
        inventory.AddCards<Item>(key, cards);
        return ItemCatalogue<Item>::TryGet(key);
    }

    static constexpr PanelID inventory = UIPanelIds::Inventory;
    static constexpr PanelID list = UIPanelIds::ItemSelectWithUpgrade;
    static constexpr PanelID overview = UIPanelIds::ItemOverview;
    const std::string things = "Window/Content/Things/";
    const std::string chosen = things + "Chosen/Content/";
};

TEST_F(InventoryScreenTest, AThingIsInOnePlaceAndWhoeverLosesItKeepsAllOthers)
{
    const auto gus = Hire("CapoData_003");
    const auto dot = Hire("CapoData_005");
    const ThingRef rage = Own<PerkData>(PerkId::Perk_Common_Rage, 4);
    const ThingRef taunt = Own<PerkData>(PerkId::Perk_Rare_Taunt);
    // Taunt goes into slot 0 and Rage into slot 1. When Dot takes Rage, Gus must lose slot 1
    // alone, and Dot gets it in her first slot at level 4, the level that it has reached.
    gus->EquipPerk(dynamic_cast<const PerkData&>(*taunt), 1, 0, false);
    gus->EquipPerk(dynamic_cast<const PerkData&>(*rage), 4, 1, false);
    EXPECT_TRUE(Belongings::Equip(*dot, *rage));
    EXPECT_EQ(gus->EquippedPerks[0]->perk, PerkId::Perk_Rare_Taunt);
    EXPECT_FALSE(gus->EquippedPerks[1]);
    EXPECT_EQ(dot->EquippedPerks[0]->level, 4);

    // For each kind the thing goes to Gus, from him to Dot without being taken off first, and then
    // to nobody. Taunt is still with Gus from above, so equipping what he already carries has to
    // work as well.
    for (const ThingRef& thing :
         {Own<WeaponData>("Castanets"), Own<GearData>("Gear_HipFlask"), Own<GiftData>("Gift_Parrot"), taunt})
    {
        const CardRewardType kind = Belongings::KindOf(*thing);
        EXPECT_TRUE(Belongings::Equip(*gus, *thing));
        EXPECT_TRUE(Belongings::Equip(*dot, *thing));
        EXPECT_EQ(Belongings::CarrierOf(*thing), dot);
        EXPECT_FALSE(thing->Equals(Belongings::CarriedBy(*gus, kind).get()));
        Belongings::Unequip(*dot, kind);
        EXPECT_EQ(Belongings::CarrierOf(*thing), nullptr);
    }
    // A capo who loses his gun isn't left without one but falls back to the default.
    EXPECT_TRUE(gus->HasDefaultWeapon());
    EXPECT_FALSE(Belongings::Equip(*gus, *WeaponService::TryGet("Brass Band"))) << "he doesn't own it";
}

TEST_F(InventoryScreenTest, OnePressBringsWhatStandsBesideIt)
{
    const auto gus = Hire("CapoData_003");
    const ThingRef gun = Own<WeaponData>("Sewing Machine", 7, 9);
    Belongings::Equip(*gus, *gun);
    Panels().Show(inventory);
    Run(0.5);
    Part(inventory, "Window/Content/Tabs/Weapons").Need<Toggle>().OnClick({});
    Run(0.2);
    // Read before the press, because afterwards the same labels tell of the next step. What stood
    // under "Next" has to stand under "Now" once the button is pressed.
    const std::string promise = Text(inventory, chosen + "Level");
    const std::string power = Text(inventory, chosen + "Power/Next");
    const int level = Belongings::ReachableLevel(*gun);
    EXPECT_GT(level, 8) << "several at once";
    EXPECT_EQ(promise, Format("Level \u200E7\u00A0→\u00A0{0}", level));
    EXPECT_EQ(Text(inventory, chosen + "Owner"), gus->Name() + " carries it");

    Press(inventory, chosen + "Foot/Upgrade");
    EXPECT_EQ(Text(inventory, chosen + "Power/Now"), power);
    EXPECT_EQ(gus->EquippedWeapon->level, level);
    // The press spends the cards on as many levels as they reach, so none is left that they could
    // pay.
    EXPECT_TRUE(Part(inventory, chosen + "Foot/Upgrade").Need<Button>().IsGrey());

    // A text tells what he has, and beside it what comes.
    const ThingRef perk = Own<PerkData>(PerkId::Perk_Common_Rage, 1, 99);
    Panels().GetPanel<PNL_Inventory>(inventory).SetTab(CardRewardType::Perk, true);
    const std::string now = Belongings::DescriptionValues(*perk, 1)[0].SubString();
    const std::string next = Belongings::DescriptionValues(*perk, Belongings::ReachableLevel(*perk))[0].SubString();
    // The description has words around its values, so the pair is searched for within it. The old
    // value comes first, then the arrow and the new one in colour.
    EXPECT_NE(Text(inventory, chosen + "Description").find(now + "\u00A0→\u00A0<color=#8BC945>" + next),
              std::string::npos)
        << Text(inventory, chosen + "Description");

    // At its best there is nothing more to promise.
    FindInstance<WeaponData>("sewingmachine")->levelIndex = gun->GetMaxLevel() - 1;
    Service::Get<InventoryService>().AddCards<WeaponData>("Sewing Machine", 99);
    Panels().GetPanel<PNL_Inventory>(inventory).SetTab(CardRewardType::Weapon, true);
    EXPECT_EQ(Text(inventory, chosen + "Level"), Format("Level {0}", gun->GetMaxLevel()));
    EXPECT_EQ(Text(inventory, chosen + "Power/Next"), "-");
    // The bar is still there but its text is empty; the next power, above, is hidden altogether.
    EXPECT_EQ(Text(inventory, chosen + "Foot/Cards/Bar/Text"), "");
    EXPECT_EQ(Text(inventory, chosen + "Foot/Upgrade/Text"), "Max level");
    // Ninety-nine spare cards don't bring the button back when their gun is at its maximum.
    EXPECT_FALSE(Part(inventory, things + "UpgradeAll").IsActive());
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(InventoryScreenTest, WhatHeLacksTellsWhichCaseHoldsItsCards)
{
    Panels().Show(inventory);
    Run(0.5);
    for (const auto& [kind, source, sign] : {std::tuple(CardRewardType::Weapon, "Cards: Violin case", "Weapon"),
                                             {CardRewardType::Perk, "Cards: Magician's trunk", "Perk"},
                                             {CardRewardType::Gear, "Cards: Tailor's bag", "Gear"},
                                             {CardRewardType::Gift, "Cards: Hamper", "Gift"}})
    {
        Panels().GetPanel<PNL_Inventory>(inventory).SetTab(kind);
        Run(0.1);
        // Where a carrier would be named, a thing that he doesn't own tells where its cards come
        // from.
        EXPECT_EQ(Text(inventory, chosen + "Owner"), source);
        EXPECT_EQ(Part(inventory, chosen + "Foot/Cards/Icon").Need<Image>().PictureName(),
                  Format("S_Icn_Card_{0}_01_Common", sign));
    }
}

TEST_F(InventoryScreenTest, TabsOpenWithTheirCityOrTheirFirstThing)
{
    auto isLocked = [this](const char* tab)
    { return Part(inventory, std::string("Window/Content/Tabs/") + tab + "/Lock").IsActive(); };
    Panels().Show(inventory);
    Run(0.5);
    EXPECT_TRUE(isLocked("Weapons"));
    EXPECT_TRUE(isLocked("Gear"));
    std::string told;
    EventManager::Listen<TextNotificationData>([&](const TextNotificationData& message)
                                               { told = message.SubString.SubString(); });
    Press(inventory, "Window/Content/Tabs/Gear/Lock");
    // The lock answers with the number of the city that opens the tab.
    EXPECT_EQ(told, "6");
    auto& panel = Panels().GetPanel<PNL_Inventory>(inventory);
    // Index 4 is city number 5. Weapons open with 4 and perks with 5, while gear waits for 6. The
    // locks are looked at after the next SetTab.
    Save().CityData.CityIndex = 4;
    panel.SetTab(CardRewardType::Perk);
    EXPECT_FALSE(isLocked("Weapons")) << "whether he has seen them in the store or not";
    EXPECT_FALSE(isLocked("Perks"));
    EXPECT_TRUE(isLocked("Gear"));
    // Owning one thing of the kind opens its tab, though the city hasn't changed.
    Own<GearData>("Gear_HipFlask");
    panel.SetTab(CardRewardType::Gear);
    EXPECT_FALSE(isLocked("Gear"));

    // Faster than anything loads: only the last one counts.
    Own<GiftData>("Gift_Parrot");
    for (CardRewardType tab : {CardRewardType::Weapon, CardRewardType::Perk, CardRewardType::Gift})
        panel.SetTab(tab);
    Run(0.2);
    EXPECT_EQ(Text(inventory, chosen + "Name"),
              LocSubstring(GiftService::TryGet("Gift_Parrot")->NameLocId()).SubString());
    // The grid holds a card for each gift, owned or not. Cards left over from the two tabs before
    // it would make the count too high.
    EXPECT_EQ(Part(inventory, things + "Grid").Need<ItemSelect>().Cards().size(), GiftService::All().size());
}

TEST_F(InventoryScreenTest, NewTablesTakeNobodyOutOfAnOpenList)
{
    Hire("CapoData_003");
    Panels().Show(inventory);
    Run(0.5);
    // Taken before the tables change, and held by a reference, so that the tap below goes to the
    // very card that was on the screen.
    const Ref<UI_InventoryItem> stranger =
        Part(inventory, "Window/Content/People/Grid").Need<ItemSelect>().Cards().at(1);
    // The new table knows nobody but A, so the stranger can't be looked up in it any more. His
    // card must still open his panel.
    SetTable("Capo_List", "id,name,type,rarity,icon,prefab\nA,Ada,Hustler,Epic,i,p\n");
    EventManager::Fire(RemoteTablesEvent{{"capo_list.csv"}}, std::string("test"));
    TapControl(stranger->GetObject());
    Run(0.5);
    EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::CapoDetailsLocked));
}

TEST_F(InventoryScreenTest, ACommercialMayComeBeforeTheCity)
{
    struct Commercials : IInterstitials
    {
        // Keeps the callback and doesn't call it, so the test decides when the commercial is over.
        void ShowInterstitial(PlacementId placement, Callback<void()> whenOver) override
        {
            EXPECT_EQ(placement, PlacementId::CITY_TRANSITION_INVENTORY);
            end = std::move(whenOver);
        }
        Callback<void()> end;
    } commercials;
    Panels().Show(inventory);
    Run(0.5);
    IInterstitials::Active = &commercials;
    Press(inventory, "Window/Close");
    // Taken away at once: the object lives only as long as this test, and the second closing below
    // has to happen without it.
    IInterstitials::Active = nullptr;
    // The inventory may close only when the commercial reports its end. Closing it on the press
    // would fail here.
    EXPECT_TRUE(Panels().PanelIsActive(inventory));
    commercials.end();
    EXPECT_FALSE(Panels().PanelIsActive(inventory));
    Panels().Show(inventory);
    Run(0.5);
    Press(inventory, "Window/Close");
    EXPECT_FALSE(Panels().PanelIsActive(inventory)) << "without any it is over at once";
}

static bool IsSeen(const SceneObject& card)
{
    // A card counts as seen when its middle lies within the scroll view, so one that is cut off by
    // less than half still does. The card must be somewhere below a ScrollView.
    const Area view = card.FindInParents<ScrollView>()->GetRect().ScreenArea();
    return view.Contains(Rect::Of(card)->ScreenArea().Middle());
}

TEST_F(InventoryScreenTest, ListsScrollToWhatIsChosenAndToWhatCountsUp)
{
    const auto gus = Hire("CapoData_003");
    // Owning every perk makes the list longer than its view; otherwise there would be nothing to
    // scroll.
    for (const auto& perk : PerkService::All())
        Own<PerkData>(perk->Key(), 1, 99);
    const ThingRef his = PerkService::TryGet(PerkId::Perk_Common_Rage); // below all rarer ones
    Belongings::Equip(*gus, *his);
    PNL_Popup_ItemsSelect::Show(gus, CardRewardType::Perk);
    Run(0.5);
    const auto& grid = Part(list, things + "Grid").Need<ItemSelect>();
    EXPECT_TRUE(IsSeen(grid.FindCard(*his)->GetObject()));
    // That the first card is out of sight proves that the list has moved, and not that everything
    // fits.
    EXPECT_FALSE(IsSeen(grid.Cards().front()->GetObject()));

    // The second round uses the same panel again. It was left scrolled to its end, and has to
    // begin at the top once more.
    for (int round = 0; round < 2; ++round)
    {
        ASSERT_TRUE(PNL_Popup_MergeItemsSummary::UpgradeAll(CardRewardType::Perk, std::string("test")));
        const SceneObject& better = Part(UIPanelIds::ItemsMergeSummary, "Window/Content/Grid/View/Content");
        Run(0.1);
        EXPECT_TRUE(IsSeen(*better.Children().front())) << round;
        Run(5);
        EXPECT_TRUE(IsSeen(*better.Children().back())) << round;
        EXPECT_FALSE(IsSeen(*better.Children().front())) << round;
        Panels().Hide(UIPanelIds::ItemsMergeSummary);
        Run(0.5);
        // Cards for the next round, since UpgradeAll has just spent the others and would have
        // nothing to do.
        for (const auto& perk : PerkService::All())
            Service::Get<InventoryService>().AddCards<PerkData>(perk->Key(), 999);
    }
}

TEST_F(InventoryScreenTest, AListForSomebodyBeginsWithTheStrongestThatIsFree)
{
    // Gus carries the default gun and Dot the Last Word, which is therefore not free. Among the
    // other three neither the rarest nor the first one owned is wanted but the strongest, the
    // Ladyfinger at level 15.
    const auto gus = Hire("CapoData_003");
    const auto dot = Hire("CapoData_005");
    gus->ValidateWeapon();
    Belongings::Equip(*dot, *Own<WeaponData>("Last Word", 3));
    Own<WeaponData>("The Auditor", 2); // rarer, and weaker
    const ThingRef free = Own<WeaponData>("Ladyfinger", 15);
    Own<WeaponData>("The Typewriter", 9);
    PNL_Popup_ItemsSelect::Show(gus, CardRewardType::Weapon);
    Run(0.5);
    EXPECT_EQ(Text(list, chosen + "Name"), "Ladyfinger");
    // In a list for somebody "Now" is the power of what he carries at the moment, here the default
    // gun at level 1, and not that of the gun chosen in the list.
    EXPECT_EQ(std::stoi(Text(list, chosen + "Power/Now")), WeaponService::Default()->PowerAtLevel(1));
    EXPECT_EQ(Text(list, chosen + "Owner"), "In place of Old Faithful");
    Press(list, chosen + "Foot/Equip");
    EXPECT_TRUE(Panels().PanelIsActive(list));
    EXPECT_EQ(Belongings::CarrierOf(*free), gus);
    EXPECT_EQ(gus->EquippedWeapon->level, 15);
    // He carries the chosen gun now, so there is nothing left to equip. The button returns as soon
    // as he has put it down again.
    EXPECT_FALSE(Part(list, chosen + "Foot/Equip").IsActive());
    EXPECT_EQ(Save().EquipmentCasesSeenEquipped, EBriefcaseTypes::Weapon);
    // The list has a card for nothing at all. Choosing it takes the gun off without a further
    // press, and he is back at the default.
    Press(list, things + "Grid/View/Content/None/Card");
    EXPECT_TRUE(gus->HasDefaultWeapon());
    EXPECT_TRUE(Part(list, chosen + "Foot/Equip").IsActive());

    // Where there is none of the kind, or none free, nothing is chosen.
    PNL_Popup_ItemsSelect::Show(gus, CardRewardType::Gear);
    EXPECT_FALSE(Part(list, things + "Chosen/Content").IsActive());
    const ThingRef flask = Own<GearData>("Gear_HipFlask");
    Belongings::Equip(*dot, *flask);
    PNL_Popup_ItemsSelect::Show(gus, CardRewardType::Gear);
    // The only flask is with Dot. It isn't offered as a first choice, so that nobody is robbed by
    // merely opening the list.
    EXPECT_FALSE(Part(list, things + "Chosen/Content").IsActive());
    EXPECT_EQ(Belongings::CarrierOf(*flask), dot);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(InventoryScreenTest, MoneyBuysOneLevelThatHeOwnsAndNoneBeyondTheLast)
{
    Save().CityData.CityIndex = 4; // with rooms that make both kinds of money
    const ThingRef bought[] = {Own<WeaponData>("Castanets", 3, 7), Own<GearData>("Gear_HipFlask", 3, 7)};
    const std::string button = "Window/Content/Foot/Grow/LevelUp", cards = "Window/Content/Foot/Cards/Bar/Text";
    auto& currency = Service::Get<CurrencyService>();
    for (const ThingRef& thing : bought)
    {
        const CurrencyTypes money = thing->UpgradeCurrency();
        // Level 3 has the index 2, so index 3 is that of level 4, the one for sale.
        const int price = thing->LevelUpCostAtLevelIndex(3);
        // One short of the price: the press must change nothing.
        currency.SetCurrency(money, price - 1);
        PNL_ItemOverview::Show(overview, thing);
        Run(0.5);
        EXPECT_EQ(Text(overview, button + "/Price/Amount"), ToText(price));
        // The next level costs as many cards as money, so the same number stands in both places.
        // Seven cards aren't enough, which leaves money as the only way.
        EXPECT_EQ(Text(overview, cards), Format("7 / {0}", price)) << "they would pay for it, too";
        Press(overview, button);
        EXPECT_EQ(Belongings::LevelOf(*thing), 3);
        currency.SetCurrency(money, 100);
        const Sound::Capture sounds;
        Part(overview, button).Need<Button>().Click();
        // The second click must neither raise the level again nor take a second price: level 3
        // becomes 4 and 100 - price remains. The seven cards aren't touched either, as the label
        // shows afterwards.
        Part(overview, button).Need<Button>().Click(); // in the same frame
        EXPECT_EQ(Belongings::LevelOf(*thing), 4);
        EXPECT_EQ(CurrencyService::GetCurrency(money), 100 - price);
        Run(0.1);
        EXPECT_EQ(Text(overview, cards), Format("7 / {0}", Belongings::CardsForNextLevel(*thing)));
        EXPECT_TRUE(
            std::ranges::any_of(sounds.Played(), [](const auto& name) { return name.starts_with("PERKS_Upgrade"); }));

        // Sets both things and not just the one on show, which is why the flask needs the line at
        // the end of the loop.
        FindInstance<WeaponData>("castanets")->levelIndex = thing->GetMaxLevel() - 1;
        FindInstance<GearData>("Gear_HipFlask")->levelIndex = thing->GetMaxLevel() - 1;
        Run(0.1);
        EXPECT_EQ(Text(overview, button + "/Limit"), "Max level");
        EXPECT_EQ(Text(overview, button + "/Text"), "-");
        // At the last level a press must neither go beyond it nor take money, though there may be
        // enough for another.
        Press(overview, button);
        EXPECT_EQ(Belongings::LevelOf(*thing), thing->GetMaxLevel());
        EXPECT_EQ(CurrencyService::GetCurrency(money), 100 - price);
        // The first round, for the Castanets, has raised the flask to its maximum as well. Index 2
        // makes it level 3 again, where its own round begins.
        FindInstance<GearData>("Gear_HipFlask")->levelIndex = 2;
    }
    const ThingRef band = WeaponService::TryGet("Brass Band");
    PNL_ItemOverview::Show(overview, band);
    Run(0.1);
    EXPECT_FALSE(Part(overview, "Window/Content/Foot/Grow").IsActive()) << "he doesn't own it";
    // For a thing that he lacks, the cards are counted towards getting it at all and not towards a
    // level.
    EXPECT_EQ(Text(overview, cards), Format("0 / {0}", band->InitialCraftCost()));
}

TEST_F(InventoryScreenTest, ABoughtLevelLightsUpItsThingOnceASecond)
{
    Save().CityData.CityIndex = 4;
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Weapon, 1000);
    const ThingRef epic = Own<WeaponData>("Castanets"), rare = Own<WeaponData>("Ladyfinger");
    PNL_ItemOverview::Show(overview, epic, {epic, rare});
    const Image& light = Part(overview, "Window/Content/Flash").Need<Image>();
    // The light is known by the colour of the rarity, compared without alpha, because the light
    // fades while it shines. Alpha just has to be high enough to be visible.
    auto shines = [&](Rarity rarity)
    {
        const glm::vec4 color = Constants().rarities.at(size_t(rarity)).pipColor;
        return light.GetObject().IsActive() && light.color.a > 0.1f && glm::vec3(light.color) == glm::vec3(color);
    };
    auto buy = [&]
    {
        Run(0.1); // until the level is for sale
        Part(overview, "Window/Content/Foot/Grow/LevelUp").Need<Button>().Click();
        Run(0.1);
    };
    Run(0.5);
    buy();
    EXPECT_TRUE(shines(Rarity::Epic));
    // Going on to the next thing puts the light out at once, before any time has passed.
    Panels().GetPanel<PNL_ItemOverview>(overview).UI_NavigateItems(1);
    EXPECT_FALSE(light.GetObject().IsActive()) << "it was for the other one";
    // This comes a few tenths after the first purchase. The level is bought all the same, and only
    // the light is left out; after a pause of 1 the next purchase has it again.
    buy();
    EXPECT_EQ(Belongings::LevelOf(*rare), 2);
    EXPECT_FALSE(light.GetObject().IsActive()) << "too soon";
    Run(1);
    buy();
    EXPECT_TRUE(shines(Rarity::Rare));
    // Hidden while it shines, the panel must not keep the light for the next time that it opens.
    Panels().Hide(overview);
    Run(0.5);
    EXPECT_FALSE(light.GetObject().IsActive());
}

TEST_F(InventoryScreenTest, WithoutCardsUpgradeLeadsToWhereTheLevelIsSold)
{
    const auto gus = Hire("CapoData_003");
    const std::string upgrade = chosen + "Foot/Upgrade", buy = "Window/Content/Foot/Grow/LevelUp";
    // Each thing starts at level 3 with no cards but with 1000 of the money that it costs. One
    // level is bought by way of the inventory, and the rest by way of the list for a capo.
    for (const ThingRef& thing : {Own<WeaponData>("Castanets", 3), Own<PerkData>(PerkId::Perk_Common_Rage, 3),
                                  Own<GearData>("Gear_HipFlask", 3), Own<GiftData>("Gift_Parrot", 3)})
    {
        const CardRewardType kind = Belongings::KindOf(*thing);
        SCOPED_TRACE(ToText(kind));
        Service::Get<CurrencyService>().SetCurrency(thing->UpgradeCurrency(), 1000);
        Panels().Show(inventory);
        Run(0.5);
        Panels().GetPanel<PNL_Inventory>(inventory).SetTab(kind);
        Part(inventory, things + "Grid").Need<ItemSelect>().FindCard(*thing)->UI_ItemClicked();
        // Grey here means that no cards pay for a level, not that the button is dead: the press
        // leads to the overview.
        EXPECT_TRUE(Part(inventory, upgrade).Need<Button>().IsGrey());
        Press(inventory, upgrade);
        Run(0.5);
        ASSERT_TRUE(Panels().PanelIsActive(overview));
        Press(overview, buy);
        Press(overview, "Window/Close");
        Run(0.5);
        // Level 4 has been bought, and the text already names 5, although there are no cards for
        // it.
        EXPECT_EQ(Text(inventory, chosen + "Level"), "Level \u200E4\u00A0→\u00A05");

        PNL_Popup_ItemsSelect::Show(gus, kind);
        Run(0.5);
        Press(list, chosen + "Foot/SmallUpgrade");
        Run(0.5);
        ASSERT_TRUE(Panels().PanelIsActive(overview));
        // Ends at the last level, where no more cards are asked for. It needs each press to buy a
        // level at once, so 1000 has to cover all that are left; short of money it would never
        // end.
        while (Belongings::CardsForNextLevel(*thing) > 0)
            Press(overview, buy);
        Press(overview, "Window/Close");
        Run(0.5);
        EXPECT_EQ(Text(list, chosen + "Foot/SmallUpgrade/Text"), "Max level");
        Pointer::Tap(Part(list, chosen + "Foot/SmallUpgrade"));
        Run(0.5);
        EXPECT_FALSE(Panels().PanelIsActive(overview)) << "nothing more is sold there";
        Panels().Hide(list);
    }

    // Whoever presses twice for the level that his cards pay wants no other.
    const ThingRef gun = Own<WeaponData>("Ladyfinger", 1, 4);
    const int promised = Belongings::ReachableLevel(*gun);
    Panels().GetPanel<PNL_Inventory>(inventory).SetTab(CardRewardType::Weapon, true);
    Part(inventory, things + "Grid").Need<ItemSelect>().FindCard(*gun)->UI_ItemClicked();
    Run(0.5);
    // The first tap spends the cards and turns the button grey. A second one so soon after must
    // not be taken for a wish to buy, and so must not open the overview.
    for (int press = 0; press < 2; ++press)
    {
        Pointer::Tap(Part(inventory, upgrade));
        Run(0.1);
    }
    EXPECT_EQ(Belongings::LevelOf(*gun), promised);
    EXPECT_FALSE(Panels().PanelIsActive(overview));
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(InventoryScreenTest, WhereNothingPaysForALevelYetItsButtonTellsWhoHelps)
{
    const ThingRef machine = Own<WeaponData>("Sewing Machine"), castanets = Own<WeaponData>("Castanets"),
                   rage = Own<PerkData>(PerkId::Perk_Common_Rage);
    auto button = [](const ThingRef& thing)
    {
        PNL_ItemOverview::Show(overview, thing);
        const std::string level = "Window/Content/Foot/Grow/LevelUp";
        // Exactly one of the two labels may show: the reason why no level is sold, or the usual
        // text of the button. The lambda then returns the reason, or "-" where the level is for
        // sale.
        EXPECT_NE(Text(overview, level + "/Limit") == "-", Text(overview, level + "/Text") == "-");
        return Text(overview, level + "/Limit");
    };
    EXPECT_EQ(button(machine), "The Gunsmith");
    EXPECT_EQ(button(castanets), "From city 4");
    EXPECT_EQ(button(rage), "From city 5");
    // Index 1 is level 2, the gunsmith's limit in this city. From there on the gun waits for the
    // same city as any other.
    FindInstance<WeaponData>(dynamic_cast<const WeaponData&>(*machine).Key())->levelIndex = 1;
    EXPECT_EQ(button(machine), "From city 4") << "the gunsmith can do no more for it here";
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Perk, 1000);
    EXPECT_EQ(button(rage), "-") << "he can pay, wherever he has it from";
    // Back to nothing, so that the next answers depend on the city alone.
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Perk, 0);
    // Index 3 is city number 4: guns can be paid for, and perks have to wait for one more.
    Save().CityData.CityIndex = 3;
    EXPECT_EQ(button(castanets), "-");
    EXPECT_EQ(button(rage), "From city 5");
    Save().CityData.CityIndex = 4;
    EXPECT_EQ(button(rage), "-");
}

TEST_F(InventoryScreenTest, TheOverviewCountsWhatItsThingCosts)
{
    // Lists the counters that can really be seen, in their order on the HUD. A counter that is
    // active itself but has a hidden parent doesn't count.
    auto counters = []
    {
        std::string seen;
        for (const auto& counter : Part(UIPanelIds::HUD, "Currencies").Children())
            seen += counter->IsActiveInTree() ? counter->name + " " : "";
        return seen;
    };
    const ThingRef gun = Own<WeaponData>("Castanets"), flask = Own<GearData>("Gear_HipFlask");
    PNL_ItemOverview::Show(overview, gun, {gun, flask});
    Run(0.5);
    EXPECT_EQ(counters(), "Weapon ");
    Press(overview, "Window/Others/Next");
    // Gear is paid for with the money of perks, so leafing from the gun to the flask changes the
    // counter. With two things, the next step leads back to the gun.
    EXPECT_EQ(counters(), "Perk ");
    Press(overview, "Window/Others/Next");
    EXPECT_EQ(counters(), "Weapon ");
}

// The "+" of a counter opens the store above any screen.
TEST_F(InventoryScreenTest, WhatIsBoughtOverAScreenAppearsInIt)
{
    // Changes what the player owns while the store covers the screen, then hides the store. The
    // panel below has to notice the change by itself, as nobody opens it again or sets its tab.
    auto buy = [this](const std::function<void()>& whatHeBuys)
    {
        Panels().Show(UIPanelIds::Store);
        Run(0.5);
        whatHeBuys();
        Panels().Hide(UIPanelIds::Store);
        Run(0.5);
    };
    Hire("CapoData_003");
    Own<WeaponData>("Castanets");
    Own<WeaponData>("Ladyfinger");
    Panels().Show(inventory);
    Run(0.5);
    Panels().GetPanel<PNL_Inventory>(inventory).SetTab(CardRewardType::Weapon);
    const ThingRef gun = WeaponService::TryGet("Brass Band");
    // The list itself is kept through the purchase, but the card is asked for anew each time,
    // since refreshing may give the gun another one.
    const auto& cards = Part(inventory, things + "Grid").Need<ItemSelect>();
    cards.FindCard(*gun)->UI_ItemClicked();
    EXPECT_TRUE(Part(inventory, "Window/Content/Tabs/Gear/Lock").IsActive());
    buy(
        []
        {
            Own<WeaponData>("Brass Band");
            Own<GearData>("Gear_HipFlask");
        });
    EXPECT_EQ(Text(inventory, chosen + "Name"), "Brass Band") << "it stays chosen";
    EXPECT_TRUE(Part(inventory, chosen + "Foot/Upgrade").IsActive());
    // The gun was chosen while it wasn't his. Now the same choice must offer an upgrade, and the
    // flask bought along with it must open the gear tab.
    EXPECT_TRUE(cards.FindCard(*gun)->IsOwned());
    EXPECT_FALSE(Part(inventory, "Window/Content/Tabs/Gear/Lock").IsActive());

    constexpr PanelID dossier = UIPanelIds::CapoDetailsLocked;
    // The panel is opened for a character whom nobody has hired, so it has no capo and shows
    // nothing that he carries. Once he is hired it has to find the capo, who is the last in the
    // list.
    PNL_CapoDetails::Show(dossier, *Service::Get<CharacterDataService>().TryGetCharacterData("CapoData_005"));
    Run(0.5);
    EXPECT_FALSE(Part(dossier, "Window/Content/Carries").IsActive());
    buy([] { Hire("CapoData_005"); });
    EXPECT_TRUE(Part(dossier, "Window/Content/Carries").IsActive());
    EXPECT_EQ(Panels().GetPanel<PNL_CapoDetails>(dossier).CurrentCapo(), CapoService::HiredCapos().back());
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(InventoryScreenTest, ANewKindOfThingCallsUntilSomebodyCarriesOne)
{
    const std::string badge = "Window/Content/Tabs/Capos/Badge/Mark";
    const auto gus = Hire("CapoData_003");
    Save().CityData.CityIndex = 5;
    // The player has seen that both kinds are unlocked but has equipped only a weapon so far. The
    // mark is then missing just one thing, a piece of gear to give to somebody.
    Save().EquipmentCasesSeenUnlocked = EBriefcaseTypes::Weapon | EBriefcaseTypes::Gear;
    Save().EquipmentCasesSeenEquipped = EBriefcaseTypes::Weapon;
    Panels().Show(inventory);
    Run(0.5);
    EXPECT_FALSE(Part(inventory, badge).IsActive()) << "he has none yet";
    const ThingRef flask = Own<GearData>("Gear_HipFlask");
    Save().EquipmentCaseOpenedItems[EBriefcaseTypes::Gear] = 1;
    // The inventory stays open throughout: the mark has to come and go while it runs, without a
    // new opening.
    Run(0.2);
    EXPECT_EQ(Text(inventory, badge + "/Text"), "!");
    Belongings::Equip(*gus, *flask);
    Run(0.2);
    EXPECT_FALSE(Part(inventory, badge).IsActive());
}

TEST_F(InventoryScreenTest, TheOverviewLeafsThroughWhatHeOwns)
{
    Own<WeaponData>("Castanets", 2);
    Own<WeaponData>("Last Word", 5);
    Own<WeaponData>("The Typewriter", 9);
    Panels().Show(inventory);
    Run(0.5);
    Panels().GetPanel<PNL_Inventory>(inventory).SetTab(CardRewardType::Weapon);
    const std::string first = Text(inventory, chosen + "Name");
    // The overview opens with the thing that is chosen in the list, so its first title must be the
    // name read above.
    Panels().GetPanel(inventory).GetObject().FindChild("Window/Content/Things")->Need<UI_ThingList>().UI_ShowOverview();
    Run(0.5);
    std::vector<std::string> seen;
    for (int i = 0; i < 4; ++i)
    {
        seen.push_back(Text(overview, "Window/Title/Text"));
        Press(overview, "Window/Others/Next");
    }
    EXPECT_EQ(seen[0], first);
    EXPECT_EQ(seen[3], first) << "it begins anew";
    // Three different titles for three guns: those that he doesn't own are left out.
    EXPECT_EQ(std::set(seen.begin(), seen.end()).size(), 3u);
    // Four steps forward from the first of three things end at the second. Two steps back go to
    // the first and then round to the third, which is seen[2].
    Press(overview, "Window/Others/Previous");
    Press(overview, "Window/Others/Previous");
    Panels().Hide(overview);
    Run(0.5);
    EXPECT_EQ(Text(inventory, chosen + "Name"), seen[2]) << "what he has looked at last is chosen";
}

TEST_F(InventoryScreenTest, OtherScreensCanAskWhetherHeTakesAThingAndTellOfItsLevel)
{
    const ThingRef rage = Own<PerkData>(PerkId::Perk_Common_Rage, 4);
    ThingRef taken;
    PNL_ItemEquip::Show(rage, [&](const ThingRef& thing) { taken = thing; });
    Run(0.5);
    Press(UIPanelIds::ItemEquip, "Window/Content/Equip");
    EXPECT_EQ(taken, rage);
    // Opened again without a callback. The press must cope with there being none, and must not
    // call the one from before.
    PNL_ItemEquip::Show(Own<GiftData>("Gift_Parrot"), {});
    Press(UIPanelIds::ItemEquip, "Window/Content/Equip");
    EXPECT_EQ(taken, rage) << "that one wasn't asked about";

    PNL_ItemUpgrade::Show(rage, 4);
    Run(0.5);
    EXPECT_EQ(Text(UIPanelIds::ItemUpgrade, "Window/Content/What"), "Rage: level 4");
    const auto gus = Hire("CapoData_003", 7);
    // For a capo no level is passed: it is read from him, here the 7 with which he was hired.
    PNL_ItemUpgrade::Show(gus);
    EXPECT_EQ(Text(UIPanelIds::ItemUpgrade, "Window/Content/What"), gus->Name() + ": level 7");
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(InventoryScreenTest, UpgradeAllTellsWhatGotBetter)
{
    for (const char* gun : {"The Typewriter", "Castanets", "Last Word"})
        Own<WeaponData>(gun, 2, std::string(gun) == "Castanets" ? 0 : 6);
    Panels().Show(inventory);
    Run(0.5);
    Panels().GetPanel<PNL_Inventory>(inventory).SetTab(CardRewardType::Weapon);
    EXPECT_EQ(Text(inventory, things + "UpgradeAll/Badge/Text"), "2");
    auto cards = []
    {
        std::vector<SceneObject*> shown;
        // Cards without a thing to show may stay in the grid, inactive, so only active ones are
        // taken.
        for (const auto& card : Part(UIPanelIds::ItemsMergeSummary, "Window/Content/Grid/View/Content").Children())
            if (card->IsActive())
                shown.push_back(&*card);
        return shown;
    };
    const int level = Belongings::ReachableLevel(*WeaponService::TryGet("The Typewriter"));
    Press(inventory, things + "UpgradeAll");
    EXPECT_FALSE(Part(inventory, things + "UpgradeAll").IsActive());
    // Hiding it early has to stop the counting too: no card may turn up once time goes on. The
    // levels are granted all the same, as the last check of the Typewriter shows.
    Panels().Hide(UIPanelIds::ItemsMergeSummary); // while it counts
    Run(1);
    EXPECT_TRUE(cards().empty());

    Service::Get<InventoryService>().AddCards<WeaponData>("Castanets", 30);
    const int next = Belongings::ReachableLevel(*WeaponService::TryGet("Castanets"));
    Panels().GetPanel<PNL_Inventory>(inventory).SetTab(CardRewardType::Weapon, true);
    Press(inventory, things + "UpgradeAll");
    Run(0.3);
    // Only the Castanets had cards this time. The two guns from the first press must not be listed
    // again.
    ASSERT_EQ(cards().size(), 1u);
    const SceneObject& corner = *cards()[0]->FindChild("Card/Level");
    // The corner would give the new level away, so it stays hidden until the count has arrived
    // there.
    EXPECT_FALSE(corner.IsActive()) << "it still counts";
    Run(4);
    EXPECT_TRUE(corner.IsActive());
    EXPECT_EQ(corner.FindChild("Text")->Need<Label>().Text(), ToText(next));
    // They were left out of the first upgrade, so they still start from level 2.
    EXPECT_EQ(cards()[0]->FindChild("Levels/Before")->Need<Label>().Text(), "2");
    EXPECT_EQ(cards()[0]->FindChild("Levels/Now")->Need<Label>().Text(), ToText(next));
    EXPECT_EQ(Belongings::LevelOf(*WeaponService::TryGet("The Typewriter")), level);
    EXPECT_EQ(log.Errors(), "");
}
