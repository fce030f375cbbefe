#pragma once

#include "engine/scene/scene_object.h"
#include "engine/ui/paint.h"
#include "engine/ui/picture.h"
#include "game/records/item_kinds.h"

#include <unordered_map>

// One picture with a small card for each of many icons. A list of a hundred cards is drawn from few of these, and needs
// no widgets for them.
class RuntimeUIAtlas
{
public:
    struct Element
    {
        std::string iconAddress;
        Rarity rarity = Rarity::Common;
    };

    // The template is the card: a UI_IconElement in a rectangle of the size that it takes. In a game without a window
    // nothing is drawn, but all cards have their places.
    RuntimeUIAtlas(const SceneObject& cardTemplate, const std::vector<Element>& elements, int padding = 2);

    // The card alone; none when the icon isn't among them.
    PictureRef Find(const std::string& iconAddress) const;
    const PictureRef& Texture() const { return texture; }

    // Cards stand in rows, the first at the upper left, with the padding around each.
    struct Grid
    {
        glm::ivec2 elementSize;
        int padding;

        glm::ivec2 TextureSize(int count) const;               // powers of two
        Area ElementArea(int index, glm::ivec2 texture) const; // in pixels from the lower left corner

    private:
        int Columns(glm::ivec2 texture) const { return (texture.x - padding) / (elementSize.x + padding); }
        bool HasRoom(int count, glm::ivec2 texture) const;
    };

private:
    void Draw(const SceneObject& cardTemplate, const std::vector<Element>& elements, const Grid& grid);

    PictureRef texture;
    std::unordered_map<std::string, PictureRef> cards;
};
