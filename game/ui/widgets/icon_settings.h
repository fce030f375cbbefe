#pragma once

#include "engine/core/class_info.h"
#include "game/records/currency_types.h"
#include "game/records/item_kinds.h"

#include <string>
#include <vector>

// The pictures of currencies and cases, by name. Nobody else names them.
class IconSettings : public Object
{
public:
    static void Describe(Class<IconSettings>& c);

    struct Briefcase
    {
        static void Describe(Class<Briefcase>& c);
        EBriefcaseType type = EBriefcaseType::Common;
        std::string icon;
    };

    // Both are empty when there is none.
    std::string GetCurrency(CurrencyTypes type) const;
    std::string GetBriefcase(EBriefcaseType type) const; // closed; with "_FullOpen_Back" and "_Front" it stands open

    std::string coin;
    std::string gem;
    std::string rose;
    std::string weaponCurrency;
    std::string perkCurrency;
    std::string mansionCurrency;
    std::string valuables;
    std::vector<Briefcase> briefcases;
};

// The ones that the game uses.
const IconSettings& Icons();
