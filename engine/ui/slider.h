#pragma once

#include "engine/ui/control.h"

// A value between two ends. Also a progress bar: then it has no knob and isn't interactable.
class Slider : public Control
{
public:
    static void Describe(Class<Slider>& c);

    float min = 0;
    float max = 1;
    bool wholeNumbers = false;
    FillFrom from = FillFrom::Left; // where its lower end is
    Ref<Image> filled;              // shows the part below the value
    Ref<Rect> knob;
    BoundOperation change; // gets the new value, unless content fixes another argument
    Signal<float> changed;

    float Value() const { return value; }
    float Part() const; // 0 to 1 between the ends
    void Set(float newValue);
    void SetSilently(float newValue); // tells nobody

    void OnPress(const Touch& touch) override;
    bool TakesDrag(glm::vec2 direction) const override;
    void OnDrag(const Touch& touch) override;
    void OnFieldsChanged() override;

protected:
    void OnEnable() override;

private:
    void FollowFinger(glm::vec2 pixel);
    void ShowValue();
    float value = 0;
};
