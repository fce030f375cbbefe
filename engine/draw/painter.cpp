/*
 * Turns fills, pictures, texts, lines and particles into triangles, batched by the sheet they
 * need. Each kind of drawing ends in AddPolygon, which clips, transforms and adds to the last
 * batch, so PictureMode has to choose the batch before it. Transform, clip, alpha, grey and soft
 * edge are state that counts for what is drawn after they are set, until Clear resets them.
 */
#include "engine/draw/painter.h"

#include "engine/text/glyph_page.h"
#include "engine/text/text_layout.h"

#include <algorithm>
#include <cmath>

// Kinds of texture, as the shader knows them: 1 to 4 are letters in one channel of the sheet.
static constexpr std::uint8_t pictureKind = 0;
static constexpr std::uint8_t plainKind = 5;
static constexpr std::uint8_t firstGlyphLayer = 128;

static constexpr glm::u8vec4 plainMode{plainKind, 0, 0, 0};

static glm::vec2 Mix(glm::vec2 a, glm::vec2 b, glm::vec2 t)
{
    return a + (b - a) * t;
}

void Painter::SetTransform(const glm::mat4& canvasToView)
{
    transform = canvasToView;
}

void Painter::SetClip(const Area& area, const glm::mat4& toClip)
{
    // Transposed, because glm stores columns and the sides are made of rows.
    const glm::mat4 rows = glm::transpose(toClip);
    for (int axis = 0; axis < 2; ++axis)
    {
        // Each side is a plane whose dot product with a point is zero or more inside. Multiplying
        // the limit by the row of w avoids a division, so it also holds for points behind the eye.
        clip[size_t(axis * 2)] = rows[axis] - rows[3] * area.low[axis];
        clip[size_t(axis * 2 + 1)] = rows[3] * area.high[axis] - rows[axis];
    }
    hasClip = true;
}

void Painter::ClearClip()
{
    hasClip = false;
}

void Painter::SetAlpha(float value)
{
    alpha = value;
}

void Painter::SetGrey(float value)
{
    grey = value;
}

void Painter::SetSoftEdge(glm::vec2 width)
{
    softEdge = width;
}

void Painter::Clear()
{
    vertices.clear();
    indices.clear();
    batches.clear();
    pages.clear();
    transform = glm::mat4(1);
    hasClip = false;
    alpha = 1;
    grey = 0;
    softEdge = {0, 0};
}

// Plain fills and texts fit to any texture: they never start a new batch.
void Painter::UseSheet(const std::shared_ptr<Sheet>& sheet)
{
    // A new batch starts at the present end of the indices with a count of 0, which AddPolygon
    // then raises.
    if (batches.empty() || batches.back().sheet != sheet)
        batches.push_back({sheet, std::uint32_t(indices.size()), 0});
}

glm::u8vec4 Painter::PictureMode(const Picture& picture)
{
    // A picture on a shared layer needs no sheet of its own: its batch has none, and the layer
    // travels in the vertices. Others break the batch whenever the sheet changes.
    bool isShared = picture.sheet->layer >= 0;
    UseSheet(isShared ? nullptr : picture.sheet);
    return {pictureKind, std::uint8_t(isShared ? picture.sheet->layer : 0), ToByte(grey), 0};
}

// Takes a convex polygon whose colours are already multiplied by alpha.
void Painter::AddPolygon(std::span<const Corner> corners, glm::u8vec4 mode)
{
    // Cut off what lies beyond each side of the clip, one side after the other.
    std::array<Corner, 12> lists[2];
    // Each side of the clip adds at most one corner to a convex polygon, so the 8 corners of a
    // slice from DrawRound can grow to 12, just what a list holds.
    int count = int(corners.size());
    std::copy(corners.begin(), corners.end(), lists[0].begin());
    int current = 0;
    for (size_t side = 0; hasClip && side < clip.size(); side++)
    {
        auto inside = [&](const Corner& corner) { return glm::dot(clip[side], glm::vec4(corner.position, 1)); };
        const auto& from = lists[current];
        // Most work is spared when nothing is cut: the list stays where it is and the two don't
        // change roles.
        if (std::all_of(from.begin(), from.begin() + count, [&](const Corner& c) { return inside(c) >= 0; }))
            continue;
        auto& to = lists[1 - current];
        int kept = 0;
        for (int i = 0; i < count; i++)
        {
            const Corner& a = from[i];
            const Corner& b = from[(i + 1) % count];
            float atA = inside(a);
            float atB = inside(b);
            if (atA >= 0)
                to[kept++] = a;
            if ((atA >= 0) != (atB >= 0))
            {
                // Where the edge meets the side: 3 inside and 1 outside give 3 / (3 + 1) = 0.75 of
                // the way from a to b. The signs differ, so the divisor is never 0.
                float t = atA / (atA - atB);
                to[kept++] = {a.position + (b.position - a.position) * t, a.uv + (b.uv - a.uv) * t,
                              a.color + (b.color - a.color) * t};
            }
        }
        count = kept;
        current = 1 - current;
        if (count < 3)
            return;
    }

    // A plain fill doesn't choose a batch, so the very first one has to open it here.
    if (batches.empty())
        UseSheet(nullptr);
    auto first = std::uint32_t(vertices.size());
    for (int i = 0; i < count; i++)
    {
        const Corner& corner = lists[current][i];
        glm::vec4 color = corner.color;
        // Transformed only now, since the clip works on positions as they were given. Texture
        // coordinates become 16 bits wide, with 0.5 added to round.
        vertices.push_back({transform * glm::vec4(corner.position, 1),
                            glm::clamp(corner.uv, 0.0f, 1.0f) * 65535.0f + 0.5f,
                            {ToByte(color.r), ToByte(color.g), ToByte(color.b), ToByte(color.a)},
                            mode});
    }
    // A fan around the first corner: four corners give 0, 1, 2 and 0, 2, 3.
    for (int i = 2; i < count; i++)
        indices.insert(indices.end(), {first, first + i - 1, first + i});
    batches.back().count = std::uint32_t(indices.size()) - batches.back().first;
}

// Vertices have colours that are multiplied by their alpha.
static glm::vec4 Premultiply(glm::vec4 color, float alpha)
{
    color.a *= alpha;
    return {glm::vec3(color) * color.a, color.a};
}

void Painter::Fill(const Area& area, glm::vec4 color)
{
    Fill(area, color, color);
}

void Painter::Fill(const Area& area, glm::vec4 bottom, glm::vec4 top)
{
    const Cut cuts[] = {{area.low, {0, 0}}, {area.high, {1, 1}}};
    AddPieces(nullptr, cuts, bottom, top);
}

static glm::vec2 UvAt(const Picture& picture, glm::vec2 part)
{
    return Mix({picture.uv.x, picture.uv.y}, {picture.uv.z, picture.uv.w}, part);
}

// Around the outermost cuts lies the soft edge.
void Painter::AddPieces(const Picture* picture, std::span<const Cut> cuts, glm::vec4 bottom, glm::vec4 top)
{
    // Room for the four cuts of DrawSliced and one soft edge on either side.
    std::array<Cut, 6> all;
    const size_t last = cuts.size() + 1;
    all[0] = {cuts.front().at - softEdge, cuts.front().part, 0};
    std::copy(cuts.begin(), cuts.end(), all.begin() + 1);
    all[last] = {cuts.back().at + softEdge, cuts.back().part, 0};
    bottom = Premultiply(bottom, alpha);
    top = Premultiply(top, alpha);
    const glm::u8vec4 mode = picture ? PictureMode(*picture) : plainMode;
    auto corner = [&](const Cut& x, const Cut& y)
    {
        const glm::vec2 part(x.part.x, y.part.y);
        // Cuts on the soft edge have 0 for seen, so colour fades to nothing there, and in the
        // corners of the frame both ways at once.
        return Corner{{x.at.x, y.at.y, 0},
                      picture ? UvAt(*picture, part) : glm::vec2(0),
                      glm::mix(bottom, top, part.y) * (x.seen * y.seen)};
    };
    for (size_t y = 0; y < last; ++y)
    {
        for (size_t x = 0; x < last; ++x)
        {
            const Cut &left = all[x], &right = all[x + 1], &low = all[y], &high = all[y + 1];
            // Without a soft edge the outer strips have no width and drop out here, as do borders
            // of 0.
            if (left.at.x >= right.at.x || low.at.y >= high.at.y)
                continue;
            const Corner piece[] = {corner(left, low), corner(left, high), corner(right, high), corner(right, low)};
            AddPolygon(piece, mode);
        }
    }
}

void Painter::Draw(const Picture& picture, const Area& area, glm::vec4 tint, const Area& part)
{
    const Cut cuts[] = {{area.low, part.low}, {area.high, part.high}};
    AddPieces(&picture, cuts, tint, tint);
}

void Painter::Draw(const Picture& picture, const Corners& corners, glm::vec4 tint, const Area& part)
{
    tint = Premultiply(tint, alpha);
    // The corners come as low left, high left, high right and low right of the picture.
    Corner quad[] = {{{corners[0], 0}, UvAt(picture, part.low), tint},
                     {{corners[1], 0}, UvAt(picture, {part.low.x, part.high.y}), tint},
                     {{corners[2], 0}, UvAt(picture, part.high), tint},
                     {{corners[3], 0}, UvAt(picture, {part.high.x, part.low.y}), tint}};
    AddPolygon(quad, PictureMode(picture));
}

void Painter::DrawSliced(const Picture& picture, const Area& area, glm::vec4 tint, float unitsPerPixel)
{
    // Borders shrink together when the area is too small for them.
    glm::vec4 borders = picture.borders * unitsPerPixel;
    glm::vec2 size = area.Size();
    // Borders of 10 and 10 in a width of 15 give 0.75, so each shrinks to 7.5. The tiny minimum
    // avoids dividing by zero without borders.
    float fit = std::min(
        {1.0f, size.x / std::max(borders.x + borders.z, 1e-6f), size.y / std::max(borders.y + borders.w, 1e-6f)});
    borders *= fit;
    const Cut cuts[] = {
        {area.low, {0, 0}},
        {area.low + glm::vec2(borders.x, borders.y), glm::vec2(picture.borders.x, picture.borders.y) / picture.size},
        {area.high - glm::vec2(borders.z, borders.w),
         1.0f - glm::vec2(picture.borders.z, picture.borders.w) / picture.size},
        {area.high, {1, 1}}};
    AddPieces(&picture, cuts, tint, tint);
}

void Painter::DrawTiled(const Picture& picture, const Area& area, glm::vec4 tint, float unitsPerPixel)
{
    // At least one unit, since a tile of no size would never get to the end of the area.
    glm::vec2 tile = glm::max(picture.size * unitsPerPixel, 1.0f);
    for (float y = area.low.y; y < area.high.y; y += tile.y)
    {
        for (float x = area.low.x; x < area.high.x; x += tile.x)
        {
            // The last tile is cut off, not squeezed: at a width of 25 and tiles of 10, the third
            // is 5 wide and shows half the picture.
            glm::vec2 high = glm::min(glm::vec2(x, y) + tile, area.high);
            Draw(picture, Area{{x, y}, high}, tint, {{0, 0}, (high - glm::vec2(x, y)) / tile});
        }
    }
}

void Painter::DrawFilled(const Picture& picture, const Area& area, glm::vec4 tint, FillFrom from, float amount)
{
    // Written this way round so that NaN draws nothing either.
    if (!(amount > 0))
        return;
    if (amount >= 1)
        return Draw(picture, area, tint);

    Area part{{0, 0}, {1, 1}};
    switch (from)
    {
    case FillFrom::Left:
        part.high.x = amount;
        break;
    case FillFrom::Right:
        part.low.x = 1 - amount;
        break;
    case FillFrom::Bottom:
        part.high.y = amount;
        break;
    case FillFrom::Top:
        part.low.y = 1 - amount;
        break;
    default:
    {
        // A fan around the middle, whose corners lie where the hand passes a corner of the picture.
        const float stops[] = {0, 0.125f, 0.375f, 0.625f, 0.875f, 1};
        tint = Premultiply(tint, alpha);
        glm::u8vec4 mode = PictureMode(picture);
        auto corner = [&](glm::vec2 at) { return Corner{{Mix(area.low, area.high, at), 0}, UvAt(picture, at), tint}; };
        auto onEdge = [&](float turn)
        {
            glm::vec2 hand(std::sin(turn * 6.2831853f), std::cos(turn * 6.2831853f));
            // Stretches the hand until its longer part is 0.5, which puts it on the edge of the
            // square: a turn of 0.125 gives (0.5, 0.5), a corner.
            hand *= 0.5f / std::max(std::abs(hand.x), std::abs(hand.y));
            return corner(glm::vec2(0.5f) + glm::vec2(from == FillFrom::Clockwise ? hand.x : -hand.x, hand.y));
        };
        // An amount of 0.5 makes three slices, which end at 0.125, 0.375 and 0.5.
        for (int i = 0; i < 5 && stops[i] < amount; i++)
        {
            Corner slice[] = {corner(glm::vec2(0.5f)), onEdge(stops[i]), onEdge(std::min(stops[i + 1], amount))};
            AddPolygon(slice, mode);
        }
        return;
    }
    }
    // The area and the picture are cut by the same part, so what shows keeps its scale.
    Draw(picture, Area{Mix(area.low, area.high, part.low), Mix(area.low, area.high, part.high)}, tint, part);
}

void Painter::DrawRound(const Picture& picture, const Area& area, glm::vec4 tint, const Area& part)
{
    // The circle has 48 edges. They are split into fans because AddPolygon has room for few
    // corners.
    constexpr int slices = 8, edges = 6; // of each
    tint = Premultiply(tint, alpha);
    const glm::u8vec4 mode = PictureMode(picture);
    auto corner = [&](glm::vec2 at) {
        return Corner{{Mix(area.low, area.high, at), 0}, UvAt(picture, Mix(part.low, part.high, at)), tint};
    };
    for (int i = 0; i < slices; i++)
    {
        std::array<Corner, edges + 2> slice{corner(glm::vec2(0.5f))};
        for (int k = 0; k <= edges; k++)
        {
            // The last point of a slice has the same number as the first of the next, so no gap
            // opens between them.
            float angle = float(i * edges + k) / (slices * edges) * 6.2831853f;
            slice[k + 1] = corner(0.5f + 0.5f * glm::vec2(std::sin(angle), std::cos(angle)));
        }
        AddPolygon(slice, mode);
    }
}

void Painter::Draw(const TextMesh& text, const GlyphStyle& style)
{
    if (!text.page || text.positions.empty())
        return;
    if (std::find(pages.begin(), pages.end(), text.page) == pages.end())
        pages.push_back(text.page);

    // On a page, 0.5 is the edge of a letter and 0 the farthest that can be told outside of it.
    float edge = 0.5f - style.weight * 0.5f;
    // Drawn from back to front: shadow, outline, letter. A lower edge makes letters thicker, so a
    // weight of 0.2 gives 0.4, and the outline lowers it further for itself and the shadow.
    if (style.shadowColor.a > 0)
        AddGlyphs(text, style.shadowColor, style.shadow, edge - style.outline * 0.5f, style.shadowSoftness, true);
    if (style.outline > 0)
        AddGlyphs(text, style.outlineColor, {0, 0}, edge - style.outline * 0.5f, 0, true);
    AddGlyphs(text, style.tint, {0, 0}, edge, 0, false);
}

// Plain: in the tint alone, without the colours of the letters.
void Painter::AddGlyphs(const TextMesh& text, glm::vec4 tint, glm::vec2 offset, float edge, float softness, bool plain)
{
    int page = text.page->index;
    // Four pages share a layer, one for each channel: page 5 is kind 2 on layer 129.
    glm::u8vec4 mode(1 + page % 4, firstGlyphLayer + page / 4, ToByte(std::max(edge, 0.02f)), ToByte(softness));
    // Letters are read from the shared layers, so they can't join a batch that has a sheet of its
    // own.
    if (!batches.empty() && batches.back().sheet)
        UseSheet(nullptr);
    for (std::size_t i = 0; i + 3 < text.positions.size(); i += 4)
    {
        Corner corners[4];
        for (std::size_t c = 0; c < 4; c++)
        {
            glm::vec4 color = glm::vec4(text.colors[i + c]) / 255.0f;
            // Keeps the alpha of the letter, so that one fading out takes its shadow and outline
            // along.
            color = plain ? glm::vec4(1, 1, 1, color.a) : color;
            corners[c] = {text.positions[i + c] + glm::vec3(offset, 0), text.uvs[i + c],
                          Premultiply(color * tint, alpha)};
        }
        AddPolygon(corners, mode);
    }
}

void Painter::Draw(std::span<const LinePoint> line, const Lens& lens, const Picture* picture)
{
    glm::u8vec4 mode = picture ? PictureMode(*picture) : plainMode;
    glm::vec3 eye = lens.Position();
    glm::vec3 forward = lens.Forward();
    auto side = [&](std::size_t i)
    {
        // From the point before to the point after, or the end itself at either end. Both pieces
        // that meet at a point get the same side there and join without a gap.
        glm::vec3 along = line[std::min(i + 1, line.size() - 1)].position - line[i ? i - 1 : 0].position;
        // At right angles to the view as well as the line, so that the ribbon faces the camera.
        glm::vec3 across = glm::cross(lens.IsOrthographic() ? forward : line[i].position - eye, along);
        float length = glm::length(across);
        // A line straight towards the eye, or points in one place, have no side; the width becomes
        // 0 there.
        return length > 1e-9f ? across * (line[i].width * 0.5f / length) : glm::vec3(0);
    };
    for (std::size_t i = 0; i + 1 < line.size(); i++)
    {
        const LinePoint& a = line[i];
        const LinePoint& b = line[i + 1];
        glm::vec3 sideA = side(i);
        glm::vec3 sideB = side(i + 1);
        glm::vec4 colorA = Premultiply(a.color, alpha);
        glm::vec4 colorB = Premultiply(b.color, alpha);
        // The picture is spread by the number of points, not by length: of 5 points, the second
        // piece shows 0.25 to 0.5.
        float from = float(i) / float(line.size() - 1);
        float to = float(i + 1) / float(line.size() - 1);
        auto uv = [&](float x, float y) { return picture ? UvAt(*picture, {x, y}) : glm::vec2(0); };
        Corner corners[] = {{a.position - sideA, uv(from, 0), colorA},
                            {a.position + sideA, uv(from, 1), colorA},
                            {b.position + sideB, uv(to, 1), colorB},
                            {b.position - sideB, uv(to, 0), colorB}};
        AddPolygon(corners, mode);
    }
}

void Painter::Draw(const Particle& particle, const Picture& picture, const Lens& lens)
{
    const glm::vec3 x = particle.isFlat ? glm::vec3(1, 0, 0) : lens.Right();
    const glm::vec3 y = particle.isFlat ? glm::vec3(0, 0, 1) : lens.Up();
    const glm::vec2 stretch(glm::dot(particle.stretch, x), glm::dot(particle.stretch, y));
    const float longer = glm::length(stretch);
    const float angle = glm::radians(particle.turn);
    // A stretched particle points along its stretch, and its turn is ignored.
    const glm::vec2 along = longer > 0 ? stretch / longer : glm::vec2(std::cos(angle), std::sin(angle));
    // Half the length: a size of 2 with a stretch of 3 reaches 2.5 to either side of the middle.
    const glm::vec3 right = (x * along.x + y * along.y) * ((particle.size.x + longer) * 0.5f);
    const glm::vec3 up = (y * along.x - x * along.y) * (particle.size.y * 0.5f);
    glm::vec4 color = Premultiply(particle.color, alpha);
    // The colour is already multiplied, so only the covering of what lies behind gets less: at 1
    // the particle purely adds light.
    color.a *= 1 - particle.additive;
    Corner corners[] = {{particle.position - right - up, UvAt(picture, {0, 0}), color},
                        {particle.position - right + up, UvAt(picture, {0, 1}), color},
                        {particle.position + right + up, UvAt(picture, {1, 1}), color},
                        {particle.position + right - up, UvAt(picture, {1, 0}), color}};
    AddPolygon(corners, PictureMode(picture));
}
