/*
 * Shows a power level beside the one it is measured against, with an arrow or an equal sign for
 * the verdict of ComparePower.
 */
#include "game/shootout/panels/ui_power_level_display.h"

#include "engine/core/value_types.h"
#include "engine/ui/label.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/ui/motion/tween_animator.h"

static constexpr float COLOUR_VISUAL_THRESHOLD = 0.15f;

DESCRIBE(UI_PowerLevelDisplay)
{
    using T = UI_PowerLevelDisplay;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(powerText, strongerArrow, weakerArrow, equalSign, leap, higherPowerLevelFontSize, lowerPowerLevelFontSize);
}

int UI_PowerLevelDisplay::ComparePower(double power, double comparison)
{
    // 120 against 100 gives 0.2 and so 1, 90 gives -0.1 and so 0, 80 gives -0.2 and so -1. With
    // nothing to compare to it is 0, and UpdateDisplay then hides the equal sign too.
    const float difference = comparison > 0 ? float(power / comparison) - 1 : 0;
    return difference >= COLOUR_VISUAL_THRESHOLD ? 1 : difference < -COLOUR_VISUAL_THRESHOLD ? -1 : 0;
}

void UI_PowerLevelDisplay::UpdateDisplay(double power, double comparison)
{
    const int level = ComparePower(power, comparison);
    powerText->SetFontSize(level > 0 ? higherPowerLevelFontSize : lowerPowerLevelFontSize);
    powerText->SetText(UvUtils::AbbreviatedString(power));
    strongerArrow->SetActive(level > 0);
    weakerArrow->SetActive(level < 0);
    equalSign->SetActive(level == 0 && comparison > 0);
    // exchange stores the new power and returns the old one, so showing the same number again
    // doesn't leap.
    if (std::exchange(shownPower, power) != power)
        leap->Play();
}
