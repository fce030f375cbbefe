#pragma once

#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"

// A value between two ends. A progress bar is one without a knob that isn't interactable.
class Slider : public Control
{
public:
    static void Describe(Class<Slider>& c);
    Slider() { pressedScale = 1; }

    float min = 0;
    float max = 1;
    bool wholeNumbers = false;
    bool vertical = false;
    Ref<Image> filled;     // shows the part below the value
    Ref<Rect> knob;        // moves along its parent
    BoundOperation change; // called with the new value
    Signal<float> changed;

    float Value() const { return value; }
    float Part() const; // 0 to 1 between the ends
    void Set(float newValue);
    void SetSilently(float newValue); // tells nobody

    void OnPress(const Touch& touch) override;
    bool CanDrag(glm::vec2 direction) const override;
    void OnDrag(const Touch& touch) override { FollowFinger(touch); }
    bool OnKey(std::string_view key, Modifiers) override; // the arrows move it, once Tab has selected it
    void OnFieldsChanged() override;

private:
    void FollowFinger(const Touch& touch);
    float value = 0;
};

// Turns its object for as long as it is seen, also while the game stands still: something is being loaded.
class Spinner : public Component
{
public:
    static void Describe(Class<Spinner>& c);

    float speed = -360; // degrees a second; below 0 like a clock
    int steps = 10;     // positions of a turn; 0 is smooth

protected:
    void OnUpdate() override;

private:
    float angle = 0;
};
