#pragma once

#include "engine/core/callback.h"
#include "engine/scene/component.h"
#include "engine/scene/curve.h"

class Label;

// An amount that counts up to its new value.
class UI_LerpText : public Component
{
public:
    static void Describe(Class<UI_LerpText>& c);

    // Counts down only when told to; otherwise a smaller amount is there at once, as is any while nobody sees it. Then,
    // and when another one overtakes it, it is never complete.
    void Set(double value, Callback<void()> onComplete = {}, bool lerpDown = false);
    void Set(double from, double to, Callback<void()> onComplete = {});
    void SetTextDirectly(std::string text); // the amount stays as it is

    double CurrentValue() const { return currentValue; }
    float LerpTime() const { return lerpTime; }

protected:
    void OnUpdate() override;
    void OnDisable() override { Stop(); }

private:
    void Stop(); // at the new value
    void Show(double value, bool isRunning = false);
    Label& GetLabel() const;

    float lerpTime = 1; // seconds
    Curve curve{{{0, 0}, {1, 1}}};
    Ref<Label> text; // its own object's, if none is named

    double targetValue = 0;
    double currentValue = 0;
    double previousValue = 0; // where this count began
    float elapsed = 0;        // seconds of it
    bool isCounting = false;
    Callback<void()> onComplete;
};
