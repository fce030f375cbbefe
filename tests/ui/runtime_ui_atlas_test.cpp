/*
 * Checks how small cards are packed into one shared texture: first the arithmetic of the grid by
 * itself, then the service in a running game, where a card's icon must take its picture from that
 * texture.
 */
#include "engine/scene/templates.h"
#include "engine/ui/image.h"
#include "game/family/cards/runtime_ui_atlas_service.h"
#include "game/ui/widgets/ui_runtime_ui_atlas_image.h"
#include "tests/program/game_test.h"

TEST(RuntimeUIAtlasTest, EveryCardHasItsPlace)
{
    struct Case
    {
        glm::ivec2 card;
        int count;
        glm::ivec2 texture;
    };
    // With a margin of 2, a card of 128 takes a step of 130. A texture of 512 by 1024 has room for
    // 3 by 7, so 21 cards fill it exactly and 25 need the next size.
    for (const Case& c : {Case{{100, 100}, 10, {512, 512}},
                          {{100, 50}, 3, {256, 256}},
                          {{126, 126}, 1, {256, 256}},
                          {{128, 128}, 21, {512, 1024}},
                          {{128, 128}, 25, {1024, 1024}},
                          {{128, 140}, 32, {1024, 1024}}})
    {
        const RuntimeUIAtlas::Grid grid{c.card, 2};
        EXPECT_EQ(grid.TextureSize(c.count), c.texture) << c.count;
        for (int i = 0; i < c.count; ++i)
        {
            const Area area = grid.ElementArea(i, c.texture);
            EXPECT_TRUE(area.low.x >= 2 && area.low.y >= 2 && area.high.x <= c.texture.x - 2 &&
                        area.high.y <= c.texture.y - 2)
                << c.count << ": " << i;
        }
    }
    // Two cards fit side by side in 256, so index 3 is the second column of the second row: x = 2
    // + 102 = 104. Rows start at the high end of y: 256 - 2 - 102 - 100 = 52.
    const Area fourth = RuntimeUIAtlas::Grid{{100, 100}, 2}.ElementArea(3, {256, 256});
    EXPECT_EQ(fourth.low, glm::vec2(104, 52));
    EXPECT_EQ(fourth.high, glm::vec2(204, 152));
}

using AtlasServiceTest = GameTest;

// Also without a window.
TEST_F(AtlasServiceTest, WhatCanBeCollectedHasASmallCard)
{
    RunUntil([&] { return IsInCity(); });
    SceneObject& object = Instantiate("effects/flying_icon");
    auto shown = [&](const char* icon)
    {
        object.Need<UI_RuntimeUIAtlasImage>().Init(icon);
        const Image& image = object.Need<Image>();
        EXPECT_EQ(image.PictureName(), icon);
        return image.GeneratedPicture();
    };
    const PictureRef first = shown("S_Icn_Capo_Common_001");
    const PictureRef last = shown("S_Icn_Capo_Legendary_008");
    // Both are dereferenced below, so a missing picture has to end the test here.
    ASSERT_TRUE(first && last);
    EXPECT_EQ(first->sheet, last->sheet);
    EXPECT_NE(first->uv, last->uv);
    EXPECT_EQ(first->size, glm::vec2(128, 140));
    for (const char* icon : {"S_Icn_Capo_Boss_002", "S_Icn_Currency_Soft"})
        EXPECT_FALSE(shown(icon)) << "it has its own picture";
}
