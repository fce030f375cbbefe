#pragma once

#include "game/narrative/narrative_events.h"
#include "game/ui/panels/ui_panel.h"

class CanvasGroup;
class NarrativeController;

// "Narrative": plays whatever dialogue is requested, and goes with its end. Whoever tells a story has the player's taps
// and keys for himself, and the camera stands still. A lesson's last line only lies over the screen: then all goes on
// as without it.
class PNL_Narrative : public UIPanel
{
public:
    static void Describe(Class<PNL_Narrative>& c);

protected:
    void OnInit() override;
    void OnNavBack() override;
    void OnHideCalled() override;
    void OnHidden() override;
    void OnUpdate() override;

private:
    void OnRequestNarrative(const NarrativeEvents::RequestNarrative& request);
    void OnNarrativeSceneExited();
    void ShareInput();
    void ShowEnvironment(const std::string& place);

    NarrativeController* controller = nullptr;
    CanvasGroup* touch = nullptr;
    Ref<SceneObject> leaveButton; // as long as another line follows
    Ref<SceneObject> background;  // holds the place where it is told, if that is another one
    std::string environment;
};
