#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"
#include "game/family/things/item_kind.h"
#include "game/records/capo.h"
#include "game/ui/texts/loc_struct.h"

// Where a character can turn up.
ENUM(CharacterType, Player = 1, Rival = 2, Boss = 4, Story = 8, Debtor = 16);
FLAGS(CharacterType);

// Somebody of the cast: what is the same for every capo who looks like him.
struct CharacterData : ICardDetails
{
    std::string id;            // and the name of his own table
    std::string characterName; // in tables
    Rarity rarity = Rarity::Common;
    bool isWoman = false;
    Capo::Stats unitClass = Capo::Stats::Enforcer;
    std::string address; // of his figure's template
    std::string iconAddress;
    CharacterType type{};
    std::vector<std::string> skillIds; // of fights
    std::vector<std::string> idleCitySkillIds;

    LocSubstring CharacterName() const; // for the player: some have a name of their own in each language
    DunmarrowCharacterData ForNarrative() const;
    double IncomeMultiplier() const;                               // at level 1
    int GetCardsRequiredForUpgradeAtLevel(int upgradeIndex) const; // of the stars, from 0, which hires him

    std::string IconAddress() const override { return iconAddress; }
    LocID NameLocId() const override { return Capo::titleLocId; }
    LocID DescriptionLocId() const override { return Capo::titleLocId; }
    Rarity CardRarity() const override { return rarity; }
    int SortingPriority() const override { return 1; }
    CurrencyTypes UpgradeCurrency() const override { return CurrencyTypes::Capo; }
    FlyoutTargets FlyoutTarget() const override { return FlyoutTargets::Inventory; }
    bool Equals(const ICardDetails* other) const override;

    static const std::string& NormalKey(const std::string& id) { return id; }

    // Whom cards become is hired, and his city counts him then.
    static constexpr ItemKind<CharacterData, Capo, std::string> kind{
        .type = CardRewardType::Capo,
        .list = "Capo_List",
        .key = &CharacterData::id,
        .instanceKey = &Capo::characterDataId,
        .instances = &UserCoreData::hiredCapos,
        .cards = &UserCoreData::CapoCards,
        .cardsAdded = FireCue<Au_AddCharacterCard>,
        .cardsRemoved = FireCue<Au_RemoveCharacterCard>,
    };
};

using CharacterRef = std::shared_ptr<const CharacterData>;
