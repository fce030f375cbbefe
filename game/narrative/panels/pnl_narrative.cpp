/*
 * Ties the panel to a NarrativeController: a requested scene goes to the controller first and the
 * panel opens after it, and when the controller's scene ends the panel hides. A panel that is
 * hidden from elsewhere ends its scene as interrupted. With each update it asks the controller
 * anew who has the taps and keys and which place lies behind the story.
 */
#include "game/narrative/panels/pnl_narrative.h"

#include "engine/scene/settings_assets.h"
#include "engine/scene/templates.h"
#include "engine/ui/canvas_group.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/narrative/narrative_controller.h"
#include "game/narrative/narrative_databases.h"
#include "game/records/audio_cues.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(PNL_Narrative)
{
    c.Extends<UIPanel>();
    FIELDS(leaveButton, background);
}

void PNL_Narrative::OnInit()
{
    controller = &GetObject().Need<NarrativeController>();
    touch = &GetObject().Need<CanvasGroup>();
    controller->Initialise();
    EventManager::Listen<NarrativeEvents::RequestNarrative>({this, &PNL_Narrative::OnRequestNarrative});
    EventManager::Listen<NarrativeEvents::NarrativeSceneExited>({this, &PNL_Narrative::OnNarrativeSceneExited});
}

void PNL_Narrative::OnRequestNarrative(const NarrativeEvents::RequestNarrative& request)
{
    // The controller has the scene before the panel shows, so ShareInput below already reads the
    // new one.
    controller->SetDialogueScene(request.dialogueScene, request.narrativeDialogueSceneOwner,
                                 request.exitAnytimeSettings.value_or(ExitAnytimeSettings{true, false}));
    Service::Get<DunmarrowUIPanelService>().ShowExplicit(PanelId());
    EventManager::FireGuarded(Au_Narrative_Panel_Up{}, this);
    ShareInput();
    if (!IsOpen()) // somebody keeps it closed
        controller->ExitNarrativeScene(NarrativeEvents::ExitReason::Interrupted);
}

void PNL_Narrative::OnNarrativeSceneExited()
{
    EventManager::FireGuarded(Au_Narrative_Panel_Down{}, this);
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
    // Comes after the exit, so that it reads the controller as the exit has left it.
    ShareInput();
}

void PNL_Narrative::OnUpdate()
{
    ShareInput();
    ShowEnvironment(controller->CurrentEnvironment());
}

void PNL_Narrative::OnHidden()
{
    ShowEnvironment("");
}

void PNL_Narrative::ShowEnvironment(const std::string& place)
{
    if (place == environment)
        return;
    environment = place;
    // Needs DestroyNow: the loop ends only when each child leaves the list at once.
    while (!background->Children().empty())
        background->Children().back()->DestroyNow();
    // A place that the database doesn't know leaves the background bare.
    if (const auto* found = SettingsAssets::Get<NarrativeEnvironmentsDatabase>()->GetEnvironmentData(environment))
        Instantiate(found->environmentBackground2D, background.Get());
}

// A line that holds nobody lets all fingers and keys through.
void PNL_Narrative::ShareInput()
{
    const bool holdsPlayer = controller->HoldsPlayer();
    touch->interactable = touch->blocksTaps = holdsPlayer;
    leaveButton->SetActive(controller->CanGoBack() && !controller->NextNodes().empty());
    // ShareInput runs with each update, but from here on only a switch counts: the camera is left
    // alone while the same side has the input.
    if (ignoreNavBack == !holdsPlayer)
        return;
    ignoreNavBack = !holdsPlayer;
    // The refresh has to come first. A story that holds the player then turns every camera input
    // off, whatever the refresh decided; once he is let go, the refresh alone decides.
    DunmarrowUIPanel::RefreshCameraInputs();
    for (ICameraInput* scene : Service::GetAll<ICameraInput>())
        if (holdsPlayer)
            scene->SetCameraInputsActive(false);
}
