#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "game/capos/capo_service.h"
#include "game/capos/picker/pnl_capo_select.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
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
        CapoService::HiredCapos().clear();
    }

    static CityBuilding_Block& Cafe() { return *CityOverviewService::CityScene()->PurchasableBuildings().front(); }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static PNL_CapoSelect& Picker() { return dynamic_cast<PNL_CapoSelect&>(Panels().GetPanel(UIPanelIds::CapoSelect)); }
    static SceneObject& Part(std::string_view path) { return *Picker().GetObject().FindChild(path); }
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

    std::optional<PNL_CapoSelect::CapoList> answer;
};

TEST_F(CapoSelectTest, TheBestEarnerComesFirstAndTheWrongClassCantBeChosen)
{
    ASSERT_EQ(Cafe().Metadata().TargetStats, Capo::Stats::Enforcer);
    auto weak = HireEnforcer(1);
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
    for (int i = 0; i < 5; ++i)
        HireEnforcer();
    Open();
    const std::vector<Ref<UI_CapoSelectElement>> cards = Picker().CapoElements();
    for (const auto& card : cards)
        Tap(card->CapoData());
    EXPECT_EQ(Count(), "4/4");
    cards[4]->UI_CapoOnClicked(); // past his button
    EXPECT_FALSE(cards[4]->IsSelected());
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
    Tap(busy);
    EXPECT_EQ(Card(busy).GetState(), UI_CapoSelectElement::State::Unavailable) << "back to his work";
}

TEST_F(CapoSelectTest, ACardThatIsUsedAgainShowsWhereTheNextOneIs)
{
    auto capo = HireEnforcer();
    capo->HospitalisedEndTime = std::numeric_limits<std::int64_t>::max();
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
    EXPECT_EQ(log.Count(Severity::Error), 0);
}
