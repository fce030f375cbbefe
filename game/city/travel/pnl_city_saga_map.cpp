/*
 * Shows the cities as signs on map sheets that lie on a desk, one sheet at a time except during a
 * slide. LayOutMaps builds desk, sheets and signs when the panel is shown, and ClearDesk takes
 * them away once it is hidden. Opened plainly, the panel lets the player leaf with arrows; with a
 * callback from TriggerProgressionTransition it plays the way to the next city instead, then calls
 * it. Leafing and the journey both move the sheets with SlideTo, and visibleCityMapIndex says
 * which one is shown.
 */
#include "game/city/travel/pnl_city_saga_map.h"

#include "engine/core/errors.h"
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/draw/camera.h"
#include "engine/loop/waits.h"
#include "engine/scene/templates.h"
#include "engine/scene/tween.h"
#include "game/city/city_overview_service.h"
#include "game/city/city_stories.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/ui/music/audio_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"
#include "game/ui/widgets/stage_picture.h"

#include <algorithm>

static constexpr float pointsPerUnit = 31.2f; // of the desk, that signs are made for
static constexpr glm::vec3 besideTheDesk{76, 0, 0};

DESCRIBE(TravelPanel)
{
    c.Extends<DunmarrowUIPanel>();
}

// The hush lasts until OnDisable, not just until the panel is told to hide. An override has to
// call this one.
void TravelPanel::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    AudioService::HushCity(*this, true);
}

void TravelPanel::OnDisable()
{
    AudioService::HushCity(*this, false);
}

// The desk

DESCRIBE(PNL_CitySagaMap)
{
    using T = PNL_CitySagaMap;
    c.Extends<TravelPanel>();
    c.Namespace("Dunmarrow.City");
    FIELDS(cityNameTextRef, districtNameTextRef, closeButtonObj, goToPreviousCityButtonObj, goToNextCityButtonObj,
           deskTemplate, deskPicture, signTemplate, signParent, transitionMapDurationTimer);
    c.Operation("UI_CloseCitySagaMap", &T::UI_CloseCitySagaMap);
    c.Operation("UI_GoToPreviousCity", &T::UI_GoToPreviousCity);
    c.Operation("UI_GoToNextCity", &T::UI_GoToNextCity);
}

// Consecutive cities of the same map share a sheet.
void PNL_CitySagaMap::LayOutMaps()
{
    ClearDesk();
    SceneObject& desk = deskPicture->Show(*deskTemplate);
    eye = desk.FindInChildren<Camera>();
    FitSigns();
    std::string lastMap;
    const std::vector<CitySettings>& cities = Service::Get<CityOverviewService>().AllCitySettings();
    for (int i = 0; i < int(cities.size()); ++i)
    {
        // Skipped cities still count in i, so a sign gets its city's index among all cities.
        if (!cities[size_t(i)].PlaceOnMap)
            continue;
        const std::string& map = cities[size_t(i)].PlaceOnMap->Map;
        // exchange hands back the map of the city before. Maps A, A, B make two sheets, but A, B,
        // A make three.
        if (std::exchange(lastMap, map) != map)
            cityMapHandlers.emplace_back(&Instantiate("map/" + map, &desk).Need<UI_CitySagaMapCityHandler>());
        auto& sign = Instantiate(*signTemplate, signParent.Get()).Need<UI_CitySagaMapNode>();
        sign.Setup(i, cityMapHandlers.back()->GetObject(), *eye);
        cityMapHandlers.back()->AddCity(sign);
    }
    for (const Ref<UI_CitySagaMapCityHandler>& map : cityMapHandlers)
    {
        map->LayRoad(map != cityMapHandlers.front(), map != cityMapHandlers.back());
        map->Refresh(CityOverviewService::CityIndex());
    }
    ShowMap(MapIndexOf(CityOverviewService::CityIndex()));
}

// Signs are as large as the sheet is seen, and the arrows stand beside it.
void PNL_CitySagaMap::FitSigns()
{
    const float height = Rect::Of(deskPicture->GetObject())->Size().y;
    // Points per unit as seen now, against those that signs are made for: with a height of 1248
    // and a size of 20 it is 1248 / 40 / 31.2 = 1.
    signParent->SetLocalScale(glm::vec3(height / (2 * eye->size) / pointsPerUnit));
    const glm::vec4 middle = eye->ViewProjection() * glm::vec4(eye->GetObject().Parent()->Position(), 1);
    for (const Ref<SceneObject>& arrow : {goToPreviousCityButtonObj, goToNextCityButtonObj})
    {
        Rect& place = *Rect::Of(*arrow);
        // middle.y runs from -1 to 1 over the picture, so half the height turns it into points:
        // 0.1 with a height of 1000 is 50.
        place.SetOffset({place.Offset().x, middle.y * height / 2});
    }
}

void PNL_CitySagaMap::ClearDesk()
{
    cityMapHandlers.clear();
    // A copy, because Destroy may change the list of children during the loop.
    for (const Ref<SceneObject>& sign : std::vector(signParent->Children().begin(), signParent->Children().end()))
        sign->Destroy();
    deskPicture->Clear();
    // The camera belongs to the desk; without it OnUpdate leaves the signs alone.
    eye = nullptr;
}

void PNL_CitySagaMap::OnUpdate()
{
    if (eye)
        FitSigns();
}

// The maps

int PNL_CitySagaMap::MapIndexOf(int districtIndex) const
{
    const int index =
        UvUtils::FindIndex(cityMapHandlers, [&](const auto& map) { return map->GetMapNode(districtIndex); });
    if (index < 0)
        throw InvalidOperationError(Format("No map has a place for city {0}", districtIndex + 1));
    return index;
}

void PNL_CitySagaMap::ShowMap(int mapIndex)
{
    visibleCityMapIndex = mapIndex;
    cityNameTextRef->Set(Format("SagaMapName_0{0}", mapIndex + 1));
    for (int i = 0; i < int(cityMapHandlers.size()); ++i)
        cityMapHandlers[size_t(i)]->SetVisible(i == mapIndex);
}

void PNL_CitySagaMap::ToggleMapNavigation(bool on)
{
    goToPreviousCityButtonObj->SetActive(on && visibleCityMapIndex > 0);
    goToNextCityButtonObj->SetActive(on && visibleCityMapIndex + 1 < int(cityMapHandlers.size()));
}

// Both sheets move: the one leaves the desk, the other comes from the side on which it lay.
Task<> PNL_CitySagaMap::SlideTo(int mapIndex)
{
    // The arrows stay off until the caller turns them on, so they can't start a second slide
    // meanwhile. mapIndex has to be another sheet than the visible one: the former is hidden at
    // the end.
    ToggleMapNavigation(false);
    const Ref<UI_CitySagaMapCityHandler> former = cityMapHandlers[size_t(visibleCityMapIndex)];
    // Taken before ShowMap changes visibleCityMapIndex, like former. From sheet 0 to 1 it is +76:
    // the next comes from x = 76 to 0, the former leaves to -76.
    const glm::vec3 side = mapIndex > visibleCityMapIndex ? besideTheDesk : -besideTheDesk;
    ShowMap(mapIndex);
    // ShowMap has just hidden it, but it is still to be seen leaving.
    former->SetVisible(true);
    SceneObject& next = cityMapHandlers[size_t(mapIndex)]->GetObject();
    next.SetLocalPosition(side);
    Tweens::LocalPosition(next, glm::vec3(0), transitionMapDurationTimer).SetEase(Easing::InOutSine).Start();
    Tweens::LocalPosition(former->GetObject(), -side, transitionMapDurationTimer).SetEase(Easing::InOutSine).Start();
    co_await Delay(transitionMapDurationTimer);
    co_await NextFrame(); // the sheets have arrived
    former->SetVisible(false);
    former->GetObject().SetLocalPosition(glm::vec3(0));
}

// From the HUD

void PNL_CitySagaMap::OnShowCalled()
{
    TravelPanel::OnShowCalled();
    EventManager::FireGuarded(Au_CityMap_Open{}, this);
    districtNameTextRef->Set(Service::Get<CityOverviewService>().CurrentCitySettings().NameLocID);
    closeButtonObj->SetActive(!onProgressionTransitionComplete);
    ToggleMapNavigation(false);
    if (onProgressionTransitionComplete)
        return Run(ShowProgression());
    LayOutMaps();
    ToggleMapNavigation(true);
}

void PNL_CitySagaMap::OnHideCalled()
{
    TravelPanel::OnHideCalled();
    StopTasks(); // the maps may go with their scene
    // Hiding stops ShowProgression wherever it is, so the callback is called here; if it has been
    // called already, it is gone.
    CompleteProgression();
}

void PNL_CitySagaMap::OnHidden()
{
    DunmarrowUIPanel::OnHidden();
    ClearDesk();
}

void PNL_CitySagaMap::UI_CloseCitySagaMap()
{
    UI_ClosePopup_Confirm();
    EventManager::FireGuarded(Au_CityMap_Close{}, this);
}

void PNL_CitySagaMap::UI_GoToPreviousCity()
{
    Run(LeafTo(visibleCityMapIndex - 1));
    EventManager::FireGuarded(Au_CityMap_Previous{}, this);
}

void PNL_CitySagaMap::UI_GoToNextCity()
{
    Run(LeafTo(visibleCityMapIndex + 1));
    EventManager::FireGuarded(Au_CityMap_Next{}, this);
}

Task<> PNL_CitySagaMap::LeafTo(int mapIndex)
{
    Task<> slide = SlideTo(std::clamp(mapIndex, 0, int(cityMapHandlers.size()) - 1));
    co_await slide;
    ToggleMapNavigation(true);
}

// On the way to the next city

void PNL_CitySagaMap::TriggerProgressionTransition(Callback<void()> onComplete)
{
    // Has to come before the panel is shown: OnShowCalled looks at it to choose what to play.
    onProgressionTransitionComplete = std::move(onComplete);
}

void PNL_CitySagaMap::CompleteProgression()
{
    // Emptied before the call: if the callback hides the panel, OnHideCalled comes back here and
    // mustn't run it again.
    std::exchange(onProgressionTransitionComplete, {})();
}

Task<> PNL_CitySagaMap::ShowProgression()
{
    try
    {
        LayOutMaps();
        Task<> way = ShowWayTo(CityOverviewService::CityIndex() + 1);
        co_await way;
    }
    catch (const std::exception& error)
    {
        Log::Error(Format("[PNL_CitySagaMap] He travels without a map: {0}", error.what()));
    }
    // Outside the try: the story and the callback follow also when the map has failed.
    Task<> story = ICityStories::TriggerCityNarrativeEvent(CityEvents::ProgressionMap);
    co_await story;
    CompleteProgression();
}

Task<> PNL_CitySagaMap::ShowWayTo(int districtIndex)
{
    // Looked up first, so that a city without a map throws before anything moves.
    const int next = MapIndexOf(districtIndex);
    const Ref<UI_CitySagaMapCityHandler> former = cityMapHandlers[size_t(visibleCityMapIndex)];
    Task<> farewell = former->LeaveFor(districtIndex);
    co_await farewell;
    if (next != visibleCityMapIndex)
    {
        Task<> slide = SlideTo(next);
        co_await slide;
    }
    Task<> arrival = cityMapHandlers[size_t(next)]->ArriveIn(districtIndex);
    co_await arrival;
    districtNameTextRef->Set(Service::Get<CityOverviewService>().NextCityData().NameLocID);
}
