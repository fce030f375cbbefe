#pragma once

#include "engine/core/class_info.h"
#include "game/records/item_kinds.h"

#include <string>
#include <vector>

// The pictures of cases, by name. Nobody else names them.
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

    // Closed; with "_FullOpen_Back" and "_Front" it stands open. Empty when there is none.
    std::string GetBriefcase(EBriefcaseType type) const;

    std::vector<Briefcase> briefcases;
};

// The ones that the game uses.
const IconSettings& Icons();
