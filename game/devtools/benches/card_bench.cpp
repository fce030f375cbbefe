/*
 * Waits frame by frame for the city scene and then fills one container with cards in a single
 * pass: things, people and rewards still unknown. Each card is created empty by Add and gets its
 * look from one of the Refresh calls. Those calls are started and not waited for, so no card holds
 * up the next. The capos on show are made on the spot, and their state is set before their card is
 * refreshed.
 */
#include "engine/core/value_types.h"
#include "engine/scene/component.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "game/family/cards/ui_inventory_item.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"

// For developers: lays out a card of every kind, in every state.
//     ./play --scene tests/scenes/cards.json
class CardBench : public Component
{
public:
    static void Describe(Class<CardBench>& c);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    UI_InventoryItem& Add();
    void AddThings();
    void AddPeople();
    void AddSurprises();

    // Parent of all the cards. Nothing here assigns it, so the scene has to name it through the
    // description below.
    Ref<SceneObject> content;
    bool isLaidOut = false;
};

DESCRIBE(CardBench)
{
    c.Extends<Component>();
    FIELDS(content);
}

void CardBench::OnCreate()
{
    // Keeps the bench alive when the scene around it changes.
    World::Current().MakePersistent(GetObject());
}

void CardBench::OnUpdate()
{
    // The order matters: the flag is set only once the scene is active. The other way round, the
    // first frame would use it up and no card would ever appear.
    if (!CitySceneState::SceneActive || std::exchange(isLaidOut, true))
        return;
    AddThings();
    AddPeople();
    AddSurprises();
}

UI_InventoryItem& CardBench::Add()
{
    // The reference belongs to the new object under content, so the caller may go on using it
    // after Refresh.
    return Instantiate("widgets/item_card", content.Get()).Need<UI_InventoryItem>();
}

void CardBench::AddThings()
{
    // Needs at least one hired capo, and the lambda below needs at least one weapon of each rarity
    // it is asked for, as front() has no answer for an empty list.
    const std::shared_ptr<Capo> owner = CapoService::HiredCapos().front();
    auto weapon = [](Rarity rarity) { return WeaponService::AllByRarity()[rarity].front(); };
    Add().Refresh({.cardDetails = weapon(Rarity::Common), .level = 1, .quantity = 3}).Forget();
    Add().Refresh({.cardDetails = weapon(Rarity::Rare), .level = 7, .quantity = 12, .canLevelUp = true}).Forget();
    Add().Refresh({.cardDetails = weapon(Rarity::Epic), .level = 12, .ownerCapo = owner}).Forget();
    Add().Refresh({.cardDetails = weapon(Rarity::Legendary), .level = 25, .quantity = 8, .isNew = true}).Forget();
    Add().Refresh({.cardDetails = PerkService::All().front(), .level = 2, .quantity = 4}).Forget();
    Add().Refresh({.cardDetails = GearService::All().front(), .isCard = true, .showRequiredAmount = false}).Forget();

    // Kept by name because the same card is used twice: it is refreshed with 12 of 20 collected,
    // and then its fill is played for those 12.
    UI_InventoryItem& collected = Add();
    collected
        .Refresh({.cardDetails = GiftService::All().back(),
                  .requiredCardsToUpgrade = 0,
                  .collectableOwned = 12,
                  .collectableCost = 20,
                  .isOwned = false})
        .Forget();
    collected.PlayFill(12);

    // These two go through the overload with plain arguments instead of the named fields.
    Add().Refresh(weapon(Rarity::Rare), 7, 1, true).Forget();
    Add().Refresh(weapon(Rarity::Epic), 2, 10, false).Forget();
}

void CardBench::AddPeople()
{
    auto& service = Service::Get<CapoService>();
    auto make = [&](Rarity rarity, int level) { return service.MakeCapo(rarity, level); };
    // Passes every capo. It is given below once as the first test and once as the second, with an
    // empty one in the first place.
    const UI_InventoryItem::CapoTest yes = [](const Capo&) { return true; };
    for (Rarity rarity : {Rarity::Common, Rarity::Rare, Rarity::Epic, Rarity::Legendary})
    {
        // Level and rank both follow from the number of the rarity, so the cards differ in more
        // than colour: number 2 gives level 15 and rank 2.
        std::shared_ptr<Capo> capo = make(rarity, 6 * int(rarity) + 3);
        capo->rankIndex = int(rarity);
        capo->EquipWeapon(WeaponService::AllByRarity()[rarity].back().get(), 3, false);
        // At most two perks, and none for number 0. Each rarity starts four places further on in
        // the list, so number 3 takes places 12 and 13. A list too short for that makes at()
        // throw.
        for (int perk = 0; perk < int(rarity) && perk < 2; ++perk)
            capo->EquipPerk(*PerkService::All().at(size_t(perk + int(rarity) * 4)), 2, perk, false);
        Add().Refresh(capo).Forget();
    }
    Add().Refresh(make(Rarity::Epic, 24), yes).Forget();
    Add().Refresh(make(Rarity::Rare, 4), {}, yes).Forget();

    std::shared_ptr<Capo> hurt = make(Rarity::Rare, 9);
    // Three tenths of his own maximum, so he is hurt to the same degree whatever health his level
    // gives him.
    hurt->SetDebugHealth(hurt->MaxHP() * 0.3);
    Add().Refresh(hurt).Forget();
    std::shared_ptr<Capo> jailed = make(Rarity::Common, 5);
    jailed->Job = Capo::JobType::Jail;
    Add().Refresh(jailed).Forget();
    std::shared_ptr<Capo> working = make(Rarity::Epic, 11);
    working->AssignedBuildingGUID = 1;
    Add().Refresh(working).Forget();
    std::shared_ptr<Capo> meeting = make(Rarity::Legendary, 30);
    meeting->assignedMansionRoom = Capo::AssignedMansionRoom{};
    Add().Refresh(meeting).Forget();
    Add().Refresh(make(Rarity::Rare, 8), 1, true).Forget();
    Add().Refresh(make(Rarity::Common, 3), 10, false).Forget();
    // Shows the character data alone, without the level and state of a capo.
    Add().Refresh(make(Rarity::Legendary, 1)->GetCharacterData()).Forget();
}

void CardBench::AddSurprises()
{
    Add().Refresh(12500.0, CurrencyTypes::Soft).Forget();
    Add().Refresh(25.0, CurrencyTypes::Hard).Forget();
    Add().Refresh(EBriefcaseType::Gold, 2).Forget();
    Add().RefreshCapoUpgradeCard(Rarity::Rare).Forget();
    Add().RefreshRandomToken(Rarity::Rare, 5, 20, true).Forget();
    Add().RefreshRandomCapo(Rarity::Legendary, 1, true).Forget();
    Add().RefreshRandomWeapon(Rarity::Epic, 3, false).Forget();
    Add().RefreshRandomPerk(Rarity::Common, 2, false).Forget();
    // No capo at all. The pointer is typed so that the overload for capos is chosen, which has to
    // cope with an empty one.
    Add().Refresh(std::shared_ptr<Capo>()).Forget();
}
