#include "engine/ui/canvas.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/per_loop.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/canvas_camera.h"
#include "engine/ui/screen.h"
#include "engine/ui/ui_settings.h"

#include <algorithm>
#include <cmath>
#include <tuple>

DESCRIBE(Canvas)
{
    c.Extends<RectPart>();
    c.Field("mode", &Canvas::mode);
    c.Field("camera", &Canvas::camera);
    c.Field("sortingLayer", &Canvas::sortingLayer);
    c.Field("order", &Canvas::order);
    c.Field("takesTaps", &Canvas::takesTaps);
    c.Field("scales", &Canvas::scales);
    c.Field("referenceSize", &Canvas::referenceSize);
    c.Field("matchHeight", &Canvas::matchHeight);
    c.Field("depth", &Canvas::depth);
}

// Lays out whatever changed in a frame, once, at its end.
class LiveCanvases : public Object
{
public:
    static LiveCanvases& Current() { return PerLoop<LiveCanvases, Phase::EndOfFrame>(); }

    void Run()
    {
        for (Canvas* canvas : std::vector(list))
            canvas->GetRect().UpdateLayout();
    }

    std::vector<Canvas*> list;
};

void Canvas::OnEnable()
{
    LiveCanvases::Current().list.push_back(this);
    GetRect().UpdateLayout(); // whoever stands something on it at once needs its scale
}

void Canvas::OnDisable()
{
    std::erase(LiveCanvases::Current().list, this);
}

CanvasMode Canvas::ShownMode() const
{
    return mode == CanvasMode::Camera && !camera ? CanvasMode::Screen : mode;
}

static int LayerIndex(const std::string& layer)
{
    const std::vector<std::string>& layers = SettingsAssets::Get<UiSettings>()->sortingLayers;
    return int(std::ranges::find(layers, layer) - layers.begin());
}

std::vector<Canvas*> Canvas::All()
{
    using Place = std::tuple<int, float, int, int>;
    std::vector<std::pair<Place, Canvas*>> sorted;
    for (Canvas* canvas : LiveCanvases::Current().list)
    {
        if (canvas->GetRect().Parent())
            continue;
        CanvasMode shown = canvas->ShownMode();
        float cameraOrder = canvas->camera && shown != CanvasMode::Screen ? canvas->camera->Order() : 0;
        Place place(shown == CanvasMode::Screen, cameraOrder, LayerIndex(canvas->sortingLayer), canvas->order);
        sorted.emplace_back(place, canvas);
    }
    std::ranges::stable_sort(sorted, {}, &std::pair<Place, Canvas*>::first);
    std::vector<Canvas*> all;
    for (const auto& [place, canvas] : sorted)
        all.push_back(canvas);
    return all;
}

float Canvas::PixelsAUnit() const
{
    if (!scales)
        return 1;
    glm::vec2 factors = Screen::Size() / referenceSize;
    return std::exp2(std::lerp(std::log2(factors.x), std::log2(factors.y), matchHeight));
}

void Canvas::Fit(Rect& rect) const
{
    if (mode == CanvasMode::World)
        return rect.SetBox(GetObject().Local().position, rect.size);
    const float unit = PixelsAUnit();
    const glm::vec2 size = Screen::Size() / unit;
    if (ShownMode() == CanvasMode::Camera)
        return StandBefore(*camera, rect, size);
    rect.SetBox(Screen::Size() * rect.pivot, size);
    if (GetObject().Local().scale != glm::vec3(unit))
        GetObject().SetLocalScale(glm::vec3(unit));
}

void Canvas::StandBefore(const CanvasCamera& seenBy, Rect& rect, glm::vec2 size) const
{
    const glm::mat4 toWorld = glm::inverse(seenBy.WorldToView());
    auto corner = [&](float x, float y)
    {
        glm::vec4 near = toWorld * glm::vec4(x, y, -1, 1), far = toWorld * glm::vec4(x, y, 1, 1);
        return glm::mix(glm::vec3(near) / near.w, glm::vec3(far) / far.w, depth);
    };
    const glm::vec3 low = corner(-1, -1);
    const glm::vec3 right = (corner(1, -1) - low) / size.x, up = (corner(-1, 1) - low) / size.y;
    Transform place;
    place.position = low + right * (size.x * rect.pivot.x) + up * (size.y * rect.pivot.y);
    place.scale = glm::vec3(glm::length(right), glm::length(up), glm::length(up));
    const glm::vec3 x = glm::normalize(right), y = glm::normalize(up);
    place.rotation = glm::quat_cast(glm::mat3(x, y, glm::cross(x, y)));
    const Transform& now = GetObject().Local();
    if (now.position != place.position || now.scale != place.scale || now.rotation != place.rotation)
        GetObject().SetLocal(place);
    rect.SetBox(place.position, size);
}

std::optional<Ray> Canvas::RayThrough(glm::vec2 pixel) const
{
    if (ShownMode() == CanvasMode::Screen)
        return Ray{{pixel, -1}, {0, 0, 1}};
    return camera ? std::optional(Ray::Through(camera->WorldToView(), pixel / Screen::Size())) : std::nullopt;
}

std::optional<glm::vec2> Canvas::ToScreen(glm::vec3 worldPoint) const
{
    if (ShownMode() == CanvasMode::Screen)
        return glm::vec2(worldPoint);
    glm::vec4 seen = camera ? camera->WorldToView() * glm::vec4(worldPoint, 1) : glm::vec4(0);
    return seen.w > 0 ? std::optional((glm::vec2(seen) / seen.w + 1.0f) * 0.5f * Screen::Size()) : std::nullopt;
}
