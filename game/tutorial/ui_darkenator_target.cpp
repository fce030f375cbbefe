/*
 * Finds the things that lessons point at by the hash of their name, and works out where on the
 * screen they are and whether a tap would reach them. Named targets enter a shared list when
 * created and leave it when destroyed; Find asks that list before it searches the world.
 * ScreenArea measures controls by their graphics and figures by their models, and FindSight casts
 * a ray at the middle of that area to tell free, moved away and hidden apart.
 */
#include "game/tutorial/ui_darkenator_target.h"

#include "engine/core/value_types.h"
#include "engine/draw/camera.h"
#include "engine/draw/model.h"
#include "engine/scene/bounds.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/screen.h"
#include "game/records/loc_id.h"
#include "game/ui/panels/doorman.h"

DESCRIBE(UITargetBase)
{
    c.Extends<Component>();
    FIELDS(LookupString, registerGuid);
}

DESCRIBE(BounceOverrideData)
{
    FIELDS(AnimationOverride, curve, Duration);
}

DESCRIBE(UIDarkenatorTarget)
{
    c.Extends<UITargetBase>();
    FIELDS(PointerType, ShouldBounce, bounceOverride);
}

DESCRIBE(UIHighlightTarget)
{
    c.Extends<UIDarkenatorTarget>();
}

// Names

static std::vector<UITargetBase*> registered; // whatever was seen once

void UITargetBase::OnCreate()
{
    if (registerGuid && !LookupString.empty())
        registered.push_back(this);
}

void UITargetBase::OnDestroy()
{
    // The list holds plain pointers, so one left behind would dangle. Erasing one that was never
    // added does nothing.
    std::erase(registered, this);
}

int UITargetBase::HashOf(std::string_view lookupString)
{
    return lookupString.empty() ? 0 : LocKeyHash(lookupString);
}

int UITargetBase::GUID() const
{
    return HashOf(LookupString);
}

UITargetBase* UITargetBase::Find(int guid)
{
    // The first match that isn't running, kept in case no running one turns up.
    UITargetBase* hidden = nullptr;
    auto search = [&](const std::vector<UITargetBase*>& targets) -> UITargetBase*
    {
        // A guid of 0 stands for no name and must match nothing, or else it would find any
        // nameless target.
        for (UITargetBase* target : targets)
            if (guid != 0 && target->GUID() == guid)
            {
                if (target->IsRunning())
                    return target;
                hidden = hidden ? hidden : target;
            }
        return nullptr;
    };
    if (UITargetBase* seen = search(registered); seen || hidden)
        return seen ? seen : hidden;
    search(World::Current().FindAll<UITargetBase>(true));
    return hidden;
}

// Where it is

bool UIDarkenatorTarget::IsInWorld() const
{
    return !Rect::Of(GetObject());
}

Control* UIDarkenatorTarget::GetControl() const
{
    return GetObject().Find<Control>();
}

static constexpr Area nothing{glm::vec2(1e30f), glm::vec2(-1e30f)};

static Area Around(const Area& a, const Area& b)
{
    return {glm::min(a.low, b.low), glm::max(a.high, b.high)};
}

// Around all that a finger can touch of it: its own rectangle may be larger than what it shows.
static Area ControlArea(const Rect& rect)
{
    Area area = nothing;
    for (const Graphic* graphic : rect.GetObject().FindAll<Graphic>(false))
        if (graphic->takesTaps)
            area = Around(area, graphic->GetRect().ScreenArea());
    return area.low.x <= area.high.x ? area : rect.ScreenArea();
}

static Area BoxArea(const Camera& camera, const glm::mat4& transform, const Bounds& box)
{
    Area area = nothing;
    for (int corner = 0; corner < 8; ++corner)
    {
        // The three bits of corner choose low or high for x, y and z: 5 is 101 in binary, so high
        // x, low y, high z.
        const glm::vec3 part(corner & 1, corner >> 1 & 1, corner >> 2);
        const glm::vec3 point = transform * glm::vec4(glm::mix(box.low, box.high, part), 1);
        // Corners without a pixel are left out; if all are, the area stays nothing.
        if (const auto pixel = camera.WorldToScreen(point))
            area = Around(area, {*pixel, *pixel});
    }
    return area;
}

// Around its models. Its middle is where most of it is seen, so that a stretched arm moves no arrow.
static Area FigureArea(const Camera& camera, const SceneObject& figure)
{
    Area area = nothing;
    float sum = 0, weight = 0;
    for (const Model* model : figure.FindAll<Model>(false))
    {
        const Mesh* mesh = model->GetMesh();
        const Area part = mesh && !mesh->IsEmpty()
                              ? BoxArea(camera, model->GetObject().WorldMatrix(), {mesh->low, mesh->high})
                              : nothing;
        if (part.low.x > part.high.x)
            continue;
        area = Around(area, part);
        const float size = part.Size().x * part.Size().y;
        sum += part.Middle().x * size;
        weight += size;
    }
    if (weight == 0) // where nobody looks, people have no limbs: they would stand there
        return BoxArea(camera, figure.WorldMatrix(), {{-0.3f, 0, -0.3f}, {0.3f, 1.8f, 0.3f}});
    // Weighted by size on the screen. A body over x 100 to 140 of size 4000 and an arm over 140 to
    // 180 of size 1000 give (120 * 4000 + 160 * 1000) / 5000 = 128. half is then 52 and the area
    // 76 to 180, widened so that 128 is its middle and it still holds all parts.
    const float middle = sum / weight;
    const float half = std::max(area.high.x - middle, middle - area.low.x);
    return {{middle - half, area.low.y}, {middle + half, area.high.y}};
}

std::optional<Area> UIDarkenatorTarget::ScreenArea() const
{
    if (!GetObject().IsActiveInTree())
        return {};
    if (const Rect* rect = Rect::Of(GetObject()))
        return ControlArea(*rect);
    const Camera* camera = Camera::Main();
    const Area area = camera ? FigureArea(*camera, GetObject()) : nothing;
    return area.low.x <= area.high.x ? std::optional(area) : std::nullopt;
}

static bool IsFaded(const SceneObject& object)
{
    for (const SceneObject* above = &object; above; above = above->Parent())
        if (const auto group = above->Find<CanvasGroup>(); group && group->alpha <= 0)
            return true;
    return false;
}

UIDarkenatorTarget::Sight UIDarkenatorTarget::FindSight() const
{
    const std::optional<Area> area = ScreenArea();
    if (!area || IsFaded(GetObject()))
        return Sight::Hidden;
    if (!Area{glm::vec2(0), Screen::Size()}.Contains(area->Middle()))
        return Sight::MovedAway;
    const std::vector<Pointer::Hit> hits = Pointer::Raycast(area->Middle());
    // A thing in the world needs no hit of its own, while a control within reach would be hit
    // itself.
    if (hits.empty())
        return IsInWorld() ? Sight::Free : Sight::MovedAway;
    const Pointer::Hit& nearest = hits.front();
    if (IsInWorld() ? nearest.IsOnWorld() : nearest.object->IsDescendantOf(GetObject()))
        return Sight::Free; // signs that float over a house belong to it
    const UIPanel* cover = Doorman::ScreenOf(*nearest.object);
    // Another panel on top counts as hidden, which lets the pointer's time run out; something of
    // the target's own panel, or of none, counts as moved away.
    const bool isCoveredByScreen = cover && cover != Doorman::ScreenOf(GetObject());
    return isCoveredByScreen ? Sight::Hidden : Sight::MovedAway;
}
