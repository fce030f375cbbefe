#include "game/city/city_stand_ins.h"

#include "engine/core/random.h"
#include "game/capos/capo_service.h"
#include "game/city/city_overview_scene.h"
#include "game/city/city_overview_service.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/inventory/inventory_service.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

void CityStandIns::OnBusinessGained(const CityBuilding_Purchasable& building)
{
    if (building.Metadata().Type == BuildingType::Garage)
        SaveGameService::SaveData().collectedCars.push_back(std::make_shared<CarData>());
    for (const std::shared_ptr<Capo>& capo : CapoService::HiredCapos())
        if (capo->Job == Capo::JobType::Patrol)
            ++capo->Level;
    auto& capos = Service::Get<CapoService>();
    const int owned = CapoService::NumHiredCapos();
    capos.HireCapo(capos.MakeCapo(owned < 6 ? Rarity::Common : owned < 13 ? Rarity::Rare : Rarity::Epic));
}

void CityStandIns::OnCityCompleted(const CitySettings& city)
{
    for (const CityRewardCard& card : city.CityReward)
        if (!card.capoId.empty())
            Service::Get<InventoryService>().AddCards<CharacterData>(card.capoId, card.count);
}

// Fights

DESCRIBE(PNL_PreShootout)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.City");
    c.Field("buildingNameText", &PNL_PreShootout::buildingNameText);
    c.Operation("UI_Win", &PNL_PreShootout::UI_Win);
    c.Operation("UI_Lose", &PNL_PreShootout::UI_Lose);
    c.Operation("UI_Close", &PNL_PreShootout::UI_Close);
}

void PNL_PreShootout::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    CityOverviewScene* scene = CityOverviewService::CityScene();
    if (scene && scene->SelectedBuilding())
        buildingNameText->Set(scene->SelectedBuilding()->Metadata().NameLocId);
}

void PNL_PreShootout::UI_Close()
{
    Service::Get<CityOverviewService>().ClearCameraFocus();
}

void PNL_PreShootout::End(bool won)
{
    CityOverviewScene* scene = CityOverviewService::CityScene();
    Ref<CityBuilding_Block> block = scene ? scene->SelectedBuilding() : nullptr;
    if (!block)
        return;
    scene->ClearSelection();
    if (won)
    {
        Service::Get<CurrencyService>().AddCurrencyQuick(CurrencyTypes::Capo, block->Metadata().ShootoutRoseReward);
        CityStandIns::OnBusinessGained(*block);
    }
    block->ApplyShootoutResults(won);
    if (won && !scene->GetNextBuilding() && !Service::Get<CityOverviewService>().IsOnFinalCity())
        GetPanelService().Show(UIPanelIds::CityOverview_NextArea);
}

// The way on

DESCRIBE(NextAreaButton)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    c.Field("button", &NextAreaButton::button);
    c.Operation("UI_ShowNextArea", &NextAreaButton::UI_ShowNextArea);
}

void NextAreaButton::OnUpdate()
{
    CityOverviewScene* scene = CityOverviewService::CityScene();
    button->SetActive(scene && !scene->PurchasableBuildings().empty() && !scene->GetNextBuilding() &&
                      !Service::Get<CityOverviewService>().IsOnFinalCity());
}

void NextAreaButton::UI_ShowNextArea()
{
    Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::CityOverview_NextArea);
}
