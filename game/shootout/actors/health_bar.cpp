/*
 * Draws health as two bars, one that jumps to the new value and one behind it that lingers and
 * then shrinks to meet it. SetHealth moves the first and restarts the wait, and OnUpdate moves the
 * second.
 */
#include "game/shootout/actors/health_bar.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/image.h"
#include "game/framework/start/tracking_consent.h"
#include "game/ui/motion/ui_lerp_text.h"

#include <algorithm>

static constexpr float lowShare = 0.25f;

DESCRIBE(HealthBar)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(imageHealthBar, imageDamageBar, currentHealthText, lowColor, damagesDecreaseRate);
}

void HealthBar::OnCreate()
{
    usualColor = imageHealthBar->color;
}

void HealthBar::SetMaxHealth(double newMaximum)
{
    // At least 1, because SetHealth divides by it.
    maximum = std::max(1.0, newMaximum);
}

void HealthBar::SetHealth(double newHealth)
{
    newHealth = std::clamp(newHealth, 0.0, maximum);
    if (currentHealthText && newHealth != health)
        currentHealthText->Set(newHealth, {}, true);
    health = newHealth;

    const float share = float(health / maximum);
    // Compared with the old fill, so it has to come before SetFill. Healing does not restart the
    // wait.
    if (share < imageHealthBar->Fill())
        sinceDamage = 0;
    imageHealthBar->SetFill(share);
    imageHealthBar->color = lowColor && share < lowShare ? *lowColor : usualColor;
    damageShown = std::max(damageShown, share);
    imageDamageBar->SetFill(damageShown);
}

void HealthBar::OnUpdate()
{
    static constexpr double testDamage = 20;
    if (DebugAdID::WasKeyPressed("Space"))
        SetHealth(health - testDamage);

    const float share = imageHealthBar->Fill();
    if (damageShown <= share)
        return;
    sinceDamage += Time::Delta();
    // At a rate of 0.25 nothing moves for the first 0.25 seconds. After that, with 0.2 left, a
    // frame of 0.05 closes a quarter of the gap.
    const float left = 2 * damagesDecreaseRate - sinceDamage;
    if (left <= 0)
        damageShown = share;
    else if (left < damagesDecreaseRate)
        damageShown += (share - damageShown) * std::min(1.0f, Time::Delta() / left);
    imageDamageBar->SetFill(damageShown);
}
