#pragma once

#include "engine/core/enum_names.h"

// How a value goes from its start to its end: "In" begins slowly, "Out" ends slowly. Kept in content by name or number.
ENUM(Easing, Unset = 0, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
     InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc,
     InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce,
     Snap = 36, AnimationCurve, Custom);

// How far the value has come, 0 to 1 and beyond, when this part of the time has passed. The Expo curves stop a
// thousandth short of their ends. What names no easing goes straight.
float ApplyEasing(Easing easing, float part);
