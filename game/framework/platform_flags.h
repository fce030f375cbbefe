#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"

// The platforms that something is meant for. In content: "Android", or ["Android", "IPhone"].
ENUM(PlatformFlags, Empty = 0, Android = 1, IPhone = 2, Desktop = 4, Everything = 7);
FLAGS(PlatformFlags);

// Products, offers and reports are those of the Android game, wherever it runs.
inline constexpr PlatformFlags runningPlatform = PlatformFlags::Android;
