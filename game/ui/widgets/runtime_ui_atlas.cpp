/*
 * Lays out cards in a grid on one texture and draws them there once. The constructor picks the
 * size, cuts out a picture for each icon address and then has Draw render the template for each
 * element, at the very area that its picture shows. Both take their areas from Grid, so that they
 * agree. Find afterwards only looks up the pictures.
 */
#include "game/ui/widgets/runtime_ui_atlas.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/draw/world_painter.h"
#include "engine/scene/templates.h"
#include "engine/ui/canvas.h"
#include "game/ui/widgets/ui_icon_element.h"

#include <bit>
#include <chrono>
#include <cmath>

bool RuntimeUIAtlas::Grid::HasRoom(int count, glm::ivec2 texture) const
{
    // The padding before the first card is taken off; each cell brings the one behind it.
    return Columns(texture) * ((texture.y - padding) / (elementSize.y + padding)) >= count;
}

// A square, or its left half where that is enough.
glm::ivec2 RuntimeUIAtlas::Grid::TextureSize(int count) const
{
    // Ten cards of 126 with padding 2 make cells of 128 and a side of about 405, rounded up to 4
    // cells: 512, or 514 with the outer padding, so the square is 1024. Its left half, 512 by
    // 1024, has 3 columns and 7 rows, room for 21, and is taken.
    const glm::vec2 cell(elementSize + padding);
    const float side = std::sqrt(cell.x * cell.y * float(count));
    const glm::vec2 used = glm::ceil(side / cell) * cell;
    const unsigned needed = unsigned(std::max(used.x, used.y)) + padding;
    const int size = int(std::bit_ceil(needed));
    const glm::ivec2 half(size / 2, size);
    return half.x * half.y > int(needed * needed) && HasRoom(count, half) ? half : glm::ivec2(size);
}

Area RuntimeUIAtlas::Grid::ElementArea(int index, glm::ivec2 texture) const
{
    // Rows count from the top but pixels from the bottom; the 1 leads to the card's lower edge. In
    // that texture, index 4 is column 1 of the second row, with its low corner at 2 + 128 and 1024
    // - 2 * 128: (130, 768).
    const glm::ivec2 place(index % Columns(texture), index / Columns(texture) + 1);
    const glm::ivec2 low = glm::ivec2(padding, texture.y) + place * (elementSize + padding) * glm::ivec2(1, -1);
    return {low, low + elementSize};
}

// So few portraits are in memory together.
static constexpr size_t cardsAtATime = 8;

static PictureRef CutOut(const PictureRef& texture, const std::string& name, const Area& area)
{
    // A copy of the texture's picture, narrowed to one card: uv holds shares of the texture, from
    // 0 to 1.
    auto part = std::make_shared<Picture>(*texture);
    part->name = name;
    part->size = area.Size();
    part->uv = glm::vec4(area.low / texture->size, area.high / texture->size);
    return part;
}

RuntimeUIAtlas::RuntimeUIAtlas(const SceneObject& cardTemplate, const std::vector<Element>& elements, int padding)
{
    const Grid grid{cardTemplate.Need<Rect>().Place().size, padding};
    const glm::ivec2 size = grid.TextureSize(int(elements.size()));
    texture = MakeRenderTarget(cardTemplate.name, size);
    // Of elements with the same address, the first keeps the entry.
    for (size_t i = 0; i < elements.size(); ++i)
        cards.emplace(elements[i].iconAddress,
                      CutOut(texture, elements[i].iconAddress, grid.ElementArea(int(i), size)));
    if (!WorldPainter::Current())
        return;
    try
    {
        const auto start = std::chrono::steady_clock::now();
        Draw(cardTemplate, elements, grid);
        const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
        Log::Info(Format("[RuntimeUIAtlas] Successfully built runtime atlas using template {0}, {1} cards in {2} ms",
                         cardTemplate.name, elements.size(), int(took.count())));
    }
    catch (const std::exception& error)
    {
        Log::Error(Format("[RuntimeUIAtlas] Failed to build runtime atlas using template {0}, error: {1}",
                          cardTemplate.name, error.what()));
        cards.clear(); // whoever asks shows the plain icon
    }
}

void RuntimeUIAtlas::Draw(const SceneObject& cardTemplate, const std::vector<Element>& elements, const Grid& grid)
{
    // It stands in no world, so nothing of it runs and no camera sees it.
    const Ref<SceneObject> sheet = New<SceneObject>("RuntimeAtlasCanvas");
    auto& rect = sheet->Add<Rect>();
    // Pivot and anchors in the lower left corner make the pixels of ElementArea usable as offsets
    // of the cards.
    rect.SetPivot({0, 0});
    rect.SetAnchors({0, 0}, {0, 0});
    rect.SetSize(texture->size);
    auto& canvas = sheet->Add<Canvas>();
    canvas.mode = CanvasMode::World;
    for (size_t i = 0; i < elements.size(); ++i)
    {
        SceneObject& card = Instantiate(cardTemplate, sheet.Get());
        card.Need<Rect>().SetPlace({.anchorMax = {0, 0},
                                    .pivot = {0, 0},
                                    .offset = grid.ElementArea(int(i), texture->size).low,
                                    .size = grid.elementSize});
        card.Need<UI_IconElement>().SetIconDirectly(elements[i].iconAddress, elements[i].rarity);
        // Collects until there are eight cards or no more elements: 20 make rounds of 8, 8 and 4.
        if (sheet->Children().size() < cardsAtATime && i + 1 < elements.size())
            continue;
        WorldPainter::Current()->Draw(canvas, texture);
        // The loop runs until no child is left, so each has to go at once.
        while (!sheet->Children().empty())
            sheet->Children().back()->DestroyNow();
    }
}

PictureRef RuntimeUIAtlas::Find(const std::string& iconAddress) const
{
    auto found = cards.find(iconAddress);
    return found == cards.end() ? nullptr : found->second;
}
