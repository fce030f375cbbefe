/*
 * Works the pages about one person as a player would: finds their parts by path, taps them, and
 * compares the labels with the capo, the purse and the save. A change made behind an open page
 * shows after Refresh or a little Run, which also gives panels the time to open and close. The
 * same page class stands behind several panel ids, for those in the family and those who have just
 * joined. Prices and promised gains are read before a tap, since the tap changes them.
 */
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/family/panels/pnl_capo_details.h"
#include "game/family/panels/pnl_new_capo.h"
#include "game/family/people/power_level_service.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/weapon_service.h"
#include "game/records/audio_cues.h"
#include "game/records/game_events.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "tests/family/capo_test.h"

// Needs the hired capo with whom a new player begins, since Open and several tests take the first
// of the family.
class DossierTest : public NewPlayerTest
{
protected:
    static CapoService& Capos() { return Service::Get<CapoService>(); }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    // Sets the purse to this amount and doesn't add to it, so 0 empties it.
    static void Give(CurrencyTypes type, double amount) { Service::Get<CurrencyService>().SetCurrency(type, amount); }

    // The path has to exist below the panel's object, because the result is used without a check
    // for null. A part that is hidden is found as well, which is how the tests can ask whether it
    // is active.
    static SceneObject& Part(PanelID panel, std::string_view path)
    {
        return *Panels().GetPanel(panel).GetObject().FindChild(path);
    }
    // Reads from the dossier page only; labels of other panels go through Part.
    std::string Text(std::string_view path) { return Part(dossier, path).Need<Label>().Text(); }
    void Press(PanelID panel, std::string_view path) { TapControl(Part(panel, path)); }
    void PressTwice(PanelID panel, std::string_view path) // in the same frame
    {
        // Nothing runs between the two clicks, so the second arrives before a later frame could
        // redraw the page or take the button away.
        Button& button = Part(panel, path).Need<Button>();
        button.Click();
        button.Click();
        Run(0.1);
    }
    // Shows the first of the family and waits until the page can be used.
    std::shared_ptr<Capo> Open()
    {
        const std::shared_ptr<Capo> capo = CapoService::HiredCapos().front();
        PNL_CapoDetails::Show(dossier, capo);
        Run(0.5);
        return capo;
    }

    static constexpr PanelID dossier = UIPanelIds::Mansion_CapoDetails;
    const std::string figures = "Window/Content/Figures/";
};

TEST_F(DossierTest, ALevelBringsWhatTheButtonSays)
{
    Give(CurrencyTypes::Capo, 1e6);
    // With gear on, the health on the page and MaxHP differ, so the test can tell which of them
    // the page shows and whether the promised gain counts the gear.
    CapoService::HiredCapos().front()->TryEquipGear("Gear_SmokingJacket"); // raises his health by a share of it
    const std::shared_ptr<Capo> capo = Open();
    auto health = [this]
    {
        const std::string text = Text(figures + "Health/Text"); // "110 / 110"
        // Takes the number after the slash, the most he can have; stoi skips the space before it.
        return std::stoi(text.substr(text.find('/') + 1));
    };
    const int healthBefore = health();
    const int healthGain = std::stoi(Text(figures + "Grow/Gain/Health"));
    const int power = std::stoi(Text(figures + "Power"));
    const int gain = std::stoi(Text(figures + "Grow/Gain/Power"));
    // Has to be read before the tap, for the next level has its own price.
    const double cost = capo->CurrentLevelUpCost();
    Press(dossier, figures + "Grow/LevelUp");
    EXPECT_EQ(capo->Level, 2);
    EXPECT_EQ(std::stoi(Text(figures + "Power")), power + gain);
    EXPECT_EQ(health(), healthBefore + healthGain);
    // MaxHP leaves the gear out, so the page must show more than that.
    EXPECT_GT(health(), capo->MaxHP());
    EXPECT_EQ(PowerLevelService::GetCapoPowerLevel(*capo), power + gain);
    EXPECT_EQ(CurrencyService::CapoCurrency(), 1e6 - cost);
    EXPECT_TRUE(Part(dossier, figures + "PowerPopout").IsActive());
    EXPECT_TRUE(Part(dossier, "Window/Content/Who/Flash").IsActive());
    Panels().Hide(dossier);
    Run(0.5);
    Open();
    EXPECT_FALSE(Part(dossier, figures + "PowerPopout").IsActive()) << "it was told once";
    EXPECT_FALSE(Part(dossier, "Window/Content/Who/Flash").IsActive());

    // His stars end here, and more roses wouldn't help.
    capo->Level = 10;
    // Now both reasons to refuse are there, an empty purse and the end of his levels. The message
    // has to name the star, since money alone wouldn't get him further.
    Give(CurrencyTypes::Capo, 0);
    std::string told;
    EventManager::Listen<TextNotificationData>([&](const TextNotificationData& message)
                                               { told = LocSubstring(message.locId).SubString(); });
    // Level was set behind the page's back, so the page has to be told.
    Panels().GetPanel<PNL_CapoDetails>(dossier).Refresh(capo);
    Press(dossier, figures + "Grow/LevelUp");
    EXPECT_EQ(capo->Level, 10);
    EXPECT_EQ(told, "Higher levels take another star.");
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(DossierTest, APlateTellsHowFarHisLevelsGoAndNothingIsBetterThanTheLast)
{
    // What the level plate and the line about the next star must read for one person; an empty
    // star means that the line is hidden.
    struct Case
    {
        const char* id;
        int rankIndex, level;
        const char *plate, *star;
    };
    const std::string noMore = "It doesn't get any better than this.";
    std::vector<std::shared_ptr<Capo>> all;
    // Each star is worth ten levels: rankIndex 4 ends at 50, and rankIndex 1 ends at 20 with 30
    // promised next. At 50 of 50 nothing is left to gain, while at 41 of 50 there are levels to go
    // and the line stays away.
    const std::vector<Case> cases{{"CapoData_002", 4, 50, "50 / 50", noMore.c_str()},
                                  {"CapoData_003", 4, 41, "41 / 50", ""},
                                  {"CapoData_004", 1, 17, "17 / 20", "Up to level 30, and better skills"}};
    for (const Case& one : cases)
    {
        all.push_back(Capos().GenerateCapoFromId(one.id, true, true));
        all.back()->rankIndex = one.rankIndex;
        all.back()->Level = one.level;
    }
    // The page gets the whole list in the order of the cases, so that Next leads from one case to
    // the following one.
    PNL_CapoDetails::Show(dossier, all.front(), all);
    Run(0.5);
    for (const Case& one : cases)
    {
        SCOPED_TRACE(one.plate);
        const std::string plate = "Window/Content/Who/Level/", star = "Window/Content/Star/What";
        EXPECT_EQ(Text(plate + "Text") + " " + Text(plate + "Most"), one.plate);
        EXPECT_EQ(Part(dossier, star).IsActive() ? Text(star) : "", one.star);
        Press(dossier, "Window/Others/Next");
    }
}

TEST_F(DossierTest, WoundsHealForGoldAndAStarCostsCardsAndTokens)
{
    const std::shared_ptr<Capo> capo = Open();
    EXPECT_FALSE(Part(dossier, figures + "Heal").IsActive());
    auto wound = [&]
    {
        // SetHealth counts in points, so 1 is a bad wound, while 1 from GetCurrentHealthNormalised
        // means fully well. The added hour keeps him from recovering on his own during the test.
        capo->SetHealth(1);
        capo->regenEndTime += TimeSpan::ticksPerHour;
        Run(0.1);
    };
    wound();
    EXPECT_TRUE(Part(dossier, figures + "Heal/Row/Free").IsActiveInTree()) << "for the first time";
    // Without any gold the first healing must still work.
    Give(CurrencyTypes::Hard, 0);
    Press(dossier, figures + "Heal");
    EXPECT_EQ(capo->GetCurrentHealthNormalised(), 1);
    wound();
    EXPECT_FALSE(Part(dossier, figures + "Heal/Row/Free").IsActive());
    EXPECT_EQ(Text(figures + "Heal/Row/Price/Amount"), "10");
    // The reference stays with the same bar, so the colour can be read again after the healing:
    // more red than green at first, then the other way round.
    const auto& bar = Part(dossier, figures + "Health/Filled").Need<Image>();
    EXPECT_GT(bar.color.r, bar.color.g);
    // 12 less one price of 10 leaves 2, and the second click must take nothing more.
    Give(CurrencyTypes::Hard, 12);
    PressTwice(dossier, figures + "Heal");
    EXPECT_EQ(CurrencyService::HardCurrency(), 2);
    EXPECT_EQ(capo->GetCurrentHealthNormalised(), 1);
    EXPECT_GT(bar.color.g, bar.color.r);

    const std::string upgrade = "Window/Content/Upgrade";
    Save().CapoCards[capo->characterDataId] = capo->CurrentUpgradeCardsRequired();
    // One token short: the page for the star opens all the same, but its button can't be pressed.
    Save().characterShards[capo->CardRarity()] = capo->CurrentUpgradeTokensRequired() - 1;
    Press(dossier, "Window/Content/Star/NextStar");
    EXPECT_FALSE(Part(UIPanelIds::CapoRankUp, upgrade).Need<Button>().IsInteractable());
    Panels().Hide(UIPanelIds::CapoRankUp);
    Run(0.5);
    ++Save().characterShards[capo->CardRarity()];
    Press(dossier, "Window/Content/Star/NextStar");
    Run(0.5);
    // The tokens are enough for one star, and two clicks must not make it two or take the count
    // below 0.
    PressTwice(UIPanelIds::CapoRankUp, upgrade);
    Run(1);
    EXPECT_EQ(capo->rankIndex, 1);
    EXPECT_EQ(Save().characterShards[capo->CardRarity()], 0);
    EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::CapoRankUp)) << "three seconds to remember";
    // The page had been up for about 1.1 seconds since the clicks; now it is 3.6, beyond the three
    // it stays.
    Run(2.5);
    EXPECT_FALSE(Panels().PanelIsActive(UIPanelIds::CapoRankUp));
    // With rankIndex 1 he has two stars, so the next one is the third.
    EXPECT_EQ(Text("Window/Content/Star/Title"), "Third star");
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(DossierTest, APrisonerTellsHowLongHeSitsAndCanBeBailedOut)
{
    const std::shared_ptr<Capo> capo = Open();
    const std::int64_t now = Service::Get<TimeService>().TimeUTC().ticks;
    capo->AssignJobType(Capo::JobType::Jail);
    // The term is written by hand so that its length is known: 100 seconds, of which 99 and a half
    // are left after the Run, shown as 1:39. At 600 a minute the full term costs 1000.
    capo->ArrestedStartTime = now;
    capo->ArrestedEndTime = now + 100 * TimeSpan::ticksPerSecond;
    capo->CurrencyPerMinuteAtArrest = 600;
    Give(CurrencyTypes::Soft, 0);
    capo->SetHealth(1);
    Run(0.5);
    EXPECT_EQ(Text(figures + "Healing"), "In jail for 1:39 more");
    EXPECT_FALSE(Part(dossier, figures + "Heal").IsActive());
    EXPECT_FALSE(Part(dossier, figures + "PickUp").IsActive());
    EXPECT_FALSE(Part(dossier, figures + "Bail").IsActive()) << "his cash is for his first business";
    EXPECT_TRUE(Part(dossier, figures + "BailRefusal").IsActive());
    OwnBusiness();
    Run(0.1);
    EXPECT_FALSE(Part(dossier, figures + "BailRefusal").IsActive());
    // The button is there now, but an empty purse doesn't free him.
    Press(dossier, figures + "Bail");
    EXPECT_EQ(capo->Job, Capo::JobType::Jail);
    Panels().HideAll();
    Open();
    // The price falls by 10 a second, so the margin of 40 below allows for four seconds gone since
    // the arrest.
    Give(CurrencyTypes::Soft, 1000);
    Press(dossier, figures + "Bail");
    // Here the bail lets him out at once, unlike on the jail panel, where he still has to be
    // picked up.
    EXPECT_EQ(capo->Job, Capo::JobType::None);
    EXPECT_NEAR(CurrencyService::SoftCurrency(), 0, 40);
    EXPECT_FALSE(Part(dossier, figures + "Bail").IsActive());

    capo->AssignJobType(Capo::JobType::Jail); // his time is over
    Run(0.5);
    EXPECT_EQ(Text(figures + "Healing"), "Free to go");
    Press(dossier, figures + "PickUp");
    EXPECT_EQ(capo->Job, Capo::JobType::None);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(DossierTest, InHospitalNobodyGetsBetterAtAnythingElse)
{
    const std::shared_ptr<Capo> capo = Open();
    Give(CurrencyTypes::Capo, 1e6);
    // Money, cards and tokens are all there, so the hospital alone can be what stops him.
    Save().CapoCards[capo->characterDataId] = capo->CurrentUpgradeCardsRequired();
    Save().characterShards[capo->CardRarity()] = capo->CurrentUpgradeTokensRequired();
    EXPECT_TRUE(capo->CanLevelUp() && capo->CanRankUp());
    capo->Job = Capo::JobType::Hospitalised;
    capo->HospitalisedEndTime = Service::Get<TimeService>().TimeUTC().ticks + TimeSpan::ticksPerHour;
    EXPECT_FALSE(capo->CanLevelUp() || capo->CanRankUp());
    Panels().GetPanel<PNL_CapoDetails>(dossier).Refresh(capo);
    for (const std::string& button : {figures + "Grow/LevelUp", std::string("Window/Content/Star/NextStar")})
    {
        Press(dossier, button);
        EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::CapoHospital)) << button;
        // Must be closed before the next button is tried, or the check would find the panel that
        // the first one opened.
        Panels().Hide(UIPanelIds::CapoHospital);
        Run(0.5);
    }
    // Both taps led to the hospital and cost nothing.
    EXPECT_EQ(capo->Level, 1);
    EXPECT_EQ(capo->rankIndex, 0);
    EXPECT_EQ(CurrencyService::CapoCurrency(), 1e6);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(DossierTest, FromABusinessItIsOneTapToEverybodyElse)
{
    // The page as it is shown from a business has a panel id of its own and a way to the
    // inventory.
    PNL_CapoDetails::Show(UIPanelIds::Shootout_CapoDetails, CapoService::HiredCapos().front());
    Run(0.5);
    Press(UIPanelIds::Shootout_CapoDetails, "Window/Inventory");
    EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::Shootout_Inventory));
}

TEST_F(DossierTest, APlaceIsLockedEmptyOrTaken)
{
    const std::shared_ptr<Capo> capo = Open();
    // Gives the state and the name of a place as one text. If two states were shown at once, it
    // would read like LockedEmpty and match nothing.
    auto look = [&](const std::string& slot)
    {
        std::string seen;
        for (const char* part : {"Locked", "Empty", "Filled"})
            if (Part(dossier, "Window/Content/Carries/" + slot + "/" + part).IsActive())
                seen += part;
        return seen + " " + Text("Window/Content/Carries/" + slot + "/Name");
    };
    EXPECT_EQ(look("Weapon"), "Locked Weapon") << "a mission pays the first one, long before they are sold";
    for (auto [slot, whereFrom] : {std::pair("Weapon", "A mission brings the first one."),
                                   {"Perk", "A mission brings the first one."},
                                   {"Gift", "They come in cases, which are sold from city 8 on."}})
    {
        // Tapping a locked place opens a message that says where such things come from.
        Press(dossier, Format("Window/Content/Carries/{0}", slot));
        EXPECT_EQ(Part(UIPanelIds::Default, "Window/Content/Text").Need<Label>().Text(),
                  Format("You have none yet. {0}", whereFrom));
        Panels().Hide(UIPanelIds::Default);
        Run(0.5);
    }
    // Owning one weapon is enough to unlock the place, even while nobody carries it.
    Service::Get<InventoryService>().AddCards<WeaponData>("The Typewriter", 1);
    Panels().GetPanel<PNL_CapoDetails>(dossier).Refresh(capo);
    EXPECT_EQ(look("Weapon"), "Empty Weapon");
    EXPECT_EQ(look("Gift"), "Locked From city 8");
    // The index counts from 0, so 7 is city 8, the one the label promised.
    Save().CityData.CityIndex = 7;
    Panels().GetPanel<PNL_CapoDetails>(dossier).Refresh(capo);
    EXPECT_EQ(look("Gift"), "Locked Gift") << "he is there, whether he has seen them in the store or not";
    // From this city on, the tap leads to the store instead of to the message.
    Press(dossier, "Window/Content/Carries/Gift");
    Run(0.5);
    EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::Store)) << "where they are sold";
    Panels().Hide(UIPanelIds::Store);
    Run(0.5);
    capo->EquipWeapon(WeaponService::TryGet("The Typewriter").get(), 1, true);
    Panels().GetPanel<PNL_CapoDetails>(dossier).Refresh(capo);
    // The name label follows the state in the text, and just the state matters here.
    EXPECT_TRUE(look("Weapon").starts_with("Filled"));
    EXPECT_EQ(Text("Window/Content/Carries/Weapon/Filled/Name"), "The Typewriter");
}

TEST_F(DossierTest, WhoeverJoinsWaitsUntilNothingElseIsOpen)
{
    EXPECT_TRUE(Save().CapoRevealQueue.empty()) << "those with whom he begins need no introduction";
    Panels().Show(UIPanelIds::CityOverview_CitySelect);
    // Twenty cards bring him into the family, but the city panel is open and his introduction has
    // to wait.
    Service::Get<InventoryService>().AddCards<CharacterData>("CapoData_005", 20);
    // Three seconds are more than the 1.2 that suffice once the panel is closed, so it is the open
    // panel that holds him back.
    Run(3);
    EXPECT_FALSE(Panels().PanelIsActive(UIPanelIds::Mansion_Dossier));
    Panels().Hide(UIPanelIds::CityOverview_CitySelect);
    Run(1.2);
    EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::Mansion_Dossier));
    Press(UIPanelIds::Mansion_Dossier, "Shade"); // long enough
    EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::Mansion_NewCapo));
    // He leaves the queue as soon as his page is up, and since the queue is part of the save he
    // isn't introduced again later.
    EXPECT_TRUE(Save().CapoRevealQueue.empty());
    Run(0.5);
    EXPECT_FALSE(Part(UIPanelIds::Mansion_NewCapo, figures + "Grow").IsActive()) << "who taps to go on trains nobody";
    Press(UIPanelIds::Mansion_NewCapo, figures + "Continue");
    EXPECT_FALSE(Panels().PanelIsActive(UIPanelIds::Mansion_NewCapo));
    Run(5);
    EXPECT_FALSE(Panels().PanelIsActive(UIPanelIds::Mansion_Dossier)) << "once is enough";
}

TEST_F(DossierTest, ARevealEndsHoweverItIsClosed)
{
    for (bool byItsButton : {true, false})
    {
        // The task ends when the page is gone. Whoever awaits it would wait for ever if closing by
        // another way than the button didn't count, and HideAll is such a way.
        Task<> reveal = CapoService::HiredCapos().front()->RevealCapo(false);
        Run(0.5);
        EXPECT_FALSE(reveal.IsDone());
        if (byItsButton)
            Press(UIPanelIds::Mansion_NewCapo, "Window/Close");
        else
            Panels().HideAll();
        Run(0.5);
        EXPECT_TRUE(reveal.IsDone());
    }
}

TEST_F(DossierTest, EverybodyAtTheDoorHasAFirstLookByTheArrowsToo)
{
    const std::shared_ptr<Capo> first = Capos().GenerateCapoFromId("CapoData_005", false, true);
    const std::shared_ptr<Capo> second = Capos().GenerateCapoFromId("CapoData_011", false, true);
    CapoService::UnhiredCapos() = {first, second};
    // The first has been looked at already, so his page opens without the folder. The second
    // hasn't, and his folder must come up although an arrow leads to him.
    first->IsRevealed = true;
    first->OnSelected();
    Run(0.5);
    int selected = 0, next = 0;
    // The listeners start after the first was opened, so they count what the arrows do and nothing
    // before.
    EventManager::Listen<Au_SelectCapo>([&] { ++selected; });
    EventManager::Listen<Au_NextCapo>([&] { ++next; });
    const auto& page = Panels().GetPanel<PNL_NewCapo>(UIPanelIds::Mansion_CapoHired);
    // In the first round Next opens the folder, which is tapped away to reach the page. In the
    // second round he is known, and the page changes at once.
    for (const bool isFirstLook : {true, false})
    {
        Press(UIPanelIds::Mansion_CapoHired, "Window/Others/Next");
        EXPECT_EQ(Panels().PanelIsActive(UIPanelIds::Mansion_Dossier), isFirstLook);
        if (isFirstLook)
        {
            EXPECT_EQ(Part(UIPanelIds::Mansion_Dossier, "File/Inside/Name").Need<Label>().Text(), second->Name());
            Press(UIPanelIds::Mansion_Dossier, "Shade");
            Run(0.5);
        }
        EXPECT_EQ(page.CurrentCapo(), second);
        Press(UIPanelIds::Mansion_CapoHired, "Window/Others/Previous");
        EXPECT_EQ(page.CurrentCapo(), first);
    }
    // Two rounds with Next and Previous make four, and moving by arrow doesn't count as selecting
    // somebody.
    EXPECT_EQ(next, 4);
    EXPECT_EQ(selected, 0);
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(DossierTest, TwoTapsHireOneManForOnePrice)
{
    // One hiring costs 20. 45 would pay for two, so a second charge would show as 5 instead of 25.
    Give(CurrencyTypes::Hard, 45);
    const std::shared_ptr<Capo> capo = Capos().GenerateCapoFromId("CapoData_005", false, true);
    CapoService::UnhiredCapos() = {capo};
    capo->IsRevealed = true;
    capo->OnSelected();
    Run(0.5);
    // A listener that throws while the gold is being paid must not stop the hiring halfway. It
    // leaves one error in the log, the one counted at the end.
    EventManager::Listen<HardCurrencyEvent>([] { throw std::runtime_error("Whoever notes it has no pencil"); });
    Part(UIPanelIds::Mansion_CapoHired, figures + "Hire").Need<Button>().Click();
    Part(UIPanelIds::Mansion_CapoHired, figures + "Hire").Need<Button>().Click();
    Run(0.5);
    EXPECT_EQ(CurrencyService::HardCurrency(), 25);
    // The one he began with and the new one.
    EXPECT_EQ(CapoService::NumHiredCapos(), 2);
    EXPECT_EQ(Panels().GetPanel<PNL_CapoDetails>(UIPanelIds::Mansion_NewCapo).CurrentCapo(), capo);
    EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::Mansion_NewCapo));

    const std::shared_ptr<Capo> late = Capos().GenerateCapoFromId("CapoData_011", false, true);
    CapoService::UnhiredCapos() = {late};
    // He leaves while his page is open: it is still there after half a second, and three seconds
    // later both the page and the guest are gone.
    late->LeavingTime = Service::Get<TimeService>().TimeUTC().ticks + 2 * TimeSpan::ticksPerSecond;
    PNL_NewCapo::Show(late);
    Run(0.5);
    EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::Mansion_CapoHired));
    Run(3);
    EXPECT_FALSE(Panels().PanelIsActive(UIPanelIds::Mansion_CapoHired)) << "he has given up";
    EXPECT_TRUE(CapoService::UnhiredCapos().empty());

    const std::shared_ptr<Capo> known = Capos().GenerateCapoFromId("CapoData_011", false, true);
    CapoService::UnhiredCapos() = {known};
    PNL_NewCapo::Show(known);
    Run(0.5);
    EXPECT_TRUE(Panels().PanelIsActive(UIPanelIds::Mansion_CapoHired));
    // The cards bring him in while the player is still looking at his price, so the page has to
    // close before anybody can pay.
    Service::Get<InventoryService>().AddCards<CharacterData>("CapoData_011", 100);
    Run(0.5);
    EXPECT_TRUE(known->IsHired());
    EXPECT_FALSE(Panels().PanelIsActive(UIPanelIds::Mansion_CapoHired)) << "nobody pays for him any more";
    EXPECT_EQ(log.Count(Severity::Error), 1);
}
