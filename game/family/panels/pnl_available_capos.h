#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/widgets/ui_icon_element.h"

class CanvasGroup;
class Label;
struct Capo;

// Somebody who would like to join the family, and how long he will wait.
class UI_AvailableCapo : public UI_IconElement
{
public:
    static void Describe(Class<UI_AvailableCapo>& c);

    void Refresh(std::shared_ptr<Capo> capo); // once a frame; nobody: it is hidden
    void UI_OnClick();

private:
    Ref<Label> timerText;
    Ref<SceneObject> notifierObj; // the player can pay for him
    Ref<CanvasGroup> hiddenGroup; // until the player has had a look at him
    Ref<CanvasGroup> revealedGroup;

    std::shared_ptr<Capo> CurrentCapo;
};

// "Mansion/AvailableCapos": everybody who waits at the door.
class PNL_AvailableCapos : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_AvailableCapos>& c);

protected:
    void OnInit() override;
    void OnUpdate() override;

private:
    std::vector<Ref<UI_AvailableCapo>> capoElements; // the template has one, the others are made like it
};
