#pragma once

#include "engine/loop/task.h"

#include <string>

namespace AssetLoadingUtilities
{
// The name of the picture at this address, for Image::SetPicture, in a later frame. Where there is none, a face stands
// in for it, with a warning. Nothing has to be released.
Task<std::string> LoadSpriteAsync(std::string key);
} // namespace AssetLoadingUtilities
