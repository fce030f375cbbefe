/*
 * Finds who or what can fill the places of a quest, and writes the chosen ones into the save when
 * the quest starts. No card carries a mark that it is out: that is worked out from the saved
 * quests and the clock whenever candidates are asked for, so staff are free again once their quest
 * counts as completed. GetCandidates puts the best first, and FindStaff relies on that order.
 * Launch splits the staff into three lists of keys by kind; GetStaff joins them again by walking
 * the places in the same order.
 */
#include "game/family/people/capo_service.h"
#include "game/family/things/belongings.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/mansion/operation_service.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"

#include <algorithm>

// The save names people by their id, guns by their name and perks by theirs.

template <class Key>
static bool Lists(const std::optional<std::vector<Key>>& keys, const Key& key)
{
    // A list that is absent counts as an empty one.
    return keys && std::ranges::find(*keys, key) != keys->end();
}

static bool IsSentOn(const MansionOperationQuestProgress& quest, const ICardDetails& card)
{
    if (auto* capo = dynamic_cast<const Capo*>(&card))
        return Lists(quest.assignedCapos, capo->InstanceGUID.value_or(-1));
    if (auto* weapon = dynamic_cast<const WeaponData*>(&card))
        return Lists(quest.assignedWeapons, weapon->Key());
    auto* perk = dynamic_cast<const PerkData*>(&card);
    // A card of none of the three kinds is on no quest.
    return perk && Lists(quest.assignedPerksById, perk->Key());
}

static std::optional<int> FindOperationOf(const ICardDetails& card)
{
    const DateTime now = Service::Get<TimeService>().TimeUTC();
    auto isOutOnIt = [&](MansionOperationData& record) // also when the tables have lost it
    {
        // isQuestActive has to come first, since activeQuest() is dereferenced right after it.
        return record.isQuestActive(now) && !record.activeQuest()->questCompleted(now) &&
               IsSentOn(*record.activeQuest(), card);
    };
    std::vector<MansionOperationData>& records = SaveGameService::SaveData().mansionOperationProgress;
    const auto record = std::ranges::find_if(records, isOutOnIt);
    // The index of the record is the number of the operation: a match in the third record gives 2.
    return record == records.end() ? std::nullopt : std::optional(int(record - records.begin()));
}

std::vector<OperationCandidate> OperationService::GetCandidates(const OperationRequirement& place) const
{
    std::vector<OperationCandidate> candidates;
    auto add = [&](const CardRef& card, int level, bool isInJail)
    {
        // Jail goes before the quest: a jailed capo is busy but has no outOn, even if a quest
        // lists him. The panel tells the two reasons apart by this.
        const std::optional<int> outOn = isInJail ? std::nullopt : FindOperationOf(*card);
        candidates.push_back({card, level, outOn, outOn || isInJail});
    };
    if (place.kind == CardRewardType::Capo)
    {
        for (const std::shared_ptr<Capo>& capo : CapoService::HiredCapos())
            if (capo->CardRarity() == place.Rarity &&
                (place.capoStats == Capo::Stats::None || capo->UnitClass() == place.capoStats))
                add(capo, capo->Level, capo->Job == Capo::JobType::Jail);
    }
    else
    {
        for (const ThingRef& thing : Belongings::All(place.kind))
            if (thing->CardRarity() == place.Rarity && Belongings::IsOwned(*thing))
                add(thing, Belongings::LevelOf(*thing), false);
    }
    auto hasStars = [](const OperationCandidate& candidate)
    {
        auto* capo = dynamic_cast<const Capo*>(candidate.card.get());
        return capo && capo->rankIndex > 0;
    };
    // False sorts before true: the free come first, then capos with a rankIndex above 0, then the
    // higher level. A free capo of level 4 with rank 1 thus stands before a free one of level 9
    // without, and a busy one of level 20 comes after both. Weapons and perks have no rank here,
    // so being free and level decide. Equals keep the order they were found in.
    std::ranges::stable_sort(
        candidates, [&](const OperationCandidate& a, const OperationCandidate& b)
        { return std::tuple(a.isBusy, !hasStars(a), -a.level) < std::tuple(b.isBusy, !hasStars(b), -b.level); });
    return candidates;
}

OperationService::Staff OperationService::FindStaff(int operation) const
{
    Staff staff;
    for (const OperationRequirement& place : GetQuest(operation).QuestRequirements)
    {
        auto canGo = [&](const OperationCandidate& candidate)
        {
            // Places choose in turn, and a card already taken is passed over. With two alike
            // places of level 5 and free cards of level 8 and 6, the first gets the 8 and the
            // second the 6.
            return !candidate.isBusy && candidate.level >= place.Level &&
                   !UvUtils::Exists(staff, [&](const CardRef& other) { return other->Equals(&*candidate.card); });
        };
        const std::vector<OperationCandidate> candidates = GetCandidates(place);
        const auto best = std::ranges::find_if(candidates, canGo);
        // One place that can't be filled empties the whole answer, so nobody gets half a staff.
        if (best == candidates.end())
            return {};
        staff.push_back(best->card);
    }
    return staff;
}

OperationService::Staff OperationService::GetStaff(int operation) const
{
    const MansionOperationQuestProgress& quest = Progress(operation);
    size_t people = 0, weapons = 0, perks = 0;
    // Each kind has its own index, which moves on even when the lookup finds nothing, so later
    // places keep their own card. Places for capo, weapon, capo read capo 0, weapon 0, capo 1.
    auto next = [](const auto& keys, size_t& index, auto find) -> CardRef
    { return keys && index < keys->size() ? CardRef(find((*keys)[index++])) : nullptr; };
    Staff staff;
    for (const OperationRequirement& place : GetQuest(operation).QuestRequirements)
        if (place.kind == CardRewardType::Capo)
            staff.push_back(
                next(quest.assignedCapos, people, [](int id) { return Service::Get<CapoService>().GetHiredCapo(id); }));
        else if (place.kind == CardRewardType::Weapon)
            staff.push_back(next(quest.assignedWeapons, weapons,
                                 [](const std::string& name) { return WeaponService::TryGet(name); }));
        else
            staff.push_back(next(quest.assignedPerksById, perks, [](PerkId id) { return PerkService::TryGet(id); }));
    return staff;
}

void OperationService::Launch(int operation, const Staff& staff)
{
    if (GetState(operation) != OperationState::Unlocked)
        return;
    MansionOperationQuestProgress quest;
    quest.assignedCapos.emplace();
    quest.assignedWeapons.emplace();
    quest.assignedPerksById.emplace();
    // A null is skipped, and later cards of its kind would then move up a place in GetStaff. So
    // the staff must be full and in the order of the places.
    for (const CardRef& card : staff)
        if (auto* capo = dynamic_cast<const Capo*>(card.get()))
            quest.assignedCapos->push_back(capo->InstanceGUID.value());
        else if (auto* weapon = dynamic_cast<const WeaponData*>(card.get()))
            quest.assignedWeapons->push_back(weapon->Key());
        else if (auto* perk = dynamic_cast<const PerkData*>(card.get()))
            quest.assignedPerksById->push_back(perk->Key());
    quest.questEndTime_Ticks =
        (Service::Get<TimeService>().TimeUTC() + TimeSpan::FromMinutes(GetQuest(operation).QuestDuration)).ticks;
    // The whole record is replaced, so nothing of the quest before stays in it. It is saved before
    // the events go out, and listeners already find the quest running.
    Progress(operation) = std::move(quest);
    SaveGameService::SaveGame();
    EventManager::FireGuarded(Report(operation, OperationEvent::Action::Started), this);
    EventManager::FireGuarded("OperationStarted", this);
}
