/*
 * Loads the skill table into one static map, finds skills in it and builds the numbers for their
 * descriptions. InitEssentials reads each row with ReadSkill, keeps the complete ones, and only
 * then ties their triggers and effects to the skill in the map. TryGetSkill hands out pointers
 * into that map, so they last no longer than until InitEssentials clears it.
 */
#include "game/family/things/skill_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "game/framework/helpers/math_utils.h"

#include <algorithm>

DESCRIBE(SkillService)
{
    c.Extends<IServiceStandard>();
    c.Namespace("Dunmarrow.Shootout");
}

// The table

// "[0.3]/[0.4]": the values of each rank. One that can't be made is left out.
template <class Make>
static auto MakeRanks(std::string_view cell, Make make)
{
    std::vector<decltype(make(std::vector<std::string>()))> ranks;
    for (const std::vector<std::string>& values : CSVLoader::SplitCSVByGroups(cell))
        if (auto rank = make(values))
            ranks.push_back(std::move(rank));
    return ranks;
}

static SkillDefinition ReadSkill(ItemListReader& row)
{
    SkillDefinition skill;
    skill.Id = row.Text("id", "id");
    skill.Rarity = row.Member<Rarity>("rarity", "rarity");
    skill.NameLocId = row.TextKey("namelocid", "name");
    skill.DescriptionLocId = row.TextKey("descriptionlocid", "description");
    skill.IconAddress = row.Text("iconaddress", "icon");
    skill.MessageLocId = row.TextKey("messagelocid", "message");
    skill.MessageIconAddress = row.Text("messageiconaddress", "message icon");
    skill.BuffType = row.Member<SkillBuffType>("bufftype", "buff type");
    skill.AudioString = row.Text("audiostring", "sound");
    try
    {
        // A colour that can't be read throws. Caught here, it counts as one more missing cell, and
        // the rest of the row is still read.
        skill.IconColor = UvUtils::HexToColor(row.Cell("messageiconcolor"));
    }
    catch (const ArgumentError&)
    {
        row.Missing("message icon color");
    }

    // Taken straight from the cell, so a skill without one still counts as complete.
    skill.PfxAddress = row.Cell("pfxtemplate");
    const auto triggerType = row.Member<SkillTriggerType>("triggertype", "trigger type");
    const auto triggerTarget = row.Member<SkillTarget>("triggertarget", "trigger target");
    const auto effect =
        SkillEffectDefinition::TryParse(row.Cell("effecttype"), row.Cell("effecttarget"), row.Cell("effectcanstack"));
    if (!effect)
        row.Missing("effect");
    // Making the ranks needs the effect, and a trigger type and target that were really read. Any
    // of them may be missing here, and InitEssentials drops the row anyway.
    if (!row.IsRowComplete())
        return skill;
    skill.SkillTriggers = MakeRanks(row.Cell("triggerparams"), [&](const std::vector<std::string>& values)
                                    { return SkillTrigger::Construct(triggerType, triggerTarget, values, skill.Id); });
    skill.SkillEffects = MakeRanks(row.Cell("effectparams"), [&](const std::vector<std::string>& values)
                                   { return SkillEffect::Construct(*effect, values, skill.Id); });
    // One rank of each is the least; Missing makes InitEssentials leave the skill out.
    if (skill.SkillTriggers.empty() || skill.SkillEffects.empty())
        row.Missing("rank that works");
    return skill;
}

void SkillService::InitEssentials()
{
    skills.clear();
    ItemListReader row("skill_config");
    while (row.NextRow())
    {
        SkillDefinition read = ReadSkill(row);
        if (!row.IsRowComplete())
            continue;
        // The skill goes into the map first, since its triggers and effects are tied to it by
        // address, and the local one is gone after this pass. Entries must therefore stay where
        // they are as more are added.
        SkillDefinition& skill = skills[read.Id] = std::move(read);
        for (const auto& trigger : skill.SkillTriggers)
            trigger->Init(skill);
        for (const auto& effect : skill.SkillEffects)
            effect->ParentSkill = &skill;
    }
}

const SkillDefinition* SkillService::TryGetSkill(const std::string& id)
{
    auto found = skills.find(id);
    if (found != skills.end())
        return &found->second;
    if (id != CSVLoader::EMPTY_CELL)
        Log::Error("Unable to find skill with id " + id);
    return nullptr;
}

// What it says

bool SkillDefinition::HasSameMessage(const SkillDefinition& other) const
{
    return MessageIconAddress == other.MessageIconAddress && MessageLocId == other.MessageLocId &&
           BuffType == other.BuffType;
}

std::vector<LocSubstring> SkillDefinition::GetDescriptionSubstrings(int currentRankIndex, int nextRankIndex) const
{
    auto textsAt = [this](int rankIndex)
    {
        // The trigger's texts come before the effect's, so the places in a description have to
        // follow that order.
        std::vector<LocSubstring> texts = AtRank(SkillTriggers, rankIndex)->ParameterSubstrings();
        for (LocSubstring& text : AtRank(SkillEffects, rankIndex)->ParameterSubstrings())
            texts.push_back(std::move(text));
        return texts;
    };
    // With no next rank, both lists are made for the current one, so no value differs between
    // them.
    return ValuesWithNext(textsAt(currentRankIndex), textsAt(nextRankIndex < 0 ? currentRankIndex : nextRankIndex));
}
