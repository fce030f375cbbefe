/*
 * Reads the ordinary characters and the bosses from two tables, finds them by id and picks unused
 * ones for new capos. Loading fills two vectors first and then a lookup of pointers into them, so
 * the vectors must stay untouched until the next load. An id that the tables don't know gets a
 * double, who is remembered. Which ids are in use belongs to the signed-in player: login gathers
 * them from his save, and logout forgets them.
 */
#include "game/capos/character_data_service.h"

#include "engine/core/log.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/helpers/random_picks.h"
#include "game/framework/helpers/table_cells.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/state/csv_loader.h"
#include "game/state/save_game_service.h"

DESCRIBE(CharacterDataService)
{
    c.Extends<IServiceStandard>();
}

static bool IsInvalid(std::string_view cell)
{
    return UvUtils::Contains(CSVLoader::INVALID_CELLS, cell);
}

void CharacterDataService::InitEssentials()
{
    EventManager::Listen<UserLoggedInEvent>([this] { OnUserLoggedIn(); });
    EventManager::Listen<UserLoggingOutEvent>([this] { usedDataIds.clear(); });
    LoadAllCharacterData();
}

// The tables

void CharacterDataService::LoadAllCharacterData()
{
    // Both maps hold pointers into the two vectors, so they are emptied before the vectors are
    // replaced. The lookup is filled once the vectors are complete, since a growing vector moves
    // its elements. Pointers handed out before a reload are no longer valid after it.
    characterDataIdLookup.clear();
    doubles.clear();
    allCharacterData = ReadCharacters("Capo_List");
    allBossCharacterData = ReadCharacters("Capo_Boss_List");
    AddToLookup(allCharacterData, "Capo_List");
    AddToLookup(allBossCharacterData, "Capo_Boss_List");
}

void CharacterDataService::AddToLookup(const std::vector<CharacterData>& characters, std::string_view table)
{
    // By reference, because the address of the element itself is stored. The first with an id
    // wins: a boss whose id is also in Capo_List is reported, and the id goes on finding the
    // other. Characters that aren't enabled are passed over without a report.
    for (const CharacterData& character : characters)
        if (character.Enabled() && !characterDataIdLookup.try_emplace(character.id, &character).second)
            Log::Error(Format("{0} has a second character with the id {1}", table, character.id));
}

std::vector<CharacterData> CharacterDataService::ReadCharacters(const std::string& table)
{
    std::vector<CharacterData> characters;
    std::optional<CSVData> data = CSVLoader::TryGetCSV(table);
    std::string report;
    // A table that can't be got yields an empty list, and no report from here.
    for (int row = 0; data && row < data->RowCount(); ++row)
    {
        auto cell = [&](std::string_view column)
        { return std::string(data->TryGetColumnValue(column, row).value_or("")); };
        CharacterData character;
        character.id = cell("id");
        character.characterName = cell("name");
        character.iconAddress = cell("icon");
        character.address = cell("prefab");
        // Each row answers to either type, bosses included.
        character.type = CharacterType::Player | CharacterType::Rival;

        auto missing = [&](std::string_view what)
        { report += Format("CSV: {0} is missing {1} at row: {2}\n", table, what, row); };
        // Without an id or a name the row is left out. Gaps further down are reported too, but
        // there the character is kept.
        if (IsInvalid(character.id))
        {
            missing("id");
            continue;
        }
        if (IsInvalid(character.characterName))
        {
            missing("name for");
            continue;
        }
        auto missingFor = [&](std::string_view what) { missing(Format("{0} for {1}", what, character.characterName)); };
        if (IsInvalid(character.iconAddress))
            missingFor("icon_address");
        if (IsInvalid(character.address))
            missingFor("prefab_address");
        if (auto unitClass = EnumFromText<Capo::Stats>(cell("type")))
            character.unitClass = *unitClass;
        else
            missingFor("unit class");
        if (auto rarity = EnumFromText<Rarity>(cell("rarity")))
            character.rarity = *rarity;
        else
            missingFor("rarity");

        for (const char* column : {"skill1", "skill2"})
            if (std::string skill = cell(column); !skill.empty())
                character.skillIds.push_back(skill);
        for (const char* column : {"idleskill1", "idleskill2"})
            if (std::string skill = cell(column); !skill.empty() && ToUpper(skill) != CSVLoader::EMPTY_CELL)
                character.idleCitySkillIds.push_back(skill);
        characters.push_back(std::move(character));
    }
    if (!report.empty())
        Log::Error("[CharacterDataService]" + report);
    return characters;
}

// Finding somebody

const CharacterData* CharacterDataService::FindInTables(const std::string& id) const
{
    // Null for an unknown id: no double is drawn here.
    return UvUtils::GetOrDefault(characterDataIdLookup, id);
}

const CharacterData* CharacterDataService::TryGetCharacterData(const std::string& id)
{
    // As a double steps in for an unknown id, null remains for the case that the table to draw
    // from has nobody enabled.
    const CharacterData* character = FindInTables(id);
    return character ? character : FindDouble(id);
}

const CharacterData* CharacterDataService::GetBossCharacterData(const std::string& bossId)
{
    // The digits count wherever they stand in the id: Boss_001 gives null, and so does Boss_0012.
    return bossId.find("001") == bossId.npos ? TryGetCharacterData(bossId) : nullptr;
}

const CharacterData* CharacterDataService::FindDouble(const std::string& id)
{
    // Asked first, so that an unknown id is logged once and not at each call.
    if (const CharacterData* known = UvUtils::GetOrDefault(doubles, id))
        return known;
    std::vector<const CharacterData*> candidates;
    // An id with "Boss" in it gets a boss. The draw is the hash modulo the number of candidates,
    // unsigned so that the index can't be negative. The face stays the same as long as the number
    // and order of the enabled characters do.
    for (const CharacterData& character : id.find("Boss") == id.npos ? allCharacterData : allBossCharacterData)
        if (character.Enabled())
            candidates.push_back(&character);
    if (candidates.empty())
        return nullptr;

    if (id.empty())
        Log::Warning("Capo has no character data assigned! Using random character...");
    else
        Log::Error(
            Format("Capo has character data assigned that no longer exists ({0})! Using random character...", id));
    // Drawn by the id, so that he has the same face after the next start.
    return doubles[id] = candidates[std::uint32_t(LocKeyHash(id)) % candidates.size()];
}

std::vector<const CharacterData*> CharacterDataService::GetAllCharactersOfType(CharacterType type,
                                                                               std::optional<Rarity> rarity) const
{
    std::vector<const CharacterData*> characters;
    // He must have all the bits of the type, not just one of them. Without a rarity his own is
    // compared with itself, which always fits.
    for (const CharacterData& character : allCharacterData)
        if (character.Enabled() && (character.type & type) == type &&
            rarity.value_or(character.rarity) == character.rarity)
            characters.push_back(&character);
    return characters;
}

const CharacterData* CharacterDataService::GetRandomCharacterOfType(CharacterType type,
                                                                    std::optional<Rarity> rarity) const
{
    std::vector<const CharacterData*> characters = GetAllCharactersOfType(type, rarity);
    return characters.empty() ? nullptr : UvUtils::GetRandom(characters);
}

// Whom the player has

void CharacterDataService::OnUserLoggedIn()
{
    // Starts from nothing, so that the ids of a former player don't count. Unhired capos keep
    // their characters as well as hired ones.
    usedDataIds.clear();
    const UserCoreData& save = SaveGameService::SaveData();
    for (const auto* capos : {&save.hiredCapos, &save.unhiredCapos})
        for (const auto& capo : *capos)
            if (!capo->characterDataId.empty())
                MarkCharacterIdAsUsed(capo->characterDataId);
}

// Goes down one rarity at a time while nobody has the one asked for, which needs consecutive
// values in Rarity. It doesn't go down because all of them are used: then one is reused.
std::string CharacterDataService::GetUnusedCharacterDataId(Rarity rarity, bool markAsUsed)
{
    std::vector<const CharacterData*> characters = GetAllCharactersOfType(CharacterType::Player, rarity);
    for (; characters.empty() && rarity > Rarity::Common;
         characters = GetAllCharactersOfType(CharacterType::Player, rarity))
        rarity = Rarity(int(rarity) - 1);
    if (characters.empty())
        throw GameException(Format("Nobody is {0}, or less", rarity));

    // After the shuffle the first unused character is a random one, and so is characters[0], who
    // is taken when none is unused.
    UvUtils::Shuffle(characters);
    auto unused = UvUtils::Find(characters, [&](const CharacterData* character)
                                { return UvUtils::GetOrDefault(usedDataIds, character->id) <= 0; });
    if (!unused)
        Log::Info(Format("Couldn't find unused {0} character data! Reusing one...", rarity));
    const std::string& id = (unused ? *unused : characters[0])->id;
    if (markAsUsed)
        MarkCharacterIdAsUsed(id);
    return id;
}

static AnyValue ReadCellCharacter(std::string_view item)
{
    // A cell that names nobody gives an empty value instead of a random double, and so does one
    // that is read while there is no service.
    auto* service = Service::TryGet<CharacterDataService>();
    const CharacterData* character = service ? service->FindInTables(std::string(item)) : nullptr;
    return character ? AnyValue(*character) : AnyValue();
}
static const CellNames characterNames(&ReadCellCharacter);
