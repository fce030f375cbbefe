/*
 * Computes a capo's fighting figures from base values and the changes laid upon them.
 * Capo::Attributes makes a fresh set and lets Init fill in the bases for a level; AddBuff changes
 * a single attribute through its Modify methods. The changes are kept apart from the base and add
 * up, so their order doesn't matter.
 */
#include "game/capos/capo_attributes.h"

#include "engine/core/number_text.h"

// Good changes are green and bad ones red.
static std::string ColouredOffset(double offset, std::string_view suffix = "")
{
    const char* colour = offset == 0 ? "#C4EDFF" : offset > 0 ? "#00FF93" : "#FF0059";
    return Format("(<color={0}>{1}{2}</color>)", colour, ToText(offset, "0.##"), suffix);
}

void CapoAttribute_Double::ModifyPercentage(double percentage, int)
{
    // A fraction of the base: 0.25 is a quarter more, which DebugString shows as 25%. Changes of
    // 0.1 and 0.2 make 0.3, not 1.1 times 1.2.
    PercentageOffset += percentage;
    OnChanged();
}

void CapoAttribute_Double::ModifyValue(double value, int)
{
    ValueOffset += value;
    OnChanged();
}

std::string CapoAttribute_Double::DebugString() const
{
    return Format("{0}: {1} {2}{3}", DebugName, ToText(BaseValue, "F2"), ColouredOffset(PercentageOffset * 100, "%"),
                  ColouredOffset(ValueOffset));
}

CapoAttribute_DoubleArray::CapoAttribute_DoubleArray(std::vector<double> baseValue, std::string_view debugName)
    : CapoAttribute(debugName), BaseValue(std::move(baseValue))
{
    // Gives both offset lists the length of the base. The other methods count on that: at() throws
    // for an index outside a list.
    Clear();
}

double CapoAttribute_DoubleArray::GetModifiedValue(int index) const
{
    // The percentage is taken of the base alone, not of the value offset: a base of 200 with 0.1
    // and 30 gives 200 + 30 + 20 = 250.
    return BaseValue.at(index) + ValueOffsets.at(index) + BaseValue.at(index) * PercentageOffsets.at(index);
}

std::vector<double> CapoAttribute_DoubleArray::GetModifiedValue() const
{
    std::vector<double> values;
    for (size_t i = 0; i < BaseValue.size(); ++i)
        values.push_back(GetModifiedValue(int(i)));
    return values;
}

void CapoAttribute_DoubleArray::ModifyPercentage(double percentage, int index)
{
    PercentageOffsets.at(index) += percentage;
    OnChanged();
}

void CapoAttribute_DoubleArray::ModifyValue(double value, int index)
{
    ValueOffsets.at(index) += value;
    OnChanged();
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

void CapoAttributes::AddBuff(const AnyValue&, const SkillEffectDefinition&, CapoAttribute& attribute,
                             AttributeOffsetType offsetType, double offsetValue, float, int index, int)
{
    // An offset of another type changes nothing. The index matters to the array attributes;
    // CapoAttribute_Double ignores it.
    if (offsetType == AttributeOffsetType::PercentageOfBase)
        attribute.ModifyPercentage(offsetValue, index);
    if (offsetType == AttributeOffsetType::Value)
        attribute.ModifyValue(offsetValue, index);
}

// A negative levelIndex means the capo's own level. Otherwise it counts from zero: 0 asks for
// level 1, and 9 for level 10.
void CapoAttributes::Init(Capo& capo, int levelIndex, [[maybe_unused]] bool includeGear)
{
    // What gear does comes with the classes of its effects: until then it changes nothing.
    const int level = levelIndex < 0 ? capo.Level : levelIndex + 1;
    MaxHP.BaseValue = capo.GetMaxHPAtLevel(level);
    Attack.BaseValue = capo.GetAttackAtLevel(level);
    AttackSpeed.BaseValue = capo.GetAttackSpeedAtLevel(level);
    CrtRateNormalised.BaseValue = capo.GetCritChanceAtLevel(level);
    CrtDmgFlat.BaseValue = capo.GetCritDamageAtLevel(level);
    FireRate.BaseValue = capo.GetFireRateAtLevel(level);
}

CapoAttributes Capo::Attributes(int levelIndex, bool includeGear)
{
    // Computed anew at each call, so a buff on the result reaches neither the capo nor the next
    // caller.
    CapoAttributes attributes;
    attributes.Init(*this, levelIndex, includeGear);
    return attributes;
}
