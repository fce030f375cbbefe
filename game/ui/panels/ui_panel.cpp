/*
 * Takes a panel through the states Off, TurningOn, On and TurningOff, and tells hooks and bound
 * events about the steps. Show and Hide start TurnOn and TurnOff without waiting for their end.
 * Both turns take a number from the shared counter `turns` and finish only while theirs is the
 * newest. The movement comes from the handler that Init finds or adds; without one a turn is over
 * within the call. Init has to run before Show, which throws otherwise.
 */
#include "game/ui/panels/ui_panel.h"

#include "engine/loop/guard.h"
#include "engine/loop/time.h"
#include "engine/scene/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/form.h"
#include "engine/ui/pointer.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/panel_animation.h"
#include "game/ui/panels/panel_value_types.h"
#include "game/ui/panels/ui_canvas_settings.h"
#include "game/ui/panels/ui_panel_service.h"

#include <algorithm>

DESCRIBE(UIPanel)
{
    c.Extends<Component>();
    FIELDS(panelTags, ignoreAutoHide, ignoreNavBack, customCanvas, useOwnCanvas, sortingOrder, initialiseImmediately,
           disableInputDuringTurnOnTransitions, disableInputDuringTurnOffTransitions, OnPanelShown, OnPanelHidden,
           OnPanelOff);
    c.Operation("UI_ClosePopup_Cancel", &UIPanel::UI_ClosePopup_Cancel);
    c.Operation("UI_ClosePopup_Confirm", &UIPanel::UI_ClosePopup_Confirm);
    c.Operation("UI_ClosePopup_Custom", &UIPanel::UI_ClosePopup_Custom);
}

UIPanelService& UIPanel::GetPanelService()
{
    return Service::Get<UIPanelService>();
}

void UIPanel::Init()
{
    SceneObject& object = GetObject();
    // With both switches off no group is looked up, and SetInteractable then does nothing for this
    // panel.
    if (disableInputDuringTurnOnTransitions || disableInputDuringTurnOffTransitions)
    {
        panelCanvasGroup = object.Find<CanvasGroup>();
        if (!panelCanvasGroup)
            panelCanvasGroup = &object.Add<CanvasGroup>();
    }
    // A handler placed beside the panel wins. An animator gets the standard handler only if it has
    // a controller, since without one there are no states to wait for.
    animationHandler = object.Find<IPanelAnimationHandler>();
    if (Animator* animator = object.Find<Animator>(); !animationHandler && animator && animator->Controller())
        animationHandler = &object.Add<EngineAnimation_PanelAnimationHandler>();
    if (!ignoreNavBack && !object.Find<Form>())
        object.Add<Form>();
    initialised = true;
    OnInit();
}

void UIPanel::CallHook(const char* name, void (UIPanel::*hook)())
{
    RunGuarded(name, *this, [&] { (this->*hook)(); });
}

void UIPanel::RaiseEvent(const BoundOperation& event)
{
    if (event.IsSet())
        RunGuarded(event.Name().c_str(), *this, [&] { event.Call(*this); });
}

void UIPanel::Show()
{
    if (Locked)
        return;
    if (!initialised)
        throw InvalidOperationError(GetObject().name +
                                    " panel has not been initialised yet, try enabling 'initialiseImmediately'");
    // Runs up to its first wait before the next line. An open panel isn't left out: showing it
    // again starts a new turn with its movement and hooks.
    TurnOn().Forget();
    RaiseEvent(OnPanelShown);
    CallHook("OnShowCalled", &UIPanel::OnShowCalled);
}

Task<> UIPanel::TurnOn()
{
    // Suppose this turn is 1 and Hide comes during the movement: TurnOff makes it 2. When the
    // movement ends, 1 no longer equals 2, so this turn leaves and doesn't put On over TurningOff.
    const int turn = ++turns;
    state = PanelState::TurningOn;
    GetObject().SetActive(true);
    if (!ignoreNavBack)
        Pointer::CancelPresses();
    if (disableInputDuringTurnOnTransitions)
        SetInteractable(false);
    CallHook("OnTurnOn", &UIPanel::OnTurnOn);
    // Compared before the movement as well, because OnTurnOn may already have hidden the panel.
    if (animationHandler && turn == turns)
        co_await Move(&IPanelAnimationHandler::TurnOn);
    if (turn != turns)
        co_return;
    state = PanelState::On;
    // Without a condition, since a closing turn that was overtaken may have left the input
    // disabled.
    SetInteractable(true);
    CallHook("OnShown", &UIPanel::OnShown);
}

void UIPanel::Hide(const std::string& closeResult)
{
    if (Locked)
        return;
    // A panel that is closing or closed doesn't turn again and raises no second event, but the
    // hook and the popup's answer below still follow.
    if (GetObject().IsActive() && state != PanelState::TurningOff && state != PanelState::Off)
    {
        TurnOff().Forget();
        RaiseEvent(OnPanelHidden);
        // The list is emptied before its entries run, so each runs once, and what they add waits
        // for the next time. With a closing movement they start while it still plays.
        for (const auto& showNext : std::exchange(whenHidden, {}))
            RunGuarded("the panel that follows", showNext);
    }
    CallHook("OnHideCalled", &UIPanel::OnHideCalled);
    // At last, since who waited for it may ask for the next popup at once.
    if (auto closed = std::exchange(visiblePopupSettings.PopupCompletionSource, {}))
        closed->TrySet(closeResult);
}

Task<> UIPanel::TurnOff()
{
    const int turn = ++turns;
    state = PanelState::TurningOff;
    if (disableInputDuringTurnOffTransitions)
        SetInteractable(false);
    CallHook("OnTurnOff", &UIPanel::OnTurnOff);
    if (animationHandler && turn == turns)
        co_await Move(&IPanelAnimationHandler::TurnOff);
    if (turn == turns)
        EnterOff();
}

// A movement that fails is over.
Task<> UIPanel::Move(Task<> (IPanelAnimationHandler::*way)())
{
    try
    {
        Task<> movement = (animationHandler->*way)();
        co_await movement;
    }
    catch (...)
    {
        // A destroyed panel must not go on: the rethrown error also ends the turn that waits here,
        // before it touches the panel's members. Other errors are logged, and the turn completes
        // as if the movement had ended.
        if (IsDestroyed())
            throw;
        LogUnhandled("the movement", this);
    }
}

void UIPanel::EnterOff()
{
    // The state comes first, so that OnHidden and OnPanelOff already find the panel closed. Input
    // is restored here for the next opening, which may not disable it itself.
    state = PanelState::Off;
    SetInteractable(true);
    GetObject().SetActive(false);
    CallHook("OnHidden", &UIPanel::OnHidden);
    RaiseEvent(OnPanelOff);
    if (auto closed = std::exchange(waitClosedCompletionSource, {}))
        closed->TrySet();
}

bool UIPanel::IsOpen() const
{
    return GetObject().IsActive() && (state == PanelState::TurningOn || state == PanelState::On);
}

bool UIPanel::IsAnimating() const
{
    return GetObject().IsActiveInTree() && (state == PanelState::TurningOn || state == PanelState::TurningOff);
}

bool UIPanel::HasTag(const std::vector<PanelTag>& anyOfThese) const
{
    return std::ranges::find_first_of(panelTags, anyOfThese) != panelTags.end();
}

void UIPanel::SetInteractable(bool on)
{
    if (panelCanvasGroup)
        panelCanvasGroup->interactable = on;
}

void UIPanel::ComeByItself(double seconds)
{
    // Only ever prolongs the wait: at time 10, a call with 3 seconds and then one with 1 leave it
    // at 13. A panel without a group is not held back.
    if (auto* group = GetObject().Find<CanvasGroup>())
        group->paysFrom = std::max(group->paysFrom, Time::Unscaled() + seconds);
}

void UIPanel::OnNavBack()
{
    // Presses the first suitable button and no other. The groups are asked besides the button
    // itself, so going back does nothing while a turn has disabled the panel's input.
    for (Button* button : GetObject().FindAll<Button>(false))
        if (button->GetObject().tag == "Back" && button->IsInteractable() &&
            CanvasGroup::AllowsInteraction(button->GetObject()))
            return button->Click();
}

Task<> UIPanel::WaitClosed()
{
    if (IsPanelClosed())
        return {};
    // All who wait during one opening share this source. EnterOff takes it away and completes it,
    // so a later opening gets a new one.
    if (!waitClosedCompletionSource)
        waitClosedCompletionSource.emplace();
    return waitClosedCompletionSource->GetTask();
}

UIPanel& UIPanel::ThenShow(PanelID next, bool pushNavigationState)
{
    whenHidden.push_back([=] { GetPanelService().Show(next, pushNavigationState); });
    // Returns the panel that follows, not this one, so calls chain: a.ThenShow("B").ThenShow("C")
    // shows B when a hides, and C when B hides. HideWhen returns this panel instead.
    return GetPanelService().GetPanel(next);
}

UIPanel& UIPanel::ThenShowOnly(PanelID next, bool pushNavigationState)
{
    whenHidden.push_back([=] { GetPanelService().ShowOnly(next, pushNavigationState); });
    return GetPanelService().GetPanel(next);
}

UIPanel& UIPanel::HideWhen(Task<> done)
{
    done.Forget(); // it doesn't depend on the panel
    Run(HideAfter(std::move(done)));
    return *this;
}

Task<> UIPanel::HideAfter(Task<> done)
{
    // A task that fails throws here, so the panel is hidden only after success.
    co_await done;
    GetPanelService().Hide(panelId);
}
