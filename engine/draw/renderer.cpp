/*
 * Draws worlds and canvases with OpenGL. A world first brings its sheets up to date, then gathers
 * its meshes into one batch, computes the light grid from the corners of that batch, draws the
 * shadows, and draws meshes and painted triangles into an antialiased target that ends up at the
 * view's place. A canvas, or a world view without meshes and background, goes straight to its
 * frame buffer. The passes share the GL state and set what they need or rely on what the one
 * before left. BeginFrame has to come first, as it sets the window size and the divisor that the
 * views use.
 */
#include "engine/draw/renderer.h"

#include "engine/core/errors.h"
#include "engine/draw/antialiased_target.h"
#include "engine/draw/gl_sheets.h"
#include "engine/draw/light_grid.h"
#include "engine/draw/mesh_batch.h"
#include "engine/draw/pictures.h"
#include "engine/draw/shaders.h"
#include "engine/ui/screen.h"

#include <utility>

static constexpr int shadowSize = 1024;

// Must match BatchVertex: how many numbers, their type, whether whole numbers arrive as fractions,
// and the offset.
static const GlAttribute meshAttributes[] = {{3, GL_FLOAT, false, offsetof(BatchVertex, position)},
                                             {4, GL_BYTE, true, offsetof(BatchVertex, normal)},
                                             {4, GL_UNSIGNED_BYTE, true, offsetof(BatchVertex, color)},
                                             {4, GL_UNSIGNED_BYTE, true, offsetof(BatchVertex, surface)}};

// A uv of 65535 arrives as 1, while mode stays unscaled, because it holds numbers such as a layer:
// 3 arrives as 3.
static const GlAttribute paintAttributes[] = {{3, GL_FLOAT, false, offsetof(PaintVertex, position)},
                                              {2, GL_UNSIGNED_SHORT, true, offsetof(PaintVertex, uv)},
                                              {4, GL_UNSIGNED_BYTE, true, offsetof(PaintVertex, color)},
                                              {4, GL_UNSIGNED_BYTE, false, offsetof(PaintVertex, mode)}};

// Holds the GL objects and what is built for a view. A GL context has to be current when it is
// made and when it goes.
struct Renderer::Device
{
    explicit Device(const Pictures& pictures);
    ~Device();

    void UpdateSheets(const Painter& painter);
    glm::ivec4 Viewport(const ViewPlace& place) const; // lower left corner and size in pixels
    GLuint FrameBuffer(const ViewPlace& place);
    void DrawShadows();
    void UseLitProgram(int litBy, const WorldView& view);
    void DrawMeshes(const WorldView& view);
    void DrawMirrored(const WorldView& view);
    void Draw(const Painter& painter, const Lens& lens, bool hasDepth);
    void DrawFlat(const ViewPlace& place, const Lens& lens, const Painter& painter);
    void DrawRange(const GlStream& triangles, MeshBatch::Range range);

    const Pictures& pictures;
    GlSheets sheets;
    AntialiasedTarget antialiasedTarget;
    std::unique_ptr<GlProgram> litPrograms[8]; // by MeshBatch::LitBy and fog, made when first needed
    GlProgram depthProgram{"", Shaders::meshVertex, Shaders::depthFragment};
    GlProgram mirrorProgram{"", Shaders::mirrorVertex, Shaders::mirrorFragment};
    GlProgram atlasPaint{"#define ATLAS\n", Shaders::paintVertex, Shaders::paintFragment};
    GlProgram singlePaint{"", Shaders::paintVertex, Shaders::paintFragment};
    GlStream meshTriangles{meshAttributes, sizeof(BatchVertex)};
    GlStream paintTriangles{paintAttributes, sizeof(PaintVertex)};
    GLuint shadowMap = 0;
    GLuint shadowTarget = 0;
    GLuint lightGrid = 0;

    MeshBatch meshBatch;
    LightGrid grid;
    glm::ivec2 windowPixels{0};
    float worldDivisor = 1;
    DrawCounts counts;
};

Renderer::Device::Device(const Pictures& pictures) : pictures(pictures)
{
    // Takes the source whole, as its colours are already multiplied by their alpha. A colour with
    // an alpha of 0 thus adds light and covers nothing. The passes here just switch blending on
    // and off.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glGenTextures(1, &shadowMap);
    glBindTexture(GL_TEXTURE_2D, shadowMap);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT16, shadowSize, shadowSize);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST); // the shader mixes several looks
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    // A lookup then gives the result of a comparison instead of a depth: 1 where the depth asked
    // about is at most the stored one, 0 where a caster lies in front.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    glGenFramebuffers(1, &shadowTarget);
    glBindFramebuffer(GL_FRAMEBUFFER, shadowTarget);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadowMap, 0);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);

    glGenTextures(1, &lightGrid);
    glBindTexture(GL_TEXTURE_3D, lightGrid);
    glTexStorage3D(GL_TEXTURE_3D, 1, GL_RGB10_A2, LightGrid::size.x, LightGrid::size.y, LightGrid::size.z);
    // Blends between neighbouring cells, so that the coarse grid doesn't show as blocks of light.
    glTexParameteri(GL_TEXTURE_3D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_3D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_3D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_3D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_3D, GL_TEXTURE_WRAP_R, GL_CLAMP_TO_EDGE);
}

Renderer::Device::~Device()
{
    glDeleteFramebuffers(1, &shadowTarget);
    glDeleteTextures(1, &shadowMap);
    glDeleteTextures(1, &lightGrid);
}

// The passes draw through here, which keeps the counts right. A range counts indices, three to a
// triangle, and an empty one makes no draw call.
void Renderer::Device::DrawRange(const GlStream& triangles, MeshBatch::Range range)
{
    if (range.count == 0)
        return;
    triangles.Draw(range.first, range.count);
    counts.drawCalls++;
    counts.triangles += int(range.count / 3);
}

glm::ivec4 Renderer::Device::Viewport(const ViewPlace& place) const
{
    glm::vec2 size = place.target ? glm::vec2(place.target->sheet->size) : glm::vec2(windowPixels);
    // Rounds the edges and not the size, so that neighbours meet without a gap: in a window 101
    // pixels wide, split at 0.3, one ends and the other begins at 30. The size is at least 1 even
    // for an empty area.
    glm::ivec2 low = glm::round(place.viewport.low * size);
    glm::ivec2 high = glm::round(place.viewport.high * size);
    return {low, glm::max(high - low, 1)};
}

GLuint Renderer::Device::FrameBuffer(const ViewPlace& place)
{
    return place.target ? sheets.Target(place.target->sheet) : 0;
}

void Renderer::Device::DrawShadows()
{
    glBindFramebuffer(GL_FRAMEBUFFER, shadowTarget);
    glViewport(0, 0, shadowSize, shadowSize);
    glEnable(GL_DEPTH_TEST);
    // Has to come before glClear, which leaves the depth as it is while writing it is off.
    glDepthMask(GL_TRUE);
    glDepthFunc(GL_LEQUAL);
    glDisable(GL_BLEND);
    // Both sides of a triangle cast a shadow, so open or thin meshes do as well.
    glDisable(GL_CULL_FACE);
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_POLYGON_OFFSET_FILL);
    // Pushes the stored depths back a little, more on steep triangles, so that lit surfaces don't
    // shadow themselves.
    glPolygonOffset(2.5f, 2);
    depthProgram.Use();
    // worldToShadow leads to 0 to 1, as a lookup in the map needs it, but drawing needs -1 to 1.
    // This doubles and subtracts 1: 0.25 becomes -0.5.
    glm::mat4 toClip(2, 0, 0, 0, 0, 2, 0, 0, 0, 0, 2, 0, -1, -1, -1, 1);
    depthProgram.Set("viewProjection", toClip * meshBatch.worldToShadow);
    DrawRange(meshTriangles, meshBatch.casters);
    glDisable(GL_POLYGON_OFFSET_FILL);
}

void Renderer::Device::UpdateSheets(const Painter& painter)
{
    for (const std::shared_ptr<GlyphPage>& page : painter.pages)
        sheets.UpdateGlyphs(page);
    sheets.Update(pictures.AtlasSheets());
}

// Its start, and one over its length. Without fog it starts far away.
static glm::vec2 FogReach(const Fog& fog)
{
    // A distance times the second value, less the first, goes from 0 at the start to 1 at the end.
    // Fog from 20 to 70 gives 0.4 and 0.02, so a distance of 45 comes to 0.9 - 0.4 = 0.5. Without
    // fog it is -1 at any distance.
    return fog.end > fog.start ? glm::vec2(fog.start, 1) / (fog.end - fog.start) : glm::vec2(1, 0);
}

// Compiles a variant when it is first needed, so the first view with a new mix of lights and fog
// takes longer. The values are set at each use, because every program keeps its own and views
// differ.
void Renderer::Device::UseLitProgram(int litBy, const WorldView& view)
{
    const Daylight& day = view.daylight;
    const Fog& fog = view.fog;
    bool hasFog = fog.end > fog.start;
    // Without fog the first four are used, with it the last four, so litBy has to stay below 4.
    std::unique_ptr<GlProgram>& lit = litPrograms[litBy + (hasFog ? 4 : 0)];
    if (!lit)
    {
        std::string defines;
        if (litBy & MeshBatch::Sun)
            defines += "#define SUN\n";
        if (litBy & MeshBatch::Lamps)
            defines += "#define LAMPS\n";
        if (hasFog)
            defines += "#define FOG\n";
        lit = std::make_unique<GlProgram>(defines, Shaders::meshVertex, Shaders::meshFragment);
    }
    lit->Use();
    lit->Set("viewProjection", view.lens.ViewProjection());
    lit->Set("toShadow", meshBatch.worldToShadow);
    lit->Set("toGrid", grid.worldToGrid);
    // The daylight's direction leads away from the sun, hence the minus.
    lit->Set("toSun", -glm::normalize(day.direction));
    lit->Set("toFill", glm::normalize(day.fillFrom) * day.fill);
    lit->Set("litColor", glm::vec4(day.lit, day.litStrength));
    lit->Set("shadeColor", glm::vec4(day.shade, day.shadeStrength));
    // From pixels of the shadow map to parts of it: 2 becomes 2/1024.
    lit->Set("softness", day.softness / shadowSize);
    lit->Set("fogColor", fog.color);
    lit->Set("fogCenter", fog.center);
    lit->Set("fogReach", FogReach(fog));
    // These are the texture units to which DrawMeshes binds the two.
    lit->Set("shadowMap", 0);
    lit->Set("lightGrid", 1);
}

void Renderer::Device::DrawMeshes(const WorldView& view)
{
    glm::mat4 viewProjection = view.lens.ViewProjection();
    // Unit 1 comes first, so that unit 0 is the active one afterwards.
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_3D, lightGrid);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, shadowMap);

    // A lens that looks along +z sees triangles the other way round than one that looks along -z.
    glFrontFace(glm::determinant(viewProjection) > 0 ? GL_CW : GL_CCW);
    glEnable(GL_CULL_FACE);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
    const bool isWet = view.wetness.strength > 0;
    isWet ? glEnable(GL_STENCIL_TEST) : glDisable(GL_STENCIL_TEST);
    // Whatever passes the depth test writes its mark. A dry thing in front of wet ground therefore
    // puts 0 over the 1, and nothing is mirrored on it.
    glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    // The index is a set of bits, the lights together with Wet; the mask below takes out the
    // lights for the program.
    for (std::size_t litBy = 0; litBy < meshBatch.solid.size(); litBy++)
    {
        if (meshBatch.solid[litBy].count == 0)
            continue;
        glStencilFunc(GL_ALWAYS, litBy & MeshBatch::Wet ? 1 : 0, 1);
        UseLitProgram(int(litBy) & MeshBatch::AllLights, view);
        DrawRange(meshTriangles, meshBatch.solid[litBy]);
    }
    glEnable(GL_BLEND);
    // Follows all solid parts, when the marks are final, and precedes the transparent ones, which
    // then lie over the reflections.
    if (isWet)
        DrawMirrored(view);
    glDisable(GL_STENCIL_TEST);

    for (const MeshBatch::Transparent& part : meshBatch.transparent)
    {
        // A body first writes its depth without colour. The colour pass then passes the test at
        // its nearest surface alone, so its own far parts don't show through.
        if (part.isBody)
        {
            depthProgram.Use();
            depthProgram.Set("viewProjection", viewProjection);
            glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
            DrawRange(meshTriangles, part.range);
            glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
        }
        // Transparent parts are tested against the depth but don't write it, so they don't cut
        // holes into what is drawn after them. It is switched on again for the next body.
        glDepthMask(GL_FALSE);
        UseLitProgram(MeshBatch::AllLights, view);
        DrawRange(meshTriangles, part.range);
        glDepthMask(GL_TRUE);
    }
    // Painted triangles come next, and they may face either way.
    glDisable(GL_CULL_FACE);
}

// Only where wet ground is what one sees.
void Renderer::Device::DrawMirrored(const WorldView& view)
{
    const Lens& lens = view.lens;
    const Fog& fog = view.fog;
    const glm::vec3 forward = lens.Forward();
    const glm::vec3 up = lens.Up();
    // A lens that looks straight down has no forward on the ground, but its up points away there:
    // forward (0, -1, 0) and up (0, 0, 1) give (0, 1). The tiny addition below keeps a sum of 0
    // from being normalized.
    const glm::vec2 away = glm::vec2(forward.x, forward.z) + glm::vec2(up.x, up.z);
    mirrorProgram.Use();
    mirrorProgram.Set("viewProjection", lens.ViewProjection());
    // The last number tells a direction, the same for all pixels, from a place.
    mirrorProgram.Set("eye", lens.IsOrthographic() ? glm::vec4(forward, 0) : glm::vec4(lens.Position(), 1));
    mirrorProgram.Set("away", glm::normalize(away + glm::vec2(0, 1e-6f)));
    mirrorProgram.Set("fogCenter", fog.center);
    mirrorProgram.Set("fogReach", FogReach(fog));
    mirrorProgram.Set("strength", view.wetness.strength);
    mirrorProgram.Set("height", view.wetness.height);
    mirrorProgram.Set("ripples", view.wetness.ripples);
    // Lets through the pixels that DrawMeshes marked as wet.
    glStencilFunc(GL_EQUAL, 1, 1);
    // Mirrored things lie beneath the ground, whose depth would hide them.
    glDisable(GL_DEPTH_TEST);
    glCullFace(GL_FRONT); // mirrored triangles are turned round
    DrawRange(meshTriangles, meshBatch.mirrored);
    glCullFace(GL_BACK);
    glEnable(GL_DEPTH_TEST);
}

void Renderer::Device::Draw(const Painter& painter, const Lens& lens, bool hasDepth)
{
    if (painter.IsEmpty())
        return;
    // In a world, meshes can hide what is painted. No depth is written either way, so among
    // painted triangles the later ones cover the earlier.
    hasDepth ? glEnable(GL_DEPTH_TEST) : glDisable(GL_DEPTH_TEST);
    glDepthMask(GL_FALSE);
    glEnable(GL_BLEND);
    glActiveTexture(GL_TEXTURE0);
    // One upload serves all batches, which are ranges of its indices and have to be drawn in their
    // order.
    paintTriangles.Upload(std::as_bytes(std::span(painter.vertices)), painter.indices);
    for (const Painter::Batch& batch : painter.batches)
    {
        // A batch without a sheet takes its pixels from the layers of the atlas, a texture array,
        // which needs a program of its own.
        const GlProgram& program = batch.sheet ? singlePaint : atlasPaint;
        program.Use();
        program.Set("viewProjection", lens.ViewProjection());
        program.Set("firstGlyphLayer", sheets.FirstGlyphLayer());
        program.Set("sheet", 0);
        if (batch.sheet)
            glBindTexture(GL_TEXTURE_2D, sheets.Texture(batch.sheet));
        else
            glBindTexture(GL_TEXTURE_2D_ARRAY, sheets.Atlas());
        DrawRange(paintTriangles, {batch.first, batch.count});
    }
}

void Renderer::Device::DrawFlat(const ViewPlace& place, const Lens& lens, const Painter& painter)
{
    UpdateSheets(painter);
    glm::ivec4 viewport = Viewport(place);
    glBindFramebuffer(GL_FRAMEBUFFER, FrameBuffer(place));
    glViewport(viewport.x, viewport.y, viewport.z, viewport.w);
    // Without a background, the canvas goes over what is already there.
    if (place.background)
        GlClear(viewport, *place.background, GL_COLOR_BUFFER_BIT);
    Draw(painter, lens, false);
}

Renderer::Renderer(const Pictures& pictures) : device(std::make_unique<Device>(pictures)) {}

Renderer::~Renderer() = default;

static DrawCounts lastFrame;

const DrawCounts& Renderer::LastFrame()
{
    return lastFrame;
}

void Renderer::BeginFrame(glm::ivec2 windowPixels, float worldDivisor)
{
    // Takes the counts of the finished frame and sets them back to 0, so LastFrame stays whole
    // while a new frame is counted.
    lastFrame = std::exchange(device->counts, {});
    device->windowPixels = windowPixels;
    device->worldDivisor = worldDivisor * float(Screen::WorldDivisor());
}

void Renderer::Draw(const WorldView& view)
{
    Device& d = *device;
    if (view.meshes.empty() && !view.place.background)
        return d.DrawFlat(view.place, view.lens, view.painter); // canvases alone stay as crisp as they are
    d.UpdateSheets(view.painter);
    // The grid needs the corners that Build leaves in the batch, so it can't be built before.
    d.meshBatch.Build(view);
    d.grid.Build(view.lens, d.meshBatch.corners, view.lights);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_3D, d.lightGrid);
    // A cell is one number of 32 bits: ten for each colour and two for alpha, as the texture keeps
    // it.
    glTexSubImage3D(GL_TEXTURE_3D, 0, 0, 0, 0, LightGrid::size.x, LightGrid::size.y, LightGrid::size.z, GL_RGBA,
                    GL_UNSIGNED_INT_2_10_10_10_REV, d.grid.cells.data());
    d.meshTriangles.Upload(std::as_bytes(std::span(d.meshBatch.vertices)), d.meshBatch.indices);
    // Binds a frame buffer and a viewport of its own, so it has to be done before the antialiased
    // target begins.
    d.DrawShadows();

    glm::ivec4 viewport = d.Viewport(view.place);
    const bool isWorld = view.place.background.has_value(); // else a figure on a panel
    // A divisor of 2 draws a world of 1920 by 1080 at 960 by 540. Figures on panels keep all their
    // pixels.
    const glm::vec2 pixels = glm::vec2(viewport.z, viewport.w) / (isWorld ? d.worldDivisor : 1.0f);
    d.antialiasedTarget.Begin(glm::max(glm::ivec2(glm::round(pixels)), 1),
                              view.place.background.value_or(glm::vec4(0)));
    d.DrawMeshes(view);
    // After the meshes, whose depth it is tested against.
    d.Draw(view.painter, view.lens, true);
    d.antialiasedTarget.Finish(d.FrameBuffer(view.place), viewport, view.place.background.has_value(),
                               {view.fog.vignetteColor, view.fog.vignette});
    // Stands for Finish, which doesn't draw through DrawRange.
    d.counts.drawCalls++;
}

void Renderer::Draw(const CanvasView& view)
{
    device->DrawFlat(view.place, view.lens, view.painter);
}

// A slow screen lets the next picture wait only when somebody touches the window.
void Renderer::Finish()
{
    std::uint8_t pixel[4];
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    // Reading into memory waits until everything drawn before is done, and one pixel is enough for
    // that.
    glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
}

// Of the frame that is still being drawn, unlike LastFrame.
const DrawCounts& Renderer::Counts() const
{
    return device->counts;
}

Pixels Renderer::Read(const PictureRef& target)
{
    Pixels upsideDown(target ? target->sheet->size : device->windowPixels);
    glBindFramebuffer(GL_FRAMEBUFFER, target ? device->sheets.Target(target->sheet) : 0);
    glReadPixels(0, 0, upsideDown.size.x, upsideDown.size.y, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.bytes.data());
    Pixels pixels(upsideDown.size);
    std::size_t row = std::size_t(pixels.size.x) * 4;
    // GL gives the lowest row first, while Pixels has the upper one first.
    for (int y = 0; y < pixels.size.y; y++)
        std::copy_n(upsideDown.At(0, pixels.size.y - 1 - y), row, pixels.At(0, y));
    for (std::size_t i = 0; i < pixels.bytes.size(); i += 4)
    {
        std::uint8_t* pixel = &pixels.bytes[i];
        // The window counts as opaque whatever alpha its buffer holds, which also leaves its
        // colours out of the division below.
        if (!target)
            pixel[3] = 255;
        // Divides the alpha out of the colours, rounded: 64 at an alpha of 128 gives (16320 + 64)
        // / 128 = 128. An alpha of 0 can't be divided by, and 255 changes nothing. The limit
        // catches colours brighter than their alpha, which added light leaves.
        for (int c = 0; c < 3 && pixel[3] > 0 && pixel[3] < 255; c++)
            pixel[c] = std::uint8_t(std::min(255, (pixel[c] * 255 + pixel[3] / 2) / pixel[3]));
    }
    return pixels;
}
