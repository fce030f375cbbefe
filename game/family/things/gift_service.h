#pragma once

#include "engine/core/enum_names.h"
#include "game/family/things/effect_definition.h"
#include "game/family/things/item_catalogue.h"
#include "game/framework/services/service_kinds.h"
#include "game/ui/texts/loc_struct.h"

// What a gift does for the business that its capo works at: shares of 1, which add up.
ENUM(CityEffectType, Raise_Profit_By_X, Raise_Profit_Speed_By_X, Reduce_Building_Upgrade_Cost_By_X);
ENUM(CityEffectTargetType, All);
using CityEffectDefinition = EffectDefinition<CityEffectType, CityEffectTargetType>;
using CityEffect = ValueEffect<CityEffectDefinition>;

struct Au_UpgradeGiftCard
{
};

// What a capo takes along to his business. It helps there.
class GiftData : public CraftableItem<GiftData>
{
public:
    std::string Id;
    std::vector<CityEffectDefinition> effectDefinitions; // one or two

    std::vector<CityEffect> Effects() const; // at its level
    std::vector<LocSubstring> GetDescriptionSubstrings() const;

    bool Read(ItemListReader& row); // false when it names no gift

    static constexpr ItemKind<GiftData, GiftInstance, std::string> kind{
        .type = CardRewardType::Gift,
        .list = "Gift_List",
        .key = &GiftData::Id,
        .instanceKey = &GiftInstance::id,
        .instances = &UserCoreData::gifts,
        .cards = &UserCoreData::GiftCards,
        .total = &UserCoreData::giftsTotal,
        .cityTotal = &CityData::giftsObtained,
        .cardsAdded = FireCue<Au_AddGiftCard>,
        .cardsRemoved = FireCue<Au_RemoveGiftCard>,
        .upgraded = FireCue<Au_UpgradeGiftCard>,
    };
};

class GiftService : public Object, public IServiceStandard, public ItemCatalogue<GiftData>
{
public:
    static void Describe(Class<GiftService>& c);

    void InitEssentials() override { ReadAllTables(); }
    void InitFinal() override {}
};
