/*
 * Checks that open windows follow a change of language at once. For each window the test reads its
 * labels in English, switches to Japanese while it is open, reads again, then closes and reopens
 * it and expects the same words. It starts from the city, because some windows need a building or
 * a hired capo to show.
 */
#include "engine/scene/settings_assets.h"
#include "engine/ui/label.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/family/panels/pnl_capo_details.h"
#include "game/family/panels/pnl_popup_items_select.h"
#include "game/family/people/capo_service.h"
#include "game/mansion/mansion_service.h"
#include "game/mansion/panels/pnl_mansion_room_currency.h"
#include "game/ui/texts/loc_manager.h"
#include "tests/program/game_test.h"

class LanguagesTest : public GameTest
{
protected:
    LanguagesTest()
    {
        RunUntil([&] { return IsInCity(); });
    }
    // The language is set statically and would outlast this game, so it is put back even when a
    // test stops halfway.
    ~LanguagesTest() override { LocManager::SetLanguage(LocLanguages::English); }

    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }

    // All that is read there, without its numbers: clocks go on.
    static std::vector<std::string> WordsIn(PanelID panel)
    {
        std::vector<std::string> words;
        // Labels that are hidden don't count. Each text carries the path of its label, so equal
        // words in two places stay distinct, and a word that moves is noticed.
        for (const Label* label : Panels().GetPanel(panel).GetObject().FindAll<Label>())
            if (label->GetObject().IsActiveInTree())
            {
                std::string text = label->Text();
                // "1.5 min" becomes " min". The cast matters for Japanese: its bytes may be
                // negative as char, which isdigit must not be given.
                std::erase_if(text, [](char c) { return std::isdigit((unsigned char)c) || c == '.'; });
                words.push_back(label->GetObject().Path() + ": " + text);
            }
        return words;
    }
};

TEST_F(LanguagesTest, OpenWindowsReadAsIfTheyHadBeenOpenedInTheNewOne)
{
    CityOverviewScene& city = *CityOverviewService::CityScene();
    const std::shared_ptr<Capo> capo = CapoService::HiredCapos().front();
    // Each window with the way to open it; an empty function means that Show with the id is
    // enough. The others need a subject first, such as a building, a capo or a room.
    const std::pair<PanelID, std::function<void()>> windows[] = {
        {UIPanelIds::CityOverview_BuildingSelect, [&] { city.SelectBuilding(*city.PurchasableBuildings().front()); }},
        {UIPanelIds::Mansion_CapoDetails, [&] { PNL_CapoDetails::Show(UIPanelIds::Mansion_CapoDetails, capo); }},
        {UIPanelIds::ItemSelectWithUpgrade, [&] { PNL_Popup_ItemsSelect::Show(capo, CardRewardType::Weapon); }},
        {UIPanelIds::Mansion_RoomCurrency,
         []
         {
             auto& panel = dynamic_cast<PNL_MansionRoomCurrency&>(Panels().Show(UIPanelIds::Mansion_RoomCurrency));
             panel.Refresh(*Service::Get<MansionService>().FindRoomById(MansionRoomType::Garden));
         }},
        {UIPanelIds::Inventory, {}},
        {UIPanelIds::Mansion_OperationsList, {}},
        {UIPanelIds::CityOverview_CitySelect, {}},
        {UIPanelIds::LoginRewards, {}},
        {UIPanelIds::Store, {}},
        {UIPanelIds::WatchAd_BoostCityIncome, {}},
    };
    for (const auto& [id, open] : windows)
    {
        auto show = [&]
        {
            if (open)
                open();
            else
                Panels().Show(id);
            Run(0.5);
        };
        auto hide = [&]
        {
            // A window that hangs on a selection in the city goes with that selection; only if
            // there was none to clear is the panel hidden by its id.
            if (!city.ClearSelection())
                Panels().Hide(id);
            Run(0.5);
        };
        show();
        const std::vector<std::string> inEnglish = WordsIn(id);
        LocManager::SetLanguage(LocLanguages::Japanese);
        // Read without a frame in between, so the labels must have changed within SetLanguage
        // itself. The comparison with English keeps a window that ignores the change from passing.
        const std::vector<std::string> followed = WordsIn(id);
        EXPECT_NE(followed, inEnglish) << ToText(id);
        hide();
        show();
        EXPECT_EQ(followed, WordsIn(id)) << ToText(id);
        hide();
        LocManager::SetLanguage(LocLanguages::English);
    }
}
