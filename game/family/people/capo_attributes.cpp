/*
 * Computes a capo's fighting figures from a base and two kinds of offsets, fixed values and
 * fractions of the base. Init fills bases from a level and, if asked, lets the effects of his gear
 * add to them; Capo::Attributes does so on a new object for each call. The sum is worked out when
 * it is read, so offsets may come in any order.
 */
#include "game/family/people/capo_attributes.h"

#include "engine/core/number_text.h"
#include "game/family/things/gear_service.h"

// Good changes are green and bad ones red.
static std::string ColouredOffset(double offset, std::string_view suffix = "")
{
    // Zero is neither good nor bad and has a colour of its own.
    const char* colour = offset == 0 ? "#C4EDFF" : offset > 0 ? "#00FF93" : "#FF0059";
    return Format("(<color={0}>{1}{2}</color>)", colour, ToText(offset, "0.##"), suffix);
}

// Fractions add up and aren't compounded: two of 0.5 on a base of 100 give 200, not 225.
void CapoAttribute_Double::AddOffset(AttributeOffsetType type, double offset, int)
{
    (type == AttributeOffsetType::Value ? ValueOffset : PercentageOffset) += offset;
}

std::string CapoAttribute_Double::DebugString() const
{
    return Format("{0}: {1} {2}{3}", DebugName, ToText(BaseValue, "F2"), ColouredOffset(PercentageOffset * 100, "%"),
                  ColouredOffset(ValueOffset));
}

CapoAttribute_DoubleArray::CapoAttribute_DoubleArray(std::vector<double> baseValue, std::string_view debugName)
    : CapoAttribute(debugName), BaseValue(std::move(baseValue))
{
    // Gives both offset lists the length of the base; without it at would throw.
    Clear();
}

double CapoAttribute_DoubleArray::GetModifiedValue(int index) const
{
    // Each entry has its own offsets: a base of 1 with a value of 0.2 and a fraction of 0.5 gives
    // 1.7.
    return BaseValue.at(index) + ValueOffsets.at(index) + BaseValue.at(index) * PercentageOffsets.at(index);
}

std::vector<double> CapoAttribute_DoubleArray::GetModifiedValue() const
{
    std::vector<double> values;
    for (size_t i = 0; i < BaseValue.size(); ++i)
        values.push_back(GetModifiedValue(int(i)));
    return values;
}

void CapoAttribute_DoubleArray::AddOffset(AttributeOffsetType type, double offset, int index)
{
    (type == AttributeOffsetType::Value ? ValueOffsets : PercentageOffsets).at(index) += offset;
}

void CapoAttribute_DoubleArray::Clear()
{
    PercentageOffsets.assign(BaseValue.size(), 0);
    ValueOffsets.assign(BaseValue.size(), 0);
}

std::string CapoAttribute_DoubleArray::DebugString() const
{
    auto list = [](const std::vector<double>& values)
    { return Join(values, ", ", [](double value) { return ToText(value, "0.##"); }); };
    return Format("{0}:{1}({2}%)({3})", DebugName, list(BaseValue), list(PercentageOffsets), list(ValueOffsets));
}

void CapoAttributes::AddBuff(const SkillEffect&, CapoAttribute& attribute, AttributeOffsetType offsetType,
                             double offsetValue, int index)
{
    attribute.Modify(offsetType, offsetValue, index);
}

void CapoAttributes::Init(Capo& capo, int levelIndex, bool includeGear)
{
    // The index counts from 0 and the level from 1, so 4 asks for level 5.
    const int level = levelIndex < 0 ? capo.Level : levelIndex + 1;
    MaxHP.BaseValue = capo.GetMaxHPAtLevel(level);
    Attack.BaseValue = capo.GetAttackAtLevel(level);
    // This and the fire rate come from his weapon and its level; the level passed here doesn't
    // change them.
    AttackSpeed.BaseValue = capo.GetAttackSpeedAtLevel(level);
    CrtRateNormalised.BaseValue = capo.GetCritChanceAtLevel(level);
    CrtDmgFlat.BaseValue = capo.GetCritDamageAtLevel(level);
    FireRate.BaseValue = capo.GetFireRateAtLevel(level);
    if (includeGear)
        AddGear(capo);
}

void CapoAttributes::AddGear(const Capo& capo)
{
    if (std::shared_ptr<const GearData> gear = capo.TryGetGearData())
        for (const std::shared_ptr<const SkillEffect>& effect : gear->Effects())
            effect->ApplyToBearer(*this);
}

CapoAttributes Capo::Attributes(int levelIndex, bool includeGear)
{
    CapoAttributes attributes;
    attributes.Init(*this, levelIndex, includeGear);
    return attributes;
}
