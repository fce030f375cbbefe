/*
 * Holds shared looks of the interface and builds the addresses of reward pictures from formats in
 * content. PickSize turns a quantity into a size by steps, and Fill puts it in the place of a
 * marker. Soft currency is first converted into minutes of income.
 */
#include "game/ui/widgets/ui_constant_settings.h"

#include "engine/scene/scene_value_types.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/picture_index.h"
#include "game/records/global_state.h"
#include "game/ui/texts/loc_struct.h"

DESCRIBE(UI_ConstantSettings)
{
    FIELDS(rarities, attributes, capoShardIconAddressPrefix, loyaltyIcons, softCurrencyIconBundleAddressFormat,
           currencyMinutesFloorBundleSizes, capoTokensIconBundleAddressFormat, capoTokensFloorBundleSizes,
           cantAffordColour, healthGradient, greyscale);
}

DESCRIBE(UI_ConstantSettings::RarityConstants)
{
    FIELDS(locId);
    // Picture names pass pictureName along, which the plain list in FIELDS has no place for, so a
    // new picture needs a line like these.
    c.Field("backgroundSprite", &RarityConstants::backgroundSprite, pictureName);
    c.Field("backgroundSprite_Rounded", &RarityConstants::backgroundSprite_Rounded, pictureName);
    c.Field("borderSprite", &RarityConstants::borderSprite, pictureName);
    c.Field("borderSprite_Rounded", &RarityConstants::borderSprite_Rounded, pictureName);
    c.Field("borderSpriteWorldSpace", &RarityConstants::borderSpriteWorldSpace, pictureName);
    c.Field("loadoutPipSprite", &RarityConstants::loadoutPipSprite, pictureName);
    FIELDS(pipColor, selectionBorderColor);
    c.Field("capoDividerSprite", &RarityConstants::capoDividerSprite, pictureName);
    FIELDS(dividerGlowColor);
    c.Field("backgroundMaskSprite", &RarityConstants::backgroundMaskSprite, pictureName);
    c.Field("cardBackgroundSprite", &RarityConstants::cardBackgroundSprite, pictureName);
    c.Field("cardBorderSprite", &RarityConstants::cardBorderSprite, pictureName);
    c.Field("genericEmptyCapo", &RarityConstants::genericEmptyCapo, pictureName);
    c.Field("genericCardCapo", &RarityConstants::genericCardCapo, pictureName);
    c.Field("genericCardWeapon", &RarityConstants::genericCardWeapon, pictureName);
    c.Field("genericCardPerk", &RarityConstants::genericCardPerk, pictureName);
    c.Field("genericCardGear", &RarityConstants::genericCardGear, pictureName);
    c.Field("genericCardGift", &RarityConstants::genericCardGift, pictureName);
    c.Field("skillBackground", &RarityConstants::skillBackground, pictureName);
    c.Field("idleCitySkillBackground", &RarityConstants::idleCitySkillBackground, pictureName);
    c.Field("idleCitySkillBackgroundSmall", &RarityConstants::idleCitySkillBackgroundSmall, pictureName);
}

// The reference points into these settings and lasts only as long as they do.
const std::string& UI_ConstantSettings::RarityConstants::GenericCard(CardRewardType kind) const
{
    switch (kind)
    {
    case CardRewardType::Weapon:
        return genericCardWeapon;
    case CardRewardType::Perk:
        return genericCardPerk;
    case CardRewardType::Gear:
        return genericCardGear;
    case CardRewardType::Gift:
        return genericCardGift;
    // A kind without a case of its own gets the capo's card.
    default:
        return genericCardCapo;
    }
}

DESCRIBE(UI_ConstantSettings::AttributeConstants)
{
    c.Field("icon", &AttributeConstants::icon, pictureName);
    c.Field("diamondIcon", &AttributeConstants::diamondIcon, pictureName);
}

// 0 is "01".
template <class T>
static std::string NumberFrom1(T value)
{
    // Two digits at least: 8 becomes "09" and 9 becomes "10".
    const std::string number = ToText(int(value) + 1);
    return number.size() < 2 ? "0" + number : number;
}

static std::string Fill(std::string address, std::string_view placeholder, const std::string& value)
{
    // Replaces the first occurrence only; an address without the placeholder comes back unchanged.
    size_t at = address.find(placeholder);
    return at == std::string::npos ? address : address.replace(at, placeholder.size(), value);
}

static std::string PickSize(const std::vector<UI_ConstantSettings::CurrencyMinutesBundleSize>& steps, double measure)
{
    // There has to be a step, as at throws on an empty list, and they have to rise, as the last
    // one that fits wins. With steps at 0, 60 and 240, a measure of 100 gives the second. One
    // below all steps still gives the first.
    std::string size = steps.at(0).value;
    for (const auto& step : steps)
        if (step.key <= measure)
            size = step.value;
    return size;
}

std::string UI_ConstantSettings::GetCapoTokenIconAddress(Rarity rarity) const
{
    // The rarity goes in as a number here: a value of 2 ends in "03".
    return capoShardIconAddressPrefix + NumberFrom1(rarity);
}

std::string UI_ConstantSettings::GetCapoTokenBundleIconAddress(int quantity, Rarity rarity) const
{
    std::string sized =
        Fill(capoTokensIconBundleAddressFormat, "[Size]", PickSize(capoTokensFloorBundleSizes, quantity));
    // Unlike the single token's address, this one takes the rarity as text.
    return Fill(sized, "[Rarity]", ToText(rarity));
}

std::string UI_ConstantSettings::GetSoftCurrencyBundleIconAddress(double amount) const
{
    // The same amount counts for less the more the city earns: 6000 are 60 minutes at 100 a minute
    // but 6 at 1000, which may pick a smaller bundle.
    const double minutes = amount / CityIncome::CurrencyPerMinute_NonZero;
    return Fill(softCurrencyIconBundleAddressFormat, "[Size]", PickSize(currencyMinutesFloorBundleSizes, minutes));
}

const UI_ConstantSettings& Constants()
{
    return *SettingsAssets::Get<UI_ConstantSettings>();
}
