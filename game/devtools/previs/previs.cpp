/*
 * Builds an animation controller from a list of keyframes, so that a person plays clips one after
 * the other, and attaches props to his joints. Another component starts its listed objects anew by
 * switching them off and on, and a third moves its children onto a canvas made from the panel
 * settings.
 */
#include "game/devtools/previs/previs.h"

#include "engine/core/content.h"
#include "engine/core/value_types.h"
#include "engine/scene/animator.h"
#include "engine/scene/templates.h"
#include "game/ui/panels/ui_canvas_settings.h"
#include "game/ui/panels/ui_panel_settings.h"

DESCRIBE(PrevisSettings::Keyframe)
{
    FIELDS(clip, exitTime, blendTime);
}

DESCRIBE(PrevisSettings::Prop)
{
    c.Field("template", &PrevisSettings::Prop::source);
    FIELDS(joint);
}

DESCRIBE(PrevisSettings)
{
    c.Extends<Component>();
    FIELDS(animationController, keyframes, props);
}

DESCRIBE(PrevisScene)
{
    c.Extends<Component>();
    FIELDS(props);
    c.Operation("BeginAgain", &PrevisScene::BeginAgain);
}

DESCRIBE(UIRealScaleDebugImporter)
{
    c.Extends<Component>();
    FIELDS(uiPanelSettings);
}

void PrevisSettings::OnCreate()
{
    GetObject().Need<Animator>().SetController(Plan());
    for (const Prop& prop : props)
        Instantiate(*prop.source, prop.joint.Get());
}

// The same clips, each in a state of its own that leads to the next.
std::shared_ptr<const AnimationController> PrevisSettings::Plan() const
{
    // States are named by their index, and each but the last leads to the next: of three
    // keyframes, 0 leads to 1 and 1 to 2, while 2 gets no "to".
    Json states = Json::NewObject();
    for (size_t i = 0; i < keyframes.size(); ++i)
    {
        Json state = Json::NewObject(), next = Json::NewObject(), to = Json::NewObject();
        state.Set("clip", keyframes[i].clip);
        next.Set("after", keyframes[i].exitTime);
        next.Set("blend", keyframes[i].blendTime);
        to.Set(ToText(i + 1), std::move(next));
        if (i + 1 < keyframes.size())
            state.Set("to", std::move(to));
        states.Set(ToText(i), std::move(state));
    }
    // Just the clips come from the controller's own file; the states in it give way to those built
    // above.
    const Json source = Content::ReadJson(Format("animations/{0}.json", animationController->name));
    Json plan = Json::NewObject();
    plan.Set("clips", source["clips"]);
    plan.Set("states", std::move(states));
    return AnimationController::Build(plan, GetObject().name);
}

// Animations begin anew where somebody was away.
void PrevisScene::BeginAgain()
{
    // Two passes, so that all are off before the first comes on again.
    for (const bool isThere : {false, true})
        for (const Ref<SceneObject>& prop : props)
            prop->SetActive(isThere);
}

void UIRealScaleDebugImporter::OnCreate()
{
    // A copy, so that the loop below walks a list that doesn't change while the children move to
    // another parent.
    const std::vector<Ref<SceneObject>> shown(GetObject().Children().begin(), GetObject().Children().end());
    SceneObject& canvas = uiPanelSettings->DefaultCanvas->CreateCanvas(GetObject(), nullptr, *uiPanelSettings);
    for (const Ref<SceneObject>& child : shown)
        child->SetParent(canvas.FindChild("Offset"), false);
}
