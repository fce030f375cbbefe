/*
 * Tests the widget that shows a weapon, a piece of gear or a person as a card: its frame, texts,
 * covers, badges, selection and animations. The fixture waits for the city, puts one card on a
 * canvas and offers helpers that read the card's parts by path. Refreshing goes on after the call
 * returns, so a test runs the game for a moment before it looks. Many tests fill the same card
 * several times, to catch what is left of its earlier content.
 */
#include "engine/scene/animator.h"
#include "engine/scene/templates.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/people/capo_service.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"
#include "tests/program/game_test.h"

class ItemCardTest : public GameTest
{
protected:
    ItemCardTest()
    {
        RunUntil([&] { return IsInCity(); });
        canvas = &World::Current().NewObject("cards");
        canvas->Add<Canvas>();
        card = &NewCard();
    }

    UI_InventoryItem& NewCard() { return Instantiate("widgets/item_card", canvas).Need<UI_InventoryItem>(); }
    // The result of the search is dereferenced unchecked, so the path has to exist in the widget.
    // Parts that are switched off are found too.
    SceneObject& Part(std::string_view path) { return *card->GetObject().FindChild(path); }
    // A dash stands for a part that is switched off, so an old text hidden under it doesn't count
    // as shown.
    std::string Text(std::string_view path) { return Part(path).IsActive() ? Part(path).Need<Label>().Text() : "-"; }
    std::string Frame() { return card->GetObject().Need<Image>().PictureName(); }

    void Show(const UI_InventoryItem::InventoryItemRefreshDetails& details)
    {
        // Forget lets go of the running refresh, and the short run gives it time to finish.
        card->Refresh(details).Forget();
        Run(0.1);
    }
    void Show(const std::shared_ptr<Capo>& capo)
    {
        card->Refresh(capo).Forget();
        Run(0.1);
    }
    static std::shared_ptr<Capo> Make(Rarity rarity, int level)
    {
        return Service::Get<CapoService>().MakeCapo(rarity, level);
    }

    SceneObject* canvas;
    UI_InventoryItem* card;
};

TEST_F(ItemCardTest, ACardThatIsUsedAgainKeepsNothingOfWhatItShowedBefore)
{
    const auto gun = WeaponService::AllByRarity()[Rarity::Epic].front();
    Show({.cardDetails = gun, .collectableOwned = 4, .collectableCost = 8, .isOwned = false});
    EXPECT_EQ(Frame(), "card_common") << "what he lacks looks plain";
    EXPECT_TRUE(Part("Collected").IsActive());
    Show({.cardDetails = gun, .level = 3, .quantity = 3});
    EXPECT_EQ(Frame(), "card_epic");
    EXPECT_EQ(Text("Count"), "3 / 10");
    EXPECT_FALSE(Part("Collected").IsActive());

    std::shared_ptr<Capo> hurt = Make(Rarity::Rare, 5);
    hurt->Job = Capo::JobType::Jail;
    Show(hurt);
    EXPECT_EQ(Frame(), "card_rare");
    EXPECT_EQ(Text("Count"), "-") << "nobody counts cards of somebody who is there";
    EXPECT_TRUE(Part("Portrait/Jail").IsActive());
    Show({.cardDetails = gun});
    EXPECT_FALSE(Part("Portrait/Jail").IsActive());
    EXPECT_FALSE(Part("Stars").IsActive());
    EXPECT_FALSE(Part("Level").IsActive()) << "without a level";
    // The card shows the gun by now. If it still followed the capo, his injury would put a cover
    // over a weapon.
    hurt->SetDebugHealth(1);
    hurt->UpdateStatus();
    EXPECT_EQ(Part("Portrait/Injured").Need<CanvasGroup>().alpha, 0) << "it doesn't listen to him any more";
}

TEST_F(ItemCardTest, AFaceIsShownAsItWasChanged)
{
    std::shared_ptr<Capo> capo = Make(Rarity::Rare, 5);
    capo->Job = Capo::JobType::Jail;
    capo->SetDebugHealth(1);
    CardFace face = CardFace::Of(capo);
    face.SetAvailability(true, true);
    face.isSelected = true;
    face.isNew = true;
    auto seen = [&](const CardFace& shown)
    {
        card->Show(shown).Forget();
        Run(0.1);
        std::string parts;
        // Covers are shown through the alpha of their group, while the parts in the next loop are
        // switched on and off, so the two are read differently.
        for (const char* cover : {"Injured", "Busy", "TooLow"})
            parts +=
                Part(std::string("Portrait/") + cover).Need<CanvasGroup>().alpha > 0 ? std::string(cover) + " " : "";
        for (const char* part : {"Portrait/Jail", "Selection", "New", "Health", "Stars"})
            parts += Part(part).IsActive() ? std::string(part) + " " : "";
        return parts;
    };
    EXPECT_EQ(seen(face), "Injured Busy Portrait/Jail Selection New Health Stars ");
    EXPECT_EQ(seen({}), "") << "not even the selection that it was told of";
    // A selection that came with a face goes with it, but one made by a tap outlasts the next
    // Show.
    card->UI_ItemClicked();
    EXPECT_EQ(seen({}), "Selection ") << "that was his own tap";
}

TEST_F(ItemCardTest, ACardThatNobodyFillsLooksAsDesigned)
{
    // The frame is given at creation and no Refresh follows. Switching the object off and on must
    // not make the card replace that picture with one of its own.
    SceneObject& designed = Instantiate("widgets/item_card", {{"frame", "card_epic"}}, canvas);
    designed.SetActive(false);
    designed.SetActive(true);
    Run(0.1);
    EXPECT_EQ(designed.Need<Image>().PictureName(), "card_epic");
}

TEST_F(ItemCardTest, TheLatestRequestIsWhatIsSeen)
{
    std::shared_ptr<Capo> first = Make(Rarity::Common, 2);
    std::shared_ptr<Capo> second = Make(Rarity::Legendary, 7);
    // Both requests start before the game runs, the first with his data and the second with the
    // person. Rarity and level differ, so anything the first one wrote late would be seen.
    card->Refresh(first->GetCharacterData()).Forget();
    card->Refresh(second).Forget();
    Run(0.2);
    EXPECT_EQ(Text("Name"), second->Name());
    EXPECT_EQ(Text("Level/Text"), "7");
    EXPECT_EQ(Part("Portrait").Need<Image>().PictureName(), second->IconAddress());
    EXPECT_EQ(Frame(), "card_legendary");
}

TEST_F(ItemCardTest, OneCardIsChosenAtATime)
{
    UI_InventoryItem& other = NewCard();
    int taps = 0;
    card->SetCallbacks([&] { ++taps; }, {});
    card->UI_ItemClicked();
    card->UI_ItemClicked();
    EXPECT_EQ(taps, 2);
    EXPECT_TRUE(Part("Selection").IsActive());
    other.UI_ItemClicked();
    EXPECT_FALSE(Part("Selection").IsActive());

    int chosen = -1;
    // Takes the place of the callback set before: the tap hands over index 3, and taps stays at 2.
    card->SetSelectionCallback([&](int index) { chosen = index; }, 3);
    card->UI_ItemClicked();
    EXPECT_EQ(chosen, 3);
    EXPECT_EQ(taps, 2) << "the last callback that was set counts";

    const std::shared_ptr<Capo> member = Make(Rarity::Common, 1);
    // With a predicate, its answer decides and not the taps: true keeps the selection while the
    // other card is tapped, false keeps it off even when this one is.
    card->Refresh(member, [](const Capo&) { return true; }).Forget();
    other.UI_ItemClicked();
    EXPECT_TRUE(Part("Selection").IsActive()) << "his list says so, and no tap elsewhere";
    card->Refresh(member, [](const Capo&) { return false; }).Forget();
    card->UI_ItemClicked();
    EXPECT_FALSE(Part("Selection").IsActive()) << "the team is full";
}

TEST_F(ItemCardTest, AChosenCardLiftsAndOneGivenUpLiesFlat)
{
    bool isChosen = false;
    // isChosen begins false, so three taps make it true, false and true, which gives the sizes
    // 1.04, 1.0 and 1.04.
    card->SetCallbacks([&] { card->ToggleSelectedOverlay(isChosen = !isChosen); }, {});
    auto& button = card->GetObject().Need<Button>();
    for (const float size : {1.04f, 1.0f, 1.04f})
    {
        button.OnPress({});
        Run(0.1);
        button.OnRelease({});
        button.OnClick({});
        Run(0.6);
        EXPECT_FLOAT_EQ(card->GetObject().Local().scale.x, size);
    }
}

TEST_F(ItemCardTest, CollectedCardsRunUpAndStopWhereTheyAre)
{
    const UI_InventoryItem::InventoryItemRefreshDetails gear{
        .cardDetails = GearService::All().front(), .collectableOwned = 12, .collectableCost = 20, .isOwned = false};
    Show(gear);
    card->PlayFill(13);
    Run(0.05);
    EXPECT_EQ(Text("Collected/Owned"), "12") << "more than he has";
    // Counts up to the 12 he owns: still below 9 after 0.25 seconds, done after 0.65. The bar then
    // stands at 12 / 20 = 0.6.
    card->PlayFill(10);
    Run(0.25);
    EXPECT_LT(std::stoi(Text("Collected/Owned")), 9);
    Run(0.4);
    EXPECT_EQ(Text("Collected/Owned"), "12");
    EXPECT_FLOAT_EQ(Part("Collected/Filled").Need<Image>().Fill(), 0.6f);
    card->PlayFill(10);
    Run(0.1);
    // The text is read 0.2 seconds into the run, counting the 0.1 inside Show. A run still going
    // would be below 9 then, as seen above.
    Show(gear);
    EXPECT_EQ(Text("Collected/Owned"), "12") << "another refresh ends the run";
}

TEST_F(ItemCardTest, PeopleHaveThreeBadgesAtMost)
{
    std::shared_ptr<Capo> capo = Make(Rarity::Epic, 5);
    const auto badges = [&]
    {
        Show(capo);
        std::string seen;
        for (const char* badge : {"Level", "Class", "LevelUp", "RankUp", "Working", "Meeting"})
            seen += Part(badge).IsActive() ? std::string(badge) + " " : "";
        return seen;
    };
    UserCoreData& save = SaveGameService::SaveData();
    save.Currency[CurrencyTypes::Capo] = 1e9;
    EXPECT_EQ(badges(), "Level Class ") << "nearly everybody could get a level";
    capo->AssignedBuildingGUID = 1;
    capo->assignedMansionRoom = Capo::AssignedMansionRoom{};
    EXPECT_EQ(badges(), "Level Class Working ");
    // With the cards and the tokens for his next star both at the needed amount, RankUp takes the
    // third place and Working gives way.
    save.CapoCards[capo->characterDataId] = capo->CurrentUpgradeCardsRequired();
    save.characterShards[capo->CardRarity()] = capo->CurrentUpgradeTokensRequired();
    EXPECT_EQ(badges(), "Level Class RankUp ");

    // As something that may be collected, he has cards for his next star.
    save.CapoCards[capo->characterDataId] = 2;
    // Passed as card details, he goes through the other Show, and the count appears that is hidden
    // when he is shown as a person.
    Show({.cardDetails = capo, .level = 5});
    EXPECT_EQ(Text("Count"), "2 / " + ToText(capo->CurrentUpgradeCardsRequired()));
}
