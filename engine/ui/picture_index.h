#pragma once

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <string_view>

class ValueType;

// What layout has to know of a picture, without reading its pixels.
struct PictureShape
{
    glm::vec2 size{0};    // on a canvas of 1920 x 1080
    glm::vec4 borders{0}; // left, bottom, right, top: what a stretched frame keeps as it is
};

// The shapes of the drawings in content/pictures.
namespace PictureIndex
{
const PictureShape* Find(std::string_view name); // none where there is no such picture
} // namespace PictureIndex

extern const ValueType& pictureName; // for fields that name a picture: an unknown one is a problem of the content
