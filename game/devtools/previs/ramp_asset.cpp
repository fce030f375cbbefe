/*
 * Samples a gradient into a strip that is one pixel thick, to be shown in an image or saved as a
 * PNG.
 */
#include "game/devtools/previs/ramp_asset.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/device/files.h"
#include "engine/ui/image.h"

#include <glm/common.hpp>

DESCRIBE(RampAsset)
{
    FIELDS(gradient, size, up, overwriteExisting);
}

DESCRIBE(RampPicture)
{
    c.Extends<Component>();
    FIELDS(ramp);
    c.Operation("Save", &RampPicture::Save);
}

Pixels RampAsset::Paint() const
{
    const int length = std::max(size, 1);
    Pixels pixels(up ? glm::ivec2(1, length) : glm::ivec2(length, 1));
    for (int i = 0; i < length; ++i)
    {
        // Dividing by length - 1 gives the last pixel exactly 1: of 16 pixels, number 15 gets 15 /
        // 15. A single pixel divides by 1 instead of 0 and gets the start.
        const glm::vec4 color = gradient.Evaluate(float(i) / float(std::max(length - 1, 1)));
        std::uint8_t* pixel = up ? pixels.At(0, length - 1 - i) : pixels.At(i, 0);
        // Clamped before the cast, since a value beyond 255 doesn't fit into the byte; 0.5 becomes
        // 127.5 and is rounded to 128.
        for (int part = 0; part < 4; ++part)
            pixel[part] = std::uint8_t(glm::round(glm::clamp(color[part], 0.0f, 1.0f) * 255));
    }
    return pixels;
}

bool RampAsset::Save(const std::string& file) const
{
    return (overwriteExisting || !Files::Exists(file)) && SavePng(file, Paint());
}

void RampPicture::OnStart()
{
    GetObject().Need<Image>().SetPicture(MakePicture("ramp", ramp->Paint()));
}

void RampPicture::Save()
{
    const std::string file = Files::DataFolder() + "/Ramp.png";
    Log::Info(Format(ramp->Save(file) ? "The ramp lies in {0}" : "{0} stays as it is", file));
}
