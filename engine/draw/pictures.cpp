/*
 * Reads pictures by name when they are first asked for and keeps them in a map. Find is the way
 * in: Load reads the file, and Pack copies the pixels to the place that Reserve gives them in the
 * atlas, or leaves a picture that doesn't fit on a sheet of its own. A layer of 0 or more marks
 * the atlas: such pictures stay until BeginAnew, while the others go when nobody has asked for
 * them in a while.
 */
#include "engine/draw/pictures.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/ui/picture_index.h"

#include <algorithm>
#include <cstring>
#include <glm/common.hpp>

// Around a picture in the atlas, so that its mipmaps don't take colour from its neighbours.
static constexpr int margin = 4;

// For how many frames a large picture stays that nobody asks for.
static constexpr int framesKept = 600;

Pictures::Pictures(std::filesystem::path folder, Packing packing) : folder(std::move(folder)), packing(packing) {}

// A missing picture gets an entry as well, so its checkerboard is made and its warning logged
// once, not at each call.
PictureRef Pictures::Find(std::string_view name)
{
    auto found = pictures.find(name);
    if (found == pictures.end())
        found = pictures.emplace(name, Loaded{Load(name)}).first;
    found->second.lastAsked = frame;
    return found->second.picture;
}

void Pictures::ReadNext()
{
    // Drops names that have been read meanwhile, so that they don't use up this frame's turn.
    while (!ahead.empty() && pictures.contains(ahead.front()))
        ahead.pop_front();
    if (ahead.empty())
        return;
    Find(ahead.front());
    ahead.pop_front();
}

void Pictures::FreeUnused()
{
    frame++;
    // One last asked for in frame 100 goes in frame 701. Whoever holds a PictureRef keeps the
    // picture itself alive.
    std::erase_if(pictures, [this](const auto& entry)
                  { return entry.second.picture->sheet->layer < 0 && frame - entry.second.lastAsked > framesKept; });
}

void Pictures::BeginAnew()
{
    // These entries must go with the sheets, or Find would hand out places on sheets that are no
    // longer in the list.
    std::erase_if(pictures, [](const auto& entry) { return entry.second.picture->sheet->layer >= 0; });
    sheets.clear();
    pen = {0, 0};
    rowHeight = 0;
}

static Pixels Checker()
{
    Pixels pixels({64, 64});
    for (int y = 0; y < 64; y++)
    {
        for (int x = 0; x < 64; x++)
        {
            bool loud = (x / 16 + y / 16) % 2 == 0;
            std::uint8_t color[] = {std::uint8_t(loud ? 255 : 20), 0, std::uint8_t(loud ? 220 : 20), 255};
            std::memcpy(pixels.At(x, y), color, 4);
        }
    }
    return pixels;
}

std::shared_ptr<Picture> Pictures::Load(std::string_view name)
{
    std::filesystem::path file = folder / (std::string(name) + ".png");
    std::error_code ignored;
    Pixels pixels;
    if (std::filesystem::exists(file, ignored))
        pixels = LoadPng(file);
    else
        Log::Warning(Format("There is no picture '{0}' in {1}", name, folder.string()));
    // A file that can't be read ends here too, as LoadPng then gives no bytes.
    std::shared_ptr<Picture> picture = Pack(pixels.bytes.empty() ? Checker() : pixels);
    picture->name = name;
    if (const PictureShape* shape = PictureIndex::Find(name))
        picture->borders = shape->borders;
    return picture;
}

std::shared_ptr<Picture> Pictures::Pack(Pixels pixels)
{
    // The margin lies on both sides: 100 by 50 pixels need 108 by 58.
    glm::ivec2 room = pixels.size + 2 * margin;
    if (packing == Packing::None || std::max(room.x, room.y) > Sheet::atlasSize)
    {
        auto picture = std::make_shared<Picture>(*MakePicture("", std::move(pixels)));
        picture->sheet->hasMipmaps = packing == Packing::Shared;
        return picture;
    }

    Premultiply(pixels);
    // Reserve may add a sheet, so the last one is looked up after it.
    glm::ivec2 at = Reserve(room) + margin;
    Sheet& sheet = *sheets.back();
    for (int y = -margin; y < pixels.size.y + margin; y++)
    {
        for (int x = -margin; x < pixels.size.x + margin; x++)
        {
            // Outside the picture the nearest edge pixel is repeated, which fills the margin.
            glm::ivec2 from = glm::clamp(glm::ivec2(x, y), glm::ivec2(0), pixels.size - 1);
            std::memcpy(sheet.pixels.At(at.x + x, at.y + y), pixels.At(from.x, from.y), 4);
        }
    }
    sheet.MarkChanged(at.y - margin, at.y + pixels.size.y + margin);

    auto picture = std::make_shared<Picture>();
    picture->size = pixels.size;
    glm::vec2 low = glm::vec2(at) / float(Sheet::atlasSize);
    glm::vec2 high = glm::vec2(at + pixels.size) / float(Sheet::atlasSize);
    // Rows are stored from the top, so the bottom edge has the larger value.
    picture->uv = {low.x, high.y, high.x, low.y};
    picture->sheet = sheets.back();
    return picture;
}

// Packs the atlas row by row.
glm::ivec2 Pictures::Reserve(glm::ivec2 size)
{
    // Rounds up: 108 by 58 takes 112 by 64.
    size = (size + 7) / 8 * 8; // so that mipmaps fall on whole pixels
    if (pen.x + size.x > Sheet::atlasSize)
    {
        pen = {0, pen.y + rowHeight};
        rowHeight = 0;
    }
    // Comes after the change of row, since the new row may be the one that runs over the lower
    // end.
    if (sheets.empty() || pen.y + size.y > Sheet::atlasSize)
    {
        auto sheet = std::make_shared<Sheet>();
        sheet->size = glm::ivec2(Sheet::atlasSize);
        sheet->pixels = Pixels(sheet->size);
        sheet->layer = int(sheets.size());
        sheets.push_back(sheet);
        pen = {0, 0};
        rowHeight = 0;
    }
    glm::ivec2 place = pen;
    pen.x += size.x;
    rowHeight = std::max(rowHeight, size.y);
    return place;
}
