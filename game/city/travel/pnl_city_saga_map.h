#pragma once

#include "game/city/travel/ui_city_saga_map_city_handler.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class StagePicture;

// A screen that he bends over: meanwhile he doesn't hear the city.
class TravelPanel : public DunmarrowUIPanel
{
public:
    static void Describe(Class<TravelPanel>& c);

protected:
    void OnShowCalled() override;
    void OnDisable() override;
};

// "City/SagaMap": the maps on the don's desk, with the cities behind him, his own and those to come. From the HUD he
// leafs through them; on the way to the next city they show it to him, and he can only watch.
class PNL_CitySagaMap : public TravelPanel
{
public:
    static void Describe(Class<PNL_CitySagaMap>& c);

    // Before it is shown: it shows the way to the next city, and calls back once. Whatever happens to it, it does.
    void TriggerProgressionTransition(Callback<void()> onComplete);

    int VisibleCityMapIndex() const { return visibleCityMapIndex; }

    void UI_CloseCitySagaMap();
    void UI_GoToPreviousCity();
    void UI_GoToNextCity();

protected:
    void OnShowCalled() override;
    void OnHideCalled() override;
    void OnHidden() override;
    void OnUpdate() override;

private:
    void LayOutMaps();
    void FitSigns();
    void ClearDesk();
    int MapIndexOf(int districtIndex) const; // throws when none has a place for it
    void ShowMap(int mapIndex);
    void ToggleMapNavigation(bool on);
    Task<> SlideTo(int mapIndex);
    Task<> LeafTo(int mapIndex);
    Task<> ShowProgression();
    Task<> ShowWayTo(int districtIndex);
    void CompleteProgression();

    Ref<UILocLabelTextMesh> cityNameTextRef;     // of the map
    Ref<UILocLabelTextMesh> districtNameTextRef; // of his city
    Ref<SceneObject> closeButtonObj;
    Ref<SceneObject> goToPreviousCityButtonObj;
    Ref<SceneObject> goToNextCityButtonObj;
    Ref<SceneObject> deskTemplate;
    Ref<StagePicture> deskPicture;
    Ref<SceneObject> signTemplate;
    Ref<SceneObject> signParent;
    float transitionMapDurationTimer = 0.35f;

    Ref<Camera> eye; // that sees the desk, as long as it is there
    std::vector<Ref<UI_CitySagaMapCityHandler>> cityMapHandlers;
    int visibleCityMapIndex = 0;
    Callback<void()> onProgressionTransitionComplete;
};
