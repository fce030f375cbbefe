#pragma once

#include "game/family/rewards/reward_service.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class UI_InventoryItem;

// Introduces whoever and whatever was just made of its cards: people by their dossier, things by their card.
class PNL_CardCraftMoment : public DunmarrowUIPanel, public ICardReveal
{
public:
    static void Describe(Class<PNL_CardCraftMoment>& c);

    Task<> RevealCapo(std::string characterId, bool showDossier) override;
    Task<> RevealWeapon(std::string name) override;
    Task<> RevealPerk(PerkId perk) override;

protected:
    void OnInit() override { Active = this; }
    void OnDestroy() override;

private:
    Task<> ShowCrafted(CardRef thing); // until a tap, or for some seconds

    Ref<UI_InventoryItem> item;
    float secondsShown = 3;
};
