#pragma once

#include "engine/scene/component.h"
#include "game/framework/services/service_kinds.h"
#include "game/records/item_kinds.h"

// The pictures of currencies and cases, by name.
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

    std::string GetBriefcase(EBriefcaseType type) const; // empty when it has none

    std::string coin;
    std::string gem;
    std::string rose;
    std::string weaponCurrency;
    std::string perkCurrency;
    std::string mansionCurrency;
    std::vector<Briefcase> briefcases;
};

// Has the icons for all who show rewards.
class IconService : public Component, public IServiceStandard
{
public:
    static void Describe(Class<IconService>& c);

    const IconSettings& Settings() const { return *settings; }

    void InitEssentials() override {}
    void InitFinal() override {}

private:
    Ref<IconSettings> settings;
};
