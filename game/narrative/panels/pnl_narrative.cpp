#include "game/narrative/panels/pnl_narrative.h"

#include "engine/ui/canvas_group.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/narrative/narrative_controller.h"
#include "game/records/audio_cues.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(PNL_Narrative)
{
    c.Extends<UIPanel>();
}

void PNL_Narrative::OnInit()
{
    controller = &GetObject().Need<NarrativeController>();
    touch = &GetObject().Need<CanvasGroup>();
    controller->Initialise();
    EventManager::Listen<NarrativeEvents::RequestNarrative>({this, &PNL_Narrative::OnRequestNarrative});
    EventManager::Listen<NarrativeEvents::NarrativeSceneExited>({this, &PNL_Narrative::OnNarrativeSceneExited});
}

void PNL_Narrative::OnRequestNarrative(const AnyValue&, const NarrativeEvents::RequestNarrative& request)
{
    controller->ExitNarrativeScene(NarrativeEvents::ExitReason::Interrupted);
    Service::Get<DunmarrowUIPanelService>().ShowExplicit(PanelId());
    EventManager::Fire(Au_Narrative_Panel_Up{}, this);
    controller->SetDialogueScene(request.dialogueScene, request.narrativeDialogueSceneOwner,
                                 request.exitAnytimeSettings.value_or(ExitAnytimeSettings{true, false}));
    ShareInput();
    if (!IsOpen()) // somebody keeps it closed
        controller->ExitNarrativeScene(NarrativeEvents::ExitReason::Interrupted);
}

void PNL_Narrative::OnNarrativeSceneExited()
{
    EventManager::Fire(Au_Narrative_Panel_Down{}, this);
    Service::Get<DunmarrowUIPanelService>().Hide(PanelId());
}

void PNL_Narrative::OnNavBack()
{
    controller->GoBack();
}

void PNL_Narrative::OnHideCalled()
{
    UIPanel::OnHideCalled();
    controller->ExitNarrativeScene(NarrativeEvents::ExitReason::Interrupted);
}

void PNL_Narrative::OnUpdate()
{
    ShareInput();
}

// A line that holds nobody lets all fingers and keys through.
void PNL_Narrative::ShareInput()
{
    touch->interactable = touch->blocksTaps = controller->HoldsPlayer();
}
