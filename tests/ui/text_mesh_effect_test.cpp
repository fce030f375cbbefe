/*
 * Lays out the four characters "ab d" and checks what colour, size and shake effects do to single
 * letters of the mesh. Find reads a letter back from its vertices, so the tests compare what it
 * gave before an effect with what it gives afterwards. Character 2 is the space, so only 0, 1 and
 * 3 are read.
 */
#include "engine/loop/frame_loop.h"
#include "game/ui/texts/text_mesh_effect.h"

#include <gtest/gtest.h>

class TextMeshEffectTest : public testing::Test
{
protected:
    TextMeshEffectTest()
    {
        TextFormat format;
        format.font = Fonts::Load("text");
        format.size = 20;
        text.Set("ab d", format);
        text.Arrange({-50, -20}, {100, 40});
    }

    struct Letter
    {
        float middle;
        float width;
        glm::u8vec4 colour;
    };
    Letter Find(int character)
    {
        // The corners 0 and 2 lie on opposite sides, so they give both middle and width. The
        // colour is that of the first vertex alone.
        const TextCharacter& letter = text.Info().characters[character];
        const TextMesh& mesh = text.Meshes()[letter.mesh];
        const glm::vec3* corners = &mesh.positions[letter.firstVertex];
        return {(corners[0].x + corners[2].x) / 2, corners[2].x - corners[0].x, mesh.colors[letter.firstVertex]};
    }

    FrameLoop loop;
    TextLayout text;
};

TEST_F(TextMeshEffectTest, RecoloursOnlyItsLettersAndLeavesThemAsTransparent)
{
    ColourTextMeshEffect effect;
    effect.colour = {1, 0.5f, -1, 1};
    const TextCharacter& letter = text.Info().characters[1];
    text.Meshes()[letter.mesh].colors[letter.firstVertex].a = 7;
    effect.ApplyEffect(text, 1, 99); // past the end
    EXPECT_EQ(Find(0).colour, glm::u8vec4(255));
    // 0.5 becomes 128, -1 is held at 0, and the alpha of 7 survives the effect's own alpha of 1.
    EXPECT_EQ(Find(1).colour, glm::u8vec4(255, 128, 0, 7));
    EXPECT_EQ(Find(3).colour, glm::u8vec4(255, 128, 0, 255));
}

TEST_F(TextMeshEffectTest, SizesAnewFromWhatWasLaidOut)
{
    TextSizeMeshEffect effect;
    effect.textScale = 2;
    const Letter before = Find(3);
    for (int frame = 0; frame < 2; ++frame)
        effect.ApplyEffect(text, 2, 1000); // past the end
    EXPECT_NEAR(Find(3).width, before.width * 4, 0.01f);
    // Doubling again in the second frame would take the middle to four times its distance.
    EXPECT_NEAR(Find(3).middle, before.middle * 2, 0.01f);
}

TEST_F(TextMeshEffectTest, ShakesEachLetterByItself)
{
    ShakeTextMeshEffect effect;
    const Letter first = Find(0), second = Find(1);
    loop.Run(0.13);
    effect.ApplyEffect(text, 0, 4);
    EXPECT_EQ(Find(0).middle, first.middle); // nothing asks for more than a colour
    effect.shakeFrequency = 9;
    effect.shakeAmplitude = 5;
    effect.ApplyEffect(text, 0, 4);
    const float firstMoved = Find(0).middle - first.middle, secondMoved = Find(1).middle - second.middle;
    EXPECT_NE(firstMoved, 0);
    EXPECT_NE(firstMoved, secondMoved);
    EXPECT_LE(std::abs(firstMoved), 5);
    loop.Run(0.05);
    effect.ApplyEffect(text, 0, 4);
    EXPECT_NE(Find(0).middle - first.middle, firstMoved);
    // The letter moves as a whole and isn't stretched.
    EXPECT_NEAR(Find(0).width, first.width, 0.01f);
}
