#pragma once

#include "engine/scene/gradient.h"
#include "game/framework/helpers/generic_mapping.h"
#include "game/records/card_events.h"
#include "game/records/loc_id.h"

#include <array>
#include <glm/vec4.hpp>

// What all screens have in common: the look of rarities and unit classes, and how icons are sized. Sprites and
// icon addresses are names of pictures.
class UI_ConstantSettings : public Object
{
public:
    static void Describe(Class<UI_ConstantSettings>& c);

    struct RarityConstants
    {
        static void Describe(Class<RarityConstants>& c);
        const std::string& GenericCard(CardRewardType kind) const; // whose face is unknown

        LocID locId;
        std::string backgroundSprite;
        std::string backgroundSprite_Rounded;
        std::string borderSprite;
        std::string borderSprite_Rounded;
        std::string borderSpriteWorldSpace;
        std::string loadoutPipSprite;
        glm::vec4 pipColor{1};
        glm::vec4 selectionBorderColor{1};
        std::string capoDividerSprite;
        glm::vec4 dividerGlowColor{1};
        std::string backgroundMaskSprite;
        std::string cardBackgroundSprite;
        std::string cardBorderSprite;
        std::string genericEmptyCapo;
        std::string genericCardCapo;
        std::string genericCardWeapon;
        std::string genericCardPerk;
        std::string genericCardGear;
        std::string genericCardGift;
        std::string skillBackground;
        std::string idleCitySkillBackground;
        std::string idleCitySkillBackgroundSmall;
    };

    struct AttributeConstants
    {
        static void Describe(Class<AttributeConstants>& c);

        std::string icon;
        std::string diamondIcon;
    };

    using CurrencyMinutesBundleSize = GenericMapping<int, std::string>; // from this measure on, an icon of this size

    // Filled by item cards: [0] is the number of the rarity, from 1, and [1] its name.
    static constexpr const char* RandomTokenIconAddress = "S_Icn_Token_0[0]";
    static constexpr const char* RandomCapoIconAddress = "S_Icn_Card_Capo_0[0]_[1]";
    static constexpr const char* randomWeaponIconAddress = "S_Icn_Card_Weapon_0[0]_[1]";
    static constexpr const char* randomPerkIconAddress = "S_Icn_Card_Perk_0[0]_[1]";

    std::string GetCapoTokenIconAddress(Rarity rarity) const;
    std::string GetCapoTokenBundleIconAddress(int quantity, Rarity rarity) const;
    std::string GetSoftCurrencyBundleIconAddress(double amount) const; // the more minutes of income, the larger

    std::array<RarityConstants, 4> rarities;      // by Rarity
    std::array<AttributeConstants, 3> attributes; // by Capo::Stats
    std::string capoShardIconAddressPrefix;
    std::array<std::string, 5> loyaltyIcons; // by Capo::LoyaltyStatus
    std::string softCurrencyIconBundleAddressFormat;
    std::vector<CurrencyMinutesBundleSize> currencyMinutesFloorBundleSizes;
    std::string capoTokensIconBundleAddressFormat;
    std::vector<CurrencyMinutesBundleSize> capoTokensFloorBundleSizes;
    glm::vec4 cantAffordColour{1};
    Gradient healthGradient; // of bars, by how much is left
    float greyscale = 1;     // how much colour is taken out of what is greyed out
};

// The ones that the game uses.
const UI_ConstantSettings& Constants();
