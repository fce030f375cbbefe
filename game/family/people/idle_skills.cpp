/*
 * Loads the skills that help businesses from a table and finds those at work in a given building.
 * Each skill holds one effect per rank, and a capo's rank index picks which one counts. The
 * lookups go through Skills, which reloads the map when the version of the tables has changed. The
 * building queries then compare an effect's target with the building's type and category.
 */
#include "game/family/people/idle_skills.h"

#include "engine/core/class_info.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data.h"

#include <algorithm>

DESCRIBE(IdlePassiveCitySkillsService)
{
    c.Extends<IServiceStandard>();
}

static std::string ValueText(const IdlePassiveCitySkill& skill)
{
    return FormatValue(skill.ModValue, skill.Type == IdlePassiveCitySkillEffectTypes::Increased_Income
                                           ? ModValueStringFormat::Multiplier
                                           : ModValueStringFormat::NormalisedPercentage);
}

std::vector<LocSubstring> IdlePassiveCitySkillDefinition::GetDescriptionSubstrings(int currentRankIndex,
                                                                                   int nextRankIndex) const
{
    // Without a next rank the current value fills both lists, so the two do not differ.
    auto textAt = [this](int rankIndex) { return LocSubstring(ValueText(AtRank(SkillEffects, rankIndex))); };
    return ValuesWithNext({textAt(currentRankIndex)}, {textAt(nextRankIndex < 0 ? currentRankIndex : nextRankIndex)});
}

// "[1.1]/[1.2]": a value a rank.
static std::vector<IdlePassiveCitySkill> ReadRanks(std::string_view cell, const auto& definition)
{
    std::vector<IdlePassiveCitySkill> ranks;
    // Only the first value of a group counts: "[1.1]/[1.2]" gives 1.1 at index 0 and 1.2 at index
    // 1. All ranks get the same type and target and differ in the value alone. A group that does
    // not start with a number adds no rank.
    for (const std::vector<std::string>& values : CSVLoader::SplitCSVByGroups(cell))
        if (float value; TryParseInvariantCulture::Float(values[0], value))
            ranks.push_back({definition, value});
    return ranks;
}

static std::unordered_map<std::string, IdlePassiveCitySkillDefinition> LoadSkills()
{
    std::unordered_map<std::string, IdlePassiveCitySkillDefinition> skills;
    ItemListReader row("Idle_Skill_List");
    while (row.NextRow())
    {
        IdlePassiveCitySkillDefinition skill;
        skill.Id = row.Text("id", "id");
        skill.Rarity = row.Member<Rarity>("rarity", "rarity");
        skill.NameLocId = row.TextKey("namelocid", "name");
        skill.DescriptionLocId = row.TextKey("descriptionlocid", "desc");
        skill.IconAddress = row.Text("iconaddress", "icon");
        skill.EffectIconAddress = row.Text("messageiconaddress", "effect icon");
        auto effect = EffectDefinition<IdlePassiveCitySkillEffectTypes, IdlePassiveCitySkillTargets>::TryParse(
            row.Cell("effecttype"), row.Cell("effecttarget"), row.Cell("effectcanstack"));
        if (effect)
            skill.SkillEffects = ReadRanks(row.Cell("effectparams"), *effect);
        // This has to come before the row is judged complete, because AtRank needs at least one
        // effect to pick from. An effect that cannot be parsed and a cell without numbers both end
        // up here.
        if (skill.SkillEffects.empty())
            row.Missing("effect");
        // Of two rows with the same id the first one stays, since emplace does not replace an
        // entry.
        if (row.IsRowComplete())
            skills.emplace(skill.Id, std::move(skill));
    }
    return skills;
}

const std::unordered_map<std::string, IdlePassiveCitySkillDefinition>& IdlePassiveCitySkillsService::Skills()
{
    static std::unordered_map<std::string, IdlePassiveCitySkillDefinition> skills;
    static int version = 0;
    // The exchange stores the new version and returns the old one, so a single line both compares
    // and remembers. The map is replaced as a whole on a reload, which ends the life of pointers
    // into it.
    if (std::exchange(version, CSVLoader::Version()) != CSVLoader::Version())
        skills = LoadSkills();
    return skills;
}

// The pointer leads into the shared map, so use it at once and do not keep it across a change of
// the tables.
const IdlePassiveCitySkillDefinition* IdlePassiveCitySkillsService::TryGetSkill(const std::string& id)
{
    auto found = Skills().find(id);
    if (found != Skills().end())
        return &found->second;
    if (id != CSVLoader::EMPTY_CELL)
        Log::Error("Unable to find skill with id " + id);
    return nullptr;
}

// The targets are the types of businesses, and after them the categories.
static bool HasTarget(const IdlePassiveCitySkill& skill, const BuildingMetadata& building)
{
    // Categories follow the types in the target enum, so subtracting the first category gives the
    // category's own number: Hospitality becomes 1. A type gives a negative number, as Cafe gives
    // -12. This relies on both building enums keeping the same order as the targets.
    const int category = int(skill.Target) - int(IdlePassiveCitySkillTargets::Entertainment);
    return int(skill.Target) == int(building.Type) || category == int(building.Category);
}

bool IdlePassiveCitySkillsService::DoesPassiveSkillAffectBuilding(const std::string& id,
                                                                  const BuildingMetadata& building)
{
    const IdlePassiveCitySkillDefinition* skill = TryGetSkill(id);
    // The first rank can answer for all of them, because ReadRanks gives each rank the same
    // target.
    return skill && HasTarget(AtRank(skill->SkillEffects, 0), building);
}

std::vector<IdlePassiveCitySkill>
IdlePassiveCitySkillsService::GetSkillsThatAffectBuilding(const BuildingMetadata& building,
                                                          std::optional<IdlePassiveCitySkillEffectTypes> type)
{
    std::vector<IdlePassiveCitySkill> effects;
    // Without a type, value_or compares the effect's type with itself and lets each type pass. The
    // effects are copied, so the result outlives a reload of the skills. Two capos with the same
    // skill give two entries.
    for (const auto& capo : CapoService::GetCaposAt(building.Guid))
        for (const std::string& id : capo->GetCharacterData().idleCitySkillIds)
            if (const IdlePassiveCitySkillDefinition* skill = TryGetSkill(id))
                if (const IdlePassiveCitySkill& effect = skill->GetSkillEffectForCapo(*capo);
                    type.value_or(effect.Type) == effect.Type && HasTarget(effect, building))
                    effects.push_back(effect);
    return effects;
}
