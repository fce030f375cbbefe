#pragma once

#include "game/family/things/craftable_object.h"
#include "game/family/things/skill_effect.h"
#include "game/records/capo_events.h"

// Something that a capo can do once in a while in a fight. His energy has to grow to its fill first.
// It is read in perk_service.cpp, and goes off in game/shootout/actors/actor_perk.cpp.
class PerkData : public CraftableItem<PerkData>
{
public:
    ::PerkId PerkId = ::PerkId::None;
    std::string pfxAddress;  // what is seen of it; empty: nothing
    bool loopPfx = false;    // for as long as it lasts
    std::string audioString; // what is heard
    std::optional<SkillEffectDefinition> effectDefinition;

    float FillAtLevel(int levelIndex) const { return float(LevelNumber("fill", levelIndex, 0)); }
    float Fill() const { return FillAtLevel(LevelIndex()); }
    std::shared_ptr<const SkillEffect> Effect() const; // at its level; null, and told to the log, when it has none
    void Trigger(Actor_Shootout& owner, const SkillEffect& effect) const; // he fires it
    int GetPowerLevelAtLevel(int levelIndex) const { return int(LevelNumber("powerlevel", levelIndex, 0)); }

    bool Read(ItemListReader& row); // false when it names no perk that is in the game

    static constexpr ItemKind<PerkData, PerkInstance, ::PerkId> kind{
        .type = CardRewardType::Perk,
        .list = "Perk_List",
        .key = &PerkData::PerkId,
        .instanceKey = &PerkInstance::id,
        .instances = &UserCoreData::perks,
        .cards = &UserCoreData::PerkCardsById,
        .total = &UserCoreData::perksTotal,
        .cityTotal = &CityData::perksObtained,
        .cardsAdded = FireCue<Au_AddPerkCard>,
        .cardsRemoved = FireCue<Au_RemovePerkCard>,
        .upgraded = FireCue<Au_UpgradePerkCard>,
        .tellCarrier = FireAbout<CapoPerkLeveledUpEvent>,
    };

protected:
    int LevelIndexWithoutInstance() const override { return 1; } // shown a level ahead
};

namespace PerkUtils
{
// Reads an id, or the type of an old perk. Either may be a number.
std::optional<PerkId> TryParseId(std::string_view text);
} // namespace PerkUtils
