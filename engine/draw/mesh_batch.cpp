/*
 * Turns the meshes of a view into one list of vertices and one of indices in world space, cut into
 * ranges by how each triangle is to be drawn. Build lets Collect pick and measure the items, then
 * fits the shadow map or drops what is unseen, and sorts. AppendSolid deals triangles out to
 * scratch lists that become ranges one after the other; transparent items go straight to the
 * indices at the end. The steps share items, which shrinks on the way, so their order matters.
 */
#include "engine/draw/mesh_batch.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>
#include <limits>
#include <map>
#include <span>

// Triangles of a mirrored mesh are turned round, so that their outside stays outside.
template <class Use>
static void ForEachTriangle(const MeshDraw& draw, std::uint32_t firstVertex, Use use)
{
    const std::vector<std::uint32_t>& from = draw.mesh->indices;
    // A mirrored transform has a negative determinant. Then the last two corners change places: i,
    // i + 2, i + 1.
    int second = glm::determinant(glm::mat3(draw.transform)) < 0 ? 2 : 1;
    for (std::size_t i = 0; i + 2 < from.size(); i += 3)
        use(std::array{firstVertex + from[i], firstVertex + from[i + second], firstVertex + from[i + 3 - second]});
}

void MeshBatch::Build(const WorldView& view)
{
    vertices.clear();
    indices.clear();
    toSun = -glm::normalize(view.daylight.direction);
    lamps = view.daylight.lamps;
    // Minus infinity stands for dry ground: AppendSolid compares with it to skip the test for wet
    // triangles.
    groundHeight = view.wetness.strength > 0 ? view.wetness.height : -std::numeric_limits<float>::infinity();
    Collect(view);
    // Without shadows the predicate also clears casts on each item it visits, so that casterList
    // stays empty. worldToShadow then keeps its last value.
    if (view.daylight.shadowDistance > 0)
        FitShadowMap(view);
    else
        std::erase_if(items, [](Item& item) { return item.casts = false, !item.isSeen; });

    // From near to far, so that little is drawn twice.
    std::sort(items.begin(), items.end(), [](const Item& a, const Item& b) { return a.farthest < b.farthest; });
    for (auto& list : solidLists)
        list.clear();
    casterList.clear();
    mirroredList.clear();
    for (const Item& item : items)
        AppendSolid(item);
    for (std::size_t i = 0; i < solid.size(); i++)
        solid[i] = Append(solidLists[i]);
    casters = Append(casterList);
    // Has to come before mirroredList is appended, since it adds the lights to that same list.
    if (view.wetness.strength > 0)
        MirrorLights(view);
    mirrored = Append(mirroredList);
    AppendTransparent();
}

MeshBatch::Range MeshBatch::Append(const std::vector<std::uint32_t>& list)
{
    Range range{std::uint32_t(indices.size()), std::uint32_t(list.size())};
    indices.insert(indices.end(), list.begin(), list.end());
    return range;
}

// Only what is turned to the sun can take a shadow, and that alone casts one: the rest of a shape lies behind it.
void MeshBatch::AppendSolid(const Item& item)
{
    // An unseen item still needs its vertices when it casts a shadow into the picture; it then
    // fills casterList alone.
    bool isSolid = item.isSeen && !item.isTransparent;
    if (!isSolid && !item.casts)
        return;
    auto isSunny = [&](std::uint32_t vertex)
    {
        const glm::i8vec4& normal = vertices[vertex].normal;
        return normal.x * toSun.x + normal.y * toSun.y + normal.z * toSun.z > 0;
    };
    // A normal of full length has 127 here, so more than 120 allows a slope of about 18 degrees.
    auto isWet = [&](std::uint32_t vertex)
    { return vertices[vertex].position.y <= groundHeight + 0.01f && vertices[vertex].normal.y > 120; };
    auto glows = [&](std::uint32_t vertex) { return vertices[vertex].surface.x > 100; };
    const bool isWetWorld = groundHeight > -std::numeric_limits<float>::infinity();
    int lamps = item.isNearLamp ? Lamps : 0;
    // The vertices are appended before the first triangle is visited, so the tests above can read
    // their final values.
    ForEachTriangle(*item.draw, AppendVertices(*item.draw),
                    [&](const std::array<std::uint32_t, 3>& corners)
                    {
                        // One sunny corner is enough, as part of the triangle may then be lit, but
                        // wet ground needs all three.
                        bool sunny = std::any_of(corners.begin(), corners.end(), isSunny);
                        bool wet = isWetWorld && std::all_of(corners.begin(), corners.end(), isWet);
                        // The flags add up to the index: near a lamp 2, sunny 1 and wet 4 give 7,
                        // the last list.
                        std::vector<std::uint32_t>& list = solidLists[lamps + (sunny ? Sun : 0) + (wet ? Wet : 0)];
                        if (isSolid)
                            list.insert(list.end(), corners.begin(), corners.end());
                        if (isSolid && isWetWorld && glows(corners[0]))
                            mirroredList.insert(mirroredList.end(), corners.begin(), corners.end());
                        if (sunny && item.casts)
                            casterList.insert(casterList.end(), corners.begin(), corners.end());
                    });
}

// Each light stands in the wet ground as a column that fades to its sides and its far end.
void MeshBatch::MirrorLights(const WorldView& view)
{
    for (const PointLight& light : view.lights)
    {
        const glm::vec3 foot(light.position.x, view.wetness.height, light.position.z);
        // Half the width, along the camera's right, so that the column turns its face to the
        // viewer.
        const glm::vec3 side = view.lens.Right() * light.radius * 0.4f;
        const glm::vec3 top = foot + glm::vec3(0, light.radius, 0);
        const glm::u8vec4 color(ToByte(light.color.r), ToByte(light.color.g), ToByte(light.color.b), 255);
        const auto first = std::uint32_t(vertices.size());
        for (const glm::vec3& corner : {foot - side, top, foot + side, foot})
            vertices.push_back({corner, glm::i8vec4(0), color, glm::u8vec4(0)});
        // Only the foot, pushed last, gets the strength. The other three corners have 0, and
        // blending between them makes the fade.
        vertices.back().surface.x = ToByte(light.strength);
        for (std::uint32_t corner : {0, 1, 3, 3, 1, 2})
            mirroredList.push_back(first + corner);
    }
}

void MeshBatch::AppendTransparent()
{
    transparent.clear();
    std::erase_if(items, [](const Item& item) { return !item.isSeen || !item.isTransparent; });
    // Collect gives the parts of a body the same middle. Comparing bodies on a tie keeps them
    // together when two bodies are equally far away.
    std::sort(items.begin(), items.end(),
              [](const Item& a, const Item& b)
              { return a.middle != b.middle ? a.middle > b.middle : a.draw->body < b.draw->body; });
    int lastBody = 0;
    for (const Item& item : items)
    {
        int body = item.draw->body;
        // The test for empty is needed because a first item without a body has 0, the same as
        // lastBody at the start.
        if (transparent.empty() || body != lastBody)
            transparent.push_back({{std::uint32_t(indices.size()), 0}, body != 0});
        lastBody = body;
        ForEachTriangle(*item.draw, AppendVertices(*item.draw),
                        [&](const std::array<std::uint32_t, 3>& corners)
                        { indices.insert(indices.end(), corners.begin(), corners.end()); });
        Range& range = transparent.back().range;
        range.count = std::uint32_t(indices.size()) - range.first;
    }
}

static std::array<glm::vec3, 8> Corners(const Bounds& bounds)
{
    std::array<glm::vec3, 8> corners;
    // The bits of i choose low or high for x, y and z: 5 is 1 + 4, so high x, low y, high z.
    for (int i = 0; i < 8; i++)
        corners[i] = {i & 1 ? bounds.high.x : bounds.low.x, i & 2 ? bounds.high.y : bounds.low.y,
                      i & 4 ? bounds.high.z : bounds.low.z};
    return corners;
}

// Whether all points, and so all between them, lie beyond the same side.
static bool IsOutsideFrustum(std::span<const glm::vec3> points, const glm::mat4& viewProjection)
{
    // One count for each side of the frustum. Points beyond different sides don't add up, so a box
    // near a corner may be kept though nothing of it shows.
    std::size_t beyond[6] = {};
    for (const glm::vec3& point : points)
    {
        glm::vec4 at = viewProjection * glm::vec4(point, 1);
        for (int axis = 0; axis < 3; axis++)
        {
            beyond[axis * 2] += at[axis] < -at.w;
            beyond[axis * 2 + 1] += at[axis] > at.w;
        }
    }
    return std::find(beyond, beyond + 6, points.size()) != beyond + 6;
}

void MeshBatch::Collect(const WorldView& view)
{
    items.clear();
    glm::mat4 viewProjection = view.lens.ViewProjection();
    glm::vec3 forward = view.lens.Forward();
    glm::vec3 eye = view.lens.Position();
    Bounds seen;
    for (const MeshDraw& draw : view.meshes)
    {
        const Material& material = draw.material;
        float opacity = material.color.a * material.opacity;
        if (!draw.mesh || draw.mesh->IsEmpty() || opacity <= 0)
            continue;
        // The item points into view.meshes, so it holds only as long as the view does.
        Item item{.draw = &draw, .bounds = Bounds{draw.mesh->low, draw.mesh->high}.Transformed(draw.transform)};
        item.isSeen = !IsOutsideFrustum(Corners(item.bounds), viewProjection);
        item.isTransparent = opacity < 0.999f;
        item.casts = draw.castsShadow && opacity > 0.5f;
        glm::vec3 middle = (item.bounds.low + item.bounds.high) * 0.5f;
        glm::vec3 half = item.bounds.high - middle;
        item.middle = glm::dot(middle - eye, forward);
        // The depth of the box's farthest corner: with forward (0.6, 0, -0.8) and half (1, 2, 1)
        // it lies 1.4 behind the middle.
        item.farthest = item.middle + glm::dot(half, glm::abs(forward));
        item.isNearLamp =
            item.isSeen && std::any_of(view.lights.begin(), view.lights.end(),
                                       [&](const PointLight& light)
                                       {
                                           // From the nearest point of the box to the light; zero
                                           // when the light is inside.
                                           glm::vec3 away = light.position - glm::clamp(light.position, item.bounds.low,
                                                                                        item.bounds.high);
                                           return glm::dot(away, away) < light.radius * light.radius;
                                       });
        if (item.isSeen)
            seen.Add(item.bounds);
        items.push_back(item);
    }
    // A body is sorted as a whole, by its nearest part.
    std::map<int, float> bodies;
    // Unseen parts count too. Body 0 means none, and such items keep their own middle below.
    for (const Item& item : items)
    {
        auto [body, isNew] = bodies.emplace(item.draw->body, item.middle);
        body->second = std::min(body->second, item.middle);
    }
    for (Item& item : items)
    {
        if (item.draw->body)
            item.middle = bodies[item.draw->body];
    }
    if (seen.IsEmpty())
        seen.Add(glm::vec3(0));
    corners = FrustumCorners(view.lens, seen.low.y, seen.high.y, view.daylight.shadowDistance);
}

// Lays the shadow map over the seen part of the world and throws out what casts no shadow into the picture. The map
// lies on the ground along x and z, as streets and houses do: their shadows get straight edges. Its depth is the
// height.
void MeshBatch::FitShadowMap(const WorldView& view)
{
    const glm::vec3& sun = view.daylight.direction;
    // A sun of (0.6, -0.8, 0) becomes (-0.75, 1, 0): a shadow moves 0.75 along x for each unit of
    // height. The limit of 0.15 keeps a low sun from drawing shadows out without end.
    glm::vec3 down = sun / std::min(sun.y, -0.15f * glm::length(sun));
    // glm takes columns, so this gives x - down.x * y, z - down.z * y and -y. Points on one sun
    // ray share the first two: with the sun above, a point 4 over the origin lands at x = 3, where
    // its shadow meets height 0.
    glm::mat4 toLight(1, 0, 0, 0, -down.x, -down.z, -1, 0, 0, 1, 0, 0, 0, 0, 0, 1);
    Bounds region;
    for (const glm::vec3& corner : corners)
        region.Add(toLight * glm::vec4(corner, 1));

    // Sizes grow in steps and the map moves by whole parts of itself, so that edges don't crawl with the camera.
    glm::vec2 size = glm::vec2(region.high - region.low);
    // Rounds up to the next eighth of a power of two: 100 becomes about 107.6, and 111 with the
    // extra thirty-second.
    size = glm::exp2(glm::ceil(glm::log2(size + 0.01f) * 8.0f) / 8.0f) * (1 + 1 / 32.0f);
    glm::vec2 step = size / 32.0f;
    glm::vec2 low = glm::floor(glm::vec2(region.low) / step) * step;

    // From a thing to the end of its shadow, on the lowest ground that is seen.
    const glm::mat4 viewProjection = view.lens.ViewProjection();
    auto isShadowSeen = [&](const Bounds& bounds)
    {
        std::array<glm::vec3, 16> way;
        std::ranges::copy(Corners(bounds), way.begin());
        for (int i = 0; i < 8; i++)
        {
            // region.high.z is minus the lowest seen height. A corner at 5 over ground at -1 falls
            // 6; one below that ground stays.
            const float fall = std::max(way[i].y + region.high.z, 0.0f);
            way[i + 8] = way[i] - glm::vec3(down.x, 1, down.z) * fall;
        }
        return !IsOutsideFrustum(way, viewProjection);
    };

    // Depth is minus the height, so the highest thing has the smallest value.
    float highest = region.low.z;
    std::erase_if(items,
                  [&](Item& item)
                  {
                      if (item.casts)
                      {
                          Bounds bounds = item.bounds.Transformed(toLight);
                          item.casts = bounds.low.x < low.x + size.x && bounds.high.x > low.x &&
                                       bounds.low.y < low.y + size.y && bounds.high.y > low.y &&
                                       bounds.low.z < region.high.z;
                          // Done before the test of the shadow, so the depth range also takes in
                          // casters whose shadow isn't seen.
                          if (item.casts)
                              highest = std::min(highest, bounds.low.z);
                          item.casts = item.casts && (item.isSeen || isShadowSeen(item.bounds));
                      }
                      return !item.isSeen && !item.casts;
                  });
    glm::vec3 scale(1 / size.x, 1 / size.y, 1 / (region.high.z - highest + 0.01f));
    // Read from the right: into the space of the light, the low corner to the origin, then down to
    // 0..1, with depth 0 at the highest caster.
    worldToShadow = glm::scale(glm::mat4(1), scale) * glm::translate(glm::mat4(1), -glm::vec3(low, highest)) * toLight;
}

std::uint32_t MeshBatch::AppendVertices(const MeshDraw& draw)
{
    const Mesh& mesh = *draw.mesh;
    const Material& material = draw.material;
    const glm::mat4& t = draw.transform;
    // The inverse transpose keeps normals upright on their surfaces when the scale differs between
    // axes.
    glm::mat3 normals = glm::transpose(glm::inverse(glm::mat3(t)));

    // A highlighted mesh lightens and shines.
    float highlight = std::clamp(material.highlight, 0.0f, 1.0f);
    // At full highlight 0.55 of the colour stays and 0.45 of a warm white is added.
    float keep = 1 - 0.45f * highlight;
    float glow = material.glow * lamps;
    glm::vec3 light = glm::vec3(1, 0.93f, 0.76f) * (1 - keep);
    std::array<glm::vec3, 7> paints;
    // The first paint is the tint alone, and the others are multiplied by it. Dividing by 255 here
    // saves doing it for each vertex.
    paints[0] = glm::vec3(material.color) * material.intensity / 255.0f;
    for (std::size_t i = 0; i < material.paints.size(); i++)
        paints[i + 1] = paints[0] * material.paints[i];
    std::uint8_t opacity = ToByte(material.color.a * material.opacity);
    std::uint8_t takesShadow = draw.receivesShadow ? 255 : 0;

    auto first = std::uint32_t(vertices.size());
    // Grown in one go before the pointer is taken, as growing later could move the vertices away
    // from under it.
    vertices.resize(first + mesh.vertices.size());
    BatchVertex* to = vertices.data() + first;
    for (const MeshVertex& from : mesh.vertices)
    {
        const glm::vec3& p = from.position;
        to->position = {t[0][0] * p.x + t[1][0] * p.y + t[2][0] * p.z + t[3][0],
                        t[0][1] * p.x + t[1][1] * p.y + t[2][1] * p.z + t[3][1],
                        t[0][2] * p.x + t[1][2] * p.y + t[2][2] * p.z + t[3][2]};
        const glm::vec3& n = from.normal;
        float x = normals[0][0] * n.x + normals[1][0] * n.y + normals[2][0] * n.z;
        float y = normals[0][1] * n.x + normals[1][1] * n.y + normals[2][1] * n.z;
        float z = normals[0][2] * n.x + normals[1][2] * n.y + normals[2][2] * n.z;
        // The floor under the root keeps a normal of zero from dividing by zero; it stays zero.
        float scale = 127 / std::sqrt(std::max(x * x + y * y + z * z, 1e-20f));
        to->normal = {std::int8_t(x * scale), std::int8_t(y * scale), std::int8_t(z * scale), 0};
        const glm::vec3& paint = paints[from.paint < paints.size() ? from.paint : 0];
        to->color = {ToByte(from.color.r * paint.r * keep + light.r), ToByte(from.color.g * paint.g * keep + light.g),
                     ToByte(from.color.b * paint.b * keep + light.b), opacity};
        // The larger one wins, so a highlighted mesh shines even when lamps is 0.
        to->surface = {ToByte(std::max(from.glow * glow, highlight * 0.7f)), takesShadow, 0, 0};
        to++;
    }
    return first;
}
