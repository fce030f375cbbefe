#pragma once

#include <algorithm>
#include <cstdint>
#include <filesystem>
#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Pixels in memory: four bytes each (red, green, blue, alpha), the upper row first.
struct Pixels
{
    glm::ivec2 size{0};
    std::vector<std::uint8_t> bytes;

    Pixels() = default;
    explicit Pixels(glm::ivec2 size) : size(size), bytes(std::size_t(size.x) * size.y * 4) {}
    std::uint8_t* At(int x, int y) { return &bytes[(std::size_t(y) * size.x + x) * 4]; }
    const std::uint8_t* At(int x, int y) const { return &bytes[(std::size_t(y) * size.x + x) * 4]; }
};

// Both say in the log what went wrong, and give an empty picture or false.
Pixels LoadPng(const std::filesystem::path& file);
bool SavePng(const std::filesystem::path& file, const Pixels& pixels);

void Premultiply(Pixels& pixels); // colours by their alpha, as sheets hold them

// The pixels of one texture: a layer of the atlas that many pictures share, a single picture, or a render target. The
// renderer copies what has changed.
struct Sheet
{
    static constexpr int atlasSize = 1024;

    glm::ivec2 size{0};
    Pixels pixels; // none when views draw into it
    bool isRenderTarget = false;
    bool hasMipmaps = true; // of one with a texture of its own: smooth when it is seen much smaller than it is
    int layer = -1;         // in the atlas; -1: it has a texture of its own
    int changedFrom = 0;    // rows that wait to be copied
    int changedTo = 0;

    void MarkChanged(int from, int to)
    {
        changedFrom = changedTo > changedFrom ? std::min(changedFrom, from) : from;
        changedTo = std::max(changedTo, to);
    }
};

struct Picture
{
    std::string name;
    glm::vec2 size{0};
    glm::vec4 borders{0}; // left, bottom, right, top: what a stretched frame keeps as it is
    glm::vec4 uv{0};      // left, bottom, right, top in its sheet
    std::shared_ptr<Sheet> sheet;
};

using PictureRef = std::shared_ptr<const Picture>;

// A picture of its own, not known by name: a plot, a portrait. It goes when nobody holds it.
PictureRef MakePicture(std::string name, Pixels pixels);

// A picture that views can draw into.
PictureRef MakeRenderTarget(std::string name, glm::ivec2 size);
