/*
 * Puts a picture on an icon and dresses the images around it by rarity. LoadIcon fetches the
 * picture by address, while SetIconDirectly takes one that is already at hand; both set the rarity
 * look first, clear the old icon through UnloadIcon and end in ShowIcon. UnloadIcon raises the
 * request counter, by which a load that comes back late sees that it has been overtaken. Child
 * elements get the picture that their parent has loaded.
 */
#include "game/ui/widgets/ui_icon_element.h"

#include "engine/core/value_types.h"
#include "game/framework/helpers/scene_utils.h"
#include "game/ui/widgets/ui_constant_settings.h"
#include "game/ui/widgets/ui_runtime_ui_atlas_image.h"

DESCRIBE(UI_IconElement)
{
    c.Extends<Component>();
    FIELDS(iconImage, IsWorldSpace, displayType, rarityBackgroundImage, rarityBorderImage, rarityPipImage,
           rarityBackgroundMask, rarityBackgroundMaskFill, rarityCardBackground, rarityCardBorder,
           raritySkillBackground, rarityColourObjects, disableRarityBgOnEmpty, childElements, runtimeImages);
}

static void SetSprite(const Ref<Image>& image, const std::string& sprite)
{
    if (image)
        image->SetPicture(sprite);
}

void UI_IconElement::ShowIcon(const std::string& sprite)
{
    SetSprite(iconImage, sprite);
    if (iconImage)
        iconImage->SetEnabled(!sprite.empty());
}

Task<> UI_IconElement::LoadIcon(std::string address, std::optional<Rarity> rarity, IconDisplayType type)
{
    for (const auto& image : runtimeImages)
        if (image)
            image->Init(address);
    SetRaritySprites(rarity, type);
    // With "A" on show, asking for "A" again stops here, after the rarity look has been set. While
    // "A" is still loading currentIconAddress is empty, so a second ask starts a new load and the
    // first one is dropped.
    if (!iconImage || (!address.empty() && address == currentIconAddress))
        co_return;

    UnloadIcon();
    if (address.empty())
        co_return;
    // Read after UnloadIcon has raised it, so the number belongs to this request. If "A" is
    // request 1 and "B" follows as 2, "A" comes back to find 1 != 2 and leaves the icon alone.
    const int request = requests;
    Task<std::string> loading = AssetLoadingUtilities::LoadSpriteAsync(address);
    std::string sprite = co_await loading;
    if (request != requests || IsDestroyed())
        co_return;
    currentIconAddress = address;
    ShowIcon(sprite);
    for (const auto& child : childElements)
        if (child)
            child->SetIconDirectly(sprite, rarity, type);
}

void UI_IconElement::SetIconDirectly(const std::string& sprite, std::optional<Rarity> rarity, IconDisplayType type)
{
    SetRaritySprites(rarity, type);
    UnloadIcon();
    ShowIcon(sprite);
}

void UI_IconElement::UnloadIcon()
{
    // This also cancels a load that is under way, so its picture can't appear after the icon was
    // taken away.
    ++requests;
    currentIconAddress.clear();
    ShowIcon("");
    for (const auto& child : childElements)
        if (child)
            child->UnloadIcon();
}

void UI_IconElement::SetRaritySprites(std::optional<Rarity> rarity, IconDisplayType type)
{
    // The order matters: initialSprites is filled and put back by the same index.
    const Ref<Image> designed[] = {rarityBackgroundImage, rarityPipImage, rarityBackgroundMask,
                                   rarityBackgroundMaskFill, rarityBorderImage};
    // Taken once, before a rarity changes any of them; what the images show at the first call
    // counts as the design.
    if (initialSprites.empty())
        for (const Ref<Image>& image : designed)
            initialSprites.push_back(image ? image->PictureName() : "");
    // The border is left out and stays visible even where the others are hidden for want of a
    // rarity.
    for (const Ref<Image>& image : designed)
        if (image && image != rarityBorderImage)
            image->GetObject().SetActive(rarity || !disableRarityBgOnEmpty);
    if (!rarity)
    {
        for (size_t i = 0; i < initialSprites.size(); ++i)
            SetSprite(designed[i], initialSprites[i]);
        return;
    }

    // A rarity outside the four entries throws here instead of reading past the array.
    const UI_ConstantSettings::RarityConstants& look = Constants().rarities.at(size_t(*rarity));
    const bool isCard = displayType == IconDisplayType::Card;
    const bool isRounded = (type & IconDisplayType::Rounded) == IconDisplayType::Rounded;
    // Card comes from the element's own displayType, Rounded from the caller's flags. Default with
    // Rounded is 1 | 4 = 5, and 5 & 4 = 4, so it counts as rounded; Card wins over both.
    SetSprite(rarityBackgroundImage, isCard      ? look.cardBackgroundSprite
                                     : isRounded ? look.backgroundSprite_Rounded
                                                 : look.backgroundSprite);
    SetSprite(rarityBorderImage, IsWorldSpace ? look.borderSpriteWorldSpace
                                 : isCard     ? look.cardBorderSprite
                                 : isRounded  ? look.borderSprite_Rounded
                                              : look.borderSprite);
    SetSprite(rarityPipImage, look.loadoutPipSprite);
    SetSprite(rarityBackgroundMask, look.backgroundMaskSprite);
    SetSprite(rarityBackgroundMaskFill, look.backgroundMaskSprite);
    SetSprite(rarityCardBackground, look.cardBackgroundSprite);
    SetSprite(rarityCardBorder, look.cardBorderSprite);
    // Compared as a whole, not by flag: IdleCitySkill with Rounded is 12, not 8, and gets the
    // ordinary skill background.
    SetSprite(raritySkillBackground, type == IconDisplayType::IdleCitySkill        ? look.idleCitySkillBackground
                                     : type == IconDisplayType::IdleCitySkillSmall ? look.idleCitySkillBackgroundSmall
                                                                                   : look.skillBackground);
    for (const Ref<Image>& image : rarityColourObjects)
        if (image)
            image->color = look.pipColor;
}

void UI_IconElement::SetCustomBorderIcon(const std::string& sprite)
{
    SetSprite(rarityBorderImage, sprite);
}

void UI_IconElement::SetCustomBackgroundIcon(const std::string& sprite)
{
    SetSprite(rarityBackgroundImage, sprite);
}

void UI_IconElement::SetIconColor(glm::vec4 color)
{
    iconImage->color = color;
}

void UI_IconElement::SetGreyscale(bool active)
{
    const float grey = active ? Constants().greyscale : 0;
    for (const Ref<Image>& image : {iconImage, rarityBorderImage, rarityBackgroundImage, raritySkillBackground})
        if (image)
            image->grey = grey;
    for (const auto& image : runtimeImages)
        if (image && !image->IgnoreOwned)
            image->SetGreyscale(grey);
}
