/*
 * Plays the reveal of something just crafted, as a task that the caller can await. Weapons and
 * perks are looked up and go through ShowCrafted, which opens this panel, lets the counter run and
 * waits for the panel to close before it opens the overview of the new item. People bypass the
 * panel, since a capo brings his own reveal. Closing is the only signal between the counter and
 * ShowCrafted.
 */
#include "game/family/panels/pnl_card_craft_moment.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/sound/sound.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/panels/pnl_item_overview.h"
#include "game/family/people/capo_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/widgets/ui_constant_settings.h"

DESCRIBE(PNL_CardCraftMoment)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(item, fillBar, ownedText, fillBarDuration);
}

void PNL_CardCraftMoment::OnDestroy()
{
    // Another instance may have put itself into Active in its OnInit; that one must not be wiped
    // out here.
    if (Active == this)
        Active = nullptr;
    DunmarrowUIPanel::OnDestroy();
}

Task<> PNL_CardCraftMoment::RevealCapo(std::string characterId, bool showDossier)
{
    const std::shared_ptr<Capo> capo = Service::Get<CapoService>().GetCapoOfCharacter(characterId);
    if (!capo)
        co_return;
    Task<> reveal = capo->RevealCapo(showDossier);
    co_await reveal;
}

Task<> PNL_CardCraftMoment::RevealWeapon(std::string name)
{
    return ShowCrafted(WeaponService::TryGet(name));
}

Task<> PNL_CardCraftMoment::RevealPerk(PerkId perk)
{
    return ShowCrafted(PerkService::TryGet(perk));
}

Task<> PNL_CardCraftMoment::ShowCrafted(ThingRef thing)
{
    if (!thing)
        co_return;
    GetPanelService().Show(PanelId());
    item->Refresh({.cardDetails = thing, .requiredCardsToUpgrade = 0}).Forget();
    fillBar->color = Constants().rarities.at(size_t(thing->CardRarity())).pipColor;
    // Not awaited: the panel may be closed before the counter is through, and ShowCrafted goes on
    // from the closing, whichever way it came.
    Run(PlayCraftSequence(thing->InitialCraftCost()));
    Task<> crafted = WaitClosed();
    co_await crafted;
    Sound::Play(Format("CASE_Card_{0}", thing->CardRarity()));
    Task<> seen = PNL_ItemOverview::Show(UIPanelIds::NewItem, thing).WaitClosed();
    // The task lasts until the overview is closed too, so a caller that awaits it doesn't start
    // the next reveal on top.
    co_await seen;
}

Task<> PNL_CardCraftMoment::PlayCraftSequence(int cost)
{
    // With a duration of zero the loop is skipped, so the division below never sees it.
    for (float passed = 0; passed < fillBarDuration; passed += Time::Delta())
    {
        const float filled = passed / fillBarDuration;
        fillBar->SetFill(filled);
        // Cut down to whole cards: at a cost of 30, half the time shows 15 / 30 and 0.99 of it
        // shows 29 / 30.
        ownedText->SetText(Format("{0} / {1}", int(filled * float(cost)), cost));
        co_await NextFrame();
    }
    // The loop ends before it draws a full bar, so the final state is set by hand and held for
    // half a second.
    fillBar->SetFill(1);
    ownedText->SetText(Format("{0} / {0}", cost));
    co_await Delay(0.5);
    UI_ClosePopup_Confirm();
}
