#pragma once

#include "engine/scene/bound_operation.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer.h"

// Something that can be pressed, and shows it on its face: its own picture, or the one that content names.
class Control : public Component, public PointerListener
{
public:
    static void Describe(Class<Control>& c);

    // Its own flag. Groups above it may have switched it off as well.
    bool IsInteractable() const { return interactable; }
    void SetInteractable(bool on);

    bool showsStates = true;
    float pressedScale = 0.96f;
    glm::vec4 pressedTint{0.88f, 0.88f, 0.88f, 1};
    glm::vec4 disabledTint{0.6f, 0.6f, 0.6f, 1};
    std::string pressedPicture;
    std::string disabledPicture; // instead of the tint
    Ref<Image> face;

    void OnPress(const Touch& touch) override;
    void OnRelease(const Touch& touch) override;
    void OnFieldsChanged() override { ShowState(); }

protected:
    void OnEnable() override { ShowState(); }
    void OnDisable() override;
    bool IsPressed() const { return pressed; }
    void ShowState();

private:
    void Shrink(bool on);

    bool interactable = true;
    bool pressed = false;
    glm::vec3 fullScale{1};
    bool isShrunk = false;
};
