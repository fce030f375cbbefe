/*
 * Checks how fonts are found by name, shared and replaced, and which characters they cover.
 * ThemeTest points the content folder at a temporary one, writes a theme.json of its own there and
 * has Fonts read it, then brings the game's theme back for the tests that follow. Those use the
 * real fonts, for the forms of Chinese characters by language and for coverage. Upper case by
 * language is tested here as well.
 */
#include "engine/text/font.h"

#include "engine/core/content.h"
#include "engine/core/errors.h"
#include "engine/core/log.h"
#include "engine/text/font_file.h"
#include "engine/text/text_layout.h"
#include "engine/text/upper_case.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

// Gives the message of the error that loading throws, or an empty text if the font loads.
static std::string ErrorOf(const char* font)
{
    try
    {
        Fonts::Load(font);
    }
    catch (const Error& error)
    {
        return error.what();
    }
    return "";
}

// A theme with other fonts than the game's.
class ThemeTest : public testing::Test
{
protected:
    ThemeTest() { Content::SetFolder(testing::TempDir()); }
    ~ThemeTest() override
    {
        // The order matters: only after the folder is reset does LoadTheme read the game's theme
        // again. Otherwise later tests would go on with the fonts of this one.
        std::filesystem::remove(testing::TempDir() + "theme.json");
        Content::ResetFolder();
        Fonts::LoadTheme();
    }
    void Use(const std::string& fonts)
    {
        // The stream is a temporary and closes at the end of this statement, so the file is
        // complete before it is read.
        std::ofstream(testing::TempDir() + "theme.json") << "{ \"fonts\": [" << fonts << "] }";
        Fonts::LoadTheme();
    }
};

TEST_F(ThemeTest, MissingFilesAreNamed)
{
    // Without a file for some scripts the others still show.
    Use(R"({"name": "lost", "files": [{"regular": "Lost.ttf"}]},
           {"name": "half", "files": [{"regular": "NotoSans-Regular.ttf"}, {"regular": "Lost.ttf"}]})");
    EXPECT_EQ(ErrorOf("gothic"), "There is no font 'gothic' in theme.json");
    EXPECT_EQ(ErrorOf("lost"), "Font file 'Lost.ttf' is not installed");
    Log::Capture log;
    // One file that is there is enough to load the font; the missing one is only logged. The font
    // "lost" has no other file and therefore throws.
    EXPECT_TRUE(Fonts::Load("half"));
    EXPECT_TRUE(log.Has(Severity::Error, "Font 'half': Font file 'Lost.ttf' is not installed"));
}

TEST_F(ThemeTest, FontsAreSharedWhileOpenAndFollowTheNewestTheme)
{
    Use(R"({"name": "sign", "files": [{"regular": "NotoSans-Regular.ttf"}], "ascent": 2},
           {"name": "other", "files": [{"regular": "NotoSans-Bold.ttf"}]})");
    // Holding this reference keeps the font open, which is what makes the next calls return the
    // same one.
    auto sign = Fonts::Load("sign");
    EXPECT_EQ(Fonts::Load("sign"), sign);
    EXPECT_EQ(Fonts::Load(""), sign); // the first one
    // A language may follow the colon. With no name before it, the first font of the theme is
    // taken.
    EXPECT_EQ(Fonts::Load(":ja")->name, "sign");
    Use(R"({"name": "sign", "files": [{"regular": "NotoSans-Bold.ttf"}], "ascent": 3})");
    // Whoever still holds the old font keeps its values; only a new Load sees the new theme.
    EXPECT_EQ(sign->ascent, 2);
    EXPECT_EQ(Fonts::Load("sign")->ascent, 3);
}

TEST(Fonts, ChineseCharactersLookAsTheReadersOfALanguageWantThem)
{
    auto look = [](const char* font)
    {
        TextFormat format;
        format.font = Fonts::Load(font);
        TextLayout layout;
        layout.Set("骨", format);
        layout.Arrange({0, 0}, {100, 100});
        // The place on the glyph page stands for the form: other uvs mean that another glyph was
        // drawn.
        return layout.Info().meshes[0].uvs;
    };
    EXPECT_NE(look("text:ja"), look("text:zh-Hans"));
    EXPECT_NE(look("text:zh-Hans"), look("text:zh-Hant"));
    // Without a language the Japanese forms are used.
    EXPECT_EQ(look("text:ja"), look("text"));
}

TEST(Fonts, HeadingsAndTextsShowEveryLanguageOfTheGame)
{
    for (const char* name : {"text", "heading"})
    {
        auto font = Fonts::Load(name);
        // Goes by whole code points, with all four combinations of the two style flags: 1 sets the
        // first, 2 the second, 3 both.
        for (char32_t character : std::u32string_view(U"AßéğŒ¿ñãЖعไあ漢한简體“…1%"))
            for (int style = 0; style < 4; ++style)
            {
                const Font::Face& face = font->FaceFor(character, style & 1, style & 2, nullptr);
                EXPECT_TRUE(face.file->Has(character)) << name << " " << std::uint32_t(character);
            }
    }
}

TEST(UpperCase, FollowsTheLanguage)
{
    // The result can be longer than the source, as ß and the ligature both become two letters.
    EXPECT_EQ(UpperCase("Straße, café, Жук ﬁ", "de"), "STRASSE, CAFÉ, ЖУК FI");
    EXPECT_EQ(UpperCase("dil ısı"), "DIL ISI");
    EXPECT_EQ(UpperCase("dil ısı", "tr"), "DİL ISI");
    EXPECT_EQ(UpperCase("金 ผู้ عربي 😀"), "金 ผู้ عربي 😀");
    EXPECT_EQ(UpperCase(""), "");
}
