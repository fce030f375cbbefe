#pragma once

#include "engine/scene/bound_operation.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/pointer.h"

// Moves its content behind its own rectangle: by a finger, with a swing, or by the wheel. Nothing is seen outside.
class ScrollView final : public Clip, public PointerListener
{
public:
    static void Describe(Class<ScrollView>& c);

    Ref<Rect> content;
    bool horizontal = false;
    bool vertical = true;
    bool inertia = true;
    float slowdown = 0.135f; // the part of its speed that is left after a second
    float spring = 0.08f;    // seconds that it needs to come back from beyond an end; 0 doesn't go there
    float wheelStep = 120;
    Ref<Rect> horizontalThumb; // shows in its parent which part is seen
    Ref<Rect> verticalThumb;
    Signal<glm::vec2> scrolled; // with the new position
    BoundOperation scroll;

    // 0 to 1 from the left, and from the bottom: 1 is the top.
    glm::vec2 NormalizedPosition() const;
    void SetNormalizedPosition(glm::vec2 position);
    void ScrollTo(const Rect& item); // as far as needed to see all of it, also a frame around it
    void StopMotion() { speed = glm::vec2(0); }

    void OnPressBelow(const Touch&) override { StopMotion(); }
    bool CanDrag(glm::vec2 direction) const override;
    void OnDragStart(const Touch&) override { isDragged = true; }
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch&) override { isDragged = false; }
    bool OnWheel(float steps) override;

protected:
    void OnEnable() override { isDragged = false; }
    void OnLateUpdate() override;

private:
    // Where the content is in the view, and how far it can scroll.
    struct ScrollRange
    {
        glm::vec2 low;    // of the content, from that of the view
        glm::vec2 hidden; // how much longer it is
    };
    ScrollRange GetScrollRange() const;
    glm::vec2 Overscroll() const; // how far it has to move back from beyond an end
    void Move(glm::vec2 by);
    void ShowPosition();

    glm::vec2 speed{0};
    bool isDragged = false;
    glm::vec2 shownPosition{-1};
    glm::vec2 shownPart{-1};
};
