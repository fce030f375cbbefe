/*
 * Reads and writes PNG files through libpng's simplified interface, and wraps pixels or an empty
 * render target as a Picture. Pixels are RGBA with 8 bits a channel, rows without gaps. A failure
 * in a file is logged and told by the return value, not thrown. Each picture made here gets a
 * Sheet of its own.
 */
#include "engine/ui/picture.h"

#include "engine/core/log.h"
#include "engine/core/text.h"

#include <algorithm>
#include <cstring>
#include <png.h>

Pixels LoadPng(const std::filesystem::path& file)
{
    // libpng needs the struct zeroed and its version set before the first call.
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&image, file.c_str()))
    {
        Log::Warning(Format("{0}: can't be read as a picture: {1}", file.string(), image.message));
        return {};
    }
    // Set between the two read calls: libpng then converts whatever the file holds to RGBA.
    image.format = PNG_FORMAT_RGBA;
    Pixels pixels({int(image.width), int(image.height)});
    if (!png_image_finish_read(&image, nullptr, pixels.bytes.data(), 0, nullptr))
    {
        Log::Warning(Format("{0}: ends too early or is damaged: {1}", file.string(), image.message));
        return {};
    }
    return pixels;
}

bool SavePng(const std::filesystem::path& file, const Pixels& pixels)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(pixels.size.x);
    image.height = png_uint_32(pixels.size.y);
    image.format = PNG_FORMAT_RGBA;
    if (png_image_write_to_file(&image, file.c_str(), 0, pixels.bytes.data(), 0, nullptr))
        return true;
    Log::Error(Format("{0}: the picture can't be written: {1}", file.string(), image.message));
    return false;
}

void Premultiply(Pixels& pixels)
{
    for (std::size_t i = 0; i < pixels.bytes.size(); i += 4)
    {
        std::uint8_t* pixel = &pixels.bytes[i];
        // Rounds to the nearest: 200 at alpha 128 becomes (25600 + 127) / 255 = 100. Alpha itself
        // stays.
        for (int c = 0; c < 3; c++)
            pixel[c] = std::uint8_t((pixel[c] * pixel[3] + 127) / 255);
    }
}

PictureRef MakePicture(std::string name, Pixels pixels)
{
    // Expects colors not yet multiplied by alpha; a second pass would darken them.
    Premultiply(pixels);
    auto sheet = std::make_shared<Sheet>();
    sheet->size = pixels.size;
    auto picture = std::make_shared<Picture>();
    picture->name = std::move(name);
    picture->size = pixels.size;
    picture->uv = {0, 1, 1, 0};
    // Moved only after the size has been read from it.
    sheet->pixels = std::move(pixels);
    sheet->changedTo = sheet->size.y;
    picture->sheet = std::move(sheet);
    return picture;
}

PictureRef MakeRenderTarget(std::string name, glm::ivec2 size)
{
    auto sheet = std::make_shared<Sheet>();
    sheet->size = size;
    sheet->isRenderTarget = true;
    auto picture = std::make_shared<Picture>();
    picture->name = std::move(name);
    picture->size = size;
    // Here v runs the other way than in MakePicture.
    picture->uv = {0, 0, 1, 1};
    picture->sheet = std::move(sheet);
    return picture;
}
