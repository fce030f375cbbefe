#pragma once

#include "engine/scene/animation_controller.h"

class UIPanelSettings;

// Previs: a scene of people who do one thing after the other, to see whether an idea works before anybody makes it.
//     ./play --scene tests/scenes/previs.json

// What one of them does: clips of a controller, with things that he holds. He stays in the last one.
class PrevisSettings : public Component
{
public:
    static void Describe(Class<PrevisSettings>& c);

    struct Keyframe
    {
        static void Describe(Class<Keyframe>& c);

        std::string clip;
        float exitTime = 1;      // how often it is played
        float blendTime = 0.25f; // seconds on the way to the next one
    };
    struct Prop
    {
        static void Describe(Class<Prop>& c);

        Ref<SceneObject> source; // "template" in content
        Ref<SceneObject> joint;  // that it is attached to
    };

    const Keyframe& GetKeyframe(int index) const { return keyframes.at(size_t(index)); }

protected:
    void OnCreate() override;

private:
    std::shared_ptr<const AnimationController> Plan() const;

    std::shared_ptr<const AnimationController> animationController;
    std::vector<Keyframe> keyframes;
    std::vector<Prop> props;
};

// All who take part.
class PrevisScene : public Component
{
public:
    static void Describe(Class<PrevisScene>& c);

    void BeginAgain();

private:
    std::vector<Ref<SceneObject>> props;
};

// Shows what lies below it as large as the game's panels are, in scenes that have no panels.
class UIRealScaleDebugImporter : public Component
{
public:
    static void Describe(Class<UIRealScaleDebugImporter>& c);

protected:
    void OnCreate() override;

private:
    Ref<UIPanelSettings> uiPanelSettings;
};
