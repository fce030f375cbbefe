#include "engine/ui/pointer.h"

#include "engine/loop/guard.h"
#include "engine/loop/per_loop.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_content.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "engine/ui/input_state.h"
#include "engine/ui/pointer_state.h"
#include "engine/ui/screen.h"
#include "engine/ui/ui_settings.h"

#include <algorithm>

// Calls those components of an object that listen. An error in one ends only its own call.
template <class F>
static void Tell(SceneObject* object, F&& call)
{
    for (size_t i = 0; object && i < object->Components().size(); ++i)
    {
        Ref<Component> component = object->Components()[i];
        if (auto listener = dynamic_cast<PointerListener*>(component.Get()); listener && component->IsRunning())
            RunGuarded("a touch", [&] { call(*listener); });
    }
}

template <class F>
static bool Asks(SceneObject* object, F&& question)
{
    bool yes = false;
    Tell(object, [&](PointerListener& listener) { yes = yes || question(listener); });
    return yes;
}

template <class F>
static SceneObject* NearestThat(SceneObject* object, F&& question)
{
    while (object && !Asks(object, question))
        object = object->Parent();
    return object;
}

static bool CanBePressed(SceneObject* object)
{
    return object && !Asks(object, [](auto& listener) { return !listener.CanBePressed(); }) &&
           CanvasGroup::LetsPress(*object);
}

PointerState& PointerState::Current()
{
    return PerLoop<PointerState, Phase::Input>();
}

void PointerState::Run()
{
    InputState& input = InputState::Current();
    for (const Touch& touch : std::vector(input.touches))
    {
        if (std::ranges::count(Input::wheelFingers, touch.finger))
            continue;
        if (touch.phase == TouchPhase::Began)
            Press(touch);
        else if (auto finger = std::ranges::find(fingers, touch.finger, &Finger::number); finger != fingers.end())
        {
            Move(*finger, touch);
            if (touch.phase == TouchPhase::Ended)
                Release(touch);
        }
    }
    for (const InputState::Told& event : std::vector(input.typed))
        if (event.kind == InputState::Told::Kind::Wheel)
            Turn(event.position, event.steps);
        else
            Write(event);
}

void PointerState::Press(const Touch& touch)
{
    std::vector<Pointer::Hit> hits = Pointer::HitsAt(touch.position);
    Finger finger{touch.finger, hits.empty() ? nullptr : hits.front().object, nullptr, nullptr};
    SceneObject* pressed = NearestThat(finger.on.Get(), [](auto&) { return true; });
    for (SceneObject* above = finger.on.Get(); above; above = above->Parent())
        Tell(above, [&](auto& listener) { listener.OnPressBelow(touch); });
    if (!CanBePressed(pressed))
        pressed = nullptr;
    Select(pressed && Asks(pressed, [](auto& listener) { return listener.CanBeSelected(); }) ? pressed : nullptr);
    finger.pressed = pressed;
    fingers.push_back(finger);
    Tell(pressed, [&](auto& listener) { listener.OnPress(touch); });
}

void PointerState::Move(Finger& finger, const Touch& touch)
{
    const glm::vec2 way = touch.position - touch.start;
    const float far = SettingsAssets::Get<UiSettings>()->dragDistance * Screen::PixelsAPoint();
    if (!finger.dragged && glm::dot(way, way) > far * far)
    {
        SceneObject* taker = NearestThat(finger.on.Get(), [&](auto& listener)
                                         { return listener.CanBePressed() && listener.TakesDrag(way); });
        if (taker && CanvasGroup::LetsPress(*taker))
        {
            finger.dragged = taker;
            if (Ref<SceneObject> left = finger.pressed; left && left.Get() != taker)
            {
                finger.pressed = nullptr;
                Tell(left.Get(), [&](auto& listener) { listener.OnRelease(touch); });
            }
            Tell(taker, [&](auto& listener) { listener.OnDragStart(touch); });
        }
    }
    if (touch.delta != glm::vec2(0))
        Tell(Ref<SceneObject>(finger.dragged).Get(), [&](auto& listener) { listener.OnDrag(touch); });
}

void PointerState::Release(const Touch& touch)
{
    auto found = std::ranges::find(fingers, touch.finger, &Finger::number);
    const Finger finger = *found;
    fingers.erase(found);
    Tell(finger.dragged.Get(), [&](auto& listener) { listener.OnDragEnd(touch); });
    Tell(finger.pressed.Get(), [&](auto& listener) { listener.OnRelease(touch); });
    if (!finger.pressed || finger.dragged)
        return;
    // It may have trembled off the edge of what it pressed, or slid somewhere else.
    const glm::vec2 way = touch.position - touch.start;
    const float far = SettingsAssets::Get<UiSettings>()->dragDistance * Screen::PixelsAPoint();
    std::vector<Pointer::Hit> hits = Pointer::HitsAt(touch.position);
    bool isStillOn = !hits.empty() && hits.front().object->IsDescendantOf(*finger.pressed);
    if ((isStillOn || glm::dot(way, way) <= far * far) && CanBePressed(finger.pressed.Get()))
        Tell(finger.pressed.Get(), [&](auto& listener) { listener.OnClick(touch); });
}

void PointerState::Turn(glm::vec2 position, float steps)
{
    std::vector<Pointer::Hit> hits = Pointer::HitsAt(position);
    if (hits.empty())
        return InputState::Current().Pinch(position, steps);
    for (SceneObject* above = hits.front().object.Get(); above; above = above->Parent())
        if (CanvasGroup::LetsPress(*above) && Asks(above, [&](auto& listener) { return listener.OnWheel(steps); }))
            return;
}

void PointerState::Write(const InputState::Told& event)
{
    Ref<SceneObject> writer = Pointer::WantsText() ? selected : nullptr;
    bool isBack = event.text == "Escape" || event.text == "AC Back";
    if (event.kind == InputState::Told::Kind::Text)
        Tell(writer.Get(), [&](auto& listener) { listener.OnText(event.text); });
    else if (isBack && writer)
        Select(nullptr);
    else if (writer)
        Tell(writer.Get(), [&](auto& listener) { listener.OnKey(event.text); });
    else if (isBack && !event.repeat)
        InputState::Current().backAsked.ForEach([](const auto& listener) { RunGuarded("the way back", listener); });
}

void PointerState::Select(SceneObject* object)
{
    if (selected == object)
        return;
    Ref<SceneObject> before = std::exchange(selected, Ref<SceneObject>(object));
    Tell(before.Get(), [](auto& listener) { listener.OnSelected(false); });
    Tell(object, [](auto& listener) { listener.OnSelected(true); });
}

namespace Pointer
{
std::vector<Hit> HitsAt(glm::vec2 pixel)
{
    std::vector<Hit> hits;
    std::vector<Canvas*> canvases = Canvas::All();
    CanvasContent content;
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas)
    {
        std::optional<Ray> ray = (*canvas)->takesTaps ? (*canvas)->RayThrough(pixel) : std::nullopt;
        if (!ray)
            continue;
        content.Collect(**canvas);
        for (auto shown = content.Graphics().rbegin(); shown != content.Graphics().rend(); ++shown)
        {
            if (!shown->blocksTaps || !shown->graphic->takesTaps)
                continue;
            std::optional<glm::vec2> point = shown->rect->Meet(*ray);
            if (point && shown->area.Contains(*point) &&
                (!content.IsClipped(*shown) || content.ClipOf(*shown).Contains(*point)))
                hits.push_back({Ref<SceneObject>(&shown->rect->GetObject()), *canvas});
        }
    }
    return hits;
}

bool IsOverUi(int finger)
{
    for (const Touch& touch : Input::Touches())
        if (touch.finger == finger)
            return !HitsAt(touch.position).empty();
    return false;
}

SceneObject* Selected()
{
    return PointerState::Current().selected.Get();
}
void Select(SceneObject* object)
{
    PointerState::Current().Select(object);
}
bool WantsText()
{
    return Asks(Selected(), [](auto& listener) { return listener.TakesText(); });
}

void Tap(glm::vec2 pixel)
{
    Input::TouchDown(Input::mouse, pixel);
    Input::TouchUp(Input::mouse);
}
void Tap(const SceneObject& object)
{
    if (const Rect* rect = Rect::Of(object))
        Tap(rect->ScreenArea().Middle());
}
} // namespace Pointer
