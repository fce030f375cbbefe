#pragma once

#include "game/family/rewards/reward_service.h"
#include "game/family/things/belongings.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class Image;
class Label;
class UI_InventoryItem;

// Introduces whoever and whatever was just made of its cards: people by their dossier. The cards of a thing are counted
// up until they are enough, then it is shown with what it does.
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
    Task<> ShowCrafted(ThingRef thing); // a tap ends the counting

    Task<> PlayCraftSequence(int cost);

    Ref<UI_InventoryItem> item;
    Ref<Image> fillBar;
    Ref<Label> ownedText;
    float fillBarDuration = 1;
};
