/*
 * Turns canvases into calls on a Painter. Each canvas is first collected into a display list,
 * whose graphics are then drawn in order; each graphic calls back the Draw that fits its kind. The
 * current painter is shared by these calls, so Paint must set it first. Lists are kept while a
 * StandStill lives, which lets the search for a covering canvas and the painting after it use the
 * same one.
 */
#include "engine/draw/canvas_painter.h"

#include "engine/draw/pictures.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/screen.h"

#include <algorithm>

// Only the first "collected" lists are valid; the rest wait with their memory to be filled again.
// Outside a StandStill each call starts over at the first list, so it overwrites what the call
// before returned. Within one, the deque keeps earlier references good while it grows.
const DisplayList& CanvasPainter::ContentOf(const Canvas& canvas)
{
    if (!isStandingStill)
        collected = 0;
    for (size_t i = 0; i < collected; ++i)
        if (contents[i].first == &canvas)
            return contents[i].second;
    if (collected == contents.size())
        contents.emplace_back();
    auto& [owner, content] = contents[collected++];
    owner = &canvas;
    content.Collect(canvas);
    return content;
}

CanvasView CanvasPainter::PaintScreen()
{
    CanvasView view;
    view.lens = Lens::Canvas(Screen::Size());
    for (const Canvas* canvas : Canvas::All())
        if (canvas->EffectiveMode() == CanvasMode::Screen)
            Paint(*canvas, view.painter);
    return view;
}

void CanvasPainter::Paint(const CanvasCamera& camera, WorldView& view)
{
    const Canvas* cover = view.meshes.empty() ? FindCover(camera) : nullptr; // a figure may stand before it
    // Canvases come from back to front. Of A, B and C with B as the cover, A is skipped; at B the
    // cover is forgotten, so B and C are painted.
    for (const Canvas* canvas : Canvas::All(&camera))
    {
        if (cover && canvas != cover)
            continue;
        cover = nullptr;
        // A canvas in the world goes by its layer, one that belongs to a camera by that very
        // camera. Those of the whole screen are left to PaintScreen.
        const bool isSeen = canvas->EffectiveMode() == CanvasMode::World
                                ? (camera.LayerMask() >> canvas->GetObject().Layer()) & 1
                                : canvas->EffectiveMode() == CanvasMode::Camera && canvas->camera.Get() == &camera;
        if (isSeen)
            Paint(*canvas, view.painter);
    }
}

// A plain fill without a hole, from edge to edge.
static bool Covers(const DisplayList::Item& shown, const glm::mat4& viewProjection)
{
    // Anything that might let the background through rules it out: a picture, since it may have
    // holes, some transparency, or a bar that isn't full.
    const auto* image = dynamic_cast<const Image*>(shown.graphic);
    if (!image || !image->PictureName().empty() || !image->statePicture.empty() || image->GeneratedPicture() ||
        image->color.a * image->stateTint.a * shown.alpha < 0.999f || image->Fill() < 1)
        return false;
    const glm::mat4 toView = viewProjection * shown.rect->GetObject().WorldMatrix();
    const glm::vec4 low = toView * glm::vec4(shown.area.low, 0, 1);
    const glm::vec4 high = toView * glm::vec4(shown.area.high, 0, 1);
    constexpr float edge = 0.9999f; // rounded numbers end a hair before it
    // Comparing with w saves the division. For w = 1 the lower corner must be at -0.9999 or less
    // and the upper one at 0.9999 or more.
    return low.x <= -low.w * edge && low.y <= -low.w * edge && high.x >= high.w * edge && high.y >= high.w * edge;
}

// Searches from the front, so the first hit is the nearest. A clipped graphic doesn't count, as it
// may show only in part.
const Canvas* CanvasPainter::FindCover(const CanvasCamera& camera)
{
    const glm::mat4 viewProjection = camera.ViewProjection();
    const std::vector<Canvas*> canvases = Canvas::All(&camera);
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas)
    {
        if ((*canvas)->EffectiveMode() != CanvasMode::Camera || (*canvas)->camera.Get() != &camera)
            continue;
        const DisplayList& content = ContentOf(**canvas);
        for (const DisplayList::Item& shown : content.Graphics())
            if (!content.IsClipped(shown) && Covers(shown, viewProjection))
                return *canvas;
    }
    return nullptr;
}

// A pixel, as a rectangle measures it, if that is turned.
static glm::vec2 SoftEdge(const glm::mat4& toCanvas, float pixelsPerUnit)
{
    // The first two columns are the rectangle's axes as the canvas sees them, and their lengths
    // are its scale.
    const glm::vec2 right = toCanvas[0];
    const glm::vec2 scale(glm::length(right), glm::length(glm::vec2(toCanvas[1])));
    // Turned means that the right axis points partly along both x and y. After a quarter turn one
    // of them is about zero, and the edges still follow the pixels.
    const bool isTurned = std::min(std::abs(right.x), std::abs(right.y)) > 1e-3f * scale.x;
    // With 2 pixels a unit and a scale of 4, a pixel is 1/8 of the rectangle's unit. The lower
    // limit keeps a scale of zero from dividing by zero.
    return isTurned ? 1.0f / (pixelsPerUnit * glm::max(scale, 1e-3f)) : glm::vec2(0);
}

void CanvasPainter::Paint(const Canvas& canvas, Painter& target, const SceneObject* part)
{
    painter = &target;
    const bool isFlat = canvas.EffectiveMode() != CanvasMode::World;
    const DisplayList& content = ContentOf(canvas);
    for (const DisplayList::Item& shown : content.Graphics())
    {
        if (shown.alpha < 0.002f || (part && !shown.rect->GetObject().IsDescendantOf(*part)))
            continue;
        painter->SetTransform(shown.rect->GetObject().WorldMatrix());
        painter->SetAlpha(shown.alpha);
        if (isFlat)
            painter->SetSoftEdge(SoftEdge(content.ToCanvas(*shown.rect), canvas.PixelsPerUnit()));
        // The painter keeps its clip, so each graphic sets its own or clears that of the one
        // before.
        if (content.IsClipped(shown))
            painter->SetClip(content.ClipOf(shown), content.ToCanvas(*shown.rect));
        else
            painter->ClearClip();
        shown.graphic->Draw(*this, shown.area);
    }
    // The next user of this painter must not inherit the clip, alpha or soft edge of the last
    // graphic.
    painter->ClearClip();
    painter->SetAlpha(1);
    painter->SetSoftEdge({0, 0});
}

const Picture& CanvasPainter::FindPicture(const std::string& name)
{
    return *pictures.Find(name);
}

// The largest part of an area that has a picture's shape, in its middle.
static Area Fitted(const Area& area, glm::vec2 shape)
{
    const glm::vec2 room = area.Size();
    // A square shape of 50 in an area of 200x100 may grow 4 or 2 times. The smaller counts, which
    // gives 100x100.
    const glm::vec2 half = shape * std::min(room.x / shape.x, room.y / shape.y) * 0.5f;
    return {area.Middle() - half, area.Middle() + half};
}

// A bar gets shorter, down to its two ends.
static Area Shortened(Area area, FillFrom from, float fill, glm::vec2 ends = {0, 0})
{
    // What is cut off stops at the ends: of a width of 100 with a fill of 0.3 and ends of 40, not
    // 70 but 60 goes. If the ends are wider than the area, nothing does.
    const glm::vec2 gone = glm::max(glm::min(area.Size() * (1 - fill), area.Size() - ends), 0.0f);
    if (from == FillFrom::Left)
        area.high.x -= gone.x;
    else if (from == FillFrom::Right)
        area.low.x += gone.x;
    else if (from == FillFrom::Bottom)
        area.high.y -= gone.y;
    else
        area.low.y += gone.y;
    return area;
}

// Where they are as high as a bar they are round, and stay so when little is left of it.
static glm::vec2 EndsOf(const Picture& picture, const Area& area, float borderScale)
{
    // Borders are left, bottom, right, top, so these are the two sums. Ends of 40x40 in a bar of
    // 100x20 shrink by half to 20x20, both ways alike to keep their shape.
    const glm::vec2 ends = glm::vec2(picture.borders.x + picture.borders.z, picture.borders.y + picture.borders.w);
    const glm::vec2 fit = area.Size() / glm::max(ends * borderScale, 1e-6f);
    return ends * borderScale * std::min({1.0f, fit.x, fit.y});
}

void CanvasPainter::Draw(const Image& image, const Area& area)
{
    const glm::vec4 tint = image.color * image.stateTint;
    const float fill = image.Fill();
    if (tint.a <= 0 || fill <= 0 || area.Size().x <= 0 || area.Size().y <= 0)
        return;
    // The picture of a state goes before a generated one, and that before the image's own name.
    const std::string& name = image.statePicture.empty() ? image.PictureName() : image.statePicture;
    if (name.empty() && !image.GeneratedPicture())
        return painter->Fill(Shortened(area, image.fillFrom, fill), tint);

    const bool isMade = image.GeneratedPicture() && image.statePicture.empty();
    const Picture& picture = isMade ? *image.GeneratedPicture() : FindPicture(name);
    const Area room = image.keepsShape ? Fitted(area, picture.size) : area;
    const Area part{{image.part.x, image.part.y}, {image.part.z, image.part.w}};
    const bool isWhole = image.part == glm::vec4(0, 0, 1, 1);
    // A fill that turns cuts at an angle, which a shortened rectangle can't show. So a sliced
    // picture takes this way only when it is full, and otherwise goes to DrawFilled.
    const bool turns = image.fillFrom == FillFrom::Clockwise || image.fillFrom == FillFrom::CounterClockwise;
    painter->SetGrey(image.grey);
    if (image.mode == ImageMode::Round)
        painter->DrawRound(picture, room, tint, part);
    else if (!isWhole)
        painter->Draw(picture, room, tint, part);
    else if (image.mode == ImageMode::Tiled)
        painter->DrawTiled(picture, Shortened(room, image.fillFrom, fill), tint, image.borderScale);
    else if (image.mode == ImageMode::Stretched && picture.borders != glm::vec4(0) && !(turns && fill < 1))
    {
        const glm::vec2 ends = EndsOf(picture, room, image.borderScale);
        painter->DrawSliced(picture, turns ? room : Shortened(room, image.fillFrom, fill, ends), tint,
                            image.borderScale);
    }
    else
        painter->DrawFilled(picture, room, tint, image.fillFrom, fill);
    // Grey stays set in the painter and would colour the next graphics too.
    painter->SetGrey(0);
}

void CanvasPainter::Draw(const Label& label, const Area& area)
{
    if (label.Text().empty() || label.color.a <= 0)
        return;
    // A copy, because the label's own style must keep its tint.
    GlyphStyle style = label.style;
    style.tint = glm::vec4(1, 1, 1, label.color.a); // the letters have their colours
    for (const TextMesh& mesh : label.LaidOut(area).Info().meshes)
        painter->Draw(mesh, style);
}

void CanvasPainter::Draw(const PaintedGraphic& graphic, const Area& area)
{
    graphic.Paint(*painter, pictures, area);
}
