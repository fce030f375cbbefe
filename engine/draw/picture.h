#pragma once

#include <cstdint>
#include <filesystem>
#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <map>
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

// One texture, whether many pictures share it or a view draws into it. The renderer keeps its copy up to date.
struct Sheet
{
    Pixels pixels;
    int layer = -1;       // its place among the shared sheets, or -1 when it stands alone
    bool changed = false; // pixels wait to be copied
    bool drawnInto = false;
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

// All pictures by name: NAME.png in the folder, read when first asked for.
class Pictures
{
public:
    explicit Pictures(std::filesystem::path folder);

    bool Has(std::string_view name) const;
    PictureRef Find(std::string_view name); // a loud checker, and one warning, when there is none
    void SetBorders(std::string_view name, glm::vec4 borders);

    static PictureRef Make(std::string name, Pixels pixels);
    static PictureRef MakeTarget(std::string name, glm::ivec2 size); // views can draw into it

private:
    struct Shelf
    {
        int top;
        int height;
        int used;
    };

    PictureRef Pack(std::string name, const Pixels& pixels);

    std::filesystem::path folder;
    std::map<std::string, std::shared_ptr<Picture>, std::less<>> pictures;
    std::vector<std::shared_ptr<Sheet>> sheets;
    std::vector<Shelf> shelves; // of the last sheet
};
