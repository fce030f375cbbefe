#pragma once

#include "engine/scene/component.h"

class ShowHideTweenAnimator;
class UILocLabelTextMesh;
struct LocStruct;

// A banner that slides in, tells one thing, and slides out.
class UI_NavigationNotification : public Component
{
public:
    static void Describe(Class<UI_NavigationNotification>& c);

    void ShowNotification(const LocStruct& message, float seconds); // what it told before is cut short
    bool IsTelling(const LocStruct& message) const;
    void HideNotification();
    void ClearNotification(); // gone at once

    bool IsShowing = false; // until it has slid out
    bool IsHiding = false;

protected:
    void OnDisable() override { ClearNotification(); }

private:
    Task<> ShowFor(float seconds);
    Task<> SlideOut();

    Ref<UILocLabelTextMesh> messageText;
    Ref<ShowHideTweenAnimator> slide;
    Task<> notificationTask;
};
