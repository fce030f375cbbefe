/*
 * Marks a car that carries a traffic offer and opens the panel where its reward is claimed, for an
 * ad or doubled for hard currency. Show creates the marker, which follows the car and destroys
 * itself when the car or the offer is done. Marker and panel share one TrafficOffer; the panel
 * lets go of its share when it hides.
 */
#include "game/city/panels/pnl_watch_ad_rewarded_traffic.h"

#include "engine/core/value_types.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/ads/ad_service.h"
#include "game/ads/btn_watch_ad.h"
#include "game/city/roads/city_car.h"
#include "game/city/roads/traffic_offer.h"
#include "game/framework/services/service.h"
#include "game/state/price_label.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/widgets/world_space_to_screen_space.h"

// Over the car

DESCRIBE(UI_RewardedTrafficCar)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(content, picture, activeShaderAnims);
    c.Operation("UI_ShowOffer", &UI_RewardedTrafficCar::UI_ShowOffer);
}

void UI_RewardedTrafficCar::Show(CityCar& car, std::shared_ptr<TrafficOffer> offer)
{
    SceneObject& marker = Instantiate("city/golden_car_marker", World::Current().FindObject("Widgets"));
    marker.SetSiblingIndex(0); // it drives past below whatever stands still, and takes no tap that is meant for that
    marker.Need<WorldSpaceToScreenSpace>().parent = &car.GetObject();
    auto& widget = marker.Need<UI_RewardedTrafficCar>();
    widget.car = &car;
    // Has to come before the move below, which leaves the local offer null.
    widget.picture->SetPicture(offer->Picture());
    widget.offer = std::move(offer);
}

void UI_RewardedTrafficCar::OnLateUpdate()
{
    // The car is tested first, since the calls after it need one.
    if (!car || car->HasLeftCity() || !offer->IsOpen())
        return GetObject().Destroy();
    content->SetActive(car->IsOnTheRoad());
    // Started again whenever the last run is done, so the gleam repeats.
    if (gleaming.IsDone())
        gleaming = PlayShaderAnims(Gleam());
}

// The car will come back as another one.
void UI_RewardedTrafficCar::OnDisable()
{
    // The running gleam is dropped first, so that it can't write over the values put back below.
    gleaming = {};
    for (const ShaderData& property : Gleam())
        property.RefreshShader(property.ValueAt(0, 1));
}

std::vector<ShaderData> UI_RewardedTrafficCar::Gleam() const
{
    // The car may be gone before the marker is disabled; then there is nothing to put back.
    return car ? OnAllModels(car->GetObject(), activeShaderAnims) : std::vector<ShaderData>();
}

void UI_RewardedTrafficCar::UI_ShowOffer()
{
    Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_WatchAd_RewardedTraffic>().ShowOffer(offer);
}

// The panel

DESCRIBE(PNL_WatchAd_RewardedTraffic)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(watchAd, doubleButton, doubleCostText, rewardIcon, rewardQuantityText);
    c.Operation("UI_ClaimWithHardCurrency", &PNL_WatchAd_RewardedTraffic::UI_ClaimWithHardCurrency);
}

void PNL_WatchAd_RewardedTraffic::ShowOffer(std::shared_ptr<TrafficOffer> ofCar)
{
    // Stored before Show, because OnShowCalled draws another offer when it finds none.
    offer = std::move(ofCar);
    GetPanelService().Show(PanelId());
}

void PNL_WatchAd_RewardedTraffic::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    if (!offer) // it was opened without a car
        offer = TrafficOffer::Draw();
    rewardIcon->SetPicture(offer->Picture());
    rewardQuantityText->SetText(offer->Amount());
    doubleButton->SetActive(offer->CanBeDoubled() && offer->IsOpen());
    doubleCostText->Show(CurrencyTypes::Hard, offer->DoubleCost());
    // The ad may end after the panel was closed or got another offer. The callback therefore pays
    // the offer it was started for, and closes the panel only if that one is still shown: if A was
    // watched and B is open now, A is paid and B stays.
    watchAd->Init("RewardedTraffic", PlacementId::CITY_REWARDED_TRAFFIC,
                  [this, taken = offer]
                  {
                      taken->Pay(PlaceOfReward());
                      if (offer == taken)
                          UI_ClosePopup_Confirm();
                  });
}

void PNL_WatchAd_RewardedTraffic::OnHideCalled()
{
    DunmarrowUIPanel::OnHideCalled();
    offer.reset();
}

std::optional<glm::vec2> PNL_WatchAd_RewardedTraffic::PlaceOfReward() const
{
    const Rect& place = *Rect::Of(rewardIcon->GetObject());
    return place.LocalToScreen(place.LocalArea().Middle());
}

void PNL_WatchAd_RewardedTraffic::UI_ClaimWithHardCurrency()
{
    // IsOpen comes first because the offer is null once the panel is hidden. If the purchase
    // fails, the panel stays.
    if (IsOpen() && offer->BuyDouble(PlaceOfReward()))
        UI_ClosePopup_Confirm();
}
