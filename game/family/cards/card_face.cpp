/*
 * Turns what a card can stand for, such as a thing, a capo, a stranger, money or a case, into a
 * CardFace, plain values that tell what the parts of a card show. Each function starts from the
 * defaults of the struct and sets what its subject has. Things and previews of surprises share
 * Count, which chooses between a bar, a short "+3" and nothing. Nothing is drawn here, so callers
 * can still change the result.
 */
#include "game/family/cards/card_face.h"

#include "game/family/people/capo_service.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/rewards/reward_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/state/currency_kind.h"
#include "game/ui/widgets/icon_settings.h"
#include "game/ui/widgets/ui_constant_settings.h"

void CardFace::Count(int quantity, int required, bool showRequiredAmount)
{
    // Both are emptied first, so that a second call replaces the first, as it does for a capo
    // given as a Thing. With 3 of 10 the bar is 0.3; with 12 of 10 it is 1.2, as nothing is
    // clamped here.
    count.clear();
    bar.reset();
    if (required <= 0)
        return;
    if (!showRequiredAmount)
    {
        count = "+" + UvUtils::AbbreviatedString(quantity);
        return;
    }
    count = Format("{0} / {1}", quantity, required);
    bar = float(quantity) / float(required);
}

void CardFace::SetAvailability(bool busy, bool tooWeak)
{
    // False is not the same as empty: it fixes the mark as off, so that a tap doesn't set it.
    isSelected = false;
    isBusy = busy;
    // Busy goes first: whoever is both gets just the cover for busy.
    isTooWeak = !busy && tooWeak;
}

// Things

CardFace CardFace::Of(const Thing& thing)
{
    const LocSubstring name = NameOf(*thing.cardDetails);
    CardFace face{.details = thing.cardDetails,
                  .title = thing.isCard ? LocStruct("Card_Title_A0ieg", {name}) : name,
                  .icon = thing.cardDetails->IconAddress(),
                  .rarity = thing.cardDetails->CardRarity(),
                  .namesRarity = true,
                  .isOwned = thing.isOwned,
                  .level = thing.level,
                  .collected = thing.collectableOwned,
                  .collectCost = thing.collectableCost,
                  .owner = thing.ownerCapo,
                  .canLevelUp = thing.canLevelUp,
                  .isNew = thing.isNew,
                  .isExplained = !thing.isOwned};
    face.Count(thing.quantity, thing.requiredCardsToUpgrade, thing.showRequiredAmount);
    if (const auto* capo = dynamic_cast<const Capo*>(thing.cardDetails.get())) // his cards, for his next star
    {
        face.Count(InventoryService::GetCardCount<CharacterData>(capo->characterDataId),
                   capo->CurrentUpgradeCardsRequired());
        // The index counts from 0, so the lowest rank has one star.
        face.stars = capo->rankIndex + 1;
        face.namesRarity = false; // it would lie under the stars
    }
    return face;
}

// People

static CardFace FaceOfPerson(const CharacterData& character)
{
    // The parts that a hired capo and a stranger have in common; both callers add their own to
    // them.
    return {.title = character.CharacterName(),
            .icon = character.iconAddress,
            .rarity = character.rarity,
            .unitClass = character.unitClass,
            .citySkills = character.idleCitySkillIds};
}

CardFace CardFace::Of(const CapoRef& capo)
{
    if (!capo)
        return {};
    CardFace face = FaceOfPerson(capo->GetCharacterData());
    // The same capo twice: as details he is what the card stands for, as capo he is the one whose
    // health the card listens to.
    face.details = face.capo = capo;
    face.title = NameOf(*capo);
    face.level = capo->Level;
    face.stars = capo->rankIndex + 1;
    face.loyalty = capo->CurrentLoyalty();
    face.isInJail = capo->Job == Capo::JobType::Jail;
    // Beside his level and his class there is room for one mark: what the player can do for him, or where he is.
    face.canRankUp = capo->CanRankUp();
    // The order of these lines is the order of precedence: a capo who works and can rank up shows
    // the rank mark alone.
    face.isWorking = !face.canRankUp && capo->AssignedBuildingGUID;
    face.isMeeting = !face.canRankUp && !face.isWorking && capo->assignedMansionRoom;
    return face;
}

CardFace CardFace::Of(const CharacterData& character)
{
    CardFace face = FaceOfPerson(character);
    face.isOwned = InventoryService::IsItemCrafted(character);
    face.collected = InventoryService::GetCardCount<CharacterData>(character.id);
    // A rarity without settings costs 0, and with that the card hides its count of collected
    // cards.
    const auto* settings = Service::Get<CapoService>().Settings().GetSettingsForRarity(character.rarity);
    face.collectCost = settings ? settings->craftingCost : 0;
    return face;
}

// Money, cases, tokens and surprises

CardFace CardFace::Of(double amount, CurrencyTypes currency)
{
    const CurrencyKind& kind = CurrencyKind::Of(currency);
    return {.title = LocID(kind.name),
            .icon =
                currency == CurrencyTypes::Soft ? Constants().GetSoftCurrencyBundleIconAddress(amount) : kind.picture,
            .count = "+" + UvUtils::AbbreviatedString(amount)};
}

CardFace CardFace::Of(EBriefcaseType type, int quantity)
{
    // The number of the type is used as the rarity, so the two enums have to keep matching orders.
    return {.title = Service::Get<RewardService>().GetBriefcaseSettings(type).nameLocId,
            .icon = Icons().GetBriefcase(type),
            .rarity = Rarity(int(type)),
            .count = Format("+{0}", quantity)};
}

CardFace CardFace::OfToken(Rarity rarity)
{
    return {.title = LocID("CapoToken"),
            .icon = Constants().GetCapoTokenIconAddress(rarity),
            .rarity = rarity,
            .namesRarity = true};
}

CardFace CardFace::OfSurprise(const char* icon, LocID title, Rarity rarity, int quantity, int required, bool isPreview)
{
    // The address of the icon gets the rarity twice, as a number that counts from 1 and as text.
    // The quantity also goes into the level, so it is shown there as well, unless it is below 1.
    CardFace face{.title = {title, {isPreview ? " " : ToText(quantity), Constants().rarities.at(size_t(rarity)).locId}},
                  .icon = AppendSubstringToString(icon, {ToText(int(rarity) + 1), ToText(rarity)}),
                  .rarity = rarity,
                  .level = quantity};
    if (isPreview)
        face.Count(quantity, required, false);
    return face;
}
