#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/signal.h"
#include "game/records/capo.h"

class Actor_Shootout;
struct SkillEffect;

// What a modification counts in.
ENUM(AttributeOffsetType, Value, PercentageOfBase);

// A figure of a fighter, with what skills, perks and gear add to it. They can be taken back: the base stays.
class CapoAttribute
{
public:
    explicit CapoAttribute(std::string_view debugName) : DebugName(debugName) {}
    virtual ~CapoAttribute() = default;

    // A fraction of the base, or a value. The index counts for an attribute that is a list.
    void Modify(AttributeOffsetType type, double offset, int index = 0)
    {
        AddOffset(type, offset, index);
        OnChanged();
    }
    virtual void AddOffset(AttributeOffsetType type, double offset, int index = 0) = 0; // nobody is told
    virtual void Clear() = 0; // back to the base, and nobody is told either
    virtual std::string DebugString() const = 0;

    std::string_view DebugName;
    Signal<> OnChanged;
    int ActionLimitCount = -1; // how often it still counts; -1 is for good
};

class CapoAttribute_Double : public CapoAttribute
{
public:
    CapoAttribute_Double(double baseValue, std::string_view debugName) : CapoAttribute(debugName), BaseValue(baseValue)
    {
    }

    double GetModifiedValue() const { return BaseValue + ValueOffset + BaseValue * PercentageOffset; }
    operator double() const { return GetModifiedValue(); }
    void AddOffset(AttributeOffsetType type, double offset, int index = 0) override;
    void Clear() override { PercentageOffset = ValueOffset = 0; }
    std::string DebugString() const override;

    double BaseValue;
    double PercentageOffset = 0; // 0.5 is half as much again
    double ValueOffset = 0;
};

class CapoAttribute_DoubleArray : public CapoAttribute
{
public:
    CapoAttribute_DoubleArray(std::vector<double> baseValue, std::string_view debugName);

    double GetModifiedValue(int index) const;
    std::vector<double> GetModifiedValue() const;
    void AddOffset(AttributeOffsetType type, double offset, int index) override;
    void Clear() override;
    std::string DebugString() const override;

    std::vector<double> BaseValue;
    std::vector<double> PercentageOffsets;
    std::vector<double> ValueOffsets;
};

class CapoAttribute_Trigger : public CapoAttribute
{
public:
    CapoAttribute_Trigger(bool baseValue, std::string_view debugName)
        : CapoAttribute(debugName), BaseValue(baseValue), ShouldTrigger(baseValue)
    {
    }

    bool GetModifiedValue() const { return ShouldTrigger; }
    operator bool() const { return ShouldTrigger; }
    void SetTrigger(bool trigger) { ShouldTrigger = trigger; }
    void AddOffset(AttributeOffsetType, double, int = 0) override {}
    void Clear() override { ShouldTrigger = BaseValue; }
    std::string DebugString() const override { return ""; }

    bool BaseValue;
    bool ShouldTrigger;
};

// All figures of a capo in a fight. Made for a screen they last as long as it; those of a fighter end with him.
class CapoAttributes
{
public:
    CapoAttributes() = default;
    virtual ~CapoAttributes() = default;

    void Init(Capo& capo, int levelIndex = -1, bool includeGear = false); // -1: the level that he has

    // Here it lasts; a fighter's own ends after the effect's time, or after so many actions.
    virtual void AddBuff(const SkillEffect& effect, CapoAttribute& attribute, AttributeOffsetType offsetType,
                         double offsetValue, int index = 0);
    virtual Actor_Shootout* Fighter() const { return nullptr; } // whose figures these are, if he stands in a fight
    void AddGear(const Capo& capo);                             // what he wears and has in his pockets
    double GetWeaponRarityMultiplier(Rarity rarity) const { return WeaponRarityBonus.GetModifiedValue(int(rarity)); }

    CapoAttribute_Double MaxHP{0, "HP"};
    CapoAttribute_Double Defence{0, "DEF"};
    CapoAttribute_Double Attack{0, "ATK"};
    CapoAttribute_Double AttackSpeed{0, "ATK_SPD"};
    CapoAttribute_Double Accuracy{0, "ACC"};
    CapoAttribute_Double Dodge{0, "DODGE"};
    CapoAttribute_Double CrtRateNormalised{0, "CRT_RATE"};
    CapoAttribute_Double CrtDmgMultiplier{0, "CRT_DMG_MULT"};
    CapoAttribute_Double CrtDmgFlat{0, "CRT_DMG_FLAT"};
    CapoAttribute_Double DmgReductionPercent{0, "DMG_REDUC"};
    CapoAttribute_Double FireRate{0, "FIRE_RATE"};
    CapoAttribute_Double DamageMultiplier{1, "DMG_INCR_PCNT"};
    CapoAttribute_Double BonusDamagePerBullet{0, "DMG_INCR_VAL"};
    CapoAttribute_Double EnergyChargeRateMultiplier{1, "ENERGY_CHG_MULT"};
    CapoAttribute_Double HealthRegenPerSecond{0, "HP_REGEN/s"};
    CapoAttribute_Double LifeStealNormalised{0, "LIFE_STEAL"};
    CapoAttribute_Double BonusCritBuffer{0, "BONUS_CRT_BFFR"};
    CapoAttribute_Trigger FireCritTrigger{false, "FIRE_CRIT"};
    CapoAttribute_DoubleArray WeaponRarityBonus{{1, 1, 1, 1}, "WEP_RAR"}; // by rarity
};
