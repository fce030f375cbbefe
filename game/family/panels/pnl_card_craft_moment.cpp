#include "game/family/panels/pnl_card_craft_moment.h"

#include "engine/loop/waits.h"
#include "engine/sound/sound.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/people/capo_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

DESCRIBE(PNL_CardCraftMoment)
{
    c.Extends<DunmarrowUIPanel>();
    c.Field("item", &PNL_CardCraftMoment::item);
    c.Field("secondsShown", &PNL_CardCraftMoment::secondsShown);
}

void PNL_CardCraftMoment::OnDestroy()
{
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

Task<> PNL_CardCraftMoment::ShowCrafted(CardRef thing)
{
    if (!thing)
        co_return;
    GetPanelService().Show(PanelId());
    item->Refresh({.cardDetails = thing, .requiredCardsToUpgrade = 0, .isNew = true}).Forget();
    Sound::Play(Format("CASE_Card_{0}", thing->CardRarity()));
    HideWhen(Delay(secondsShown));
    Task<> closed = WaitClosed();
    co_await closed;
}
