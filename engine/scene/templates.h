#pragma once

#include "engine/core/json.h"
#include "engine/scene/scene_object.h"

#include <string_view>

// Templates are trees of configured objects that never run, read from content/templates/NAME.json:
//
//     { "PNL_NextArea": { "reward": "Card/Reward" },
//       "children": { "Card": { "use": "widgets/card", "title": "Next area", "click": "UI_OnContinue" } } }
//
// Capital keys are components with their described fields ("rect" is short for Rect). The others: "children" by name,
// "position", "rotation" (degrees), "scale" (one number or three), "active", "layer", "tag". A text in a reference
// field is a path inside the file's tree ("." is its root); "template:NAME" is another template, "settings:CLASS" the
// settings of that class.
//
// "use" begins with a copy of another template; the rest of the object then changes that copy, its parts by their
// paths:
//
//     { "use": "widgets/popup",
//       "children": { "Window/Content/Text": { "Label": { "size": 36 } },
//                     "Window/Content/Buttons/OK": { "use": "widgets/button", "labelKey": "Button_OK" },
//                     "Window/Close": null } }
//
// So a part with "use" is added, null takes one away, and any other is changed. A path that leads nowhere is an error.
//
// A template may offer short names for what is usually changed. They go before all other keys, and whoever uses the
// template offers them too:
//
//     "offers": { "title": "Caption/Label.text",      // a component's field
//                 "closes": "Close/Object.active",    // or a key of the object itself, which may be an offer too:
//                 "price": "Buttons/Buy/Object.price" }
namespace Templates
{
// Read once and kept. Throws when there is no such file or it is no JSON; smaller faults are logged with file and line
// and that object or field is left out.
Ref<SceneObject> Get(std::string_view name);
bool Exists(std::string_view name);
void ClearCache(); // the next Get reads again

// Builds a tree that never runs out of a JSON object; roots of scenes are its children.
Ref<SceneObject> Build(const Json& json, std::string name);

// What a reference field means by "template:NAME" or "settings:CLASS"; none for any other text.
Ref<Object> FindAsset(std::string_view path);
// Gives a reference field the object, or the first of its components that fits.
bool Assign(const std::function<bool(Object*)>& assign, Object& target);

// How many faults were found since the start: for ./check.
int Problems();
} // namespace Templates

// A copy of a template or of a live object: described fields as they stand, references pointed into the copy, run-time
// fields fresh. It begins to live at once, below the parent or as a root.
SceneObject& Instantiate(const SceneObject& source, SceneObject* parent = nullptr, bool active = true);
SceneObject& Instantiate(std::string_view templateName, SceneObject* parent = nullptr, bool active = true);

// The same with settings, as content gives them beside "use": offers, positions, components. They are there before the
// copy begins to live; wrong ones are logged and left out.
//     Instantiate("people/person", {{"coat", "teal"}, {"hat", hats.Find(id)}, {"PathWalk", way}}, &street);
SceneObject& Instantiate(const SceneObject& source, const Json::Members& settings, SceneObject* parent = nullptr,
                         bool active = true);
SceneObject& Instantiate(std::string_view templateName, const Json::Members& settings, SceneObject* parent = nullptr,
                         bool active = true);

template <class T>
T& Instantiate(const Ref<T>& source, SceneObject* parent = nullptr)
{
    return Instantiate(source->GetObject(), parent).template Need<T>();
}
