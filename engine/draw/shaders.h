#pragma once

#include <string_view>

namespace Shaders
{
// Darkens the corners, and hides what is far from the middle of the haze.
constexpr std::string_view haze = R"(
uniform vec2 screen; // one over the size of the view in pixels
uniform vec3 hazeColor;
uniform float vignette;
vec3 Darken(vec3 color)
{
    float away = length(gl_FragCoord.xy * screen - 0.5);
    return mix(color, hazeColor, clamp(away * 2.96 - 1.22, 0.0, 1.0) * vignette);
}
)";

constexpr std::string_view meshVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 surface;
uniform mat4 toScreen;
#ifdef LIT
uniform mat4 toShadow;
uniform mat4 toGrid;
uniform vec3 toSun;
uniform vec3 toFill;
uniform vec3 hazeCenter;
uniform vec2 hazeReach; // start, one over the length
out vec4 paper;
out vec4 light; // sun, fill, glow, takes shadows
#ifdef SUN
out vec3 shadowAt;
#endif
#ifdef LAMPS
out vec3 gridAt;
#endif
out vec2 hazeAt;
#endif
void main()
{
    gl_Position = toScreen * vec4(position, 1.0);
#ifdef LIT
    paper = color;
    light = vec4(max(dot(normal.xyz, toSun), 0.0), max(dot(normal.xyz, toFill), 0.0), surface.x, surface.y);
#ifdef SUN
    shadowAt = (toShadow * vec4(position, 1.0)).xyz - vec3(0.0, 0.0, 0.002);
#endif
#ifdef LAMPS
    gridAt = (toGrid * vec4(position + normal.xyz * 0.1, 1.0)).xyz;
#endif
    hazeAt = (position - hazeCenter).xz * hazeReach.y;
#endif
}
)";

constexpr std::string_view meshFragment = R"(
#ifdef LIT
uniform sampler2DShadow shadowMap;
uniform sampler3D lightGrid;
uniform vec4 litColor; // with its strength
uniform vec4 shadeColor;
uniform vec2 hazeReach;
uniform float softness;
in vec4 paper;
in vec4 light;
in vec2 hazeAt;
out vec4 result;
#ifdef LAMPS
in vec3 gridAt;
#endif
#ifdef SUN
in vec3 shadowAt;
float Sun()
{
    float a = softness, b = softness * 0.4;
    float sun = texture(shadowMap, shadowAt + vec3(a, b, 0.0)) + texture(shadowMap, shadowAt + vec3(-b, a, 0.0)) +
                texture(shadowMap, shadowAt + vec3(-a, -b, 0.0)) + texture(shadowMap, shadowAt + vec3(b, -a, 0.0));
    return sun * 0.25;
}
#endif
#endif
void main()
{
#ifdef LIT
    float sun = light.y;
#ifdef SUN
    sun = min(sun + light.x * mix(1.0, Sun(), light.w), 1.0);
#endif
    vec3 shaded = mix(paper.rgb, shadeColor.rgb, shadeColor.a);
    vec3 sunny = mix(paper.rgb, litColor.rgb, litColor.a);
    vec3 color = mix(shaded, sunny, sun);
#ifdef LAMPS
    // Lamps give their colour to what they light, and never burn it white.
    vec3 warm = texture(lightGrid, gridAt).rgb * 2.0;
    color = color * (1.0 - 0.5 * min(max(warm.r, max(warm.g, warm.b)), 1.0)) + warm * (paper.rgb * 0.75 + 0.2);
#endif
    color = mix(color, paper.rgb, light.z);
    color = mix(color, hazeColor, clamp(length(hazeAt) - hazeReach.x, 0.0, 1.0));
    result = vec4(Darken(color) * paper.a, paper.a);
#endif
}
)";

// One triangle over everything.
constexpr std::string_view wholeVertex = R"(
out vec2 at;
void main()
{
    at = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(at * 2.0 - 1.0, 0.0, 1.0);
}
)";

// Where colours change sharply, mixes along the edge.
constexpr std::string_view smoothFragment = R"(
uniform sampler2D picture;
uniform vec2 pixel;
in vec2 at;
out vec4 result;
float Light(ivec2 place)
{
    return dot(texelFetch(picture, place, 0).rgb, vec3(0.3, 0.6, 0.1));
}
void main()
{
    ivec2 place = ivec2(at / pixel);
    ivec2 last = ivec2(1.0 / pixel + 0.5) - 1;
    float left = Light(ivec2(max(place.x - 1, 0), place.y)), right = Light(ivec2(min(place.x + 1, last.x), place.y));
    float low = Light(ivec2(place.x, max(place.y - 1, 0))), high = Light(ivec2(place.x, min(place.y + 1, last.y)));
    vec2 along = vec2(low - high, right - left);
    float strength = length(along);
    along *= pixel * clamp(strength * 12.0 - 0.4, 0.0, 1.0) / max(strength, 0.0001);
    result = 0.5 * (texture(picture, at + along * 0.9) + texture(picture, at - along * 0.9));
}
)";

constexpr std::string_view paintVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 modeBytes;
uniform mat4 toScreen;
uniform int glyphLayers;
out vec3 at;
out vec4 tint;
flat out vec4 channel;
flat out vec3 edge; // where a glyph ends, how softly, how grey a picture is
void main()
{
    gl_Position = toScreen * vec4(position, 1.0);
    uvec4 mode = uvec4(modeBytes + 0.5);
    int layer = int(mode.y);
    at = vec3(uv, float(layer < 128 ? layer : layer - 128 + glyphLayers));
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

constexpr std::string_view paintFragment = R"(
#ifdef SHARED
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
#ifdef SHARED
    vec4 color = texture(sheet, at, sharper);
#else
    vec4 color = texture(sheet, at.xy, sharper);
#endif
    float pixel = length(fwidth(at.xy)) * 0.7 * distanceAcrossSheet;
    float inside = clamp((dot(color, channel) - edge.x) / max(pixel, edge.y) + 0.5, 0.0, 1.0);
    color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11))), edge.z);
    color = dot(channel, vec4(1.0)) > 0.0 ? vec4(inside) : color;
    result = color * tint;
#ifdef WORLD
    result.rgb = Darken(result.rgb);
#endif
}
)";
} // namespace Shaders
