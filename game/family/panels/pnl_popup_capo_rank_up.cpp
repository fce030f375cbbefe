#include "game/family/panels/pnl_popup_capo_rank_up.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data.h"
#include "game/family/people/details/skill_widgets.h"
#include "game/family/people/details/standing.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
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
    bar.SetFill(isEnough ? 1 : float(owned) / float(required));
    bar.color = isEnough ? enoughColour : Constants().rarities.at(size_t(rarity)).pipColor;
}

void StarCosts::ShowNextStar(const Capo& capo)
{
    const Rarity rarity = capo.CardRarity();
    cardIcon->SetPicture(Constants().rarities.at(size_t(rarity)).genericCardCapo);
    Show(rarity, *cardsBar, *cardsTxt, InventoryService::GetCardCount<CharacterData>(capo.characterDataId),
         capo.CurrentUpgradeCardsRequired());
    tokensObj->SetActive(true);
    tokenIcon->SetPicture(Constants().GetCapoTokenIconAddress(rarity));
    Show(rarity, *tokensBar, *tokensTxt, InventoryService::GetCapoUpgradeShardCount(rarity),
         capo.CurrentUpgradeTokensRequired());
}

void StarCosts::ShowHiring(const Capo& capo)
{
    const Rarity rarity = capo.CardRarity();
    cardIcon->SetPicture(Constants().rarities.at(size_t(rarity)).genericCardCapo);
    Show(rarity, *cardsBar, *cardsTxt, InventoryService::GetCardCount<CharacterData>(capo.characterDataId),
         Service::Get<CapoService>().Settings().GetSettingsForRarity(rarity)->craftingCost);
    tokensObj->SetActive(false);
}

DESCRIBE(PNL_PopupCapoRankUp)
{
    using T = PNL_PopupCapoRankUp;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(beforeStars, afterStars, skillInfos, costs, upgradeBtn, buttonTween, upgradeDarkenatorImage);
    c.Operation("UI_Upgrade", &T::UI_Upgrade);
}

static int LastRankIndex(const Capo& capo)
{
    return Service::Get<CapoService>().Settings().GetMaxRankUpgrades(capo.CardRarity());
}

void PNL_PopupCapoRankUp::Show(const std::shared_ptr<Capo>& capo)
{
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
    StopTasks();
    buttonTween->Reset();
    upgradeDarkenatorImage->SetActive(false);
}

void PNL_PopupCapoRankUp::Refresh()
{
    const int maxRankIndex = LastRankIndex(*currentCapo);
    for (int i = 0; i < int(beforeStars.size()); ++i)
    {
        beforeStars[size_t(i)]->Refresh(i <= maxRankIndex, i <= currentCapo->rankIndex, false);
        afterStars[size_t(i)]->Refresh(i <= maxRankIndex, i <= currentCapo->rankIndex + 1, false);
    }
    const std::vector<ShownSkill> skills = SkillsOf(*currentCapo);
    for (size_t i = 0; i < skillInfos.size(); ++i)
        i < skills.size() ? skillInfos[i]->Show(skills[i]) : skillInfos[i]->Hide();
    costs->ShowNextStar(*currentCapo);
    upgradeBtn->SetInteractable(currentCapo->CanRankUp());
}

void PNL_PopupCapoRankUp::UI_Upgrade()
{
    if (upgradeDarkenatorImage->IsActive() || !IsOpen() || !currentCapo->CanRankUp())
        return;
    upgradeDarkenatorImage->SetActive(true);
    EventManager::Fire(Au_UpgradeCapo{}, this);
    buttonTween->Play();
    currentCapo->UpgradeStars();
    Run(CloseWhenPlayed());
}

Task<> PNL_PopupCapoRankUp::CloseWhenPlayed()
{
    while (buttonTween->IsAnimating())
        co_await NextFrame();
    UI_ClosePopup_Cancel();
}
