#pragma once

#include "engine/core/enum_names.h"
#include "game/city/city_overview_scene.h"

#include <glm/vec4.hpp>

class Image;
class Label;
class UI_IconElement;
class UI_LerpText;
class UILocLabelTextMesh;

ENUM(IncomeWidgetState, Inactive, Unlockable, ManualCollection, AutomaticCollection, Challenged, Rival, Boss);

// Floats over a business and tells what it does for the player: its price, its ring and its till, or who else has it.
class UICityOverviewIncomeGenerator : public Component
{
public:
    static void Describe(Class<UICityOverviewIncomeGenerator>& c);

    void Init(CityBuilding_Block& newBuilding);
    CityBuilding_Block& Building() const { return *building; }
    IncomeWidgetState State() const { return state; }

    // What lessons point at; null where there is nothing to tap
    SceneObject* Offer() const;        // to buy the business, or to win it
    SceneObject* FreeCapoSlot() const; // for somebody who is free
    SceneObject* IconOfTino() const;   // he works here

    double CollectPayout();   // what was in the till
    void ShowCollected();     // coins fly to the player's pocket
    void UI_SelectBuilding(); // a tap empties the till; where it is empty already, the business is chosen
    void UI_OpenBuilding();   // the arrow: there is something to buy
    void UI_AssignCapo();

    // He hasn't seen how the till filled: it doesn't count up to what is in there now.
    void ForgetPayout() { shownPayout = -1; }

protected:
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    IncomeWidgetState FindState() const;
    void Enter(IncomeWidgetState newState);
    bool IsHis() const;
    bool IsRivals() const;
    bool IsNextToWin() const;
    void RefreshPayout();
    void RefreshOffers();
    void RefreshAssignedCapos();
    Task<> ShowInfo();
    void DismissInfo();

    // What is seen in which state
    Ref<SceneObject> inactiveContent;
    Ref<SceneObject> unlockableContent;
    Ref<SceneObject> countdownContent;
    Ref<SceneObject> rivalContent; // also of the boss
    Ref<SceneObject> rivalBossLockedObj;
    std::vector<Ref<UI_IconElement>> typeIcons;

    Ref<Label> unlockCostText;
    Ref<Image> unlockTag;
    Ref<Image> countdownTimerImage;
    Ref<SceneObject> incomeMultiplierContent; // seen while a boost runs
    Ref<Label> incomeMultiplierText;
    Ref<SceneObject> payoutContent;
    Ref<UI_LerpText> payoutAmountText;
    Ref<SceneObject> upgradeAvailableContent_Single;
    Ref<SceneObject> upgradeAvailableContent_Max;
    std::vector<Ref<UI_IconElement>> capoIcons;
    Ref<Label> crewLevelsText; // "1/2": those who work there don't make it run by itself yet
    Ref<SceneObject> freeCapoSlot;
    Ref<UI_IconElement> bossIcon;
    Ref<SceneObject> rivalNameContent; // of the boss, and of the house that can be won next
    Ref<UILocLabelTextMesh> rivalNameText;
    Ref<SceneObject> infoContent; // seen while a finger is on the ground
    Ref<UILocLabelTextMesh> titleText;
    Ref<UILocLabelTextMesh> levelText;

    glm::vec4 automaticCollectionCountdownColor{0, 1, 0, 1};
    glm::vec4 manualCollectionCountdownColor{1, 0, 0, 1};

    Ref<CityBuilding_Block> building;
    IncomeWidgetState state = IncomeWidgetState::Inactive;
    double shownPayout = -1;
    std::vector<int> shownCapos;
    float secondsToRefresh = 0; // of what changes seldom
    double collectedAt = -1;
    Task<> info;
};
