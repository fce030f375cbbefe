#pragma once

#include "game/family/things/item_catalogue.h"
#include "game/family/things/weapon_data.h"
#include "game/framework/services/service_kinds.h"

// All guns. Names are found whatever their blanks and capitals.
class WeaponService : public Object, public IServiceStandard, public ItemCatalogue<WeaponData>
{
public:
    static void Describe(Class<WeaponService>& c);

    // By its table: "Weapon_002". An empty id means the default weapon.
    static ItemRef TryGetByID(std::string_view id);

    void InitEssentials() override;
    void InitFinal() override {}
};
