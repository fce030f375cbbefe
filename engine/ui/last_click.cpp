#include "engine/ui/last_click.h"

#include "engine/loop/time.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/pointer.h"
#include "engine/ui/screen.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

static constexpr double pauseBeforePaying = 0.7;

static const Button* ButtonOf(const SceneObject* control)
{
    return control ? control->Find<Button>() : nullptr;
}

static bool Costs(const SceneObject* control)
{
    const Button* button = ButtonOf(control);
    return button && button->costs;
}

// Where a window has closed, a row that began in it is no row on the world.
void LastClick::Remember(const Touch& touch, Ref<SceneObject> met, bool isHeard, bool isOnWorld)
{
    const bool isOfRow = IsWithin(pauseBeforePaying) && IsInRow(touch.start);
    if (isOfRow && !met && !isOnWorld && !IsStillThere())
        return GoOn(touch.position); // just beside what has come to light there
    beganOnWorld = isOnWorld && (beganOnWorld || !isOfRow);
    on = std::move(met);
    if (!isOfRow)
        boughtAt.reset();
    if (isOnWorld) // he may have chosen another house
        boughtWith = nullptr;
    else if (isHeard && Costs(on.Get()))
    {
        boughtWith = on;
        if (const Rect* place = Rect::Of(*on))
            boughtAt = place->ScreenArea();
    }
    wasHeard = isHeard;
    wasOnWorld = isOnWorld;
    isByFinger = touch.finger != Input::mouse;
    clickedAt = Time::Unscaled();
    GoOn(touch.position);
}

void LastClick::GoOn(glm::vec2 pixel)
{
    position = pixel;
    time = Time::Unscaled();
    frame = Time::Frame();
}

// Else its panel is closing.
bool LastClick::IsOn(const SceneObject* control) const
{
    return control && control == on && CanvasGroup::AllowsInteraction(*control);
}

// Whatever he saw there. Where a control hasn't heard him, something else lay above it.
bool LastClick::IsStillThere() const
{
    const std::vector<Pointer::Hit> hits = Pointer::Raycast(position);
    const SceneObject* there = Pointer::ListenerOf(hits);
    return there ? wasHeard && IsOn(there) : !on && wasOnWorld == (hits.empty() || hits.front().IsOnWorld());
}

bool LastClick::IsNear(glm::vec2 pixel, float points) const
{
    return glm::distance(pixel, position) <= points * Screen::PixelsPerPoint();
}

// With a finger the taps of a row land side by side, and anywhere on the button that he buys with, or just beside it.
bool LastClick::IsInRow(glm::vec2 pixel) const
{
    static constexpr float fingertip = 60;
    if (!isByFinger)
        return IsNear(pixel, SettingsAssets::Get<UiSettings>()->dragDistance);
    const glm::vec2 beside = boughtAt ? glm::clamp(pixel, boughtAt->low, boughtAt->high) : position;
    return IsNear(pixel, fingertip) || glm::distance(pixel, beside) <= fingertip * Screen::PixelsPerPoint();
}

// Whoever presses two neighbours means both, unless the second one has come to light behind the first.
bool LastClick::IsAt(glm::vec2 pixel, const SceneObject* control) const
{
    auto isBehind = [&] { return control == Pointer::ListenerOf(Pointer::Raycast(position)); };
    return IsNear(pixel, SettingsAssets::Get<UiSettings>()->dragDistance) ||
           (IsInRow(pixel) && (!control || Costs(control) || isBehind()) && !IsStillThere());
}

bool LastClick::IsWithin(double seconds) const
{
    static constexpr int frames = 5; // they are long while something is loaded
    return Time::Unscaled() - time < seconds || Time::Frame() - frame <= frames;
}

// What has come since the last click, or come to light behind it, isn't what the player means.
bool LastClick::Takes(glm::vec2 pixel, const SceneObject* control) const
{
    double pause = Costs(control) ? pauseBeforePaying : 0.4;
    if (wasHeard && IsOn(control))
    {
        const Button* button = ButtonOf(control);
        pause = button && !button->takesDoubleClick ? 0.3 : 0;
    }
    return pause > 0 && IsWithin(pause) && IsAt(pixel, control);
}

// Whoever still taps there after a while means what he sees.
bool LastClick::CanGoOn(const SceneObject* control, bool isOnWorld) const
{
    static constexpr double longest = 1.5;
    const bool ends = beganOnWorld || (isOnWorld && !Costs(on.Get())) || (control && control == boughtWith);
    return !ends || Time::Unscaled() - clickedAt < longest;
}

bool LastClick::Take(const Touch& touch, const SceneObject* control, bool isOnWorld)
{
    if (!Takes(touch.start, control))
        return false;
    const bool wouldPay = Costs(control) && !IsOn(control);
    if (CanGoOn(control, isOnWorld) && (wouldPay || (isOnWorld ? bool(on) : !control)))
        GoOn(touch.start);
    return true;
}

SceneObject* LastClick::RowAt(glm::vec2 pixel) const
{
    return IsWithin(pauseBeforePaying) && IsAt(pixel, nullptr) ? on.Get() : nullptr;
}
