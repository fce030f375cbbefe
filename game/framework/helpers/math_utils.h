#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <span>
#include <string_view>

namespace UvUtils
{
// Numbers

float Rounded(float f);                                    // halves go to the even neighbour
double LerpDouble(double first, double second, double by); // by is not clamped
float InverseLerp(double value, double a, double b);       // where value lies between a and b, from 0 to 1
bool IsApprox(double a, double b);

// Places; the ground is the plane of x and z

glm::vec2 XZ(const glm::vec3& v);
glm::vec3 Average(std::span<const glm::vec3> l);
bool IsLeftOfPoints(const glm::vec3& a, const glm::vec3& b, const glm::vec3& c); // c beside the way from a to b
glm::vec3 GetNearestPointOnLine(const glm::vec3& a, const glm::vec3& b, const glm::vec3& c); // never beyond a or b

// Colours: red, green, blue and alpha from 0 to 1

glm::vec4 SetAlpha(glm::vec4 c, float alpha);
glm::vec4 HexToColor(std::string_view _hex); // "#FF8000" or "0xFF8000", opaque; throws when it is neither
} // namespace UvUtils
