/*
 * Gives the cards of rewards a picture, a name and a test for sameness. Pictures are looked up by
 * rarity, kind or grade in the UI's settings. NameOf stands apart from the classes and takes any
 * card, asking for a person's own name before it falls back on the text of the card.
 */
#include "game/family/rewards/reward_cards.h"

#include "engine/core/text.h"
#include "engine/scene/settings_assets.h"
#include "game/family/people/character_data.h"
#include "game/ui/widgets/icon_settings.h"
#include "game/ui/widgets/ui_constant_settings.h"

LocSubstring NameOf(const ICardDetails& card)
{
    auto capo = dynamic_cast<const Capo*>(&card);
    // An override made up of blanks counts as none, but one that is used goes out untrimmed.
    if (capo && !Trim(capo->nameOverride).empty())
        return capo->nameOverride;
    auto person = capo ? &capo->GetCharacterData() : dynamic_cast<const CharacterData*>(&card);
    return person ? person->CharacterName() : card.NameLocId();
}

std::string CapoToken::IconAddress() const
{
    return SettingsAssets::Get<UI_ConstantSettings>()->GetCapoTokenBundleIconAddress(Quantity, rarity);
}

bool CapoToken::Equals(const ICardDetails* other) const
{
    // Null and other kinds of card both fail the cast, so they compare as unequal. Quantity plays
    // no part.
    auto token = dynamic_cast<const CapoToken*>(other);
    return token && token->rarity == rarity;
}

std::string AnyCard::IconAddress() const
{
    return SettingsAssets::Get<UI_ConstantSettings>()->rarities.at(size_t(rarity)).GenericCard(type);
}

bool AnyCard::Equals(const ICardDetails* other) const
{
    auto card = dynamic_cast<const AnyCard*>(other);
    return card && card->type == type && card->rarity == rarity;
}

std::string BriefcaseRewardData::IconAddress() const
{
    return Icons().GetBriefcase(briefcaseType);
}

LocID BriefcaseRewardData::NameLocId() const
{
    switch (briefcaseType)
    {
    case EBriefcaseType::Silver:
        return "Case_Silver_Lo5SL";
    case EBriefcaseType::Gold:
        return "Case_Gold_1U9a19O";
    case EBriefcaseType::Diamond:
        return "Case_Diamond_0RJLIyw";
    // Every grade not named above shares this text.
    default:
        return "Case_Common_DzHiIc";
    }
}

bool BriefcaseRewardData::Equals(const ICardDetails* other) const
{
    auto briefcase = dynamic_cast<const BriefcaseRewardData*>(other);
    return briefcase && briefcase->briefcaseType == briefcaseType;
}
