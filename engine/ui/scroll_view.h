#pragma once

#include "engine/scene/bound_operation.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/pointer.h"

// Moves its content behind its own rectangle: by fingers, with a swing, or by the wheel. Nothing is seen outside.
class ScrollView : public Clip, public PointerListener
{
public:
    static void Describe(Class<ScrollView>& c);

    Ref<Rect> content;
    bool horizontal = false;
    bool vertical = true;
    bool inertia = true;
    float slowdown = 0.135f; // the part of its speed that is left after a second
    float elasticity = 0.1f; // seconds that it takes to come back from beyond an end; 0 stops there
    float wheelStep = 120;   // canvas units
    Ref<Rect> verticalThumb;
    Ref<Rect> horizontalThumb;

    BoundOperation scroll;
    Signal<glm::vec2> scrolled; // with the new position

    // 0 to 1; from the left, and from the bottom: 1 is the top.
    glm::vec2 NormalizedPosition() const;
    void SetNormalizedPosition(glm::vec2 position);
    void ScrollTo(const Rect& item); // as far as needed to see it
    void StopMotion() { speed = glm::vec2(0); }

    void OnPress(const Touch&) override { StopMotion(); }
    bool TakesDrag(glm::vec2 direction) const override;
    void OnDragStart(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;
    bool OnWheel(float steps) override;

protected:
    void OnLateUpdate() override;

private:
    Area HiddenRoom() const; // how far the content may move
    void MoveContent(glm::vec2 by, bool beyondEnds);
    void ShowPosition();

    glm::vec2 speed{0};
    glm::vec2 lastPosition{-1};
    bool isDragged = false;
};
