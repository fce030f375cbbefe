/*
 * Turns keys into what a finger would do. A key goes to the focused control first; what that
 * leaves over moves the focus with Tab, or clicks the focused control or the main button. The
 * focus is no state of its own here: it is the pointer's selected object, as long as its control
 * shows the ring. Before a key clicks something, a raycast at its middle tells whether a finger
 * could press it too.
 */
#include "engine/ui/form.h"

#include "engine/core/class_info.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <ranges>

DESCRIBE(Form)
{
    c.Extends<Component>();
}

// One that opens or closes lets the keyboard through, as it does a finger where it covers nothing.
Form* Form::Uppermost()
{
    // Both walks go backwards, so the last form of the last canvas wins. One that isn't running or
    // allows no interaction is passed over for the one before it.
    std::vector<Canvas*> canvases = Canvas::All();
    for (Canvas* canvas : canvases | std::views::reverse)
        for (Form* form : canvas->GetObject().FindAll<Form>(false) | std::views::reverse)
            if (form->IsRunning() && CanvasGroup::AllowsInteraction(form->GetObject()))
                return form;
    return nullptr;
}

// What a finger can't press, because something covers it or it is switched off, the keyboard can't press either.
static bool CanBeReached(const Control* control)
{
    const SceneObject& object = control->GetObject();
    const Rect* rect = Rect::Of(object);
    if (!rect || !control->CanBePressed() || !CanvasGroup::AllowsInteraction(object))
        return false;
    // Just the middle is tried: a control covered there counts as out of reach, even if its edges
    // are free.
    std::vector<Pointer::Hit> hits = Pointer::Raycast(rect->ScreenArea().Middle());
    return !hits.empty() && hits.front().object->IsDescendantOf(object);
}

Control* Form::Focused()
{
    SceneObject* selected = Pointer::Selected();
    Control* control = selected ? selected->Find<Control>() : nullptr;
    return control && control->HasFocusRing() ? control : nullptr;
}

void Form::Focus(Control& control)
{
    Pointer::Select(&control.GetObject());
    control.ShowFocusRing(!control.AcceptsText()); // a field shows its caret
}

void Form::OnKey(std::string_view key, Modifiers held)
{
    const bool isReturn = key == "Return" || key == "Keypad Enter";
    Control* focused = Focused();
    // Out of reach, it gets no key, but it stays selected, so Tab still goes on from it.
    if (focused && !CanBeReached(focused))
        focused = nullptr;
    if (focused && focused->OnKey(key, held))
        return;
    // Space needs a focused control; Return alone falls back on the main button.
    if (key == "Tab")
        SelectNext(held.shift);
    else if ((isReturn || key == "Space") && focused)
        Pointer::Click(focused->GetObject());
    else if (Button* main = isReturn ? MainButton() : nullptr)
        Pointer::Click(main->GetObject());
}

// Brings it to light where it can be scrolled to.
static bool Reach(const Control* control)
{
    if (!control->IsInteractable())
        return false;
    if (auto* view = control->GetObject().FindInParents<ScrollView>(); view && !CanBeReached(control))
        view->ScrollTo(control->GetObject().Need<Rect>());
    return CanBeReached(control);
}

void Form::SelectNext(bool backwards)
{
    std::vector<Control*> controls = GetObject().FindAll<Control>(false);
    if (backwards)
        std::ranges::reverse(controls);
    auto isSelected = [](const Control* control) { return &control->GetObject() == Pointer::Selected(); };
    auto selected = std::ranges::find_if(controls, isSelected);
    // The selected one goes to the end: A B C D with B selected becomes C D A B, so the search
    // wraps round and tries B last. With none selected, it starts at the first, or backwards at
    // the last.
    if (selected != controls.end())
        std::rotate(controls.begin(), selected + 1, controls.end());
    auto next = std::ranges::find_if(controls, Reach);
    if (next != controls.end())
        Focus(**next);
}

Button* Form::MainButton() const
{
    std::vector<Button*> buttons = GetObject().FindAll<Button>(false);
    // The tag wins over the count: without one, two buttons give no main button at all.
    auto main = std::ranges::find(buttons, "Main", [](Button* button) { return button->GetObject().tag; });
    Button* found = main != buttons.end() ? *main : buttons.size() == 1 ? buttons[0] : nullptr;
    return found && !found->costs && CanBeReached(found) ? found : nullptr;
}
