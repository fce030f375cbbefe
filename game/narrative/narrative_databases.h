#pragma once

#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
#include "game/narrative/narrative_actors.h"
#include "game/records/capo.h"
#include "game/ui/texts/loc_struct.h"

#include <optional>

// What dialogues name by ids: people, backgrounds, flags and things. All of them are settings.

// For a field of a node that holds such an id. One that the database lacks is a mistake, as with the keys of texts.
template <class Database>
class IdType : public ValueTypeFor<std::string>
{
public:
    bool ReadValue(std::string& value, const Json& json, ValueReader& reader) const override
    {
        value = json.AsText();
        if (json.IsText() && !SettingsAssets::Get<Database>()->Knows(value))
            reader.Problem(json, Format("there is no '{0}' in the {1}", value, TypeName<Database>()));
        return json.IsText();
    }
};
template <class Database>
inline const IdType<Database> idIn;

// Default: somebody who is always the same. Capo: whoever speaks for the family just now. Rival: the boss of the city.
ENUM(NarrativeCharacterType, Default, Capo, Rival);

struct NarrativeCharacter : DunmarrowCharacterData
{
    static void Describe(Class<NarrativeCharacter>& c);

    LocSubstring CharacterName() const;

    NarrativeCharacterType type = NarrativeCharacterType::Default;
    ActorStandingPositions side = ActorStandingPositions::RightSide; // from which he comes in
};

class NarrativeActorDatabase : public Object
{
public:
    static void Describe(Class<NarrativeActorDatabase>& c);

    const NarrativeCharacter* FindEntry(std::string_view characterId) const;
    bool Knows(std::string_view characterId) const { return FindEntry(characterId); }
    // Whom the entry stands for at this moment, if there is anybody.
    std::optional<NarrativeCharacter> GetCharacterData(std::string_view characterId) const;

    std::string PlayerId() const; // of whoever speaks for the player
    std::optional<NarrativeCharacter> PlayerCharacter() const;
    std::optional<NarrativeCharacter> RivalCharacter() const;

    std::vector<NarrativeCharacter> narrativeCharacters;
};

struct NarrativeEnvironment
{
    static void Describe(Class<NarrativeEnvironment>& c);

    std::string environmentId;
    std::string environmentBackground2D; // a template that fills the screen
};

class NarrativeEnvironmentsDatabase : public Object
{
public:
    static void Describe(Class<NarrativeEnvironmentsDatabase>& c);
    const NarrativeEnvironment* GetEnvironmentData(std::string_view environmentId) const;
    bool Knows(std::string_view environmentId) const { return GetEnvironmentData(environmentId); }

    std::vector<NarrativeEnvironment> narrativeEnvironments;
};

// The flags that stories may set.
class NarrativeEventsDatabase : public Object
{
public:
    static void Describe(Class<NarrativeEventsDatabase>& c);
    bool Knows(std::string_view eventId) const;

    std::vector<std::string> narrativeEvents;
};

struct NarrativeItem
{
    static void Describe(Class<NarrativeItem>& c);
    static constexpr const char* ClothingItemType = "Clothing"; // he puts it on as soon as he has it

    std::string itemId;
    LocID itemName;
    std::string itemIcon;
    std::string itemType = ClothingItemType;
};

class NarrativeItemsDatabase : public Object
{
public:
    static void Describe(Class<NarrativeItemsDatabase>& c);
    const NarrativeItem* GetItemData(std::string_view itemId) const;
    bool Knows(std::string_view itemId) const { return GetItemData(itemId); }

    std::vector<NarrativeItem> narrativeItems;
};
