/*
 * Drives the capo picker as a player would, by tapping cards and the confirm button in a running
 * game, and checks what it shows and what it answers. The fixture enters the city, buys the first
 * building and empties the list of hired capos, so a test hires its own people before it opens the
 * panel. Open hands over a callback that writes to the answer, and Confirm makes it run. The panel
 * needs game time after each step, so the helpers let the game run on before anything is read.
 */
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/city/picker/pnl_capo_select.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "tests/program/game_test.h"

// The player says who works at his first business.
class CapoSelectTest : public GameTest
{
protected:
    CapoSelectTest()
    {
        RunUntil([&] { return IsInCity(); });
        Service::Get<CityOverviewService>().PurchaseBuilding(Cafe());
        // The tests count cards and compare their order, so nobody but the capos they hire may be
        // there.
        CapoService::HiredCapos().clear();
    }

    static CityBuilding_Block& Cafe() { return *CityOverviewService::CityScene()->PurchasableBuildings().front(); }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static PNL_CapoSelect& Picker() { return dynamic_cast<PNL_CapoSelect&>(Panels().GetPanel(UIPanelIds::CapoSelect)); }
    static SceneObject& Part(std::string_view path) { return *Picker().GetObject().FindChild(path); }
    // Reads chosen people and places as one text, such as "1/4".
    static std::string Count() { return Part("Window/Content/Foot/Chosen/Count").Need<Label>().Text(); }

    static std::shared_ptr<Capo> Hire(const char* character, int level = 1)
    {
        auto& service = Service::Get<CapoService>();
        std::shared_ptr<Capo> capo = service.MakeCapo(Rarity::Common, level, character);
        service.HireCapo(capo);
        return capo;
    }
    static std::shared_ptr<Capo> HireEnforcer(int level = 1) { return Hire("CapoData_001", level); }

    void Open()
    {
        Panels().ShowCapoSelect(Ref<CityBuilding_Purchasable>(&Cafe()), CityBuilding_Block::AssignableCapos,
                                PNL_CapoSelect::OnConfirmed([&](const auto& capos) { answer = capos; }));
        Run(0.5);
    }
    // Looks through the whole panel and not through CapoElements, because a capo of the wrong
    // class has a card that isn't in that list. Cards are matched by the capo object itself, since
    // several capos can come from the same character.
    UI_CapoSelectElement& Card(const std::shared_ptr<Capo>& capo)
    {
        for (auto* element : Picker().GetObject().FindAll<UI_CapoSelectElement>())
            if (element->CapoData() == capo)
                return *element;
        throw Error("He isn't shown");
    }
    void Tap(const std::shared_ptr<Capo>& capo)
    {
        Pointer::Tap(Card(capo).GetObject());
        Run(0.3);
    }
    void Confirm()
    {
        Pointer::Tap(Part("Window/Content/Foot/Confirm"));
        Run(0.5);
    }

    // Has no value until the first confirmation. An empty list is an answer too: nobody was
    // chosen.
    std::optional<PNL_CapoSelect::CapoList> answer;
};

TEST_F(CapoSelectTest, WhoIsFreeComesFirst)
{
    // The levels run against the expected order: by level alone the two of level 9 would come
    // first. Being free counts before level, so 5 and 1 stand ahead of 8 and 9, and the one in
    // jail is last.
    auto here = HireEnforcer(8);
    here->AssignPatrolBuilding(Cafe().InstanceGUID());
    auto elsewhere = HireEnforcer(9);
    elsewhere->AssignPatrolBuilding(CityOverviewService::CityScene()->PurchasableBuildings().at(1)->InstanceGUID());
    auto jailed = HireEnforcer(9);
    jailed->Job = Capo::JobType::Jail;
    auto weak = HireEnforcer(1);
    auto strong = HireEnforcer(5);
    Open();
    PNL_CapoSelect::CapoList shown;
    for (const auto& element : Picker().CapoElements())
        shown.push_back(element->CapoData());
    EXPECT_EQ(shown, (PNL_CapoSelect::CapoList{strong, weak, here, elsewhere, jailed}));

    SceneObject& bars = *Card(jailed).GetObject().FindChild("Portrait/Jail");
    EXPECT_TRUE(bars.IsActive());
    // The panel stays open meanwhile, so the card has to follow the change by itself.
    Service::Get<CapoService>().PickUp(jailed);
    EXPECT_FALSE(bars.IsActive());
    EXPECT_EQ(Card(jailed).GetState(), UI_CapoSelectElement::State::Empty);
}

TEST_F(CapoSelectTest, TheBestEarnerComesFirstAndTheWrongClassCantBeChosen)
{
    ASSERT_EQ(Cafe().Metadata().TargetStats, Capo::Stats::Enforcer);
    auto weak = HireEnforcer(1);
    // At level 30 he would lead the list if his class didn't matter. He is left out of it, and
    // tapping his card leaves the count at 0/4.
    auto hustler = Hire("CapoData_003", 30);
    auto strong = HireEnforcer(9);
    Open();
    ASSERT_EQ(Picker().CapoElements().size(), 2u);
    EXPECT_EQ(Picker().CapoElements()[0]->CapoData(), strong);
    EXPECT_EQ(Picker().CapoElements()[1]->CapoData(), weak);
    Tap(hustler);
    EXPECT_EQ(Count(), "0/4");
    Tap(strong);
    EXPECT_EQ(Count(), "1/4");
    Confirm();
    EXPECT_EQ(answer, PNL_CapoSelect::CapoList{strong});
    EXPECT_FALSE(Picker().IsOpen());
}

TEST_F(CapoSelectTest, NobodyElseFitsInOnceAllPlacesAreTaken)
{
    // One more than the four places, so the last tap must change nothing.
    for (int i = 0; i < 5; ++i)
        HireEnforcer();
    Open();
    const std::vector<Ref<UI_CapoSelectElement>> cards = Picker().CapoElements();
    for (const auto& card : cards)
        Tap(card->CapoData());
    EXPECT_EQ(Count(), "4/4");
    // Calls the handler directly, so the limit has to hold there as well and not just in the
    // button.
    cards[4]->UI_CapoOnClicked(); // past his button
    EXPECT_FALSE(cards[4]->IsSelected());
    // Tapping a chosen card takes him out again: the count goes from 4 to 3, and the fifth capo
    // brings it back to 4.
    Tap(cards[0]->CapoData());
    Tap(cards[4]->CapoData());
    EXPECT_EQ(Count(), "4/4");
    EXPECT_TRUE(cards[4]->IsSelected());
}

TEST_F(CapoSelectTest, WhoWorksElsewhereComesOnlyWhenThePlayerInsists)
{
    auto busy = HireEnforcer();
    busy->AssignPatrolBuilding(CityOverviewService::CityScene()->PurchasableBuildings().at(1)->InstanceGUID());
    Open();
    EXPECT_EQ(Card(busy).GetState(), UI_CapoSelectElement::State::Unavailable);
    // Works only while nobody is chosen, as it expects 0/4 between the tap and the reply to the
    // question.
    auto ask = [&](const char* button)
    {
        Tap(busy);
        Run(0.5);
        EXPECT_EQ(Count(), "0/4") << "it is asked first";
        SceneObject& popup = Panels().GetPanel(UIPanelIds::YesNo).GetObject();
        popup.FindChild("Window/Content/Buttons")->FindChild(button)->Need<Button>().Click();
        Run(0.5);
    };
    ask("No");
    EXPECT_EQ(Count(), "0/4");
    ask("Yes");
    EXPECT_EQ(Count(), "1/4");
    // Taking him out again needs no question, and his card returns to the state it had before.
    Tap(busy);
    EXPECT_EQ(Card(busy).GetState(), UI_CapoSelectElement::State::Unavailable) << "back to his work";
}

// He opens a case in the store above it.
TEST_F(CapoSelectTest, WhoeverJoinsMeanwhileStandsThereAndTheChosenOnesStayChosen)
{
    // Hires somebody while the store covers the picker. His card has to be there once the store is
    // hidden, without the picker being opened anew.
    auto joinMeanwhile = [&](int level)
    {
        Panels().Show(UIPanelIds::Store);
        Run(0.5);
        const auto capo = HireEnforcer(level);
        Panels().Hide(UIPanelIds::Store);
        Run(0.5);
        return capo;
    };
    Open();
    EXPECT_TRUE(Picker().CapoElements().empty());
    const auto first = joinMeanwhile(2);
    Tap(first);
    const auto here = joinMeanwhile(3);
    EXPECT_EQ(Count(), "1/4");
    Tap(here);
    Confirm();
    // Both now work here, so the picker opens with the two already chosen. Tapping one of them
    // leaves 1/4, and the newcomer mustn't bring him back although he is still assigned to this
    // building.
    for (const auto& capo : *answer)
        capo->AssignPatrolBuilding(Cafe().InstanceGUID());
    Open();
    Tap(here); // he is sent away,
    joinMeanwhile(9);
    EXPECT_EQ(Count(), "1/4");
    Confirm();
    EXPECT_EQ(answer, PNL_CapoSelect::CapoList{first}) << "and isn't back";
}

TEST_F(CapoSelectTest, ACardThatIsUsedAgainShowsWhereTheNextOneIs)
{
    auto capo = HireEnforcer();
    // The stay in hospital must not run out while the test goes on.
    capo->HospitalisedEndTime = std::numeric_limits<std::int64_t>::max();
    // The free state comes last, so that the marks of the earlier rounds have to be gone from the
    // card.
    for (auto [job, state] : {std::pair(Capo::JobType::Jail, UI_CapoSelectElement::State::Arrested),
                              std::pair(Capo::JobType::Hospitalised, UI_CapoSelectElement::State::Hospitalised),
                              std::pair(Capo::JobType::Mission, UI_CapoSelectElement::State::Unavailable),
                              std::pair(Capo::JobType::None, UI_CapoSelectElement::State::Empty)})
    {
        capo->Job = job;
        Open();
        EXPECT_EQ(Card(capo).GetState(), state);
        Confirm();
        EXPECT_EQ(answer, PNL_CapoSelect::CapoList()) << "nobody was chosen";
    }
    EXPECT_EQ(log.Errors(), "");
}

// For a place in a fight there is one answer, and who works doesn't count: he is shown as free, with a warning.
TEST_F(CapoSelectTest, AFightWantsOneWhoHasNothingElseToDo)
{
    auto rivals = std::ranges::find_if(CityOverviewService::CityScene()->PurchasableBuildings(),
                                       [](const auto& building) { return building->IsRivalOwned(); });
    const Ref<CityBuilding_Purchasable> block(&**rivals);
    const Capo::Stats wanted = block->Metadata().TargetStats;
    std::vector<std::shared_ptr<Capo>> fighters;
    // Takes the first three player characters whose class the building wants; at() below throws if
    // there are fewer.
    for (const CharacterRef& character :
         Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player))
        if (character->unitClass == wanted && fighters.size() < 3)
            fighters.push_back(Hire(character->id.c_str()));
    const auto& [free, busy, jailed] = std::tie(fighters.at(0), fighters.at(1), fighters.at(2));
    busy->AssignPatrolBuilding(Cafe().InstanceGUID());
    jailed->Job = Capo::JobType::Jail;

    int answers = 0;
    std::shared_ptr<Capo> chosen;
    // Opens the picker for one place, taps the given capo, or nobody for null, and returns what
    // the callback received.
    auto choose = [&](const std::shared_ptr<Capo>& capo)
    {
        auto take = [&](const std::shared_ptr<Capo>& one)
        {
            chosen = one;
            ++answers;
        };
        Panels().ShowCapoSelect(block, PNL_CapoSelect::OnOneConfirmed(take));
        Run(0.5);
        EXPECT_EQ(Card(busy).GetState(), UI_CapoSelectElement::State::Empty);
        EXPECT_EQ(Card(jailed).GetState(), UI_CapoSelectElement::State::Arrested);
        if (capo)
            Tap(capo);
        EXPECT_EQ(Count(), capo ? "1/1" : "0/1");
        EXPECT_EQ(Part("Window/Content/Foot/Warning").IsActive(), capo == busy);
        Confirm();
        return chosen;
    };
    EXPECT_EQ(choose(free), free);
    // He can be tapped and counts as 1/1, yet the answer is null. It also replaces the capo left
    // in chosen by the round before, which shows that the callback ran.
    EXPECT_EQ(choose(busy), nullptr);
    EXPECT_EQ(choose(nullptr), nullptr);
    // The third round leaves chosen at null as it was, so only this count proves that confirming
    // with nobody chosen is answered too.
    EXPECT_EQ(answers, 3);
    EXPECT_EQ(busy->AssignedBuildingGUID, Cafe().InstanceGUID()) << "he goes on working";
    // A callback that holds no function is refused when it is set, not when the player confirms.
    EXPECT_THROW(Picker().SetOnConfirmedCallback(block, PNL_CapoSelect::OnOneConfirmed()), InvalidOperationError);
}
