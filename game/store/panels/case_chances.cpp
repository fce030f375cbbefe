/*
 * Fills the lines that show the odds of a case. UI_CaseInfo reads the settings of a case type and
 * hands each reward to a UI_CaseChance, which hides itself at 0 percent.
 */
#include "game/store/panels/case_chances.h"

#include "engine/core/value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/services/service.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/icon_settings.h"
#include "game/ui/widgets/ui_constant_settings.h"

DESCRIBE(UI_CaseChance)
{
    c.Extends<Component>();
    FIELDS(pip, percentText, previousText, rarityText);
}

static std::string PercentText(float percent)
{
    // One decimal at most: 12.34 becomes 123.4, then 123, and is shown as 12.3%.
    return Format("{0}%", std::round(percent * 10) / 10);
}

void UI_CaseChance::Refresh(Rarity rarity, float percent)
{
    GetObject().SetActive(percent > 0);
    const auto& look = Constants().rarities.at(size_t(rarity));
    pip->color = look.pipColor;
    percentText->SetText(PercentText(percent));
    rarityText->Set(look.locId);
    // Not every line has this label. Since it is blanked here, ShowPrevious has to come after
    // Refresh.
    if (previousText)
        previousText->SetText("");
}

// Needs a line that has previousText, which is not tested here.
void UI_CaseChance::ShowPrevious(float percent)
{
    previousText->SetText(Format("({0})", PercentText(percent)));
}

// Cases of people

DESCRIBE(UI_CaseInfo)
{
    c.Extends<Component>();
    FIELDS(icon, nameText, cardChances, tokenChances);
}

template <class Reward>
static void ShowChances(const std::vector<Ref<UI_CaseChance>>& lines, const std::vector<Reward>& rewards)
{
    // Lines left over get 0 percent and so disappear. Rewards beyond the last line are not shown.
    for (size_t i = 0; i < lines.size(); ++i)
        if (i < rewards.size())
            lines[i]->Refresh(rewards[i].rarity, rewards[i].probability);
        else
            lines[i]->Refresh(Rarity::Common, 0);
}

void UI_CaseInfo::Refresh(EBriefcaseType type)
{
    const BriefcaseSetting& setting = Service::Get<RewardService>().GetBriefcaseSettings(type);
    icon->SetPicture(Icons().GetBriefcase(type));
    nameText->Set(setting.nameLocId);
    ShowChances(cardChances, setting.cardRewards);
    ShowChances(tokenChances, setting.tokenRewards);
}
