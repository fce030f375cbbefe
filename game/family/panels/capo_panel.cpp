/*
 * Shows one capo: his portrait, power, income, skills and health. Refresh comes first, since it
 * stores the capo and his greatest health; after that OnUpdate redraws only the health line, from
 * those stored values. If his level or gear changes, Refresh has to be called again for the other
 * figures and the greatest health to follow.
 */
#include "game/family/panels/capo_panel.h"

#include "engine/core/date_time.h"
#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/family/people/capo_attributes.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/details/skill_widgets.h"
#include "game/family/people/details/standing.h"
#include "game/family/people/power_level_service.h"
#include "game/family/rewards/reward_cards.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/ui/texts/duration_text.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/ui_constant_settings.h"

#include <cmath>

DESCRIBE(CapoPortrait)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(card, face, levelTxt, maxLevelTxt, primaryStatIcon, rarityTxt, rankTxt, stars, loyalty, loyaltyPips);
}

void CapoPortrait::Show(const Capo& capo)
{
    const CapoSettings& settings = Service::Get<CapoService>().Settings();
    // Throws if the constants have no entry for this rarity.
    const UI_ConstantSettings::RarityConstants& look = Constants().rarities.at(size_t(capo.CardRarity()));
    const CapoSettings::StatSettings& unitClass = settings.GetStatSettings(capo.UnitClass());
    card->SetPicture(look.cardBackgroundSprite);
    face->SetPicture(capo.IconAddress());
    levelTxt->SetText(ToText(capo.Level));
    maxLevelTxt->SetText(Format("/ {0}", settings.GetMaxLevel(capo.rankIndex)));
    primaryStatIcon->SetPicture(unitClass.StatIcon);
    rarityTxt->Set({"Capo_RarityAndClass", {look.locId, unitClass.longNameLocId}});
    rankTxt->Set(LocID(capo.RankLocHash()));

    const int maxRankIndex = settings.GetMaxRankUpgrades(capo.CardRarity());
    // Ranks count from 0. With a highest rank of 3 and a present one of 1, the first flag is true
    // for four stars and the second for two.
    for (int i = 0; i < int(stars.size()); ++i)
        stars[size_t(i)]->Refresh(i <= maxRankIndex, i <= capo.rankIndex, false);
    // Hidden as long as his loyalty is what everybody starts with.
    loyalty->SetActive(capo.Loyalty != settings.startingLoyalty);
    // Each pip is told its distance from the present loyalty: at 2 the first gets -2, the third 0
    // and the fourth 1.
    for (int i = 0; i < int(loyaltyPips.size()); ++i)
        loyaltyPips[size_t(i)]->Refresh(i - int(capo.CurrentLoyalty()));
}

DESCRIBE(CapoPanel)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(nameTxt, portrait, powerTxt, incomeTxt, healthTxt, healthSlider, healthTimeRemaining, skills);
}

const CapoSettings& CapoPanel::Settings()
{
    return Service::Get<CapoService>().Settings();
}

double CapoPanel::MaxHealth(Capo& capo, int levelsAhead)
{
    // Attributes are asked for by level from 0, hence the minus one: at level 5 this asks for 4,
    // and with one level ahead for 5.
    return std::round(capo.Attributes(capo.Level - 1 + levelsAhead, true).MaxHP.GetModifiedValue());
}

void CapoPanel::Refresh(CapoRef capo)
{
    // Everything below goes through currentCapo, because the parameter is empty after the move. It
    // must not be null.
    currentCapo = std::move(capo);
    nameTxt->Set(NameOf(*currentCapo));
    portrait->Show(*currentCapo);
    powerTxt->SetText(UvUtils::AbbreviatedString(PowerLevelService::GetCapoPowerLevel(*currentCapo)));
    incomeTxt->SetText(UvUtils::ToBonusString(currentCapo->IncomeMultiplier()));
    const std::vector<ShownSkill> shown = SkillsOf(*currentCapo);
    // Widgets left over are hidden, or they would still show skills of the capo before. Skills
    // beyond the number of widgets aren't shown.
    for (size_t i = 0; i < skills.size(); ++i)
        i < shown.size() ? skills[i]->Show(shown[i]) : skills[i]->Hide();
    // Must be set before RefreshHealth, which works out both the text and the bar from it.
    maxHealth = MaxHealth(*currentCapo);
    RefreshHealth();
}

void CapoPanel::OnUpdate()
{
    // There may be updates before the first Refresh, when there is nobody to show.
    if (currentCapo)
        RefreshHealth();
}

static LocStruct HowLongHeSits(const Capo& prisoner)
{
    const TimeSpan left{CapoService::TicksInJail(prisoner)};
    if (left.ticks == 0)
        return "Jail_Free";
    // Minutes don't roll over into hours: 3905 seconds are shown as 65:05.
    return {"Capo_InJail", {Format("{0}:{1}", int(left.TotalMinutes()), ToText(left.Seconds(), "00"))}};
}

// Gear raises the most that he can have, and he keeps his share of it, as in a fight.
void CapoPanel::RefreshHealth()
{
    // A share below zero counts as none. With a greatest health of 200 and a share of 0.25 he has
    // 50.
    const double health = maxHealth * std::max(0.0, currentCapo->GetCurrentHealthNormalised());
    healthTxt->SetText(Format("{0} / {1}", UvUtils::AbbreviatedString(health), UvUtils::AbbreviatedString(maxHealth)));
    // With no greatest health the bar is full, and nothing is divided by zero.
    const float share = maxHealth > 0 ? float(health / maxHealth) : 1;
    healthSlider->SetFill(share);
    healthSlider->color = Constants().healthGradient.Evaluate(share);
    // A prisoner's sentence takes the place of his healing time; his health and the bar were
    // already updated above.
    if (currentCapo->Job == Capo::JobType::Jail)
        return healthTimeRemaining->Set(HowLongHeSits(*currentCapo));
    const std::int64_t left = currentCapo->GetTicksUntilHealed();
    // Less than a second left counts as healed, so a time of 0 never shows. The division drops
    // fractions: 90.7 seconds become 90.
    if (left >= TimeSpan::ticksPerSecond)
        healthTimeRemaining->Set({"Capo_WellAgainIn", {DurationText(double(left / TimeSpan::ticksPerSecond))}});
    else
        healthTimeRemaining->Set(LocID("Capo_InGoodHealth"));
}

void CapoPanel::OnHidden()
{
    EventManager::FireGuarded("NewCapoPanelDismissed", this);
}
