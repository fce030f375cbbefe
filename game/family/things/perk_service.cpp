/*
 * Turns rows of the perk table into PerkData and answers what perks are worth at a level.
 * PerkData::Read takes the columns of a row, with TryParseId settling which perk it is; Effect
 * later joins the definition kept from there with the values of the perk's level. GetPowerLevel
 * and GetChargePerSecond ask for PerkSettings at each call and keep no copy of its numbers.
 */
#include "game/family/things/perk_service.h"

#include "engine/core/number_text.h"
#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"

DESCRIBE(PerkSettings)
{
    c.Extends<RemoteSettingsAsset>();
    FIELDS(bypassPerks, perkPowerLevelScale, chargePerSecond, slowMotion);
}

DESCRIBE(PerkService)
{
    c.Extends<IServiceStandard>();
}

void PerkService::InitEssentials()
{
    ReadAllTables();
}

// Types that are perks of several rarities now, and keep their numbers as ids.
static bool IsOldType(PerkType type)
{
    static constexpr std::array types = {PerkType::Regenerate, PerkType::Rage,     PerkType::Taunt,
                                         PerkType::Headshot,   PerkType::Energize, PerkType::Rampage};
    return UvUtils::Contains(types, type);
}

std::optional<PerkId> PerkUtils::TryParseId(std::string_view text)
{
    std::int64_t number;
    // A number counts only when the enum has a name for it. Names are tried as ids first; that of
    // an old type, such as Rage, becomes the id with the same number.
    if (TryParseWholeNumber(text, number))
        return EnumTableOf(PerkId()).NameOf(number) ? std::optional(PerkId(number)) : std::nullopt;
    if (auto id = EnumFromText<PerkId>(text))
        return id;
    auto type = EnumFromText<PerkType>(text);
    return type && IsOldType(*type) ? std::optional(PerkId(int(*type))) : std::nullopt;
}

bool PerkData::Read(ItemListReader& row)
{
    auto id = PerkUtils::TryParseId(row.Cell("id"));
    // These rows are turned down before any reader that complains is called, so they add nothing
    // to the report.
    if (!id || *id == ::PerkId::None || ItemListReader::IsInvalid(row.Cell("name")) ||
        !ItemListReader::ParseFlag(row.Cell("available")).value_or(false))
        return false;
    PerkId = *id;
    csvId = row.Cell("id");
    rarity = row.Member<Rarity>("rarity", "rarity");
    iconAddress = row.Text("icon", "icon");
    pfxAddress = row.Text("pfxtemplate", "effect template");
    loopPfx = row.Flag("looppfx", "loopPfx");
    audioString = row.Text("audiostring", "audio string");
    locTitle = row.TextKey("namelocid", "name");
    locDescription = row.TextKey("desclocid", "desc");
    effectDefinition =
        SkillEffectDefinition::TryParse(row.Cell("effect"), row.Cell("effecttarget"), row.Cell("canstack"));
    // Read still returns true; Effect gives null for such a perk.
    if (!effectDefinition)
        row.Missing("effect");
    return true;
}

// Its table has the effect's values behind the columns that all perks have.
static constexpr size_t PARAM_START_INDEX = 5;

std::shared_ptr<const SkillEffect> PerkData::Effect() const
{
    if (!effectDefinition)
        return nullptr;
    std::vector<std::string> values;
    const std::vector<std::string> columns = LevelColumns();
    // With seven columns, the values are those of columns 5 and 6, counted from 0, in the order in
    // which Construct uses them up.
    for (size_t i = PARAM_START_INDEX; i < columns.size(); ++i)
        values.push_back(LevelText(columns[i], LevelIndex()));
    return SkillEffect::Construct(*effectDefinition, values, csvId);
}

int PerkService::GetPowerLevel(PerkId perk, int levelIndex)
{
    ItemRef item = TryGet(perk);
    float scale = SettingsAssets::Get<PerkSettings>()->perkPowerLevelScale;
    // The cast drops the fraction: a level worth 15 at a scale of 0.5 gives 7.
    return item ? int(float(item->GetPowerLevelAtLevel(levelIndex)) * scale) : 0;
}

float PerkService::GetChargePerSecond()
{
    return SettingsAssets::Get<PerkSettings>()->chargePerSecond;
}
