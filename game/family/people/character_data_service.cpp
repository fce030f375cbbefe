/*
 * Turns three tables into shared characters and finds or draws people among them. The tables are
 * read at the start and again whenever other capo tables arrive, which replaces the three lists
 * and the lookup by id that spans them. A search by id goes to the lookup first and then to a
 * double. A draw for the family goes through the capo list and leaves out whoever is reserved,
 * hired, waiting or promised, until nobody else remains.
 */
#include "game/family/people/character_data_service.h"

#include "engine/core/log.h"
#include "game/family/things/item_list_reader.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/helpers/random_picks.h"
#include "game/framework/helpers/table_cells.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/state/remote_settings_service.h"
#include "game/state/save_game_service.h"

DESCRIBE(CharacterDataService)
{
    c.Extends<IServiceStandard>();
}

void CharacterDataService::InitEssentials()
{
    // Reservations count for one login only; the lists of capos in the save are asked afresh by
    // IsUsed.
    EventManager::Listen<UserLoggedInEvent>({this, [this] { reservedIds.clear(); }});
    auto onRemoteTables = [this](const RemoteTablesEvent& arrived)
    {
        if (arrived.Name("capo"))
            LoadAllCharacterData();
    };
    EventManager::Listen<RemoteTablesEvent>({this, onRemoteTables});
    LoadAllCharacterData();
}

// The tables

void CharacterDataService::LoadAllCharacterData()
{
    // Doubles go too, since they point to characters of the old tables. They are drawn again when
    // somebody asks.
    characterDataIdLookup.clear();
    doubles.clear();
    allCharacterData = ReadCharacters("Capo_List");
    allBossCharacterData = ReadCharacters("Capo_Boss_List", CharacterType::Boss);
    allDebtorCharacterData = ReadCharacters("Capo_Debtor_List", CharacterType::Debtor);
    // When an id stands in several tables, the last one wins in the lookup: debtors over bosses,
    // bosses over capos. The lists themselves keep every entry.
    for (const auto* characters : {&allCharacterData, &allBossCharacterData, &allDebtorCharacterData})
        for (const CharacterRef& character : *characters)
            characterDataIdLookup[character->id] = character;
}

std::vector<CharacterRef> CharacterDataService::ReadCharacters(const std::string& table, CharacterType type)
{
    std::vector<CharacterRef> characters;
    ItemListReader list(table);
    while (list.NextRow())
    {
        CharacterData character;
        character.id = list.Text("id", "id");
        character.characterName = list.Text("name", "name");
        if (character.id.empty() || character.characterName.empty())
            continue;
        character.iconAddress = list.Text("icon", "icon_address");
        character.address = list.Text("prefab", "prefab_address");
        character.unitClass = list.Member<Capo::Stats>("type", "unit class", Capo::Stats::Enforcer);
        character.rarity = list.Member<Rarity>("rarity", "rarity");
        character.isWoman = ItemListReader::ParseFlag(list.Cell("iswoman")).value_or(false);
        character.type = type;
        for (const char* column : {"skill1", "skill2"})
            if (std::string_view skill = list.Cell(column); !skill.empty())
                character.skillIds.emplace_back(skill);
        // The cell is put in upper case before it is compared, so the marker for an empty cell
        // counts in small letters too.
        for (const char* column : {"idleskill1", "idleskill2"})
            if (std::string_view skill = list.Cell(column); !skill.empty() && ToUpper(skill) != CSVLoader::EMPTY_CELL)
                character.idleCitySkillIds.emplace_back(skill);
        characters.push_back(std::make_shared<CharacterData>(std::move(character)));
    }
    return characters;
}

// Finding somebody

CharacterRef CharacterDataService::FindInTables(const std::string& id) const
{
    return UvUtils::GetOrDefault(characterDataIdLookup, id);
}

CharacterRef CharacterDataService::TryGetCharacterData(const std::string& id)
{
    const CharacterRef character = FindInTables(id);
    return character ? character : FindDouble(id);
}

CharacterRef CharacterDataService::GetBossCharacterData(const std::string& bossId)
{
    return bossId.find("001") == bossId.npos ? TryGetCharacterData(bossId) : nullptr;
}

// Keeps each double it has drawn, so a missing id is logged once until the tables are loaded anew.
// The hash picks the place in the list: 23 among 10 characters gives place 3. He therefore keeps
// his face only while the list keeps its length and order. The unsigned hash can't give a negative
// place.
CharacterRef CharacterDataService::FindDouble(const std::string& id)
{
    if (CharacterRef known = UvUtils::GetOrDefault(doubles, id))
        return known;
    // A missing boss is played by a boss, and anybody else, debtors included, by somebody from the
    // capo list. If that list is empty, the other one isn't tried.
    const std::vector<CharacterRef>& cast = id.find("Boss") == id.npos ? allCharacterData : allBossCharacterData;
    if (cast.empty())
        return nullptr;

    if (id.empty())
        Log::Warning("Capo has no character data assigned! Using random character...");
    else
        Log::Error(
            Format("Capo has character data assigned that no longer exists ({0})! Using random character...", id));
    // Drawn by the id, so that he has the same face after the next start.
    return doubles[id] = cast[std::uint32_t(LocKeyHash(id)) % cast.size()];
}

std::vector<CharacterRef> CharacterDataService::GetAllCharactersOfType(CharacterType type,
                                                                       std::optional<Rarity> rarity) const
{
    std::vector<CharacterRef> characters;
    // Every flag asked for must be set. Characters here are Player and Rival, 1 + 2 = 3, so asking
    // for Player gives 3 & 1 = 1 and fits, while Boss gives 3 & 4 = 0 and finds nobody. Without a
    // rarity each character is compared with his own, which always fits.
    for (const CharacterRef& character : allCharacterData)
        if ((character->type & type) == type && rarity.value_or(character->rarity) == character->rarity)
            characters.push_back(character);
    return characters;
}

CharacterRef CharacterDataService::GetRandomCharacterOfType(CharacterType type, std::optional<Rarity> rarity) const
{
    const std::vector<CharacterRef> characters = GetAllCharactersOfType(type, rarity);
    return characters.empty() ? nullptr : UvUtils::GetRandom(characters);
}

// Whom the player has

bool CharacterDataService::IsUsed(const std::string& id) const
{
    const UserCoreData& save = SaveGameService::SaveData();
    auto looksLikeHim = [&](const auto& capo) { return capo->characterDataId == id; };
    return reservedIds.contains(id) || UvUtils::Exists(save.hiredCapos, looksLikeHim) ||
           UvUtils::Exists(save.unhiredCapos, looksLikeHim) || IsPromised(id);
}

bool CharacterDataService::IsPromised(const std::string& characterId) const
{
    // One yes is enough, and without any questions nobody is promised.
    return UvUtils::Exists(promises, [&](const auto& isPromised) { return isPromised(characterId); });
}

CharacterRef CharacterDataService::FindUnusedCharacter(Rarity rarity) const
{
    std::vector<CharacterRef> unused = GetAllCharactersOfType(CharacterType::Player);
    std::erase_if(unused, [this](const CharacterRef& character) { return IsUsed(character->id); });
    // min_element takes the first of several that are equally near, so the shuffle is what makes
    // the choice among them random.
    UvUtils::Shuffle(unused);
    auto distance = [rarity](const CharacterRef& character) // lower ones are nearer than all higher ones
    {
        // The same rarity gives 0 and one step lower gives 1. One step higher gives 1 plus the
        // value of Legendary, which puts it behind the lower ones.
        const int above = int(character->rarity) - int(rarity);
        return above > 0 ? above + int(Rarity::Legendary) : -above;
    };
    auto nearest = std::ranges::min_element(unused, {}, distance);
    return nearest == unused.end() ? nullptr : *nearest;
}

std::string CharacterDataService::GetUnusedCharacterDataId(Rarity rarity, bool markAsUsed)
{
    CharacterRef character = FindUnusedCharacter(rarity);
    if (!character)
    {
        Log::Info("Everybody is in the family! Reusing somebody...");
        // This draw ignores both the wanted rarity and who is taken, so it fails only when the
        // capo list has no players.
        character = GetRandomCharacterOfType(CharacterType::Player);
    }
    if (!character)
        throw GameException("There is nobody who could join the family");
    // Without the mark, a second draw before this one is in the save could bring the same person.
    if (markAsUsed)
        MarkCharacterIdAsUsed(character->id);
    return character->id;
}

static AnyValue ReadCellCharacter(std::string_view item)
{
    auto* service = Service::TryGet<CharacterDataService>();
    // Asks the tables only: TryGetCharacterData would turn a misspelt id in a cell into a random
    // double, where this gives an empty value.
    const CharacterRef character = service ? service->FindInTables(std::string(item)) : nullptr;
    return character ? AnyValue(*character) : AnyValue();
}
static const CellNames characterNames(&ReadCellCharacter);

void CharacterDataService::SetIdleCitySkill(const std::string& characterId, const std::string& skillId)
{
    for (CharacterRef& character : allCharacterData)
        if (character->id == characterId && !character->idleCitySkillIds.empty())
        {
            // Others may hold the old character, so a changed copy takes his place instead. It has
            // to go into both the lookup and the list, or a search by id and a walk through the
            // list would disagree. Somebody without a city skill stays as he is, as there is no
            // first one to replace.
            auto changed = std::make_shared<CharacterData>(*character);
            changed->idleCitySkillIds.front() = skillId;
            character = characterDataIdLookup[characterId] = std::move(changed);
        }
}
