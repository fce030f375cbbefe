/*
 * Shows one capo in full and lets the player level him up, heal him, free him from jail, give him
 * stars and change what he carries. Refresh is the centre: it takes the capo, works out whether he
 * is hired and redraws each part from that, and the actions that change him come back to it.
 * Healing cost and jail are checked again in each update, as they can change while the panel is
 * open. The capo at hand is held by the base class, so the other methods need a Refresh before
 * them.
 */
#include "game/family/panels/pnl_capo_details.h"

#include "engine/core/value_types.h"
#include "engine/sound/sound.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/family/panels/equipment_slot.h"
#include "game/family/panels/pnl_popup_capo_rank_up.h"
#include "game/family/panels/pnl_popup_items_select.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data.h"
#include "game/family/people/details/capo_popups.h"
#include "game/family/people/power_level_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/state/currency_service.h"
#include "game/state/first_gifts.h"
#include "game/state/price_label.h"
#include "game/state/save_game_service.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/ui_constant_settings.h"

#include <cmath>

DESCRIBE(PNL_CapoDetails)
{
    using T = PNL_CapoDetails;
    c.Extends<CapoPanel>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(navigation, hiredObjects, slots, nextLevelObjs, levelCapTxt, levelNowTxt, levelNextTxt, powerGainTxt,
           healthGainTxt, upgradeCostText, levelUpButton, powerPopout, healthPopout, levelUpTween, rankUpTween,
           upgradeFlash, healButton, healCostText, bailButton, bailCostText, bailRefusal, pickUpButton, starTitleTxt,
           starDescriptionTxt, starCosts, cardSource, starUpgradeButton);
    c.Operation("UI_NavigateItems", &T::UI_NavigateItems);
    c.Operation("UI_ShowCapoInfo", &T::UI_ShowCapoInfo);
    c.Operation("UI_ShowInventoryBtn", &T::UI_ShowInventoryBtn);
    c.Operation("UI_LevelUpClicked", &T::UI_LevelUpClicked);
    c.Operation("UI_HealClicked", &T::UI_HealClicked);
    c.Operation("UI_BailClicked", &T::UI_BailClicked);
    c.Operation("UI_PickUpClicked", &T::UI_PickUpClicked);
    c.Operation("UI_UpgradeStarsClicked", &T::UI_UpgradeStarsClicked);
}

// Opening and leafing

PNL_CapoDetails& PNL_CapoDetails::Show(PanelID id, CapoRef capo, std::vector<CapoRef> others)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    auto& dossier = panels.GetPanel<PNL_CapoDetails>(id);
    // The others are stored before Refresh, which shows the arrows by their number. Refresh comes
    // before Show, so that the panel opens with this capo in it and not with the last one.
    dossier.others = std::move(others);
    dossier.Refresh(std::move(capo));
    panels.Show(id);
    return dossier;
}

PNL_CapoDetails& PNL_CapoDetails::Show(PanelID id, const CharacterData& character)
{
    // Makes a Capo from the character's rarity and id, so that somebody known just by his data can
    // go through the same Refresh as the rest.
    return Show(id, Service::Get<CapoService>().MakeCapo(character.rarity, 1, character.id));
}

void PNL_CapoDetails::OnInit()
{
    EventManager::Listen<RankUpEvent>({this, &PNL_CapoDetails::OnRankUp});
}

// Whatever lay above and has closed may have given him something, or have brought a stranger into the family.
void PNL_CapoDetails::OnAboveClosed()
{
    // The search is made for somebody who wasn't hired when last shown. If he has joined
    // meanwhile, the panel changes over to the family's own Capo; otherwise it draws the same one
    // again.
    const CapoRef joined =
        isHired ? nullptr : Service::Get<CapoService>().GetCapoOfCharacter(CurrentCapo()->characterDataId);
    Refresh(joined ? joined : CurrentCapo());
}

void PNL_CapoDetails::UI_NavigateItems(int direction)
{
    const CapoRef* next = UvUtils::Neighbour(others, CurrentCapo(), direction);
    if (!next)
        return;
    EventManager::FireGuarded(Au_NextCapo{}, this);
    // The flash belongs to the capo who is being left and must not play on over the next.
    upgradeFlash->End();
    Refresh(*next);
}

// Whatever else he has changed here is saved now at the latest.
void PNL_CapoDetails::OnHidden()
{
    CapoPanel::OnHidden();
    upgradeFlash->End();
    // Lets go of the list, so that the panel doesn't keep those capos alive while it is hidden.
    others.clear();
    if (CurrentCapo())
        SaveGameService::SaveGame();
}

// What is shown

void PNL_CapoDetails::Refresh(CapoRef capo)
{
    CapoPanel::Refresh(std::move(capo));
    // Worked out right after the base class has taken the capo, because the parts below all depend
    // on it.
    isHired = UvUtils::Contains(CapoService::HiredCapos(), CurrentCapo());
    navigation->SetActive(others.size() > 1);
    for (const Ref<Label>& popout : {powerPopout, healthPopout})
        popout->GetObject().SetActive(false); // it told of a level that he had before
    for (const Ref<SceneObject>& object : hiredObjects)
        object->SetActive(isHired);
    for (const Ref<EquipmentSlot>& slot : slots)
        slot->Refresh(*CurrentCapo());
    RefreshLevelUp();
    RefreshStarUpgrade();
    // No real cost is -1, so UpdateHealCost finds a difference and redraws. Otherwise a new capo
    // with the same cost as the last, such as 0, would leave the button as it was.
    currentHealCost = -1;
    UpdateHealCost();
    RefreshJail();
    if (CapoService::IsTino(*CurrentCapo()))
        EventManager::FireGuarded("OnTinoShown", this);
}

void PNL_CapoDetails::OnUpdate()
{
    CapoPanel::OnUpdate();
    // Until the first Refresh there is nobody to show.
    if (!CurrentCapo())
        return;
    UpdateHealCost();
    RefreshJail();
}

// Levels

bool PNL_CapoDetails::IsAtLevelCap() const
{
    return CurrentCapo()->Level >= Settings().GetMaxLevel(CurrentCapo()->rankIndex);
}

bool PNL_CapoDetails::IsPatient() const
{
    return CurrentCapo()->Job == Capo::JobType::Hospitalised;
}

bool PNL_CapoDetails::HasAllStars() const
{
    return CurrentCapo()->rankIndex >= Settings().GetMaxRankUpgrades(CurrentCapo()->CardRarity());
}

static double PowerAtNextLevel(const Capo& capo)
{
    // The level is raised on a copy, so the real capo keeps his.
    Capo later = capo;
    ++later.Level;
    return PowerLevelService::GetCapoPowerLevel(later);
}

void PNL_CapoDetails::RefreshLevelUp()
{
    Capo& capo = *CurrentCapo();
    // A patient is treated like somebody at his cap. The button turns grey, but UI_LevelUpClicked
    // still has an answer for both cases.
    const bool isAtCap = IsPatient() || IsAtLevelCap();
    for (const Ref<SceneObject>& object : nextLevelObjs)
        object->SetActive(!isAtCap);
    levelCapTxt->GetObject().SetActive(isAtCap);
    // The hospital is named first, whatever his level. Then a capo with all his stars is told that
    // this is the end, and one who lacks a star that he needs it.
    levelCapTxt->Set(LocID(IsPatient() ? "Hospital_Reason" : HasAllStars() ? "MaxLevel" : "Capo_NeedsStar"));
    if (isAtCap)
        return levelUpButton->SetGrey(true);
    levelNowTxt->SetText(ToText(capo.Level));
    levelNextTxt->SetText(ToText(capo.Level + 1));
    // The gain is the difference between the two levels. UI_LevelUpClicked reads this text and the
    // next again for the numbers that fly up.
    powerGainTxt->SetText(
        "+" + UvUtils::AbbreviatedString(PowerAtNextLevel(capo) - PowerLevelService::GetCapoPowerLevel(capo)));
    healthGainTxt->SetText("+" + UvUtils::AbbreviatedString(MaxHealth(capo, 1) - MaxHealth(capo)));
    upgradeCostText->Show(CurrencyTypes::Capo, capo.CurrentLevelUpCost());
}

static void FlyUp(Label& text, const std::string& gain)
{
    text.SetText(gain);
    text.GetObject().SetActive(true);
    text.GetObject().Need<TweenAnimator>().Play();
}

void PNL_CapoDetails::UI_LevelUpClicked()
{
    Capo& capo = *CurrentCapo();
    if (!isHired)
        return;
    // The hospital comes before the cap, as in RefreshLevelUp, so that the tap fits the reason on
    // display. Money is looked at last, when nothing else stands in the way.
    if (IsPatient())
        return ShowHospital();
    if (IsAtLevelCap())
    {
        const char* reason = HasAllStars() ? "Capo_FullyUpgraded" : "Capo_StarFirst";
        return EventManager::FireGuarded(TextNotificationData{.locId = reason}, this);
    }
    if (!CurrencyService::CanAfford(CurrencyTypes::Capo, capo.CurrentLevelUpCost(), true))
        return;
    // Copied before the level changes: Refresh overwrites both labels with the gains of the level
    // after this one.
    const std::string powerGain = powerGainTxt->Text();
    const std::string healthGain = healthGainTxt->Text();
    capo.LevelUp();
    EventManager::FireGuarded(Au_UpgradeCapo{}, this);
    Refresh(CurrentCapo());
    // Has to come after Refresh, which hides the popouts.
    FlyUp(*powerPopout, powerGain);
    FlyUp(*healthPopout, healthGain);
    levelUpTween->Play();
    upgradeFlash->Play(CurrentCapo()->CardRarity());
}

// Health

void PNL_CapoDetails::UpdateHealCost()
{
    const Capo& capo = *CurrentCapo();
    // Somebody who isn't hired or sits in jail costs 0, and that hides the button below.
    const bool canHeal = isHired && capo.Job != Capo::JobType::Jail;
    const double cost = canHeal ? Service::Get<CapoService>().GetHealCost({CurrentCapo()}) : 0;
    // Stores the new cost and compares it with the old one in one step. This runs in each update,
    // and the button and text are touched just when the cost has changed.
    if (std::exchange(currentHealCost, cost) == cost)
        return;
    healButton->SetActive(cost > 0);
    // A free healing shows 0, but the button goes by the real cost and so stays visible.
    healCostText->Show(CurrencyTypes::Hard, FirstGifts::IsFree(FTUEFlags::freeHealing) ? 0 : cost);
}

void PNL_CapoDetails::UI_HealClicked()
{
    // The cost may have changed since the last update, so it is worked out anew before it decides
    // anything.
    UpdateHealCost();
    if (currentHealCost > 0 && Service::Get<CapoService>().Heal({CurrentCapo()}, "heal_capo"))
        UpdateHealCost();
}

// Jail

void PNL_CapoDetails::RefreshJail()
{
    const bool isInJail = isHired && CurrentCapo()->Job == Capo::JobType::Jail;
    // In jail exactly one of three things is shown: pick-up if he may go, else bail, or the
    // refusal while the cash is meant for the first business. Outside jail all three are hidden.
    const bool mayGo = isInJail && CapoService::CanBePickedUp(*CurrentCapo());
    const bool mayPay = !CurrencyService::IsCashForFirstBusiness();
    bailButton->SetActive(isInJail && !mayGo && mayPay);
    bailRefusal->SetActive(isInJail && !mayGo && !mayPay);
    pickUpButton->SetActive(mayGo);
    if (isInJail)
        bailCostText->Show(CurrencyTypes::Soft, CapoService::GetBailCost(*CurrentCapo()));
}

void PNL_CapoDetails::UI_BailClicked()
{
    // Once the bail is paid he is fetched at once, without a second tap. UI_PickUpClicked tests
    // for itself whether he may go.
    if (Service::Get<CapoService>().PayBail(*CurrentCapo()))
        UI_PickUpClicked();
}

void PNL_CapoDetails::UI_PickUpClicked()
{
    if (!CapoService::CanBePickedUp(*CurrentCapo()))
        return;
    Service::Get<CapoService>().PickUp(CurrentCapo());
    Refresh(CurrentCapo());
}

// Stars

void PNL_CapoDetails::RefreshStarUpgrade()
{
    const Capo& capo = *CurrentCapo();
    const bool isOver = isHired && HasAllStars();
    starCosts->GetObject().SetActive(!isOver);
    // With all stars but levels still to gain the text is hidden. It returns at the level cap,
    // where it says that he is fully upgraded.
    starDescriptionTxt->GetObject().SetActive(!isOver || IsAtLevelCap());
    cardSource->SetActive(!isHired);
    starUpgradeButton->GetObject().SetActive(isHired && !isOver);
    if (!isHired)
    {
        starTitleTxt->Set(LocID("Capo_NotHired"));
        starDescriptionTxt->Set(LocID("Capo_CardsHire"));
        // For somebody who isn't hired the same costs show what hiring takes, and the rest about
        // stars is left out.
        return starCosts->ShowHiring(capo);
    }
    if (isOver)
    {
        starTitleTxt->Set(LocID("Capo_AllStars"));
        return starDescriptionTxt->Set(LocID("Capo_FullyUpgraded"));
    }
    // rankIndex counts from 0 and the title names the star that comes next: at index 0 it is
    // Capo_Star2. The level cap in the line below is likewise that of the next rank.
    starTitleTxt->Set(LocID("Capo_Star" + ToText(capo.rankIndex + 2)));
    starDescriptionTxt->Set({"Capo_StarBrings", {ToText(Settings().GetMaxLevel(capo.rankIndex + 1))}});
    starCosts->ShowNextStar(capo);
    starUpgradeButton->SetGrey(!capo.CanRankUp());
}

void PNL_CapoDetails::UI_UpgradeStarsClicked()
{
    // A patient is shown the hospital instead of the stars, and for somebody who isn't hired
    // nothing happens.
    if (isHired && IsPatient())
        ShowHospital();
    else if (isHired)
        PNL_PopupCapoRankUp::Show(CurrentCapo());
}

void PNL_CapoDetails::OnRankUp(const RankUpEvent& event)
{
    // The event tells of any capo, so it is compared with the one on show. IsOpen is asked first,
    // since before the first Refresh there is no capo to compare with.
    if (!IsOpen() || event.CardId != CurrentCapo()->characterDataId)
        return;
    // Drawn anew before the effects start, so that they play over his new stars and level cap.
    Refresh(CurrentCapo());
    rankUpTween->Play();
    upgradeFlash->Play(CurrentCapo()->CardRarity());
}

// More about him

void PNL_CapoDetails::UI_ShowCapoInfo()
{
    PNL_PopupCapoInfo::ShowCapoInfo(*CurrentCapo());
}

void PNL_CapoDetails::ShowHospital()
{
    GetPanelService().Show(UIPanelIds::CapoHospital);
}

// All people and things. What he gets there is seen here when it closes.
void PNL_CapoDetails::UI_ShowInventoryBtn()
{
    GetPanelService().Show(UIPanelIds::Shootout_Inventory);
}

void PNL_CapoDetails::ShowItemsFor(CardRewardType kind)
{
    PNL_Popup_ItemsSelect::Show(CurrentCapo(), kind);
}
