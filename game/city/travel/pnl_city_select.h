#pragma once

#include "game/city/travel/pnl_city_saga_map.h"
#include "game/framework/helpers/scene_object_recycler.h"
#include "game/framework/states/load_scene_state.h"

class Label;
class ScrollView;
class UILocLabelTextMesh;

// A card of the list: a city with its boss.
class UI_CitySelectElement : public Component
{
public:
    static void Describe(Class<UI_CitySelectElement>& c);

    // Next: the way there is open.
    MEMBER_ENUM(Look, Previous, Current, Next, Unavailable);

    void Init(int cityIndex, int currentCityIndex);
    void Show(Look look);
    Task<> ChangeTo(Look look);

    void UI_PurchaseCity(); // asks whether he moves on, once the way is open

private:
    Ref<Image> cityPicture;
    Ref<UILocLabelTextMesh> nextCityNameText;
    Ref<UI_IconElement> bossIcon;
    Ref<UILocLabelTextMesh> nextBossNameText;
    Ref<SceneObject> previousContent;
    Ref<SceneObject> currentContent;
    Ref<SceneObject> nextContent;
    Ref<SceneObject> unavailableContent;
    Ref<Label> missionsText; // beside its padlock
};

// "City/CitySelect": the cities behind the player, his own in the middle, and the next one.
class PNL_CitySelect : public TravelPanel
{
public:
    static void Describe(Class<PNL_CitySelect>& c);

    void Refresh();
    void CenterCurrentCity();
    void UI_CloseClicked();

    // The strip moves on to the next city, and the list closes. Whoever shows the way on the map has no need of it.
    void RunProgressionTransition(Callback<void()> whenOver);

protected:
    void OnInit() override;
    void OnShowCalled() override;
    void OnHidden() override;

private:
    void ClosePanel();
    UI_CitySelectElement& AddCard();
    Task<> ProgressionTransition(Callback<void()> whenOver);

    Ref<UI_CitySelectElement> cityElementTemplate;
    Ref<SceneObject> cityElementRoot;
    Ref<ScrollView> scroll;
    float spaceBetweenElements = 700; // from the middle of one to that of the next
    SceneObjectRecycler cityElementRecycler;
    std::vector<Ref<UI_CitySelectElement>> cityElements; // in the order of the cities
    Task<> progressionTransition;
};
