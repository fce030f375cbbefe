/*
 * Raises a capo in two ways: levels, paid with currency, and stars, paid with the tokens of his
 * rarity and the cards of his character. For both there is a question that a caller can ask
 * beforehand and an action that checks limit and price itself and throws a GameException when one
 * isn't met. Star prices all come from NextStarCost, so what is shown, asked and paid agrees. His
 * stars also limit his levels, through GetMaxLevel.
 */
#include "game/records/capo.h"

#include "engine/core/text.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/upgrade_materials.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/helpers/game_exception.h"
#include "game/framework/services/service.h"
#include "game/state/currency_service.h"
#include "game/state/save_game_service.h"

static const CapoSettings& Settings()
{
    return Service::Get<CapoService>().Settings();
}

// Levels

bool Capo::CanLevelUp() const
{
    return Job != JobType::Hospitalised && Level < Settings().GetMaxLevel(rankIndex) &&
           Service::Get<CurrencyService>().CanAfford(CurrencyTypes::Capo, CurrentLevelUpCost());
}

void Capo::LevelUp()
{
    const std::string name = Name();
    if (Level >= Settings().GetMaxLevel(rankIndex))
        throw GameException(Format("Cannot level up {0} to {1} due to it's star level!", name, Level + 1));
    // Spend both checks and takes the money, so it stands after the level limit: a refused level
    // costs nothing. The price belongs to the level he has now, so level 1 reads row 0, and Level
    // may only rise afterwards.
    if (!Service::Get<CurrencyService>().Spend(CurrencyTypes::Capo, CurrentLevelUpCost(), "capo_level"))
        throw GameException(Format("Not enough currency to upgrade {0} to level {1}!", name, Level + 1));
    ++Level;
    // A capo whom no shared pointer owns gives null here, where shared_from_this would throw.
    EventManager::FireGuarded("CapoUpgraded", weak_from_this().lock());
}

// Stars

// The first entry hires him, and the last one counts for whatever comes after it. Nothing, once he has all his stars.
static UpgradeMaterial NextStarCost(const Capo& capo)
{
    const std::vector<UpgradeMaterial>& costs = GetUpgradeMaterials(capo.GetCharacterData().id);
    if (costs.empty() || capo.rankIndex >= Settings().GetMaxRankUpgrades(capo.CardRarity()))
        return {};
    // With three entries, rankIndex 0 pays entry 1, and rankIndex 1 and 2 both pay entry 2.
    return costs[std::min(size_t(capo.rankIndex) + 1, costs.size() - 1)];
}

int Capo::CurrentUpgradeCardsRequired() const
{
    return NextStarCost(*this).cards;
}

int Capo::CurrentUpgradeTokensRequired() const
{
    return NextStarCost(*this).tokens;
}

bool Capo::CanRankUp() const
{
    const UserCoreData& save = SaveGameService::SaveData();
    const UpgradeMaterial cost = NextStarCost(*this);
    return Job != JobType::Hospitalised && rankIndex < Settings().GetMaxRankUpgrades(CardRarity()) &&
           UvUtils::GetOrDefault(save.characterShards, CardRarity()) >= cost.tokens &&
           UvUtils::GetOrDefault(save.CapoCards, characterDataId) >= cost.cards;
}

void Capo::UpgradeStars()
{
    const UserCoreData& save = SaveGameService::SaveData();
    const CharacterData& character = GetCharacterData();
    // A copy, taken before the rank rises: asked again afterwards, NextStarCost would give the
    // price of the star after this one.
    const UpgradeMaterial cost = NextStarCost(*this);
    // rankIndex 0 means one star, so the star he is trying for is rankIndex + 2. The event below
    // says rankIndex + 1, which is the same number because the rank has risen by then.
    auto fail = [&](std::string_view text) { throw GameException(Format(text, Name(), rankIndex + 2)); };
    if (rankIndex >= Settings().GetMaxRankUpgrades(character.rarity))
        fail("Cannot upgrade {0} to {1} stars due to it's rarity!");
    if (UvUtils::GetOrDefault(save.characterShards, character.rarity) < cost.tokens)
        fail("Not enough tokens to upgrade {0} to {1} stars!");
    if (UvUtils::GetOrDefault(save.CapoCards, characterDataId) < cost.cards)
        fail("Not enough cards to upgrade {0} to {1} stars!");

    // Nothing has changed up to here, so a failed check leaves capo and inventory as they were.
    ++rankIndex;
    // After the new rank, so that MaxHP is asked of the capo as he is now.
    SetHealth(MaxHP());
    InventoryService& inventory = Service::Get<InventoryService>();
    inventory.AddCharacterShard(character.rarity, -cost.tokens);
    inventory.AddCards<CharacterData>(characterDataId, -cost.cards);
    SaveGameService::SaveGame();
    EventManager::FireGuarded(RankUpEvent{.CardType = "Capo",
                                          .CardAmount = cost.cards,
                                          .TokenAmount = cost.tokens,
                                          .CardRarity = ToText(character.rarity),
                                          .CardId = characterDataId,
                                          .NewRank = rankIndex + 1},
                              weak_from_this().lock());
}
