/*
 * Drives the game's panels by tapping their controls, then checks the capos, things and money
 * behind them. The fixture enters a city, clears the screen down to the HUD and makes the player
 * rich, so a test has to add just the cards, capos or buildings that it is about. From there a
 * test opens a panel, taps a path inside it and lets the game run before it looks at the result.
 * Paths are dereferenced without a check, so a renamed child object has to be renamed here too.
 */
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/toggle.h"
#include "game/city/city_building.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/family/cards/item_select.h"
#include "game/family/things/belongings.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/weapon_service.h"
#include "game/hud/hud_navigation.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "tests/family/capo_test.h"

// The ways to a stronger team, by the buttons that the player sees.
class FamilyTapsTest : public NewPlayerTest
{
protected:
    // The order matters: the city is set before it is entered, and the panels that open by
    // themselves get their time to come up before they are hidden. Hidden earlier, they would open
    // in the middle of a test and take its taps.
    FamilyTapsTest()
    {
        City().SetCity(2);
        EnterCity();
        Run(3); // whatever wants to be seen first
        Panels().HideAllExcept({UIPanelIds::HUD});
        Save().CapoRevealQueue.clear();
        // Enough of each kind that a refusal in these tests has some other reason than an empty
        // purse.
        for (CurrencyTypes type : {CurrencyTypes::Soft, CurrencyTypes::Hard, CurrencyTypes::Capo})
            Service::Get<CurrencyService>().SetCurrency(type, 1e5);
        Run(1);
    }

    static CityOverviewService& City() { return Service::Get<CityOverviewService>(); }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static SceneObject& Part(PanelID panel, std::string_view path)
    {
        return *Panels().GetPanel(panel).GetObject().FindChild(path);
    }

    void Tap(SceneObject& object)
    {
        // The time after a tap lets the panel that it opens or changes settle, so the next tap
        // finds its target.
        TapControl(object);
        Run(0.6);
    }
    void Tap(PanelID panel, std::string_view path) { Tap(Part(panel, path)); }
    // Looks for the button by where it leads, not by its path, so the HUD may be rearranged. If
    // none leads there nothing is tapped, and the test fails later, when it looks into the
    // inventory.
    void TapInventory()
    {
        for (UI_NavButton* button : Panels().GetPanel(UIPanelIds::HUD).GetObject().FindAll<UI_NavButton>(false))
            if (button->Target() == NavigationTarget::Inventory)
                return Tap(button->GetObject());
    }
    // Needs the inventory open, with the grid of people in it already filled.
    void TapCardOf(const Capo& capo)
    {
        Tap(Part(UIPanelIds::Inventory, "Window/Content/People/Grid").Need<ItemSelect>().FindCard(capo)->GetObject());
    }

    const std::string levelUp = "Window/Content/Figures/Grow/LevelUp";
};

TEST_F(FamilyTapsTest, AGunForWhoeverHasJustCome)
{
    auto& inventory = Service::Get<InventoryService>();
    inventory.AddCards<WeaponData>("Castanets", 1);
    // Twenty cards have to be enough for the capo to exist at once, since the next line already
    // asks for him.
    inventory.AddCards<CharacterData>("CapoData_005", 20);
    const std::shared_ptr<Capo> capo = Service::Get<CapoService>().GetCapoOfCharacter("CapoData_005");
    RunUntil([] { return Panels().PanelIsActive(UIPanelIds::Mansion_NewCapo); }); // without a tap
    Run(0.7);
    Tap(UIPanelIds::Mansion_NewCapo, "Window/Content/Carries/Weapon");
    Tap(UIPanelIds::ItemSelectWithUpgrade, "Window/Content/Things/Chosen/Content/Foot/Equip");
    // Equipping leaves the list open, so it is closed by its own button.
    Tap(UIPanelIds::ItemSelectWithUpgrade, "Window/Close");
    // The capo keeps the name in lower case, unlike the "Castanets" under which the card was
    // added.
    EXPECT_EQ(capo->EquippedWeapon->name, "castanets");
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(FamilyTapsTest, ALevelForSomebodyAtWorkAndForAnybody)
{
    // The same capo gains one level in each of two panels, 1 to 2 by way of the building where he
    // works and 2 to 3 by way of the inventory. Both panels have their button under the same path.
    const std::shared_ptr<Capo> capo = CapoService::HiredCapos().front();
    CityBuilding_Block& business = *CityOverviewService::CityScene()->PurchasableBuildings()[0];
    City().PurchaseBuilding(business);
    City().AssignCapos(business, {capo});
    CityOverviewService::CityScene()->SelectBuilding(business);
    Run(1);
    Tap(UIPanelIds::CityOverview_BuildingSelect, "Window/Content/Owned/Crew/Slot1/Capo");
    Tap(UIPanelIds::Shootout_CapoDetails, levelUp);
    EXPECT_EQ(capo->Level, 2);
    Panels().Hide(UIPanelIds::Shootout_CapoDetails);
    City().ClearCameraFocus();
    Run(1);

    TapInventory();
    TapCardOf(*capo);
    Tap(UIPanelIds::Mansion_CapoDetails, levelUp);
    EXPECT_EQ(capo->Level, 3);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(FamilyTapsTest, AllGunsAndSomebodyNew)
{
    Service::Get<InventoryService>().AddCards<WeaponData>("The Typewriter", 9);
    TapInventory();
    Tap(UIPanelIds::Inventory, "Window/Content/Tabs/Weapons");
    Tap(UIPanelIds::Inventory, "Window/Content/Things/UpgradeAll");
    // Just "more than 1", because how far nine cards reach is up to the tables.
    EXPECT_GT(Belongings::LevelOf(*WeaponService::TryGet("The Typewriter")), 1);
    Panels().HideAllExcept({UIPanelIds::HUD});
    Run(1);

    const std::shared_ptr<Capo> guest = Service::Get<CapoService>().GenerateCapoFromId("CapoData_005", false, true);
    // Replaces the whole list, so whoever is behind the door can only be this guest.
    CapoService::UnhiredCapos() = {guest};
    TapInventory();
    Tap(UIPanelIds::Inventory, "Window/Content/People/Door");
    RunUntil([] { return Panels().PanelIsActive(UIPanelIds::Mansion_CapoHired); }); // after a first look at him
    Run(0.7);
    Tap(UIPanelIds::Mansion_CapoHired, "Window/Content/Figures/Hire");
    EXPECT_TRUE(guest->IsHired());
    EXPECT_TRUE(Service::Get<CapoService>().GetCapoOfCharacter("CapoData_005"));
}

// Else he would have nothing left to earn with.
TEST_F(FamilyTapsTest, WithoutABusinessCashBuysOnlyTheFirstOne)
{
    const std::shared_ptr<Capo> capo = CapoService::HiredCapos().front();
    Service::Get<CapoService>().ArrestAfterFight({*capo->InstanceGUID});
    Service::Get<InventoryService>().AddCards<WeaponData>("The Typewriter", 1);
    // The round without a business has to come first, because the purchase isn't undone. The flag
    // is also the expected answer: offer and refusal exclude each other, though the money is the
    // same in both rounds.
    for (bool ownsOne : {false, true})
    {
        SCOPED_TRACE(ownsOne);
        if (ownsOne)
            City().PurchaseBuilding(*CityOverviewService::CityScene()->PurchasableBuildings().front());
        CityOverviewService::CityScene()->SelectBuilding(*World::Current().Find<CityBuilding_GunSmith>());
        Run(1);
        SceneObject& offer = Part(UIPanelIds::CityOverview_Gunsmith, "Window/Content/Guns/TheTypewriter");
        EXPECT_EQ(offer.FindChild("Upgrade")->IsActive(), ownsOne);
        EXPECT_EQ(offer.FindChild("Refusal")->IsActive(), !ownsOne);
        CityOverviewService::CityScene()->ClearSelection();
        Run(1);

        Panels().Show(UIPanelIds::CapoJail);
        Run(1);
        SceneObject& cell = *Part(UIPanelIds::CapoJail, "Window/Content/People/Row").Children()[0];
        EXPECT_EQ(cell.FindChild("Bail")->IsActive(), ownsOne);
        EXPECT_EQ(cell.FindChild("Refusal")->IsActive(), !ownsOne);
        // Asked after the cell has been looked at. In the first round it must fail and leave him
        // in jail, or the second round would find no cell.
        EXPECT_EQ(Service::Get<CapoService>().PayBail(*capo), ownsOne);
        Panels().Hide(UIPanelIds::CapoJail);
        Run(1);
    }
}

TEST_F(FamilyTapsTest, AStarALostFightItsBailAndTheGunsmith)
{
    // Without a business both the bail and the gunsmith would refuse, as the test above shows.
    OwnBusiness();
    const std::shared_ptr<Capo> capo = CapoService::HiredCapos().front();
    // Exactly what the next star costs, in cards and in tokens, so nothing depends on what he had
    // before.
    Save().CapoCards[capo->characterDataId] = capo->CurrentUpgradeCardsRequired();
    Save().characterShards[capo->CardRarity()] = capo->CurrentUpgradeTokensRequired();
    TapInventory();
    TapCardOf(*capo);
    Tap(UIPanelIds::Mansion_CapoDetails, "Window/Content/Star/NextStar");
    Tap(UIPanelIds::CapoRankUp, "Window/Content/Upgrade");
    EXPECT_EQ(capo->rankIndex, 1);
    Run(2);
    Panels().HideAllExcept({UIPanelIds::HUD});
    Run(1);

    Service::Get<CapoService>().ArrestAfterFight({*capo->InstanceGUID});
    ASSERT_EQ(capo->Job, Capo::JobType::Jail);
    Panels().Show(UIPanelIds::CapoJail);
    Run(1);
    SceneObject& cell = *Part(UIPanelIds::CapoJail, "Window/Content/People/Row").Children()[0];
    Tap(*cell.FindChild("Bail"));
    Tap(*cell.FindChild("PickUp"));
    EXPECT_EQ(capo->Job, Capo::JobType::None);
    Run(1);

    // He makes it better for whoever carries it, up to twice the number of the city.
    Service::Get<InventoryService>().AddCards<WeaponData>("The Typewriter", 1);
    const ThingRef gun = WeaponService::TryGet("The Typewriter");
    // Carried, so that the upgrade can be checked twice: on the thing itself and on the capo's own
    // record of it.
    Belongings::Equip(*capo, *gun);
    CityOverviewService::CityScene()->SelectBuilding(*World::Current().Find<CityBuilding_GunSmith>());
    Run(1);
    SceneObject& offer = Part(UIPanelIds::CityOverview_Gunsmith, "Window/Content/Guns/TheTypewriter");
    const double cash = CurrencyService::SoftCurrency();
    // Clicked directly, as Tap would let time pass in between. Two clicks in one frame must give
    // one level for one price: level 1 becomes 2, and 10 is paid, not 20.
    offer.FindChild("Upgrade")->Need<Button>().Click();
    offer.FindChild("Upgrade")->Need<Button>().Click(); // in the same frame
    Run(0.7);
    EXPECT_EQ(Belongings::LevelOf(*gun), 2);
    EXPECT_EQ(capo->EquippedWeapon->level, 2);
    EXPECT_EQ(CurrencyService::SoftCurrency(), cash - 10);
    // Doubles of this size lie about 3.7e19 apart, so taking off a small price leaves the same
    // number. The levels must rise even though the balance doesn't move.
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Soft, 250e33); // the price vanishes in it
    // Cities are counted from zero: the fixture's city 2 has the number 3, and twice that is 6.
    // Four taps lead from level 2 to that limit, and then the button goes.
    for (int level = 3; level <= 6; ++level)
        Tap(*offer.FindChild("Upgrade"));
    EXPECT_FALSE(offer.FindChild("Upgrade")->IsActive());
    EXPECT_EQ(Belongings::LevelOf(*gun), 6);
    EXPECT_FALSE(Part(UIPanelIds::CityOverview_Gunsmith, "Window/Content/Guns/SewingMachine/Upgrade").IsActive());
    EXPECT_EQ(log.Errors(), "");
}
