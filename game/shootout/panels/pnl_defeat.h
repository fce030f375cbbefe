#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"

class Button;
class Label;
class PriceLabel;
class UILocLabelBase;
struct Capo;

// "Shootout/Defeat": once a fight, gold buys the player's people a second chance. The question closes by itself.
class PNL_Defeat : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_Defeat>& c);

    void ReviveTeam_HardCurrency();
    void CloseScreen(); // he has lost

protected:
    void OnShowCalled() override;
    void OnUpdate() override;

private:
    Ref<SceneObject> closeScreenButton;
    Ref<Button> hardReviveButton;
    Ref<PriceLabel> priceText;
    Ref<Label> timerText;
    float timeToShowCloseButton = 2;
    float timeToTurnOff = 10;

    float secondsOpen = 0;
    bool isDecided = true;
};

// "Shootout/BossEncounter": who has come in person, while everybody holds still.
class PNL_BossEncounter : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_BossEncounter>& c);

    void Introduce(const Capo& who); // a boss or a debtor

private:
    Ref<UILocLabelBase> line; // above his name
    Ref<UILocLabelBase> bossName;
};
