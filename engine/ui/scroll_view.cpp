/*
 * Scrolls by changing the offset of the content: drags, the wheel, calls from code and the swing
 * all end in Move. GetScrollRange compares the laid out rectangles, and Overscroll derives from it
 * the way back from beyond an end. OnLateUpdate carries on the motion when no finger drags, then
 * ShowPosition sets the thumbs and tells listeners, at most once per update however many moves
 * came before.
 */
#include "engine/ui/scroll_view.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"

#include <cmath>
#include <glm/common.hpp>

DESCRIBE(ScrollView)
{
    c.Extends<Clip>();
    FIELDS(content, horizontal, vertical, inertia, slowdown, spring, wheelStep, horizontalThumb, verticalThumb, scroll);
}

ScrollView::ScrollRange ScrollView::GetScrollRange() const
{
    if (!content)
        return {glm::vec2(0), glm::vec2(0)};
    const Area view = GetRect().LocalArea(), inside = content->LocalArea();
    // Read after LocalArea, whose layout may still move the content. The sum holds for content
    // that is a direct child of the view.
    const glm::vec2 place(content->GetObject().Local().position);
    return {place + inside.low - view.low, glm::max(inside.Size() - view.Size(), 0.0f)};
}

glm::vec2 ScrollView::NormalizedPosition() const
{
    // With a view of 100 and content of 300, 200 is hidden: low is 0 at the bottom and -200 at the
    // top, which gives 0 and 1. Beyond an end the result leaves that range.
    const ScrollRange range = GetScrollRange();
    return {range.hidden.x > 0 ? -range.low.x / range.hidden.x : 0,
            range.hidden.y > 0 ? -range.low.y / range.hidden.y : 1};
}

void ScrollView::SetNormalizedPosition(glm::vec2 position)
{
    const ScrollRange range = GetScrollRange();
    StopMotion();
    Move((-position * range.hidden - range.low) * glm::vec2(range.hidden.x > 0, range.hidden.y > 0));
    Move(Overscroll()); // what is too short to scroll may still lie where something longer did
}

void ScrollView::ScrollTo(const Rect& item)
{
    static constexpr float frame = 14; // of what is chosen or has the focus
    const Area view = GetRect().LocalArea(), inside = item.LocalArea();
    // Goes through the world, so the item may lie at any depth below the content.
    const glm::mat4 toView = glm::inverse(GetObject().WorldMatrix()) * item.GetObject().WorldMatrix();
    const glm::vec2 low(toView * glm::vec4(inside.low, 0, 1)), high(toView * glm::vec4(inside.high, 0, 1));
    StopMotion();
    // Each term is zero where that side already has its frame: an item starting 5 above the view's
    // low edge moves by 9.
    Move(glm::max(view.low + frame - low, 0.0f) + glm::min(view.high - frame - high, 0.0f));
    Move(Overscroll());
}

// How far the content has to move so that it covers the view again; one that is shorter keeps to its beginning.
glm::vec2 ScrollView::Overscroll() const
{
    const ScrollRange range = GetScrollRange();
    // With 200 hidden, a low of 30 gives -30 and one of -230 gives 30; in between it is 0.
    glm::vec2 way = glm::clamp(range.low, -range.hidden, glm::vec2(0)) - range.low;
    // The clamp alone would put short content at the bottom. Content of 60 in a view of 100 gets
    // 40 more and lies at the top.
    if (content && range.hidden.y == 0)
        way.y += GetRect().Size().y - content->Size().y;
    return way;
}

void ScrollView::Move(glm::vec2 by)
{
    by *= glm::vec2(horizontal, vertical);
    if (content && by != glm::vec2(0))
        content->SetOffset(content->Offset() + by);
}

bool ScrollView::CanDrag(glm::vec2 direction) const
{
    return (horizontal && std::abs(direction.x) >= std::abs(direction.y)) ||
           (vertical && std::abs(direction.y) >= std::abs(direction.x));
}

void ScrollView::OnDrag(const Touch& touch)
{
    std::optional<glm::vec2> to = GetRect().ScreenToLocal(touch.position);
    std::optional<glm::vec2> from = GetRect().ScreenToLocal(touch.position - touch.delta);
    if (!to || !from)
        return;
    glm::vec2 by = *to - *from;
    // Opposite signs mean that the finger pulls further away from the end; the way back isn't
    // slowed.
    for (int axis = 0; axis < 2; ++axis)
        if (Overscroll()[axis] * by[axis] < 0)
            by[axis] *= spring > 0 ? 0.4f : 0.0f; // it pulls back
    Move(by);
    const float second = std::max(Time::UnscaledDelta(), 1e-3f);
    // A running mean, so that one jerky step doesn't decide the throw: at 60 frames a second a new
    // step weighs 0.2.
    speed = glm::mix(speed, by / second, std::min(second * 12, 1.0f));
}

bool ScrollView::OnWheel(float steps)
{
    const glm::vec2 hidden = GetScrollRange().hidden;
    const bool sideways = !vertical || (horizontal && hidden.y == 0);
    // The flag picks the axis: !sideways is 0 for x and 1 for y.
    if (hidden[!sideways] == 0)
        return false;
    StopMotion();
    glm::vec2 by(0);
    by[!sideways] = steps * wheelStep * (sideways ? 1.0f : -1.0f);
    Move(by);
    Move(Overscroll());
    return true;
}

void ScrollView::OnLateUpdate()
{
    const float second = Time::UnscaledDelta();
    if (!isDragged && content)
    {
        if (glm::dot(speed, speed) > 1 && inertia)
        {
            Move(speed * second);
            // The power makes the loss independent of the frame rate: 1000 falls to 135 in a
            // second at a slowdown of 0.135.
            speed *= std::pow(slowdown, second);
        }
        else
            StopMotion();
        const glm::vec2 back = Overscroll();
        const glm::vec2 beyond(back.x != 0, back.y != 0);
        speed *= 1.0f - beyond * std::min(second * 12, 1.0f);
        const bool isNear = std::abs(back.x) + std::abs(back.y) < 0.5f;
        // At 60 frames a second and a spring of 0.08 this covers about 19% of the way. The last
        // half unit goes at once, as the curve would never arrive; a spring of 0 goes all the way
        // without dividing by it.
        Move(back * (spring > 0 && !isNear ? 1 - std::exp(-second / spring) : 1.0f));
    }
    else if (isDragged)
        speed *= std::exp(-second * 12); // a finger that rests before it lets go throws nothing
    ShowPosition();
}

void ScrollView::ShowPosition()
{
    const glm::vec2 position = NormalizedPosition();
    const glm::vec2 length = GetRect().Size();
    // A view of 100 with 200 hidden gives a third. The lower bound avoids 0 / 0 in an empty view.
    const glm::vec2 part = length / glm::max(length + GetScrollRange().hidden, 1.0f);
    if (position == shownPosition && part == shownPart)
        return;
    // The first pass only sets the thumbs: nothing has scrolled yet.
    const bool isFirst = shownPosition == glm::vec2(-1);
    shownPosition = position;
    shownPart = part;
    for (int axis = 0; axis < 2; ++axis)
        if (Rect* thumb = (axis == 0 ? horizontalThumb : verticalThumb).Get())
        {
            // Clamped, so that the thumb stays in its track while the content is beyond an end.
            const float from = glm::clamp(position[axis], 0.0f, 1.0f) * (1 - part[axis]);
            RectPlace place = thumb->Place();
            place.anchorMin[axis] = from;
            place.anchorMax[axis] = from + part[axis];
            thumb->SetPlace(place);
            thumb->GetObject().SetActive(part[axis] < 0.999f);
        }
    if (isFirst)
        return;
    scroll.Call(*this);
    scrolled(position);
}
