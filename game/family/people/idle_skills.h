#pragma once

#include "engine/core/enum_names.h"
#include "game/family/things/effect_definition.h"
#include "game/framework/services/service_kinds.h"
#include "game/records/building_metadata.h"
#include "game/records/capo.h"
#include "game/ui/texts/loc_struct.h"

#include <unordered_map>

// The businesses that a skill is good for: those of a type, or of a category.
ENUM(IdlePassiveCitySkillTargets, Cafe, Casino, Garage, Gas_Station, Gentlemans_Club, Inn, Motel, Nightclub, Pasta,
     Pharmacy, Theatre, Vinyl_Store, Entertainment, Hospitality, Lodgings, Nightlife, Retail, Utility);

// Income is multiplied by the skill's value; the other two fall by that share of them.
ENUM(IdlePassiveCitySkillEffectTypes, Increased_Income, Reduced_Production_Time, Reduced_Upgrade_Cost);

// One rank of a skill.
using IdlePassiveCitySkill =
    ValueEffect<EffectDefinition<IdlePassiveCitySkillEffectTypes, IdlePassiveCitySkillTargets>>;

// What somebody is good at when he works at a business. It grows with his stars.
struct IdlePassiveCitySkillDefinition
{
    std::string Id;
    ::Rarity Rarity = ::Rarity::Common;
    LocID NameLocId;
    LocID DescriptionLocId;
    std::string IconAddress;
    std::string EffectIconAddress;
    std::vector<IdlePassiveCitySkill> SkillEffects; // by rank, at least one

    const IdlePassiveCitySkill& GetSkillEffectForCapo(const Capo& capo) const
    {
        return AtRank(SkillEffects, capo.rankIndex);
    }

    // With another rank to come: "×1.10>×1.20", the new value in green.
    std::vector<LocSubstring> GetDescriptionSubstrings(int currentRankIndex, int nextRankIndex = -1) const;
};

class IdlePassiveCitySkillsService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<IdlePassiveCitySkillsService>& c);

    static const std::unordered_map<std::string, IdlePassiveCitySkillDefinition>& Skills(); // by id

    // Null when there is no such skill, which the log hears of. "N/A" is none on purpose.
    static const IdlePassiveCitySkillDefinition* TryGetSkill(const std::string& id);

    static bool DoesPassiveSkillAffectBuilding(const std::string& id, const BuildingMetadata& building);

    // What the capos who work at a business are good at there, each at his own rank.
    static std::vector<IdlePassiveCitySkill>
    GetSkillsThatAffectBuilding(const BuildingMetadata& building,
                                std::optional<IdlePassiveCitySkillEffectTypes> type = {});

    void InitEssentials() override { Skills(); }
    void InitFinal() override {}
};
