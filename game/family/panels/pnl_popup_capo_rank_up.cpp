/*
 * Shows how far the player's cards and tokens go towards a star or a hiring, and sells the next
 * star. StarCosts draws owned against required amounts for both uses. The popup's static Show
 * stores the capo, fills the popup and opens it; UI_Upgrade raises his rank and switches on the
 * moment, which blocks further upgrades until the popup closes by a tap or by itself. Ranks count
 * from 0, so rankIndex 0 already means one star.
 */
#include "game/family/panels/pnl_popup_capo_rank_up.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "engine/sound/sound.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data.h"
#include "game/family/people/details/skill_widgets.h"
#include "game/family/people/details/standing.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/ui_constant_settings.h"

DESCRIBE(StarCosts)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(cardIcon, cardsBar, cardsTxt, tokensObj, tokenIcon, tokensBar, tokensTxt, enoughColour);
}

void StarCosts::Show(Rarity rarity, Image& bar, Label& text, int owned, int required)
{
    const bool isEnough = owned >= required;
    text.SetText(Format("{0} / {1}", owned, required));
    // Having enough includes a requirement of 0, so the division never meets a zero. With 3 of 10
    // the bar is filled to 0.3 in the colour of the rarity; with 12 of 10 it is full, while the
    // text still says 12 / 10.
    bar.SetFill(isEnough ? 1 : float(owned) / float(required));
    bar.color = isEnough ? enoughColour : Constants().rarities.at(size_t(rarity)).pipColor;
}

void StarCosts::ShowNextStar(const Capo& capo)
{
    const Rarity rarity = capo.CardRarity();
    // The picture is the general one of his rarity, but the cards counted below are his own.
    // Tokens are counted by rarity, so everybody of the same rarity draws on one stock.
    cardIcon->SetPicture(Constants().rarities.at(size_t(rarity)).genericCardCapo);
    Show(rarity, *cardsBar, *cardsTxt, InventoryService::GetCardCount<CharacterData>(capo.characterDataId),
         capo.CurrentUpgradeCardsRequired());
    // ShowHiring switches the tokens off, so they have to come back here when the same widget is
    // used for a star.
    tokensObj->SetActive(true);
    tokenIcon->SetPicture(Constants().GetCapoTokenIconAddress(rarity));
    Show(rarity, *tokensBar, *tokensTxt, InventoryService::GetCapoUpgradeShardCount(rarity),
         capo.CurrentUpgradeTokensRequired());
}

void StarCosts::ShowHiring(const Capo& capo)
{
    const Rarity rarity = capo.CardRarity();
    cardIcon->SetPicture(Constants().rarities.at(size_t(rarity)).genericCardCapo);
    // The need comes from the settings of his rarity and doesn't depend on his rank.
    Show(rarity, *cardsBar, *cardsTxt, InventoryService::GetCardCount<CharacterData>(capo.characterDataId),
         Service::Get<CapoService>().Settings().GetSettingsForRarity(rarity)->craftingCost);
    tokensObj->SetActive(false);
}

DESCRIBE(PNL_PopupCapoRankUp)
{
    using T = PNL_PopupCapoRankUp;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(beforeStars, afterStars, skillInfos, costs, upgradeBtn, moment, momentCard, momentStars, momentText);
    c.Operation("UI_Upgrade", &T::UI_Upgrade);
    c.Operation("UI_EndMoment", &T::UI_EndMoment);
}

static int LastRankIndex(const Capo& capo)
{
    // Used as the highest rankIndex and not as a number of stars: a value of 4 allows the ranks 0
    // to 4, which are five stars.
    return Service::Get<CapoService>().Settings().GetMaxRankUpgrades(capo.CardRarity());
}

void PNL_PopupCapoRankUp::Show(const std::shared_ptr<Capo>& capo)
{
    // At the last rank there is no next star whose costs Refresh could show.
    if (capo->rankIndex >= LastRankIndex(*capo))
        return;
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    auto& popup = panels.GetPanel<PNL_PopupCapoRankUp>(UIPanelIds::CapoRankUp);
    popup.currentCapo = capo;
    popup.Refresh();
    panels.Show(UIPanelIds::CapoRankUp);
}

void PNL_PopupCapoRankUp::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    // Nothing else in this class switches the moment off. Left on from the last time, it would
    // make UI_Upgrade ignore every tap.
    moment->SetActive(false);
}

void PNL_PopupCapoRankUp::Refresh()
{
    const int maxRankIndex = LastRankIndex(*currentCapo);
    // The first flag tells whether his rarity has this star, the second whether he has earned it.
    // With rankIndex 1 and a highest index of 4, stars 0 and 1 count as earned before and 0 to 2
    // after. Both lists are walked with one index, so afterStars needs at least as many entries as
    // beforeStars.
    for (int i = 0; i < int(beforeStars.size()); ++i)
    {
        beforeStars[size_t(i)]->Refresh(i <= maxRankIndex, i <= currentCapo->rankIndex, false);
        afterStars[size_t(i)]->Refresh(i <= maxRankIndex, i <= currentCapo->rankIndex + 1, false);
    }
    const std::vector<ShownSkill> skills = SkillsOf(*currentCapo);
    // Widgets left over are hidden; skills beyond the number of widgets aren't shown.
    for (size_t i = 0; i < skillInfos.size(); ++i)
        i < skills.size() ? skillInfos[i]->Show(skills[i]) : skillInfos[i]->Hide();
    costs->ShowNextStar(*currentCapo);
    upgradeBtn->SetInteractable(currentCapo->CanRankUp());
}

void PNL_PopupCapoRankUp::UI_Upgrade()
{
    // The active moment stops a quick second tap from paying for yet another star.
    if (moment->IsActive() || !IsOpen() || !currentCapo->CanRankUp())
        return;
    currentCapo->UpgradeStars();
    ShowMoment();
}

// His new star

void PNL_PopupCapoRankUp::ShowMoment()
{
    moment->SetActive(true);
    momentBegan = Time::Unscaled();
    momentCard->Refresh(currentCapo).Forget();
    // rankIndex has already been raised at this point, so an index of 2 names the third star,
    // "Capo_Star3". Below, the third flag picks out just this newest star.
    momentText->Set(LocID("Capo_Star" + ToText(currentCapo->rankIndex + 1)));
    for (int i = 0; i < int(momentStars.size()); ++i)
        momentStars[size_t(i)]->Refresh(i <= LastRankIndex(*currentCapo), i <= currentCapo->rankIndex,
                                        i == currentCapo->rankIndex);
    Sound::Play("CAPO_UpgradeCapoStars");
}

void PNL_PopupCapoRankUp::OnUpdate()
{
    static constexpr double secondsToRemember = 3;
    // Shares momentBegan with UI_EndMoment, and both use the unscaled clock that set it.
    if (moment->IsActive() && IsOpen() && Time::Unscaled() - momentBegan >= secondsToRemember)
        UI_ClosePopup_Cancel();
}

void PNL_PopupCapoRankUp::UI_EndMoment()
{
    static constexpr double secondsToSeeIt = 0.6; // the second tap of a fast one
    // A tap 0.3 seconds after the upgrade does nothing; from 0.6 seconds on it closes the popup.
    if (IsOpen() && Time::Unscaled() - momentBegan >= secondsToSeeIt)
        UI_ClosePopup_Cancel();
}
