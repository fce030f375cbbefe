#pragma once

#include "engine/core/ordered_map.h"
#include "engine/scene/scene_object.h"

class Label;

// Lines of the overlay: a key, and the value that it had last.
class DebugObject : public Component
{
public:
    static void Describe(Class<DebugObject>& c);

    void SetLine(std::string_view key, std::string value) { lines[std::string(key)] = std::move(value); }
    bool ShowLines(); // false when there are none

protected:
    Ref<Label> textMesh;

private:
    OrderedMap<std::string, std::string> lines; // an empty value isn't shown
};

// Those about something in the world. They follow it, as an "i" at first; a tap opens them.
class DebugTransform : public DebugObject
{
public:
    static void Describe(Class<DebugTransform>& c);

    void ToggleVisible();

    Ref<SceneObject> targetTransform;

protected:
    void OnLateUpdate() override;

private:
    void Fit();
    void Follow();

    bool Visible = false;
};

// Shows over the game what it writes by DebugCanvas::DebugOnScreen.
class DebugOverlay : public Component
{
public:
    static void Describe(Class<DebugOverlay>& c);

    static void SetActive(bool active);

protected:
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    static void ShowFields();
    static void ShowLine(std::string_view key, std::string value, SceneObject* owner);
    DebugObject& LinesOf(SceneObject* owner);

    Ref<DebugObject> aboutEverything; // in a corner, while there is something to say
    Ref<DebugTransform> labelTemplate;
    std::vector<Ref<DebugTransform>> debugTransforms;
    static inline Ref<DebugOverlay> instance; // none until somebody wants to see it
};
