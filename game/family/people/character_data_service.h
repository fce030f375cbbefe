#pragma once

#include "game/backend/remote_settings_asset.h"
#include "game/family/people/character_data.h"
#include "game/framework/services/service_kinds.h"

#include <optional>
#include <unordered_map>
#include <unordered_set>

// The cast: everybody who can join the family or stand on the other side. It is complete before anybody logs in.
// Characters are shared and never change; whoever keeps one over a change of the tables keeps the old one.
class CharacterDataService : public Object, public IServiceStandard
{
public:
    static void Describe(Class<CharacterDataService>& c);

    void InitEssentials() override;
    void InitFinal() override {}

    void LoadAllCharacterData(); // again, when other tables have arrived

    // Somebody who has left the tables is played by another one, always by the same. Null only when there are no
    // characters at all.
    CharacterRef TryGetCharacterData(const std::string& id);
    CharacterRef FindInTables(const std::string& id) const;       // null when he isn't there
    CharacterRef GetBossCharacterData(const std::string& bossId); // null for "001": the first city has no boss

    const std::vector<CharacterRef>& GetAllCharacters() const { return allCharacterData; } // without bosses
    std::vector<CharacterRef> GetAllCharactersOfType(CharacterType type, std::optional<Rarity> rarity = {}) const;
    CharacterRef GetRandomCharacterOfType(CharacterType type, std::optional<Rarity> rarity = {}) const;

    // Somebody whom no capo of the player's looks like, and who isn't promised to him: of this rarity, else of the next
    // lower one that has anybody, else of a higher one. Null when there is nobody.
    CharacterRef FindUnusedCharacter(Rarity rarity) const;
    // The same, but when all are taken, two will look alike.
    std::string GetUnusedCharacterDataId(Rarity rarity, bool markAsUsed);

    // Somebody who will join for nothing, as the pay of a mission perhaps. He neither waits at the door nor is a
    // day's present; cases may bring him before. Whoever pays with people adds a question that tells whether he has
    // promised this one.
    bool IsPromised(const std::string& characterId) const;
    void AddPromises(Callback<bool(const std::string& characterId)> isPromised)
    {
        promises.push_back(std::move(isPromised));
    }

    void MarkCharacterIdAsUsed(const std::string& id) { reservedIds.insert(id); } // until the next login
    void ReleaseCharacterId(const std::string& id) { reservedIds.erase(id); }

    // For developers, until the tables are loaded anew: the first thing that he is good at in the city.
    void SetIdleCitySkill(const std::string& characterId, const std::string& skillId);

    // Rows without an id or a name are left out, other gaps are filled, and one message tells of all.
    static std::vector<CharacterRef> ReadCharacters(const std::string& table,
                                                    CharacterType type = CharacterType::Player | CharacterType::Rival);

private:
    CharacterRef FindDouble(const std::string& id);
    bool IsUsed(const std::string& id) const;

    std::vector<CharacterRef> allCharacterData;
    std::vector<CharacterRef> allBossCharacterData;
    std::vector<CharacterRef> allDebtorCharacterData;
    std::unordered_map<std::string, CharacterRef> characterDataIdLookup;
    std::unordered_map<std::string, CharacterRef> doubles; // who plays whom
    std::vector<Callback<bool(const std::string& characterId)>> promises;
    std::unordered_set<std::string> reservedIds; // of people who were drawn and may be in no list yet
};
