#pragma once

#include "game/family/things/item_catalogue.h"
#include "game/family/things/skill_effect.h"
#include "game/framework/services/service_kinds.h"

struct Au_UpgradeGearCard
{
};

// What a capo wears or has in his pockets. It helps him in fights.
class GearData : public CraftableItem<GearData>
{
public:
    std::string Id;
    std::vector<SkillEffectDefinition> effectDefinitions; // one or two

    std::vector<std::shared_ptr<const SkillEffect>> Effects() const; // at its level

    bool Read(ItemListReader& row); // false when it names no gear

    static constexpr ItemKind<GearData, GearInstance, std::string> kind{
        .type = CardRewardType::Gear,
        .list = "Gear_List",
        .key = &GearData::Id,
        .instanceKey = &GearInstance::id,
        .instances = &UserCoreData::gear,
        .cards = &UserCoreData::GearCards,
        .total = &UserCoreData::gearTotal,
        .cityTotal = &CityData::gearObtained,
        .cardsAdded = FireCue<Au_AddGearCard>,
        .cardsRemoved = FireCue<Au_RemoveGearCard>,
        .upgraded = FireCue<Au_UpgradeGearCard>,
    };
};

class GearService : public Object, public IServiceStandard, public ItemCatalogue<GearData>
{
public:
    static void Describe(Class<GearService>& c);

    void InitEssentials() override { ReadAllTables(); }
    void InitFinal() override {}
};
