/*
 * Checks the distance fields that letters are drawn from, and how pages take in new letters and
 * are used again. The fixture lays a text out and returns a copy of the result, which holds on to
 * its pages. Inside then reads single pixels back through the uvs of a mesh, just as drawing would
 * find them.
 */
#include "engine/text/glyph_page.h"

#include "engine/text/text_layout.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <set>

class GlyphPageTest : public testing::Test
{
protected:
    TextFormat format;

    GlyphPageTest() { format.font = Fonts::Load("text"); }

    // Returned by value, because the layout ends with this call. The wide box keeps any text on
    // one line.
    TextInfo LayOut(const std::string& text)
    {
        TextLayout layout;
        layout.Set(text, format);
        layout.Arrange({0, 0}, {100000, 1000});
        return layout.Info();
    }

    // How far inside of the letter a place of its quad lies, in ems.
    static float Inside(const TextMesh& mesh, glm::vec2 place)
    {
        // Place (0, 0) is the lower left corner of the quad and (1, 1) the upper right one, margin
        // included.
        glm::vec2 uv = mesh.uvs[0] + (mesh.uvs[2] - mesh.uvs[0]) * place;
        glm::ivec2 pixel(uv * float(GlyphPage::size));
        int value = mesh.page->pixels[std::size_t(pixel.y) * GlyphPage::size + pixel.x];
        // Half of the range is the edge: 255 means a full spread inside, 0 a full spread outside.
        return (float(value) / 255 - 0.5f) * 2 * GlyphPage::spread;
    }
};

TEST_F(GlyphPageTest, PixelsTellTheDistanceToTheEdge)
{
    // The dash is a bar: as far inside in its middle as half of its height.
    TextInfo dash = LayOut("—");
    const auto& corners = dash.characters[0].corners;
    // The quad has a margin of one spread on both sides, which is taken off to get the bar itself.
    float barHeight = (corners[1].y - corners[0].y) / dash.fontSize - 2 * GlyphPage::spread;
    EXPECT_NEAR(Inside(dash.meshes[0], {0.5f, 0.5f}), barHeight / 2, 0.02f);
    EXPECT_NEAR(Inside(dash.meshes[0], {0.5f, 0.02f}), -GlyphPage::spread, 0.02f);

    TextInfo ring = LayOut("O");
    EXPECT_LT(Inside(ring.meshes[0], {0.5f, 0.5f}), -0.05f) << "the hole is outside";
    TextInfo stem = LayOut("L");
    // Upside down or mirrored, one of these two places would change sides: the stem is at the
    // left, and the upper right is empty.
    EXPECT_GT(Inside(stem.meshes[0], {0.25f, 0.5f}), 0.02f) << "upright, and not mirrored";
    EXPECT_LT(Inside(stem.meshes[0], {0.75f, 0.75f}), -0.05f);
}

TEST_F(GlyphPageTest, NewLettersMarkWhatChanged)
{
    TextInfo info = LayOut("\u0416");
    GlyphPage& page = *info.meshes[0].page;
    // Forgets the area marked so far, so that only a letter drawn anew could fill it.
    page.changed = {};
    LayOut("\u0416");
    EXPECT_TRUE(page.changed.Empty());

    TextInfo fresh = LayOut("\u0429");
    const GlyphPage::Area& changed = fresh.meshes[0].page->changed;
    EXPECT_LE(changed.left, fresh.meshes[0].uvs[0].x * GlyphPage::size);
    // Pixel rows count downwards, so the lower corner of the quad has the larger row and must not
    // lie below the changed area.
    EXPECT_GE(changed.bottom, fresh.meshes[0].uvs[0].y * GlyphPage::size);
}

TEST_F(GlyphPageTest, PagesThatNobodyShowsAreUsedAgain)
{
    // Towers of marks fill pages quickly: some sixty make one.
    auto tower = [](int number)
    {
        std::string text = "l";
        // Bits of the number choose the marks, repeating every twelve: 5 puts U+0304 at 0, 2, 12,
        // 14 and so on. Each number below 4096 thus gives another tower.
        for (int i = 0; i < 80; ++i)
            text += number >> (i % 12) & 1 ? "\u0304" : "\u0307";
        return text;
    };
    // Held until the end, so its page stays in use while the others come and go.
    TextInfo kept = LayOut(tower(0));
    std::set<const GlyphPage*> pages;
    // Each result is dropped within its round and only the address of its page is kept. Without
    // reuse, 329 towers at sixty a page would need more than five pages.
    for (int i = 1; i < 330; ++i)
        pages.insert(LayOut(tower(i)).meshes[0].page.get());
    EXPECT_LE(pages.size(), 4u);

    TextInfo again = LayOut(tower(0));
    EXPECT_EQ(again.meshes[0].page, kept.meshes[0].page);
    EXPECT_EQ(again.meshes[0].uvs, kept.meshes[0].uvs) << "a letter in use stays where it is";
}
