/*
 * Keeps an arrow beside one target of a lesson. Point takes the target and hooks a callback to its
 * control's clicks; after that Follow, called frame by frame, checks whether the target is in
 * sight, moves the arrow and lets it hop, or returns false to give up. Hide unhooks the callback
 * and clears that state. The object's own rectangle carries place and rotation, the arrow within
 * it visibility and hop.
 */
#include "game/tutorial/ui_darkenator_pointer.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/ui/control.h"
#include "game/framework/events/event_manager.h"
#include "game/records/global_state.h"

#include <algorithm>
#include <cmath>

DESCRIBE(NeverCovered)
{
    c.Extends<Component>();
}

DESCRIBE(UI_DarkenatorPointer)
{
    c.Extends<Component>();
    FIELDS(arrow, hop);
}

void UI_DarkenatorPointer::Point(UIDarkenatorTarget& newTarget, Callback<void()> whenTapped)
{
    // Before anything is overwritten, since it needs the former control and onTapped to unhook
    // them.
    Hide();
    target = &newTarget;
    onTapped = std::move(whenTapped);
    control = target->GetControl();
    if (control)
        control->clicked.Add(onTapped);
    GetObject().SetActive(true);
    arrow->GetObject().SetActive(true);
    if (const auto area = target->ScreenArea()) // whoever speaks wants to know at once where it stands
        MoveTo(*area, {});
}

void UI_DarkenatorPointer::Hide()
{
    if (control)
        control->clicked.Remove(onTapped);
    control = nullptr;
    target = nullptr;
    onTapped = {};
    hiddenSeconds = 0;
    // The next Follow then looks at once instead of using the former target's sight.
    looksAgainAt = 0;
    arrow->GetObject().SetActive(false);
}

bool UI_DarkenatorPointer::IsVisible() const
{
    return arrow->GetObject().IsActiveInTree();
}

bool UI_DarkenatorPointer::IsInUpperHalf() const
{
    return GetObject().Need<Rect>().Offset().y > 0;
}

bool UI_DarkenatorPointer::PointsInto(const Area& pixels) const
{
    return IsVisible() && (GetObject().Need<Rect>().ScreenArea().Touches(pixels) ||
                           target->ScreenArea().value_or(Area()).Touches(pixels));
}

bool UI_DarkenatorPointer::Follow(const std::vector<Area>& keptFree)
{
    static constexpr float longestHidden = 5;
    if (!target)
        return false;
    static constexpr double seconds = 0.1; // it costs a look at all canvases
    if (Time::Unscaled() >= looksAgainAt)
    {
        sight = target->FindSight();
        looksAgainAt = Time::Unscaled() + seconds;
    }
    using enum UIDarkenatorTarget::Sight;
    const std::optional<Area> area = sight == Free ? target->ScreenArea() : std::nullopt;
    SetVisible(area.has_value());
    // Moved away on a bright screen, the count stands still: 3 hidden seconds stay 3 until the
    // target is free again.
    if (area)
        hiddenSeconds = 0;
    else if (sight != MovedAway || TutorialState::IsScreenDark)
        hiddenSeconds += Time::Delta();
    if (area)
    {
        MoveTo(*area, keptFree);
        Hop();
    }
    return hiddenSeconds <= longestHidden;
}

void UI_DarkenatorPointer::SetVisible(bool visible)
{
    // Point and Hide switch the arrow directly, so only changes made by Follow send the event.
    if (visible == arrow->GetObject().IsActive())
        return;
    arrow->GetObject().SetActive(visible);
    EventManager::FireGuarded("Darkenator_Pointer_VisibilityChanged", this);
}

// Where it stands

static glm::vec2 AwayFrom(EPointerPosition side)
{
    switch (side)
    {
    case EPointerPosition::Left:
        return {-1, 0};
    case EPointerPosition::Right:
        return {1, 0};
    case EPointerPosition::Bottom:
        return {0, -1};
    default:
        return {0, 1};
    }
}

static Area ToLocal(const Rect& rect, const Area& pixels)
{
    return {rect.ScreenToLocal(pixels.low).value_or(glm::vec2(0)),
            rect.ScreenToLocal(pixels.high).value_or(glm::vec2(0))};
}

// Beside the target, but on the screen.
static Area BoxBeside(const Area& target, glm::vec2 away, glm::vec2 size, const Area& screen)
{
    // Left or right of the target the arrow lies on its side. Sized 20 by 60, right of a target
    // 100 wide around x = 0, its box is 60 wide with its middle at (100 + 60) / 2 = 80, so it
    // starts at the target's edge, 50.
    const glm::vec2 box = away.x != 0 ? glm::vec2(size.y, size.x) : size;
    const glm::vec2 middle = target.Middle() + away * (target.Size() + box) * 0.5f;
    // The screen's low corner is applied last and wins when the box is larger than the screen.
    const glm::vec2 low = glm::max(glm::min(middle - box * 0.5f, screen.high - box), screen.low);
    return {low, low + box};
}

void UI_DarkenatorPointer::MoveTo(const Area& pixels, const std::vector<Area>& keptFree)
{
    auto& rect = GetObject().Need<Rect>();
    const Rect& around = *rect.Parent();
    const Area seen = ToLocal(around, pixels);
    auto boxOn = [&](EPointerPosition side)
    { return BoxBeside(seen, AwayFrom(side), rect.Size(), around.LocalArea()); };
    auto harmOn = [&](EPointerPosition side) // 2: it covers what it points at, 1: a counter
    {
        const Area box = boxOn(side);
        // Shrunk by one unit, because a box right beside the target shares an edge with it.
        if (box.Touches({seen.low + 1.0f, seen.high - 1.0f}))
            return 2;
        return int(std::ranges::any_of(keptFree, [&](const Area& kept) { return box.Touches(ToLocal(around, kept)); }));
    };
    using enum EPointerPosition;
    // Bottom comes last: there stands the rest of a house's sign.
    const EPointerPosition sides[] = {target->PointerType, Top, Right, Left, Bottom};
    // The first of equals wins, so the target's own side stays unless another does less harm: 2,
    // 2, 1, 0, 0 picks Left.
    const EPointerPosition side = *std::ranges::min_element(sides, {}, harmOn);

    const glm::vec2 away = AwayFrom(side);
    const Area box = boxOn(side);
    // The middle of the edge that faces the target, where the tip is.
    rect.SetOffset(box.Middle() - away * box.Size() * 0.5f);
    // Top gives 0 degrees, right -90, left 90.
    GetObject().SetLocalRotation(FromEuler({0, 0, glm::degrees(std::atan2(-away.x, away.y))}));
}

void UI_DarkenatorPointer::Hop()
{
    const BounceOverrideData& way = target->bounceOverride.AnimationOverride ? target->bounceOverride : hop;
    // The lower limit keeps fmod from a divisor of 0, which gives NaN.
    const double moment = std::fmod(Time::Unscaled(), std::max(way.Duration, 0.01f));
    arrow->SetOffset({0, target->ShouldBounce ? way.curve.Evaluate(float(moment)) : 0});
}
