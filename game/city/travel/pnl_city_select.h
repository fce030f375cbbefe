#pragma once

#include "game/city/travel/pnl_city_saga_map.h"
#include "game/framework/helpers/generic_mapping.h"
#include "game/framework/helpers/scene_object_recycler.h"

// A card of the list: a city with its boss.
class UI_CitySelectElement : public Component
{
public:
    static void Describe(Class<UI_CitySelectElement>& c);

    void Init(int cityIndex, int newCurrentCityIndex);
    int CityIndex() const { return targetCityIndex; }
    bool IsNextCity() const { return targetCityIndex == currentCityIndex + 1; }

    void UI_PurchaseCity(); // on to the next city, once the way is open

private:
    Ref<Image> cityPicture;
    std::vector<GenericMapping<ScreenType, std::string>> cityPictures; // as behind the loading screen
    Ref<UILocLabelTextMesh> nextCityNameText;
    Ref<UI_IconElement> bossIcon;
    Ref<Label> nextBossNameText;
    Ref<SceneObject> previousContent;
    Ref<SceneObject> currentContent;
    Ref<SceneObject> unavailableContent;
    Ref<SceneObject> purchaseButton;

    int targetCityIndex = 0;
    int currentCityIndex = 0;
};

// "City/CitySelect": the cities behind the player, his own in the middle, and the next one.
class PNL_CitySelect : public TravelPanel
{
public:
    static void Describe(Class<PNL_CitySelect>& c);

    void Refresh();
    void CenterCurrentCity();
    void UI_CloseClicked();

protected:
    void OnInit() override;
    void OnShowCalled() override;
    void OnHidden() override;

private:
    void ClosePanel();

    Ref<UI_CitySelectElement> cityElementTemplate;
    Ref<SceneObject> cityElementRoot;
    float spaceBetweenElements = 700; // from the middle of one to that of the next
    SceneObjectRecycler cityElementRecycler;

    static inline CityOverviewService* cityService = nullptr;
};
