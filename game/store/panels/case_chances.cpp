#include "game/store/panels/case_chances.h"

#include "engine/core/value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/ui_constant_settings.h"

DESCRIBE(UI_CaseChance)
{
    c.Extends<Component>();
    FIELDS(pip, percentText, previousText, rarityText);
}

static std::string PercentText(float percent)
{
    return Format("{0} %", std::round(percent * 10) / 10);
}

void UI_CaseChance::Refresh(Rarity rarity, float percent)
{
    GetObject().SetActive(percent > 0);
    const auto& look = Constants().rarities.at(size_t(rarity));
    pip->color = look.pipColor;
    percentText->SetText(PercentText(percent));
    rarityText->Set(look.locId);
    if (previousText)
        previousText->SetText("");
}

void UI_CaseChance::ShowPrevious(float percent)
{
    previousText->SetText(Format("({0})", PercentText(percent)));
}
