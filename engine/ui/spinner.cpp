/*
 * Advances an angle by unscaled time and shows it whole or in steps.
 */
#include "engine/ui/spinner.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"

#include <cmath>

DESCRIBE(Spinner)
{
    c.Extends<Component>();
    c.Field("speed", &Spinner::speed);
    c.Field("steps", &Spinner::steps);
}

void Spinner::OnUpdate()
{
    angle = std::fmod(angle + speed * Time::UnscaledDelta(), 360.0f);
    const float step = steps > 0 ? 360.0f / float(steps) : 0;
    // 10 steps make 36 degrees each: -50 shows as -36.
    GetObject().SetLocalRotation(FromEuler({0, 0, step > 0 ? std::round(angle / step) * step : angle}));
}
