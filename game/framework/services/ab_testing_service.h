#pragma once

#include "engine/scene/component.h"
#include "game/framework/services/service_kinds.h"

// The groups that players are parted into, and what is different for each.
struct ABGroupSettings
{
    static void Describe(Class<ABGroupSettings>& c);

    struct GroupParameter
    {
        static void Describe(Class<GroupParameter>& c);
        std::string DebugKey; // how developers see it
        std::string Key;
        std::string Value;
    };

    struct ABGroup
    {
        static void Describe(Class<ABGroup>& c);
        std::string Name;
        std::vector<GroupParameter> Parameters;
    };

    std::vector<ABGroup> ABGroups;
};

class ABTestingService : public Component, public IServiceStandard
{
public:
    static void Describe(Class<ABTestingService>& c);

    void InitEssentials() override {}
    void InitFinal() override {}

    ABGroupSettings groupSettings;
};
