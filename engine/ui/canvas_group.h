#pragma once

#include "engine/ui/rect.h"

// Speaks for everything below it.
class CanvasGroup : public RectPart
{
public:
    static void Describe(Class<CanvasGroup>& c);

    float alpha = 1;
    bool interactable = true; // else nothing below it can be pressed
    bool blocksTaps = true;   // else fingers reach what is behind
    bool ignoresParents = false;

    void SetActive(bool on); // seen and pressed, or neither

protected:
    void Join(Rect& rect) override;
};

// Shows what is below it only inside of its own rectangle.
class Clip : public RectPart
{
public:
    static void Describe(Class<Clip>& c);

    glm::vec4 margin{0}; // left, top, right, bottom; below 0 shows more

protected:
    void Join(Rect& rect) override;
};
