/*
 * Darkens the screen around a set of lit targets and decides which taps get past it. Cover and
 * Uncover set the goal, and OnUpdate moves the darkness towards it frame by frame. Paint lays the
 * dark colour over everything and then draws the lit things again on top, first those in the world
 * and then those on a canvas.
 */
#include "game/tutorial/darkenator_veil.h"

#include "engine/core/value_types.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas_painter.h"
#include "engine/draw/painter.h"
#include "engine/draw/world_painter.h"
#include "engine/loop/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/screen.h"

#include <algorithm>

DESCRIBE(DarkenatorVeil)
{
    c.Extends<Graphic>();
    FIELDS(fadeSeconds);
}

void DarkenatorVeil::Cover(std::vector<Ref<UIDarkenatorTarget>> newLit, bool isDark)
{
    lit = std::move(newLit);
    getsDark = isDark;
    takesTaps = true;
}

void DarkenatorVeil::Uncover()
{
    // Taps are free at once, while lit stays until the fade is over, so that the targets don't
    // suddenly turn dark.
    getsDark = takesTaps = false;
}

void DarkenatorVeil::OnUpdate()
{
    // Unscaled time keeps the fade going when game time is slowed or stopped. With 0.5 seconds to
    // fade, a frame of 0.1 seconds moves it by 0.2. The minimum prevents a division by zero.
    const float step = Time::UnscaledDelta() / std::max(fadeSeconds, 0.001f);
    darkness = getsDark ? std::min(darkness + step, 1.0f) : std::max(darkness - step, 0.0f);
    // After Cover without darkness this is 0 too, but the targets are still needed for taps, hence
    // the first condition.
    if (!takesTaps && darkness == 0)
    {
        lit.clear();
        figures.reset();
    }
}

// Taps

bool DarkenatorVeil::IsLit(const SceneObject& thing) const
{
    return takesTaps && std::ranges::any_of(lit, [&](const auto& target)
                                            { return target && thing.IsDescendantOf(target->GetObject()); });
}

static bool IsNear(const UIDarkenatorTarget& target, glm::vec2 pixel)
{
    // A margin of 30 points on every side makes small figures easier to hit.
    const glm::vec2 finger(30 * Screen::PixelsPerPoint());
    const std::optional<Area> area = target.IsInWorld() ? target.ScreenArea() : std::nullopt;
    return area && Area{area->low - finger, area->high + finger}.Contains(pixel);
}

bool DarkenatorVeil::LetsThrough(const SceneObject* behind, glm::vec2 pixel) const
{
    // A thing behind the veil must belong to a target. With none there, the place of the tap is
    // compared with the targets in the world.
    return behind ? IsLit(*behind)
                  : std::ranges::any_of(lit, [&](const auto& target) { return target && IsNear(*target, pixel); });
}

void DarkenatorVeil::OnClick(const Touch& touch)
{
    if (!lit.empty())
        tappedBeside(touch.position);
}

// Looks

// Whole, whatever stands before them.
void DarkenatorVeil::PaintLitFigures(Painter& painter) const
{
    const glm::vec2 screen = Screen::Size();
    std::vector<const SceneObject*> inWorld;
    // It starts inside out, so the first target sets all its edges. Without any target it stays
    // so, and the size check below ends the method.
    Area seen{screen, glm::vec2(0)};
    for (const Ref<UIDarkenatorTarget>& target : lit)
        if (const auto area = target && target->IsInWorld() ? target->ScreenArea() : std::nullopt)
        {
            inWorld.push_back(&target->GetObject());
            seen = {glm::min(seen.low, area->low), glm::max(seen.high, area->high)};
        }
    // Widened to whole pixels, then cut to the screen; a target wholly outside leaves no area.
    seen = {glm::max(glm::floor(seen.low), 0.0f), glm::min(glm::ceil(seen.high), screen)};
    const Camera* camera = Camera::Main();
    WorldPainter* world = WorldPainter::Current();
    if (seen.low.x >= seen.high.x || seen.low.y >= seen.high.y || !camera || !world)
        return;
    // The picture is kept between frames and made anew when the screen's size changes.
    if (!figures || figures->size != screen)
        figures = MakeRenderTarget("lit figures", screen);
    // As shares of the screen: pixels 250 to 500 of 1000 are 0.25 to 0.5. The same part is drawn
    // into the picture and taken from it.
    const Area part{seen.low / screen, seen.high / screen};
    world->Draw(*camera, inWorld, figures, part);
    auto corner = [&](float x, float y) { return *GetRect().ScreenToLocal({x, y}); };
    painter.Draw(*figures,
                 Painter::Corners{corner(seen.low.x, seen.low.y), corner(seen.low.x, seen.high.y),
                                  corner(seen.high.x, seen.high.y), corner(seen.high.x, seen.low.y)},
                 glm::vec4(1), part);
}

// What is lit is drawn once more, over the darkness.
void DarkenatorVeil::Paint(Painter& painter, Pictures& pictures, const Area& area) const
{
    if (darkness == 0)
        return;
    // The colour's own opacity is the limit: 0.8 at half darkness gives 0.4.
    painter.Fill(area, {glm::vec3(color), color.a * darkness});
    PaintLitFigures(painter);
    for (const Ref<UIDarkenatorTarget>& target : lit)
        if (const Rect* rect = target ? Rect::Of(target->GetObject()) : nullptr)
            if (const Canvas* canvas = rect->GetCanvas())
                CanvasPainter(pictures).Paint(*canvas, painter, &target->GetObject());
}
