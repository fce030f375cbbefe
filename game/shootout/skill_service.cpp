/*
 * Reads the skills from their table, ties fighters to them and finds out whom an effect reaches.
 * InitEssentials fills the map skills, which every lookup by id depends on. RegisterActor hooks a
 * fighter to the trigger of his rank, and SkillDefinition::Trigger takes the effect of the same
 * rank, which comes back to GetTarget for its targets. Sound, particles and an event then tell of
 * the result.
 */
#include "game/shootout/skill_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/sound/sound.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/math_utils.h"
#include "game/framework/helpers/random_picks.h"
#include "game/framework/services/service.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/effects/perk_pfx_monitor.h"
#include "game/shootout/shootout_scene.h"
#include "game/shootout/shootout_service.h"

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
    // The list holds whatever make returns, here a pointer that is null when the values don't fit.
    std::vector<decltype(make(std::vector<std::string>()))> ranks;
    // A rank that is left out moves the later ones down: if the second of three fails, the third
    // is found at index 1.
    for (const std::vector<std::string>& values : CSVLoader::SplitCSVByGroups(cell))
        if (auto rank = make(values))
            ranks.push_back(std::move(rank));
    return ranks;
}

// What is wrong is noted in the row and not in the skill, so the caller has to ask IsRowComplete
// before using what comes back.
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
    // A bad colour throws. Caught here, it costs only this row and not the rest of the table.
    try
    {
        skill.IconColor = UvUtils::HexToColor(row.Cell("messageiconcolor"));
    }
    catch (const ArgumentError&)
    {
        row.Missing("message icon color");
    }

    skill.PfxAddress = row.Cell("pfxtemplate");
    const auto triggerType = row.Member<SkillTriggerType>("triggertype", "trigger type");
    const auto triggerTarget = row.Member<SkillTarget>("triggertarget", "trigger target");
    const auto effect =
        SkillEffectDefinition::TryParse(row.Cell("effecttype"), row.Cell("effecttarget"), row.Cell("effectcanstack"));
    if (!effect)
        row.Missing("effect");
    // Ends here if effect is empty, as that was noted as missing above. The line that dereferences
    // it further down relies on this.
    if (!row.IsRowComplete())
        return skill;
    skill.SkillTriggers = MakeRanks(row.Cell("triggerparams"), [&](const std::vector<std::string>& values)
                                    { return SkillTrigger::Construct(triggerType, triggerTarget, values, skill.Id); });
    skill.SkillEffects = MakeRanks(row.Cell("effectparams"), [&](const std::vector<std::string>& values)
                                   { return SkillEffect::Construct(*effect, values, skill.Id); });
    // AtRank needs at least one rank to fall back on, so a skill without any doesn't get into the
    // map.
    if (skill.SkillTriggers.empty() || skill.SkillEffects.empty())
        row.Missing("rank that works");
    return skill;
}

void SkillService::InitEssentials()
{
    // Ends the life of all skills read before, so a pointer from TryGetSkill must not be kept
    // beyond a new loading.
    skills.clear();
    ItemListReader row("skill_config");
    while (row.NextRow())
    {
        SkillDefinition read = ReadSkill(row);
        if (!row.IsRowComplete())
            continue;
        // Triggers and effects are tied to the skill only after it has moved into the map, because
        // read is gone at the end of the round. A later row with the same id replaces the earlier
        // one.
        SkillDefinition& skill = skills[read.Id] = std::move(read);
        for (const auto& trigger : skill.SkillTriggers)
            trigger->Init(skill);
        for (const auto& effect : skill.SkillEffects)
            effect->ParentSkill = &skill;
    }
}

// Null for both an unknown id and an empty cell, but only the unknown one is logged, since having
// no skill is no mistake.
const SkillDefinition* SkillService::TryGetSkill(const std::string& id)
{
    auto found = skills.find(id);
    if (found != skills.end())
        return &found->second;
    if (id != CSVLoader::EMPTY_CELL)
        Log::Error("Unable to find skill with id " + id);
    return nullptr;
}

// Fighters who have one

// Whoever has more stars than the skill has ranks, has the last one.
template <class Rank>
static const Rank& AtRank(const std::vector<Rank>& ranks, int rankIndex)
{
    // With 3 ranks, a rankIndex of 5 gives the one at 2, and a negative one gives the first. The
    // list must not be empty.
    return ranks[std::clamp(rankIndex, 0, int(ranks.size()) - 1)];
}

void SkillService::RegisterActor(Actor_Shootout& fighter, const std::string& id)
{
    if (const SkillDefinition* skill = TryGetSkill(id))
        AtRank(skill->SkillTriggers, fighter.CapoData().rankIndex)->RegisterActor(fighter);
}

// Takes him off the triggers of all ranks, so it doesn't matter which rank he had when he was
// registered. An unknown id is passed over without a log.
void SkillService::DeregisterActor(Actor_Shootout& fighter, const std::string& id)
{
    if (auto found = skills.find(id); found != skills.end())
        for (const auto& trigger : found->second.SkillTriggers)
            trigger->DeregisterActor(fighter);
}

// Targets

static void KeepOne(std::vector<Actor_Shootout*>& fighters)
{
    // Nobody stays nobody, and GetRandom isn't asked to pick from an empty list.
    if (!fighters.empty())
        fighters = {UvUtils::GetRandom(fighters)};
}

// Those who share the lowest figure.
template <class Figure>
static void KeepLowest(std::vector<Actor_Shootout*>& fighters, Figure figure)
{
    // An empty list has no smallest element that could be dereferenced.
    if (fighters.empty())
        return;
    const auto lowest = figure(**std::ranges::min_element(fighters, {}, [&](auto* f) { return figure(*f); }));
    // Ties stay: of 0.5, 0.2 and 0.2 both fighters with 0.2 are kept.
    std::erase_if(fighters, [&](Actor_Shootout* fighter) { return figure(*fighter) != lowest; });
}

// Targets that mean a group return from inside the switch with everybody who fits, while those
// that break out of it go through KeepOne and end with one fighter at most. Dead fighters are left
// out unless includeDead is set, and that goes for the owner himself too.
std::vector<Actor_Shootout*> SkillService::GetTarget(SkillTarget target, Actor_Shootout& owner,
                                                     Actor_Shootout* triggerTarget, bool includeDead)
{
    const auto& service = Service::Get<ShootoutService>();
    if (!service.ActiveShootoutScene)
        return {};
    const bool wantsDead = target == SkillTarget::SelfTeam_Random_Dead;
    // Drops null as well, since a fighter may have no target at the moment and a trigger may come
    // without one. When the dead are wanted, the living go, whatever includeDead says.
    auto eligible = [&](std::vector<Actor_Shootout*> fighters)
    {
        std::erase_if(fighters, [&](Actor_Shootout* fighter)
                      { return !fighter || (wantsDead ? !fighter->IsDead() : !includeDead && fighter->IsDead()); });
        return fighters;
    };
    auto others = [&](std::vector<Actor_Shootout*> fighters)
    {
        std::erase(fighters, &owner);
        return fighters;
    };

    std::vector<Actor_Shootout*> found;
    switch (target)
    {
    case SkillTarget::Self:
        return eligible({&owner});
    case SkillTarget::Enemy:
        return eligible({owner.CombatBrain().TargetFighter.Get()});
    case SkillTarget::TriggerTarget:
        return eligible({triggerTarget});
    case SkillTarget::SelfTeam_Inclusive:
        return eligible(service.GetAllActorsOnTeam(owner.Team()));
    case SkillTarget::SelfTeam_Exclusive:
        return eligible(others(service.GetAllActorsOnTeam(owner.Team())));
    case SkillTarget::EnemyTeam:
        return eligible(service.Fighter_GetAllOpposition(owner));
    case SkillTarget::SelfTeam_LowestHealthPercent_Inclusive:
        found = eligible(service.GetAllActorsOnTeam(owner.Team()));
        // Several can come back here, if they share the lowest share of health.
        KeepLowest(found, [](const Actor_Shootout& fighter) { return fighter.Health().HealthNormalised(); });
        return found;
    case SkillTarget::SelfTeam_Random_Exclusive:
    case SkillTarget::SelfTeam_Random_Dead:
        // Both cases use the same line, because eligible already knows through wantsDead whether
        // to keep the living or the dead.
        found = eligible(others(service.GetAllActorsOnTeam(owner.Team())));
        break;
    case SkillTarget::EnemyTeam_Random:
        found = eligible(service.Fighter_GetAllOpposition(owner));
        break;
    case SkillTarget::EnemyTeam_Strongest:
        found = eligible(service.Fighter_GetAllOpposition(owner));
        // The minus turns the lowest into the strongest: powers of 100, 300 and 300 become -100,
        // -300 and -300. The two at -300 stay, and KeepOne draws one of them.
        KeepLowest(found, [](const Actor_Shootout& fighter) { return -fighter.PowerLevel(); });
        break;
    }
    KeepOne(found);
    return found;
}

// A skill

void SkillDefinition::Trigger(Actor_Shootout& owner, Actor_Shootout& triggerTarget) const
{
    // Goes by the same rankIndex as RegisterActor, but is clamped to its own list, as a skill may
    // have fewer effects than triggers.
    const SkillEffect& effect = *AtRank(SkillEffects, owner.CapoData().rankIndex);
    const std::vector<Actor_Shootout*> reached = effect.Trigger(owner, &triggerTarget);
    // Silent when nobody was reached. The particles and the event below still go out, so listeners
    // must expect an empty list.
    if (!reached.empty() && !AudioString.empty())
        Sound::Play(AudioString);
    PerkPFXMonitor::Show(PfxAddress, owner, reached, effect, true);
    EventManager::Fire(ShootoutEvent_SkillTriggered{&owner, &triggerTarget, reached, this}, &owner);
}

bool SkillDefinition::HasSameMessage(const SkillDefinition& other) const
{
    // Compares what the player gets to see and not the id, so two different skills can have the
    // same message.
    return MessageIconAddress == other.MessageIconAddress && MessageLocId == other.MessageLocId &&
           BuffType == other.BuffType;
}

std::vector<LocSubstring> SkillDefinition::GetDescriptionSubstrings(int currentRankIndex, int nextRankIndex) const
{
    auto textsAt = [this](int rankIndex)
    {
        // Texts of the trigger come before those of the effect, and the description's placeholders
        // have to count in that order.
        std::vector<LocSubstring> texts = AtRank(SkillTriggers, rankIndex)->ParameterSubstrings();
        for (LocSubstring& text : AtRank(SkillEffects, rankIndex)->ParameterSubstrings())
            texts.push_back(std::move(text));
        return texts;
    };
    std::vector<LocSubstring> texts = textsAt(currentRankIndex);
    // A negative next rank means that there is nothing to compare. The texts are then the same,
    // and nothing is added.
    const std::vector<LocSubstring> next = textsAt(nextRankIndex < 0 ? currentRankIndex : nextRankIndex);
    // Only a figure that changes gets its next value behind it, in colour: 5 that becomes 7 reads
    // 5>7. The ranks may differ in their number of texts, so the comparison ends with the shorter
    // list.
    for (size_t i = 0; i < std::min(texts.size(), next.size()); ++i)
        if (!(texts[i] == next[i]))
            texts[i].userDefinedSubstringText += "<color=#8BC945>>" + next[i].SubString() + "</color>";
    return texts;
}
