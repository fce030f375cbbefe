/*
 * Holds GLSL text for drawing faces lit by sun and lamps, glow mirrored in wet ground, depth
 * alone, a smoothing pass over the full screen, and painted pictures and letters. Attributes and
 * uniforms enter a vertex text, whose outputs reach the fragment text of the same pass by name, so
 * a renamed output has to change on both sides. None of the texts has a #version line or defines
 * SUN, LAMPS, FOG or ATLAS; these must come before the text when it is compiled. Both mesh halves
 * need the same switches, because sunny, warmed and fogAt are written only under theirs.
 */
#pragma once

#include <string_view>

namespace Shaders
{
// Nearly everything about a face is the same all over it, and is settled at its corners. What differs from pixel to
// pixel is asked for by name: SUN, LAMPS and FOG.
constexpr std::string_view meshVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 surface; // how much it glows, and takes shadows
uniform mat4 viewProjection;
uniform mat4 toShadow;
uniform mat4 toGrid;
uniform vec3 toSun;
uniform vec3 toFill;
uniform vec4 litColor; // with its strength
uniform vec4 shadeColor;
uniform vec3 fogCenter;
uniform vec2 fogReach; // start, and one over its length
out vec4 shaded;
out vec3 sunny;
out vec3 shadowAt;
out vec4 warmed;
out vec3 gridAt;
out vec2 fogAt;
vec3 Shade(float light)
{
    vec3 dark = mix(color.rgb, shadeColor.rgb, shadeColor.a);
    vec3 bright = mix(color.rgb, litColor.rgb, litColor.a);
    return mix(mix(dark, bright, min(light, 1.0)), color.rgb, surface.x) * color.a;
}
void main()
{
    gl_Position = viewProjection * vec4(position, 1.0);
    float fill = max(dot(normal.xyz, toFill), 0.0);
    float sun = max(dot(normal.xyz, toSun), 0.0);
    shaded = vec4(Shade(fill + sun * (1.0 - surface.y)), color.a);
#ifdef SUN
    sunny = Shade(fill + sun);
    shadowAt = (toShadow * vec4(position, 1.0)).xyz - vec3(0.0, 0.0, 0.002);
#endif
#ifdef LAMPS
    warmed = vec4((color.rgb * 0.7 + 0.24) * color.a, 0.7) * (1.0 - surface.x);
    gridAt = (toGrid * vec4(position + normal.xyz * 0.1, 1.0)).xyz;
#endif
#ifdef FOG
    fogAt = (position - fogCenter).xz * fogReach.y;
#endif
}
)";

// Where surface.y is 0, shaded already contains the sun and equals sunny, so shadows change
// nothing there. Sun() averages four depth comparisons on a slightly turned cross; the 0.002 taken
// off in the vertex half keeps a face from shadowing itself. Lamp light above 1 is scaled back by
// its strongest channel: (2, 1, 0) becomes (1, 0.5, 0), and at most 0.7 of the face's own colour
// gives way to it. Fog takes the length per pixel, as a length does not interpolate linearly; with
// fogReach (0.5, 0.01), a distance of 100 gives 1 - 0.5, half fog.
constexpr std::string_view meshFragment = R"(
uniform sampler2DShadow shadowMap;
uniform sampler3D lightGrid;
uniform vec3 fogColor;
uniform vec2 fogReach;
uniform float softness;
in vec4 shaded;
in vec3 sunny;
in vec3 shadowAt;
in vec4 warmed;
in vec3 gridAt;
in vec2 fogAt;
out vec4 result;
float Sun()
{
    float a = softness, b = softness * 0.4;
    float sun = texture(shadowMap, shadowAt + vec3(a, b, 0.0)) + texture(shadowMap, shadowAt + vec3(-b, a, 0.0)) +
                texture(shadowMap, shadowAt + vec3(-a, -b, 0.0)) + texture(shadowMap, shadowAt + vec3(b, -a, 0.0));
    return sun * 0.25;
}
void main()
{
    result = shaded;
#ifdef SUN
    result.rgb = mix(shaded.rgb, sunny, Sun());
#endif
#ifdef LAMPS
    // Lamps give their colour to what they light, and never burn it white.
    vec3 warm = texture(lightGrid, gridAt).rgb * 3.0;
    float strength = max(warm.r, max(warm.g, warm.b));
    warm /= max(strength, 1.0);
    result.rgb = result.rgb * (1.0 - warmed.a * min(strength, 1.0)) + warm * warmed.rgb;
#endif
#ifdef FOG
    result.rgb = mix(result.rgb, fogColor * shaded.a, clamp(length(fogAt) - fogReach.x, 0.0, 1.0));
#endif
}
)";

// What glows, mirrored in wet ground. Ripples break it into dashes, which lie across the way to the camera.
constexpr std::string_view mirrorVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 surface;
uniform mat4 viewProjection;
uniform vec4 eye; // a point, or with 0 the direction that all rays have
uniform vec2 away; // from the camera, on the ground
uniform vec3 fogCenter;
uniform vec2 fogReach;
uniform float strength;
uniform float height; // of the ground
out vec3 light;
out vec2 ground; // where it is seen, across and away
void main()
{
    vec3 mirrored = vec3(position.x, 2.0 * height - position.y, position.z);
    gl_Position = viewProjection * vec4(mirrored, 1.0);
    vec3 ray = eye.w > 0.0 ? mirrored - eye.xyz : eye.xyz;
    vec2 at = (mirrored - ray * ((mirrored.y - height) / ray.y)).xz;
    ground = vec2(dot(at, vec2(away.y, -away.x)), dot(at, away));
    float fog = clamp(length((position - fogCenter).xz) * fogReach.y - fogReach.x, 0.0, 1.0);
    light = color.rgb * color.rgb * surface.x * strength * (1.0 - fog); // water deepens colours
}
)";

// The vertex half follows the ray back to the ground: with the eye at 6, the ground at 0 and the
// mirrored point at -3, it steps back by -3 / -9, a third of the ray. Here the ground is cut into
// rows, each divided into cells 4 units wide and shifted by its own random amount. Raising ripples
// by 5 slides the dashes by one cell. Noise below 0.45 leaves a fifth of the light, above 0.8 all
// of it. Alpha is 0, so premultiplied blending adds the light without covering the ground.
constexpr std::string_view mirrorFragment = R"(
uniform float ripples;
in vec3 light;
in vec2 ground;
out vec4 result;
float Noise(vec2 cell)
{
    return fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453);
}
void main()
{
    float row = floor(ground.y * 1.3);
    float dash = Noise(vec2(floor(ground.x * 0.25 + Noise(vec2(row, 0.0)) * 7.0 + ripples * 0.2), row));
    result = vec4(light * (0.2 + 0.8 * smoothstep(0.45, 0.8, dash)), 0.0);
}
)";

// For depth alone.
constexpr std::string_view depthFragment = R"(
void main()
{
}
)";

// One triangle over everything.
constexpr std::string_view fullScreenVertex = R"(
out vec2 at;
void main()
{
    at = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(at * 2.0 - 1.0, 0.0, 1.0);
}
)";

// Softens the steps of slanting edges, where colours change in both directions. Darkens the corners of the view.
constexpr std::string_view antialiasFragment = R"(
uniform sampler2D picture;
uniform vec2 size; // of the part that was drawn, in pixels
uniform vec2 pixels; // to fill: what lies beyond that part repeats its edge
uniform vec4 vignette; // colour and strength
in vec2 at;
out vec4 result;
void main()
{
    ivec2 place = min(ivec2(at * pixels), ivec2(size) - 1);
    ivec2 before = max(place - 1, 0), after = min(place + 1, ivec2(size) - 1);
    vec4 left = texelFetch(picture, ivec2(before.x, place.y), 0), right = texelFetch(picture, ivec2(after.x, place.y), 0);
    vec4 low = texelFetch(picture, ivec2(place.x, before.y), 0), high = texelFetch(picture, ivec2(place.x, after.y), 0);
    float step = min(abs(low.g - high.g), abs(left.g - right.g));
    result = mix(texelFetch(picture, place, 0), (left + right + low + high) * 0.25, clamp(step * 8.0, 0.0, 0.6));
    float outside = clamp(length(at - 0.5) * 3.154 - 1.23, 0.0, 1.0); // 1 in the corners
    result.rgb = mix(result.rgb, vignette.rgb * result.a, outside * (0.8 + 0.2 * outside) * vignette.a);
}
)";

// The first mode byte chooses the kind: 0 a picture, 1 to 4 a letter in that channel, 5 a plain
// fill. The second is the layer, where 128 and up count from firstGlyphLayer: 130 with a first
// layer of 10 gives 12. Adding 0.5 before the cast keeps a value slightly below a whole number
// from dropping to the one before. The flat outputs are not interpolated, so all corners of a
// triangle must carry the same mode. A fill puts its edge at -1000, which makes every sample count
// as inside and leaves the tint alone.
constexpr std::string_view paintVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 modeBytes;
uniform mat4 viewProjection;
uniform int firstGlyphLayer;
out vec3 at;
out vec4 tint;
flat out vec4 channel;
flat out vec3 edge; // where a glyph ends, how softly, how grey a picture is
void main()
{
    gl_Position = viewProjection * vec4(position, 1.0);
    uvec4 mode = uvec4(modeBytes + 0.5);
    int layer = int(mode.y);
    at = vec3(uv, float(layer < 128 ? layer : layer - 128 + firstGlyphLayer));
    tint = color;
    // Pictures have no channel, letters the one they lie in; a plain fill is inside of whatever lies there.
    channel = vec4(equal(uvec4(mode.x), uvec4(1u, 2u, 3u, 4u)));
    edge = vec3(vec2(mode.zw) / 255.0, 0.0);
    if (mode.x == 0u)
        edge = vec3(0.0, 1.0, float(mode.z) / 255.0);
    if (mode.x == 5u)
    {
        channel.x = 1.0;
        edge = vec3(-1000.0, 1.0, 0.0);
    }
}
)";

// The bias is -8 for letters and fills and 0 for pictures, since channel is all zero for those.
// The variable pixel says how far the stored distance changes over one screen pixel: at one texel
// per pixel it is about 0.1, so a letter's edge fades over roughly one pixel at whatever size it
// is drawn. A larger edge.y widens that fade, and also keeps the divisor from becoming tiny.
// Without ATLAS the layer in at.z is ignored. Greying leaves alpha as it was.
constexpr std::string_view paintFragment = R"(
#ifdef ATLAS
uniform sampler2DArray sheet;
#else
uniform sampler2D sheet;
#endif
in vec3 at;
in vec4 tint;
flat in vec4 channel;
flat in vec3 edge;
out vec4 result;
const float distanceAcrossSheet = 106.7; // 1024 pixels, of which 9.6 lead from 0 to 1
void main()
{
    // Letters are distances to their edge: in the smaller copies of a sheet thin strokes would get lost.
    float sharper = dot(channel, vec4(-8.0));
#ifdef ATLAS
    vec4 color = texture(sheet, at, sharper);
#else
    vec4 color = texture(sheet, at.xy, sharper);
#endif
    float pixel = length(fwidth(at.xy)) * 0.7 * distanceAcrossSheet;
    float inside = clamp((dot(color, channel) - edge.x) / max(pixel, edge.y) + 0.5, 0.0, 1.0);
    color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11))), edge.z);
    color = dot(channel, vec4(1.0)) > 0.0 ? vec4(inside) : color;
    result = color * tint;
}
)";
} // namespace Shaders
