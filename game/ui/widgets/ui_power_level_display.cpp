/*
 * Shows a power value and marks by size, colour and sign how it compares with another one.
 */
#include "game/ui/widgets/ui_power_level_display.h"

#include "engine/core/value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/ui/motion/tween_animator.h"

static constexpr double COLOUR_VISUAL_THRESHOLD = 0.15;

DESCRIBE(UI_PowerLevelDisplay)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(powerText, strongerArrow, weakerArrow, equalSign, leap, higherPowerLevelFontSize, lowerPowerLevelFontSize);
}

// Less than 15% apart counts as equal, seen from the weaker side: 120 against 100 gives 1, as 120
// >= 115, but 110 gives 0. A comparison of 0 or less gives 0.
int UI_PowerLevelDisplay::ComparePower(double power, double comparison)
{
    auto isClearlyMore = [](double one, double other) { return one >= other * (1 + COLOUR_VISUAL_THRESHOLD); };
    return comparison <= 0 ? 0 : isClearlyMore(power, comparison) ? 1 : isClearlyMore(comparison, power) ? -1 : 0;
}

void UI_PowerLevelDisplay::UpdateDisplay(double power, double comparison)
{
    const int level = ComparePower(power, comparison);
    powerText->SetFontSize(level > 0 ? higherPowerLevelFontSize : lowerPowerLevelFontSize);
    powerText->SetText(UvUtils::AbbreviatedString(power));
    // Kept before the first recolouring, or the weaker colour would later pass for the usual one.
    if (!usualColor)
        usualColor = powerText->color;
    powerText->color = level < 0 ? weakerArrow->Need<Image>().color : *usualColor;
    strongerArrow->SetActive(level > 0);
    weakerArrow->SetActive(level < 0);
    // Level 0 also means that there is nobody to compare with, hence the second condition.
    equalSign->SetActive(level == 0 && comparison > 0);
    if (std::exchange(shownPower, power) != power)
        leap->Play();
}
