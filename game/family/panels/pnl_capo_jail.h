#pragma once

#include "game/framework/helpers/scene_object_recycler.h"
#include "game/records/capo.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class Label;
class PNL_CapoJail;
class PriceLabel;
class UI_IconElement;
class UILocLabelBase;

// Somebody who sits in jail or lies in hospital: how long still, and how he gets out.
class UI_CapoJailElement : public Component
{
public:
    static void Describe(Class<UI_CapoJailElement>& c);

    void InitCapo(std::shared_ptr<Capo> capo);
    void UI_BailCapo();
    void UI_PickUpCapo();

protected:
    void OnUpdate() override;

private:
    void Refresh();

    Ref<UI_IconElement> capoIcon;
    Ref<Label> levelText;
    Ref<UILocLabelBase> capoNameText;
    Ref<UILocLabelBase> arrestReasonText;
    Ref<UILocLabelBase> timeRemainingText;
    Ref<SceneObject> payBailButton;
    Ref<PriceLabel> bailOutCostText;
    Ref<SceneObject> bailRefusal; // in place of the button
    Ref<SceneObject> pickUpButton;

    std::shared_ptr<Capo> capoData;
};

// "Jail" and "Hospital": everybody who is there. It closes when somebody is picked up, or when the last one has left.
class PNL_CapoJail : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_CapoJail>& c);

protected:
    void OnInit() override;
    void OnShowCalled() override;
    void OnUpdate() override;

private:
    Capo::JobType job = Capo::JobType::Jail; // of those who are shown
    Ref<SceneObject> capoTemplate;
    Ref<SceneObject> capoRoot;

    SceneObjectRecycler capoPool;
    bool isOccupied = false;
};
