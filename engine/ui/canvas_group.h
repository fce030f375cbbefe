#pragma once

#include "engine/ui/rect.h"

// Sets for everything below it how opaque it is, and whether it can be touched.
class CanvasGroup final : public RectPart
{
public:
    static void Describe(Class<CanvasGroup>& c);

    float alpha = 1;
    bool interactable = true;    // else nothing below it can be pressed
    bool blocksTaps = true;      // else fingers reach what is behind
    bool ignoresParents = false; // groups above it don't count
    double paysFrom = 0;         // Time::Unscaled: before that, what costs something can't be pressed

    void SetActive(bool on); // seen and pressed, or neither

    // Whether all groups that an object stands in let it be pressed.
    static bool AllowsInteraction(const SceneObject& object);
    static bool AllowsPaying(const SceneObject& object);

    void OnFieldsChanged() override {}

protected:
    void Register(RectParts& parts) override { parts.group = this; }
};

// Shows what is below it only inside of its own rectangle.
class Clip : public RectPart
{
public:
    static void Describe(Class<Clip>& c);

    glm::vec4 margin{0}; // left, top, right, bottom; below 0 shows more

    void OnFieldsChanged() override {}

protected:
    void Register(RectParts& parts) override { parts.clip = this; }
};
