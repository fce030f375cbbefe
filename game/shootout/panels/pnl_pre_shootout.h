#pragma once

#include "game/family/cards/item_select.h"
#include "game/shootout/line_up.h"
#include "game/shootout/shootout_data.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

class Button;
class PriceLabel;
class Rect;
class StagePicture;
class UI_CharacterLocator;
class UI_PowerLevelDisplay;
class UILocLabelTextMesh;

// The player chooses who fights, against people whom he sees. The team that he had last time stands there already.
class PNL_PreShootout : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_PreShootout>& c);

    using CapoRef = std::shared_ptr<Capo>;
    LineUp::Team AssignedCapos() const { return Team().People(); }
    const ShootoutInfo& Fight() const { return fight; }
    bool CanStartShootout() const; // somebody is chosen, and nobody is a patient
    double PlayerPowerLevel() const;
    double RivalPowerLevel() const { return rivalPowerLevel; }

    void UI_AutoAssignTeamMembers(); // the strongest who can fight
    void UI_HealAll();
    void UI_HealAllFree(); // once, in the lesson about it
    void UI_ShowInventoryBtn();
    void UI_OnStartShootout();

protected:
    void OnInit() override;
    void OnShowCalled() override;
    void OnHideCalled() override;
    void OnUpdate() override;
    void OnAboveClosed() override;

    // What differs between a fight for a block and one for a debt
    virtual ShootoutInfo MakeFight() const = 0;       // its team is still to be chosen
    virtual bool IsAvailable() const { return true; } // else the panel says why it must wait
    virtual void Start(ShootoutInfo chosenFight) = 0;

    double HealCost() const;
    void Light(SceneObject* thing); // for a lesson, until he has chosen somebody or the panel closes

    Ref<UILocLabelTextMesh> buildingNameText;
    Ref<Button> startShootoutButton;
    Ref<ItemSelect> availableCapoSelect;

private:
    LineUp Team() const { return LineUp(fight); }
    ShootoutInfo ChosenFight() const; // with its team
    void ShowStage();
    void ShowRivals();
    void ShowClassRule();
    void ShowRoster(); // to choose from: its cards stay where they are while he does
    void Refresh();
    void OnCapoReleased(const CapoRef&) { Refresh(); }
    void RefreshHealth();
    void TellOfWounds();
    void PutOut();
    void OnAvailableCapoSelected(const CapoRef& capo);
    void RefuseForLackOfRoom(const Capo& capo);
    void Toggle(const Capo& capo);
    void OpenCapoDetails(size_t index);
    void UnassignCapo(size_t index);

    Ref<SceneObject> unavailableContent;
    Ref<SceneObject> emptyTeamContent; // what to do, while nobody is chosen
    Ref<Button> healAllButton;         // none where wounds can't be healed
    Ref<Button> healAllButtonFree;
    Ref<PriceLabel> healAllText;
    Ref<UILocLabelTextMesh> wellAgainText; // when nobody needs it any more
    Ref<Label> playerHealthText;
    Ref<Image> playerHealthFill;
    Ref<Label> rivalHealthText; // of those in all rooms
    Ref<UI_PowerLevelDisplay> playerPowerLevelDisplay;
    Ref<UI_PowerLevelDisplay> rivalPowerLevelDisplay;
    Ref<Rect> classRuleFrame;
    std::vector<Ref<Image>> classRule;                    // signs of classes: each beats the next
    std::vector<Ref<UI_InventoryItem>> assignedCapoItems; // a slot for each who may fight
    Ref<SceneObject> stageTemplate;                       // both sides stand on it
    Ref<StagePicture> stagePicture;

    ShootoutInfo fight;
    double rivalPowerLevel = 0;
    bool isSomethingLit = false;
    std::vector<UI_CharacterLocator*> ourPlaces;
    std::vector<UI_CharacterLocator*> rivalPlaces;
    UI_CharacterLocator* bossPlace = nullptr; // in front of the others
};

// "City/PreShootout": for a block that a rival holds.
class PNL_PreShootout_Fullscreen : public PNL_PreShootout
{
public:
    static void Describe(Class<PNL_PreShootout_Fullscreen>& c);

    void UI_OnCancelShootout();

protected:
    void OnInit() override;
    ShootoutInfo MakeFight() const override;
    bool IsAvailable() const override;
    void Start(ShootoutInfo chosenFight) override;

private:
    void LightCard(size_t index);
    void GiveWhatHealingCosts();
};

// "Mansion/PreShootout_DC": for a debt. Whoever opens it says which fight, and perhaps what happens to it then.
class PNL_PreShootout_Fullscreen_DC : public PNL_PreShootout
{
public:
    static void Describe(Class<PNL_PreShootout_Fullscreen_DC>& c);

    using OnStarted = Callback<void(const ShootoutInfo& chosenFight)>;
    void AssignShootoutData(ShootoutData newFight, OnStarted callback = {}); // before it is shown

    void UI_Close();

protected:
    void OnInit() override;
    ShootoutInfo MakeFight() const override;
    void Start(ShootoutInfo chosenFight) override;

private:
    ShootoutData shootoutData;
    OnStarted onShootoutStarted;
};
