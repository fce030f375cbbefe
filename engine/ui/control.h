#pragma once

#include "engine/scene/bound_operation.h"
#include "engine/scene/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer.h"

// Something that can be pressed. It shows its state on its face: its own picture, or the one that content names.
class Control : public Component, public PointerListener
{
public:
    static void Describe(Class<Control>& c);

    // Its own flag; groups that it stands in may have switched it off as well.
    bool IsInteractable() const { return interactable; }
    void SetInteractable(bool on);
    // It looks switched off, and can still be pressed: whoever does so hears what it lacks.
    void SetGrey(bool on);
    bool IsGrey() const { return grey; }

    Signal<> clicked; // after it has done what it is there for

    bool showsStates = true;
    float pressedScale = 0.96f;
    glm::vec4 pressedTint{0.86f, 0.86f, 0.86f, 1};
    glm::vec4 disabledTint{0.5f, 0.5f, 0.55f, 1};
    std::string pressedPicture;
    std::string disabledPicture; // instead of the tint
    Ref<Image> face;

    bool CanBePressed() const override { return interactable; }
    bool CanBeSelected() const override { return true; }
    // Marks it for a player without a mouse, until something else is selected.
    void ShowFocusRing(bool visible);
    bool HasFocusRing() const { return bool(focusRing); }
    void OnSelected(bool selected) override;

    void OnPress(const Touch& touch) override;
    void OnRelease(const Touch& touch) override;
    void OnFieldsChanged() override { ShowState(); }

protected:
    void OnEnable() override { OnFieldsChanged(); }
    void OnDisable() override;
    void ShowState();
    void TellClicked();                              // an error in one listener ends only its own call
    virtual const std::string& StatePicture() const; // empty: its usual one
    Image* Face() const;
    Rect& GetRect() const;

private:
    void Shrink(bool on, float seconds);

    bool interactable = true;
    bool grey = false;
    bool pressed = false;
    glm::vec3 fullScale{1};
    Tween shrinking;
    Ref<SceneObject> focusRing;
};
