#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"

class Label;

// "GameComplete": the last Evening Post, with a photograph of everybody whom the player has.
class PNL_GameComplete : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_GameComplete>& c);

protected:
    void OnShowCalled() override;

private:
    void TakePhotograph();

    Ref<SceneObject> photograph;
    Ref<Label> jobs;
    Ref<Label> debts;
    Ref<Label> hours;
};
