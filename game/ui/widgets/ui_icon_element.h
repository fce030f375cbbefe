#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"
#include "engine/loop/task.h"
#include "engine/scene/component.h"
#include "engine/ui/image.h"
#include "game/records/item_kinds.h"

#include <optional>

class UI_RuntimeUIAtlasImage;

ENUM(IconDisplayType, Default = 1, Card = 2, Rounded = 4, IdleCitySkill = 8, IdleCitySkillSmall = 16);
FLAGS(IconDisplayType);

// An icon with the frame, background and colour of its rarity: of an item, a capo, a currency, a case or a skill.
// Sprites and addresses are names of pictures.
class UI_IconElement : public Component
{
public:
    static void Describe(Class<UI_IconElement>& c);

    // Done when the icon is seen. When another one is asked for in the meantime, that is shown. Without an address
    // there is none; without a rarity all looks as designed.
    virtual Task<> LoadIcon(std::string address, std::optional<Rarity> rarity = {},
                            IconDisplayType type = IconDisplayType::Default);
    void SetIconDirectly(const std::string& sprite, std::optional<Rarity> rarity = {},
                         IconDisplayType type = IconDisplayType::Default);
    void UnloadIcon(); // here and on the child elements

    void SetCustomBorderIcon(const std::string& sprite);
    void SetCustomBackgroundIcon(const std::string& sprite);
    void SetIconColor(glm::vec4 color);
    void SetDisplayType(IconDisplayType type) { displayType = type; }
    virtual void SetGreyscale(bool active);

protected:
    void SetRaritySprites(std::optional<Rarity> rarity, IconDisplayType type = IconDisplayType::Default);

    Ref<Image> iconImage;
    bool IsWorldSpace = false;
    IconDisplayType displayType = IconDisplayType::Default; // Card shows it as a card, whatever is asked for

private:
    void ShowIcon(const std::string& sprite);

    Ref<Image> rarityBackgroundImage;
    Ref<Image> rarityBorderImage;
    Ref<Image> rarityPipImage;
    Ref<Image> rarityBackgroundMask;
    Ref<Image> rarityBackgroundMaskFill;
    Ref<Image> rarityCardBackground;
    Ref<Image> rarityCardBorder;
    Ref<Image> raritySkillBackground;
    std::vector<Ref<Image>> rarityColourObjects;
    bool disableRarityBgOnEmpty = false;            // without a rarity there is no background, pip and mask
    std::vector<Ref<UI_IconElement>> childElements; // they show the same icon
    std::vector<Ref<UI_RuntimeUIAtlasImage>> runtimeImages;

    std::string currentIconAddress;
    int requests = 0; // of icons, up to now
    std::vector<std::string> initialSprites;
};
