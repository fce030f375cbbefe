/*
 * Fits canvases to the screen, to a camera's view or to their place in the world, and leads points
 * from the screen to the world and back. Enabled canvases stand in one list per loop, whose Run
 * lays each of them out and checks its taps at the end of a frame. The same list, without those
 * that stand below another rectangle, is what All sorts. The effective mode and the scale decide
 * the result of Fit, and the conversions of points rest on the same mode and camera.
 */
#include "engine/ui/canvas.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/per_loop.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/screen.h"

#include <algorithm>
#include <cmath>
#include <tuple>

DESCRIBE(UiSettings)
{
    FIELDS(sortingLayers, dragDistance, focusRing);
}

DESCRIBE(Canvas)
{
    c.Extends<RectPart>();
    FIELDS(mode, camera, sortingLayer, order, takesTaps, scales, referenceSize, matchHeight, depth);
}

// Lays out whatever changed in a frame, once, at its end.
class LiveCanvases : public Object
{
public:
    static LiveCanvases& Current() { return PerLoop<LiveCanvases, Phase::EndOfFrame>(); }

    void Run()
    {
        // Goes through a copy, since a canvas that is enabled or disabled meanwhile changes the
        // list.
        for (Canvas* canvas : std::vector(list))
        {
            canvas->GetRect().UpdateLayout();
            canvas->CheckTaps();
        }
    }

    std::vector<Canvas*> list;
};

void Canvas::OnEnable()
{
    LiveCanvases::Current().list.push_back(this);
    GetRect().UpdateLayout(); // code that places something on it at once needs its scale
}

void Canvas::OnDisable()
{
    std::erase(LiveCanvases::Current().list, this);
}

// Checked after the first frame, since code may still give it a camera there.
void Canvas::CheckTaps()
{
    // The flag is set whatever the other tests say, so each canvas is judged once.
    if (std::exchange(tapsChecked, true) || mode != CanvasMode::World || !takesTaps || camera || GetRect().Parent())
        return;
    Log::Error(Format("The canvas '{0}' in the world can't be touched: it has no camera. Give it one, or let it take "
                      "no taps.",
                      GetObject().Path()));
}

CanvasMode Canvas::EffectiveMode() const
{
    // Raw tells a camera that was never given from one that has gone. With the latter the mode
    // stays Camera, and Fit and ScreenToRay then find nothing to work with.
    return mode == CanvasMode::Camera && !camera.Raw() ? CanvasMode::Screen : mode;
}

static int LayerIndex(const std::string& layer)
{
    const std::vector<std::string>& layers = SettingsAssets::Get<UiSettings>()->sortingLayers;
    // A name that isn't in the list gets the index past its end and so covers all known layers:
    // with the six default ones "HUD" gives 3 and an unknown name 6.
    return int(std::ranges::find(layers, layer) - layers.begin());
}

// Of those with the same order, the nearest to the camera covers the others; one that fills the view is nearer still.
static float Nearness(const Canvas& canvas, const CanvasCamera* camera)
{
    // What lies in view gives -1 at the far end to 1 at the near one, so 2 is in front of all
    // that.
    if (canvas.EffectiveMode() != CanvasMode::World || !camera)
        return 2;
    const glm::vec4 seen = camera->ViewProjection() * glm::vec4(canvas.GetObject().Position(), 1);
    return -seen.z / seen.w;
}

std::vector<Canvas*> Canvas::All(const CanvasCamera* seenBy)
{
    using Place = std::tuple<int, float, int, int, float>;
    std::vector<std::pair<Place, Canvas*>> sorted;
    for (Canvas* canvas : LiveCanvases::Current().list)
    {
        if (canvas->GetRect().Parent())
            continue;
        const bool isOnScreen = canvas->EffectiveMode() == CanvasMode::Screen;
        const CanvasCamera* eye = seenBy ? seenBy : canvas->camera.Get();
        // Compared from left to right: those on the screen come last, then the camera's order
        // decides, then the layer, the order within it and the nearness. Without a camera, or on
        // the screen, the camera's order counts as 0.
        const Place place(isOnScreen, eye && !isOnScreen ? eye->Order() : 0, LayerIndex(canvas->sortingLayer),
                          canvas->order, Nearness(*canvas, eye));
        sorted.emplace_back(place, canvas);
    }
    // Stable, so that equal ones stay in the order in which they were enabled.
    std::ranges::stable_sort(sorted, {}, &std::pair<Place, Canvas*>::first);
    std::vector<Canvas*> all;
    for (const auto& [place, canvas] : sorted)
        all.push_back(canvas);
    return all;
}

float Canvas::PixelsPerUnit() const
{
    if (!scales)
        return 1;
    const glm::vec2 factors = Screen::Size() / referenceSize;
    // Blended as powers of two, so that twice as wide and half as high cancel out: factors 2 and
    // 0.5 give 1 at a matchHeight of 0.5, not 1.25. A screen of 1080 x 1920 with the default
    // reference also gives 1 here, which the limit below lowers to 1080 / 1920 = 0.5625.
    const float matched = std::exp2(std::lerp(std::log2(factors.x), std::log2(factors.y), matchHeight));
    // A window that is higher than wide shows as much from side to side as one that lies.
    return std::min(matched, Screen::Size().x / std::max(referenceSize.x, referenceSize.y));
}

// Turns a place in the world into one relative to a parent, also when that is mirrored.
static Transform LocalPlace(const SceneObject* parent, const Transform& place)
{
    if (!parent || parent->WorldMatrix() == glm::mat4(1))
        return place;
    const glm::mat4 local = glm::inverse(parent->WorldMatrix()) * place.Matrix();
    glm::mat3 axes(local);
    Transform found{.position = local[3]};
    found.scale = {glm::length(axes[0]), glm::length(axes[1]), glm::length(axes[2])};
    // Lengths lose the sign of a mirrored axis. It goes to x, so that the axes divided by the
    // scale no longer mirror, which a quaternion couldn't hold.
    if (glm::determinant(axes) < 0)
        found.scale.x = -found.scale.x;
    for (int i = 0; i < 3; ++i)
        axes[i] /= found.scale[i];
    found.rotation = glm::quat_cast(axes);
    return found;
}

void Canvas::Fit(Rect& rect) const
{
    // In the world the object keeps its own place, and the rectangle its own size.
    if (mode == CanvasMode::World)
        return rect.SetBox(GetObject().Local().position, rect.size);
    // The camera has gone: the last place and size stay, and BeforeCamera, which reads the camera,
    // isn't reached.
    if (EffectiveMode() == CanvasMode::Camera && !camera)
        return;
    const float unit = PixelsPerUnit();
    // In units: a screen of 2560 x 1440 with the default reference has 1.33 pixels per unit and
    // again measures 1920 x 1080.
    const glm::vec2 size = Screen::Size() / unit;
    Transform place{.position = {Screen::Size() * rect.pivot, 0}, .scale = glm::vec3(unit)};
    if (EffectiveMode() == CanvasMode::Camera)
        place = BeforeCamera(rect.pivot, size);
    place = LocalPlace(GetObject().Parent(), place);
    const Transform& now = GetObject().Local();
    if (now.position != place.position || now.scale != place.scale || now.rotation != place.rotation)
        GetObject().SetLocal(place);
    rect.SetBox(place.position, size);
}

Transform Canvas::BeforeCamera(glm::vec2 pivot, glm::vec2 size) const
{
    const glm::mat4 toWorld = glm::inverse(camera->ViewProjection());
    auto corner = [&](float x, float y)
    {
        glm::vec4 near = toWorld * glm::vec4(x, y, -1, 1), far = toWorld * glm::vec4(x, y, 1, 1);
        // Each corner is a point on the line from the near to the far plane: a depth of 0 lies on
        // the near one, 0.1 a tenth of the way to the far one.
        return glm::mix(glm::vec3(near) / near.w, glm::vec3(far) / far.w, depth);
    };
    const glm::vec3 low = corner(-1, -1);
    // The steps in the world that one unit of the canvas takes to the right and up; their lengths
    // become the scale.
    const glm::vec3 right = (corner(1, -1) - low) / size.x, up = (corner(-1, 1) - low) / size.y;
    const glm::vec3 x = glm::normalize(right), y = glm::normalize(up);
    return {.position = low + right * (size.x * pivot.x) + up * (size.y * pivot.y),
            .rotation = glm::quat_cast(glm::mat3(x, y, glm::cross(x, y))),
            .scale = {glm::length(right), glm::length(up), glm::length(up)}};
}

std::optional<Ray> Canvas::ScreenToRay(glm::vec2 pixel) const
{
    // On the screen a unit of the world is a pixel, so the ray starts at the pixel and goes
    // straight along z.
    if (EffectiveMode() == CanvasMode::Screen)
        return Ray{{pixel, -1}, {0, 0, 1}};
    return camera ? std::optional(Ray::Through(camera->ViewProjection(), pixel / Screen::Size())) : std::nullopt;
}

std::optional<glm::vec2> Canvas::WorldToScreen(glm::vec3 worldPoint) const
{
    if (EffectiveMode() == CanvasMode::Screen)
        return glm::vec2(worldPoint);
    // Without a camera w stays 0, and behind one it isn't above 0 either: both give no place.
    // Otherwise -1..1 becomes 0..1 and then pixels, so that 0 on a width of 1920 gives 960.
    glm::vec4 seen = camera ? camera->ViewProjection() * glm::vec4(worldPoint, 1) : glm::vec4(0);
    return seen.w > 0 ? std::optional((glm::vec2(seen) / seen.w + 1.0f) * 0.5f * Screen::Size()) : std::nullopt;
}
