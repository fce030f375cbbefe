#pragma once

#include "game/family/panels/capo_panel.h"

class PriceLabel;

// "Mansion/Dossier": the first look at somebody. His file lands on the table and opens.
class PNL_Dossier : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_Dossier>& c);

    // Done when he has been looked at; a tap shortens it. Whoever comes next hides the panel.
    static Task<> Show(const Capo& capo);

    void UI_Skip() { isOver = true; }

private:
    Task<> WaitForEnd();

    Ref<Image> photograph;
    Ref<UILocLabelBase> nameTxt;
    Ref<UILocLabelBase> lineTxt; // what the family knows about him
    Ref<UILocLabelBase> rarityStamp;
    Ref<Image> stampFrame;
    float dossierMomentDetailDelay = 4; // seconds

    bool isOver = false;
};

// "Mansion/CapoHired": somebody waits at the door. The player hires him before he gives up.
class PNL_NewCapo : public CapoPanel
{
public:
    static void Describe(Class<PNL_NewCapo>& c);

    static PNL_NewCapo& Show(CapoRef capo);

    void Refresh(CapoRef capo) override;
    void BtnHire();
    void UI_NavigateItems(int direction); // among those who wait
    void UI_ShowCapoInfo();

protected:
    void OnUpdate() override;

private:
    Ref<UILocLabelBase> timeRemainingTxt;
    Ref<PriceLabel> hireCostText;
    Ref<SceneObject> navigation;
};
