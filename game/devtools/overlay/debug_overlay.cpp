/*
 * Collects keyed lines of text and shows them over the game, in a corner or beside the object they
 * are about. SetActive makes the overlay and hooks ShowLine into DebugCanvas; from there LinesOf
 * picks the label, making one for an owner that has none. Late in each frame the overlay adds the
 * fields of watched components, refreshes the corner and drops labels whose owner is gone, while
 * each label sizes and places itself.
 */
#include "game/devtools/overlay/debug_overlay.h"

#include "engine/core/value_types.h"
#include "engine/draw/camera.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "game/framework/helpers/collections.h"
#include "game/records/debug_canvas.h"

#include <algorithm>
#include <cfloat>
#include <climits>

// Lines

DESCRIBE(DebugObject)
{
    c.Extends<Component>();
    FIELDS(textMesh);
}

bool DebugObject::ShowLines()
{
    std::string text;
    for (const auto& [key, value] : lines)
        if (!value.empty())
            text += key + ":" + value + "\n";
    // Has to be asked before the text is moved away. An empty text is set too, so that old lines
    // vanish.
    const bool hasLines = !text.empty();
    textMesh->SetText(std::move(text));
    return hasLines;
}

DESCRIBE(DebugTransform)
{
    c.Extends<DebugObject>();
    c.Operation("ToggleVisible", &DebugTransform::ToggleVisible);
}

void DebugTransform::ToggleVisible()
{
    Visible = !Visible;
    GetObject().SetSiblingIndex(INT_MAX); // over its neighbours
}

void DebugTransform::OnLateUpdate()
{
    if (!targetTransform)
        return;
    // Follow needs the size that Fit sets to keep the whole label in view.
    Fit();
    Follow();
}

void DebugTransform::Fit()
{
    static constexpr glm::vec2 closedSize{40}, padding{10, 6}; // as in content
    if (Visible)
        ShowLines();
    else
        textMesh->SetText("i");
    GetObject().Need<Rect>().SetSize(Visible ? textMesh->PreferredSize(FLT_MAX) + 2.0f * padding : closedSize);
}

// It stays on the screen, and beside what floats over a fighter.
void DebugTransform::Follow()
{
    const Camera* camera = Camera::Main();
    const Rect& rect = GetObject().Need<Rect>();
    const std::optional<glm::vec2> pixel = camera ? camera->WorldToScreen(targetTransform->Position()) : std::nullopt;
    const std::optional<glm::vec2> place = pixel ? rect.Parent()->ScreenToLocal(*pixel) : std::nullopt;
    if (!place)
        return;
    const Area room = rect.Parent()->LocalArea();
    const glm::vec2 beside = *place + glm::vec2(70, -10);
    // In a room from 0 to 1000, a label 120 wide that should stand at 950 is moved to 880. The
    // lower bound is applied last, so a label larger than the room starts at its low corner.
    GetObject().SetLocalPosition({glm::max(room.low, glm::min(beside, room.high - rect.Size())), 0});
}

// The overlay

DESCRIBE(DebugOverlay)
{
    c.Extends<Component>();
    FIELDS(aboutEverything, labelTemplate);
}

void DebugOverlay::SetActive(bool active)
{
    if (active && !instance)
    {
        instance = &Instantiate("debug/overlay").Need<DebugOverlay>();
        World::Current().MakePersistent(instance->GetObject());
    }
    if (instance)
        instance->GetObject().SetActive(active);
    // Hooked in only once the instance exists, since ShowLine uses it without a test. For the same
    // reason OnDestroy takes the hook away.
    DebugCanvas::showLine = active ? &ShowLine : nullptr;
}

void DebugOverlay::OnDestroy()
{
    DebugCanvas::showLine = nullptr;
}

void DebugOverlay::ShowLine(std::string_view key, std::string value, SceneObject* owner)
{
    instance->LinesOf(owner).SetLine(key, std::move(value));
}

DebugObject& DebugOverlay::LinesOf(SceneObject* owner)
{
    if (!owner)
        return *aboutEverything;
    const auto found =
        std::ranges::find(debugTransforms, owner, [](const auto& label) { return label->targetTransform.Get(); });
    if (found != debugTransforms.end())
        return **found;
    DebugTransform& label = Instantiate(labelTemplate, &GetObject());
    // The search above goes by this target, so without it each further line would make another
    // label.
    label.targetTransform = owner;
    debugTransforms.push_back(&label);
    return label;
}

void DebugOverlay::ShowFields()
{
    // Entries whose component is gone must go first, as the loop calls into each one that is left.
    std::erase_if(DebugCanvas::debugClasses, [](const auto& entry) { return !entry.TargetClass; });
    for (const auto& [component, wanted] : DebugCanvas::debugClasses)
    {
        if (!component->IsRunning())
            continue;
        // The cast gives the address of the whole object, whatever its class; that of its
        // Component part may differ.
        const Json fields = component->GetClass().WriteFields(dynamic_cast<const void*>(component.Get()));
        for (const auto& [name, value] : fields.All())
            if (wanted.empty() || UvUtils::Contains(wanted, name))
                ShowLine(name, value.Dump(), &component->GetObject());
    }
}

void DebugOverlay::OnLateUpdate()
{
    ShowFields();
    aboutEverything->GetObject().SetActive(aboutEverything->ShowLines());
    std::erase_if(debugTransforms,
                  [](const Ref<DebugTransform>& label)
                  {
                      // A label goes with its lines as soon as its owner is switched off. If the
                      // owner is written about again, LinesOf makes a new one, which starts
                      // closed.
                      const bool isGone = !label->targetTransform || !label->targetTransform->IsActiveInTree();
                      if (isGone)
                          label->GetObject().Destroy();
                      return isGone;
                  });
}
