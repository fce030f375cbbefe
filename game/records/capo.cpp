/*
 * Describes a capo and his equipment for storage under short keys, and converts unit classes to
 * and from their names. Gun, perks and mansion room are records of their own, nested in his. The
 * text of his rank is worked out from his level whenever it is asked for.
 */
#include "game/records/capo.h"

#include "engine/core/value_types.h"
#include "game/records/mansion_records.h"

// Some keys differ only in case, such as L for the level and l for loyalty, so they must be
// compared exactly. Fields not named here, such as debugHealth and the rivals' multipliers, stay
// out of the record.
DESCRIBE(Capo)
{
    c.Field("ID", &Capo::InstanceGUID);
    c.Field("D", &Capo::characterDataId, nullWhenEmpty);
    c.Field("NO", &Capo::nameOverride, nullWhenEmpty);
    c.Field("L", &Capo::Level);
    c.Field("H", &Capo::lastHealth);
    c.Field("h", &Capo::lastHealthSetTime);
    c.Field("re", &Capo::regenEndTime);
    c.Field("S", &Capo::stats);
    c.Field("s", &Capo::rankIndex);
    c.Field("l", &Capo::Loyalty);
    c.Field("A", &Capo::ArrivalTime);
    c.Field("E", &Capo::LeavingTime);
    c.Field("W", &Capo::EquippedWeapon);
    c.Field("P", &Capo::EquippedPerks);
    c.Field("ET", &Capo::EquippedGiftIdentifier, nullWhenEmpty);
    c.Field("EG", &Capo::EquippedGearIdentifier, nullWhenEmpty);
    c.Field("AOE_D", &Capo::BossAoeDamage);
    c.Field("AOE_R", &Capo::BossAoeRate);
    c.Field("AOE_P", &Capo::BossAoePFX);
    c.Field("IR", &Capo::IsRevealed);
    c.Field("J", &Capo::Job);
    c.Field("JR", &Capo::JailReason);
    c.Field("JC", &Capo::CurrencyPerMinuteAtArrest);
    c.Field("AST", &Capo::ArrestedStartTime);
    c.Field("AET", &Capo::ArrestedEndTime);
    c.Field("HET", &Capo::HospitalisedEndTime);
    c.Field("B", &Capo::AssignedBuildingGUID);
    c.Field("AMR", &Capo::assignedMansionRoom);
    c.Computed("IsBoss", &Capo::IsBoss);
    c.Computed("RankLocHash", &Capo::RankLocHash);
}

DESCRIBE(Capo::EquippedWeaponData)
{
    FIELDS(name, level);
}

DESCRIBE(Capo::EquippedPerkData)
{
    FIELDS(perk, level);
}

DESCRIBE(Capo::AssignedMansionRoom)
{
    c.Field("T", &AssignedMansionRoom::type);
    c.Field("s", &AssignedMansionRoom::slot);
}

// Level 9 still gives the soldier's text, level 10 the title's.
int Capo::RankLocHash() const
{
    constexpr LocID soldier{-647911880}; // the text "Soldier"
    return (CurrentRank() == Rank::Soldier ? soldier : titleLocId).locId;
}

std::string ValueTypeFor<Capo::Stats>::Name() const
{
    return "a unit class";
}

Json ValueTypeFor<Capo::Stats>::Write(const void* value) const
{
    return ToText(*static_cast<const Capo::Stats*>(value));
}

// Lower case on both sides lets "Enforcer", as Write puts it, and an old "Strength" both give
// Enforcer. Any other text becomes None without an error, and Write then gives the present name,
// so old names don't survive a rewrite.
void ValueTypeFor<Capo::Stats>::Read(void* value, const Json& json, ValueReader&) const
{
    std::string name = ToLower(json.AsText());
    auto is = [&](std::string_view now, std::string_view before) { return name == now || name == before; };
    *static_cast<Capo::Stats*>(value) = is("enforcer", "strength")      ? Capo::Stats::Enforcer
                                        : is("hustler", "intelligence") ? Capo::Stats::Hustler
                                        : is("negotiator", "charisma")  ? Capo::Stats::Negotiator
                                                                        : Capo::Stats::None;
}
