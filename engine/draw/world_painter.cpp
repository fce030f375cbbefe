/*
 * Gathers what each camera sees into a view and hands that to the renderer. For a whole frame it
 * clears the window, leaves out cameras whose picture would be hidden, draws the others in their
 * order and lays the screen's canvases on top. The frame's cameras share one view that is emptied
 * and filled anew for each, while drawings on request build a sheet of their own and leave that
 * view alone.
 */
#include "engine/draw/world_painter.h"

#include "engine/draw/camera.h"
#include "engine/draw/canvas_painter.h"
#include "engine/draw/lights.h"
#include "engine/draw/model.h"
#include "engine/draw/pictures.h"
#include "engine/draw/renderer.h"
#include "engine/draw/world_graphic.h"
#include "engine/loop/time.h"
#include "engine/scene/animator.h"
#include "engine/ui/canvas.h"

#include <algorithm>
#include <cmath>

static bool IsOn(const Component& component, int layers)
{
    // The shift binds before the &: with layers 6 (binary 110), layer 1 gives 3 & 1, which is on,
    // and layer 0 gives 6 & 1, which is off.
    return layers >> component.GetObject().Layer() & 1;
}

static void AddLight(const Camera& camera, WorldView& view)
{
    view.daylight = {};
    view.fog = {};
    if (const Atmosphere* atmosphere = Atmosphere::SeenBy(camera.layers))
    {
        const Ray middle{view.lens.Position(), view.lens.Forward()};
        view.daylight = atmosphere->GetDaylight();
        // Fog is taken where the middle of the picture meets the ground, or at the camera when it
        // looks past it.
        view.fog = atmosphere->GetFog(middle.IntersectGround().value_or(middle.origin));
    }
    view.wetness = {};
    for (const WetGround* wet : WetGround::All())
    {
        // The last one that the camera sees wins. Time starts over every 1000 seconds, since a
        // float that grew on would lose its fine steps.
        if (IsOn(*wet, camera.layers))
            view.wetness = {wet->strength, wet->GetObject().Position().y, float(std::fmod(Time::Now(), 1000))};
    }
}

// The models of an animated figure fade as one body.
static int BodyOf(const Model& model)
{
    // 0 stands for no common body: what is opaque needs none.
    if (model.opacity >= 1 && model.color.a >= 1)
        return 0;
    const Animator* body = model.GetObject().FindInParents<Animator>();
    // The address serves as a number that all models below one animator share. The mask keeps it
    // within a positive int.
    return body ? int(reinterpret_cast<std::uintptr_t>(body) >> 4 & 0x7FFFFFFF) : 0;
}

static void AddModel(const Model& model, int layers, WorldView& view)
{
    if (const Mesh* mesh = IsOn(model, layers) ? model.GetMesh() : nullptr)
        view.meshes.push_back({.mesh = mesh,
                               .transform = model.GetObject().WorldMatrix(),
                               .material = model,
                               .castsShadow = model.castsShadow,
                               .receivesShadow = model.receivesShadow,
                               .body = BodyOf(model)});
}

void WorldPainter::Draw()
{
    // Held to the end of the method, so it spans the search for covers, every camera and the
    // canvases of the screen.
    const CanvasPainter::StandStill nothingMoves(canvases);
    renderer.Draw(CanvasView{.place = {.background = glm::vec4(0, 0, 0, 1)}}); // where no camera looks
    const std::vector<Camera*> cameras = Camera::InOrder();
    auto first = cameras.begin(); // whatever a panel hides from edge to edge isn't drawn
    // Finds the last covered camera that fills the window. Of three such cameras with the second
    // covered, the first is skipped. Cameras with a target are drawn regardless, as their pictures
    // don't lie in the window.
    for (auto camera = first; camera != cameras.end(); ++camera)
        if (!(*camera)->target && (*camera)->viewport.Size() == glm::vec2(1) && canvases.FindCover(**camera))
            first = camera;
    for (auto camera = cameras.begin(); camera != cameras.end(); ++camera)
        if ((*camera)->target || camera >= first)
            Draw(**camera);
    renderer.Draw(canvases.PaintScreen());
}

void WorldPainter::Draw(const Camera& camera)
{
    // Whatever isn't emptied here would show up again for the next camera. The lens comes before
    // the light, graphics and canvases that use it, and AddLight before AddLamps, which reads the
    // daylight.
    view.place = {camera.target, camera.viewport, camera.background};
    view.lens = camera.GetLens();
    view.meshes.clear();
    view.lights.clear();
    view.painter.Clear();
    AddLight(camera, view);
    for (const Model* model : Model::All())
        AddModel(*model, camera.layers, view);
    AddLamps(camera.layers, view);
    AddGraphics(camera.layers);
    canvases.Paint(camera, view);
    renderer.Draw(view);
}

void WorldPainter::Draw(const Camera& camera, const std::vector<const SceneObject*>& things, const PictureRef& target,
                        const Area& part)
{
    WorldView sheet{.place = {target, part, glm::vec4(0)}, .lens = camera.GetLens().Part(part)};
    AddLight(camera, sheet);
    sheet.fog.vignette = 0; // that is for the corners of the whole
    AddLamps(camera.layers, sheet);
    sheet.painter.Clear(); // their halos
    for (const SceneObject* thing : things)
        for (const Model* model : thing->FindAll<Model>(false))
            if (model->IsRunning())
                AddModel(*model, camera.layers, sheet);
    renderer.Draw(sheet);
}

void WorldPainter::Draw(const Canvas& canvas, const PictureRef& target)
{
    CanvasView sheet{.place = {.target = target}, .lens = Lens::Canvas(target->size)};
    // A local collection, so its pictures go when the method returns, after the renderer has
    // drawn.
    Pictures ownPictures(pictures.Folder(), Pictures::Packing::None);
    CanvasPainter(ownPictures).Paint(canvas, sheet.painter);
    renderer.Draw(sheet);
}

void WorldPainter::AddLamps(int layers, WorldView& view)
{
    if (view.daylight.lamps <= 0)
        return;
    for (const Lamp* lamp : Lamp::All())
    {
        if (!IsOn(*lamp, layers))
            continue;
        PointLight& light = view.lights.emplace_back(lamp->Light());
        // A lamp of strength 3 at a lamp level of 0.5 shines with 1.5, while its halo stops at an
        // opacity of 1.
        light.strength *= view.daylight.lamps;
        const float halo = lamp->halo * WorldScale(lamp->GetObject());
        if (halo > 0)
            view.painter.Draw({.position = light.position,
                               .size = glm::vec2(halo),
                               .color = {light.color, std::min(light.strength, 1.0f)},
                               .additive = 1},
                              *pictures.Find("glow"), view.lens);
    }
}

// The farthest first: what is half seen through lies over what is behind it.
void WorldPainter::AddGraphics(int layers)
{
    std::vector<std::pair<float, const WorldGraphic*>> sorted;
    for (const WorldGraphic* graphic : WorldGraphic::All())
    {
        // Depths of 10 and 3 become -10 and -3, so the farther one sorts first. The camera's own
        // position is not subtracted, as it would shift all values alike. Graphics at equal depth
        // keep their order, so they don't flicker.
        if (IsOn(*graphic, layers) && !graphic->IsOnCanvas())
            sorted.emplace_back(-glm::dot(graphic->GetObject().Position(), view.lens.Forward()), graphic);
    }
    std::ranges::stable_sort(sorted, {}, &std::pair<float, const WorldGraphic*>::first);
    for (const auto& [nearness, graphic] : sorted)
        graphic->Paint(view.painter, pictures, view.lens);
}
