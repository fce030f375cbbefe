/*
 * Checks the way from a marked-up text to placed letters: tags, joining, line breaks, overflow,
 * shrinking, directions, spacing, caret and meshes. Set takes the text with its format, Arrange
 * places it in a box, and Info then tells lines, characters and meshes. The fixture's LayOut does
 * all three on one shared layout, while Lines, Characters and Visible turn the result into strings
 * that are easy to compare. Characters are UTF-16 units of the text without its tags, and y grows
 * upwards.
 */
#include "engine/text/text_layout.h"

#include "engine/core/errors.h"
#include "engine/core/text.h"
#include "engine/text/glyph_atlas.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>

class TextLayoutTest : public testing::Test
{
protected:
    TextFormat format;
    TextLayout layout;

    TextLayoutTest()
    {
        format.font = Fonts::Load("text");
        format.size = 20;
    }

    // The reference points into the shared layout, so the next call changes what it shows. Tests
    // that compare two texts copy what they need first.
    const TextInfo& LayOut(std::string_view text, glm::vec2 box = {10000, 1000})
    {
        layout.Set(text, format);
        layout.Arrange({0, 0}, box);
        return layout.Info();
    }

    std::vector<std::string> Lines(std::string_view text, float width)
    {
        const TextInfo& info = LayOut(text, {width, 1000});
        std::vector<std::string> lines;
        for (const TextLine& line : info.lines)
        {
            std::u16string characters;
            // The units are joined before they are converted, since half of a surrogate pair is no
            // character by itself. Spaces and line ends stay in the line they close.
            for (int i = 0; i < line.characterCount; ++i)
                characters += info.characters[line.firstCharacter + i].code;
            lines.push_back(ToUtf8(characters));
        }
        return lines;
    }

    static std::string Characters(const TextInfo& info)
    {
        std::u16string characters;
        for (const TextCharacter& character : info.characters)
            characters += character.code;
        return ToUtf8(characters);
    }

    // One letter a character: 'x' is visible, '.' is not.
    static std::string Visible(const TextInfo& info)
    {
        std::string visible;
        for (const TextCharacter& character : info.characters)
            visible += character.visible ? 'x' : '.';
        return visible;
    }

    // Corners go round from the lower left: upper left, upper right, lower right.
    static float Left(const TextCharacter& character) { return character.corners[0].x; }
};

TEST_F(TextLayoutTest, TagsStyleTheTextAndWhatIsNoTagStays)
{
    struct Case
    {
        const char* source;
        const char* characters;
    };
    // Closing tags may come in any order, and one without its opening tag vanishes. Unknown tags,
    // colours by name or with five digits, and sizes that are empty or negative stay as text.
    for (const Case& c : std::initializer_list<Case>{
             {"a<b>b<i>c</b></i>d", "abcd"},
             {"<COLOR=#FF8000FF>Gold</COLOR>", "Gold"},
             {"<color=#FF8000>a</color></color></b>b", "ab"},
             {"<size=40>a</size><size=50%>b", "ab"},
             {"1 < 2 <> <x> <b", "1 < 2 <> <x> <b"},
             {"<color=red>a<color=#12345>b<size=>c<size=-3>", "<color=red>a<color=#12345>b<size=>c<size=-3>"},
             {"<color=#00000000000000000000000000000000000000>", "<color=#00000000000000000000000000000000000000>"}})
        EXPECT_EQ(Characters(LayOut(c.source)), c.characters) << c.source;

    format.color = {10, 20, 30, 128};
    const TextInfo& info = LayOut("a<color=#FF8000FF>b<size=40>c</color>d");
    EXPECT_EQ(info.characters[0].color, glm::u8vec4(10, 20, 30, 128));
    // The alpha of the format still counts: FF from the tag leaves its 128.
    EXPECT_EQ(info.characters[1].color, glm::u8vec4(255, 128, 0, 128));
    // Closing the colour brings back the one of the format, though the size inside of it is still
    // open.
    EXPECT_EQ(info.characters[3].color, glm::u8vec4(10, 20, 30, 128));
    // Counts in the source with its tags: 1 + 17 + 1 + 9 + 1 + 8 bytes stand before the d.
    EXPECT_EQ(info.characters[3].byte, 37);

    format.markup = false;
    EXPECT_EQ(Characters(LayOut("<b>a</b>")), "<b>a</b>");
}

TEST_F(TextLayoutTest, ArabicLettersStayJoinedAcrossTags)
{
    // Copies, because the next layout overwrites the characters.
    std::vector<TextCharacter> plain = LayOut("بيت").characters;
    std::vector<TextCharacter> colored = LayOut("ب<color=#FF0000FF>ي</color>ت").characters;
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(plain[i].corners, colored[i].corners);

    // The first letter keeps the form it has before another one, which is narrower than the letter by itself.
    auto width = [](const TextCharacter& character) { return std::abs(character.end - character.start); };
    // Widths are taken without their sign, as Arabic letters end to the left of where they start.
    EXPECT_FLOAT_EQ(width(LayOut("ب<b>يت</b>").characters[0]), width(plain[0]));
    EXPECT_GT(width(LayOut("ب").characters[0]), width(plain[0]) * 1.5f);
}

TEST_F(TextLayoutTest, MarksAreDrawnWithTheirLetter)
{
    // The first unit of a group carries the whole drawing and the rest are invisible, as spaces
    // are.
    EXPECT_EQ(Visible(LayOut("ที่ดิน")), "x..x.x");
    EXPECT_EQ(Visible(LayOut("น้ำ")), "x..");
    EXPECT_EQ(Visible(LayOut("لا")), "x.") << "one letter made of two";
    // The second mark belongs to the e even across a tag, while f and i remain two letters.
    EXPECT_EQ(Visible(LayOut("e\u0301<b>\u0302</b> fi")), "x...xx");
    EXPECT_EQ(Visible(LayOut("𠮷a")), "x.x") << "two UTF-16 units";

    // Both marks stand above the letter.
    float plain = LayOut("ท").characters[0].corners[1].y;
    // The corners enclose the marks too, so the top rises by more than 8 at size 20.
    EXPECT_GT(LayOut("ที่").characters[0].corners[1].y, plain + format.size * 0.4f);
}

TEST_F(TextLayoutTest, LinesBreakWhereReadersExpectIt)
{
    using Texts = std::vector<std::string>;
    EXPECT_EQ(Lines("The whole street pays its debts", 110), (Texts{"The whole ", "street pays ", "its debts"}));
    // A line end at the very end opens one more, empty line.
    EXPECT_EQ(Lines("one\n\ntwo\n", 1000), (Texts{"one\n", "\n", "two\n", ""}));
    EXPECT_EQ(Lines("Donaudampfschifffahrt", 100), (Texts{"Donauda", "mpfschifff", "ahrt"})) << "longer than a line";
    // The condition lays the text out again before each round, so Info always belongs to the width
    // being tested.
    for (float width = 40; width < 120; width += 3)
        for (std::size_t i = 0; i < Lines("i WWWWWWWWW", width).size(); ++i)
            EXPECT_LE(layout.Info().lines[i].width, width) << "a long word behind a short one";
    EXPECT_EQ(Lines("가게를 받습니다", 100), (Texts{"가게를 ", "받습니다"})) << "Korean words stay whole";

    // Whatever the width: no Thai word is cut, and no Japanese line starts with what belongs to the one before.
    Texts words{"เจ้า", "เจ้าพ่อ", "พ่อ", "ต้องการ", "ที่ดิน", "ทั้งหมด", "ใน", "เมือง", "นี้"};
    for (float width = 90; width < 300; width += 15)
    {
        for (std::string line : Lines("เจ้าพ่อต้องการที่ดินทั้งหมดในเมืองนี้", width))
        {
            // A cut word would leave a piece at the end of one line and at the start of the next,
            // so looking at both ends is enough. The list has the compound word and its two parts,
            // as a break between them is fine.
            EXPECT_TRUE(std::ranges::any_of(words, [&](auto& word) { return line.starts_with(word); })) << line;
            EXPECT_TRUE(std::ranges::any_of(words, [&](auto& word) { return line.ends_with(word); })) << line;
        }
        for (std::string line :
             Lines("「カーチャン、ちょっと！」と言った。ファミリーのボスは、もう行ってしまった。", width))
            for (const char* forbidden : {"、", "。", "」", "！", "ー", "ァ", "ッ", "っ", "ょ"})
                EXPECT_FALSE(line.starts_with(forbidden)) << line;
    }
}

TEST_F(TextLayoutTest, ATextFitsIntoTheSizeItAskedFor)
{
    for (std::string text :
         {"Vera Lanza, epic negotiator", "العربية: اشترِ المتجر", "レベルアップ！ 12", "a\nlonger\nb"})
        for (float wanted : {60.0f, 130.0f, 10000.0f})
        {
            layout.Set(text, format);
            glm::vec2 size = layout.PreferredSize(wanted);
            // The box is exactly as large as asked for and lies at an uneven place, so a rounding
            // error would already push something out.
            layout.Arrange({31.7f, -412.3f}, size);
            // -1 means that nothing overflows.
            EXPECT_EQ(layout.Info().firstOverflowing, -1) << text << wanted;
            // Asking again with the width just given must not shrink or grow the text.
            EXPECT_EQ(layout.PreferredSize(size.x), size);
        }
    layout.Set("", format);
    EXPECT_EQ(layout.PreferredSize(), glm::vec2(0));
}

TEST_F(TextLayoutTest, OverlongTextEndsInDotsWhereReadingEnds)
{
    format.overflow = TextOverflow::Ellipsis;
    const TextInfo& wrapped = LayOut("The whole street pays its debts", {110, 56});
    // The box has room for two lines, and character 22 is the i of "its", where the third would
    // start.
    EXPECT_EQ(wrapped.firstOverflowing, 22);
    // The dots take the place of the s in "pays", character 20, to stay within the width.
    EXPECT_EQ(Visible(wrapped), "xxx.xxxxx.xxxxxx.xxxx..........") << "the last x is the dots";
    EXPECT_LE(wrapped.lines[1].width, 110);

    format.wrap = false;
    for (const char* text : {"العربية اشتر المتجر الآن", "The whole street\nand more than that"})
    {
        const TextInfo& info = LayOut(text, {100, 60});
        EXPECT_GT(info.firstOverflowing, 0);
        for (const TextLine& line : info.lines)
        {
            int last = line.firstCharacter + line.characterCount - 1;
            // Looks for the dots, which are the last visible character of a line that was cut.
            while (!info.characters[last].visible)
                --last;
            bool isArabic = info.characters[0].code > 0x600;
            // The dots have to lie left of all other visible letters in Arabic and right of them
            // in English. A line of the second text is checked by itself, as each line can be too
            // long.
            for (int i = line.firstCharacter; i < last; ++i)
                EXPECT_TRUE(!info.characters[i].visible ||
                            isArabic == (Left(info.characters[last]) < Left(info.characters[i])))
                    << text << i;
            EXPECT_LE(line.width, 100);
        }
    }
    EXPECT_EQ(Visible(LayOut("Short", {100, 5})), "xxxxx") << "a low box still shows its first line";
    EXPECT_EQ(Visible(LayOut("Short", {1, 30})), "x....") << "nothing but dots";

    format.overflow = TextOverflow::Truncate;
    // Cuts in the same way but puts no dots: the four letters are those of the text.
    EXPECT_EQ(Visible(LayOut("Short street", {45, 30})), "xxxx........");
}

TEST_F(TextLayoutTest, ShrinksBetweenTwoSizesWithoutCuttingWords)
{
    // A smallest size lets the layout choose any size from 10 up to the 20 of the format.
    format.smallestSize = 10;
    EXPECT_EQ(LayOut("Negotiator", {200, 100}).fontSize, 20);
    const TextInfo& info = LayOut("Negotiator", {80, 100});
    EXPECT_EQ(info.lines.size(), 1u);
    EXPECT_LT(info.fontSize, 17);
    // Filling at least 77 of the 80 shows that the largest fitting size was found.
    EXPECT_GT(info.lines[0].width, 77) << "not smaller than it must be";
    // Shrinking ends at the smallest size, even if the word still doesn't fit.
    EXPECT_EQ(LayOut("Negotiator", {5, 5}).fontSize, 10);
}

TEST_F(TextLayoutTest, DirectionsMixAsReadersExpect)
{
    // Numbers and names run from left to right inside of Arabic.
    const TextInfo& info = LayOut("ذهب 12 ab");
    // Characters 0 to 2 are the Arabic word, 4 and 5 the number, 7 and 8 the name. Seen from the
    // left the line reads ab, 12, then the word, with digits and Latin letters in their usual
    // order.
    EXPECT_GT(Left(info.characters[0]), Left(info.characters[2]));
    EXPECT_GT(Left(info.characters[2]), Left(info.characters[4]));
    EXPECT_LT(Left(info.characters[4]), Left(info.characters[5]));
    EXPECT_GT(Left(info.characters[4]), Left(info.characters[8]));
    EXPECT_LT(Left(info.characters[7]), Left(info.characters[8]));

    // Without a given direction the text decides: Latin starts at the left edge, Arabic at the
    // right.
    EXPECT_FLOAT_EQ(LayOut("ab", {300, 100}).lines[0].left, 0);
    const TextLine& arabic = LayOut("ذهب  ", {300, 100}).lines[0];
    EXPECT_FLOAT_EQ(arabic.left + arabic.width, 300) << "spaces at the end don't push the text from the edge";

    format.direction = TextDirection::RightToLeft;
    const TextInfo& forced = LayOut("ab!", {300, 100});
    // The exclamation mark has no direction of its own and follows that of the text, to the left
    // end.
    EXPECT_LT(Left(forced.characters[2]), Left(forced.characters[0]));

    for (const char* pair : {"المستوى 2 / 10", "المستوى 2 → 10"})
    {
        const TextInfo& level = LayOut(pair, {300, 100});
        // Characters 8 and 12 are the 2 and the 1 of 10. By the plain Unicode rules numbers parted
        // by spaces would run from right to left here and show 10 / 2; the pair has to keep its
        // order.
        EXPECT_LT(Left(level.characters[8]), Left(level.characters[12])) << pair;
    }
}

TEST_F(TextLayoutTest, SpacingsWidenWhatTheyName)
{
    glm::vec2 plain = LayOut("ab cd\nef").lines[0].width * glm::vec2(1, 0);
    auto width = [&](const char* text) { return LayOut(text).lines[0].width; };
    float arabic = width("بيت");
    float pitch = LayOut("a\nb").lines[0].baseline - layout.Info().lines[1].baseline;

    format.characterSpacing = 10;
    // A spacing counts in hundredths of the font size: 10 at size 20 is 2 for each of the five
    // characters.
    EXPECT_NEAR(width("ab cd\nef"), plain.x + 5 * 2, 0.01f);
    EXPECT_FLOAT_EQ(width("بيت"), arabic) << "joined letters stay joined";
    // Back to zero, so that the next width shows the word spacing alone, once for the one space.
    format.characterSpacing = 0;
    format.wordSpacing = 10;
    EXPECT_NEAR(width("ab cd\nef"), plain.x + 2, 0.01f);

    format.lineSpacing = 10;
    format.paragraphSpacing = 20;
    // After a line end both count: 2 for the line and 4 for the paragraph.
    EXPECT_NEAR(LayOut("a\nb").lines[0].baseline - layout.Info().lines[1].baseline, pitch + 6, 0.01f);
    // The spacing stands between the lines only, so two lines have it once.
    EXPECT_NEAR(layout.PreferredSize().y, 2 * pitch + 6, 0.01f);
}

TEST_F(TextLayoutTest, EffectsOwnTheMeshesUntilTheyAreReset)
{
    format.color = {1, 2, 3, 4};
    // Set and Arrange tell whether anything changed, and the same call again returns false.
    EXPECT_TRUE(layout.Set("a b", format));
    EXPECT_TRUE(layout.Arrange({5, 5}, {100, 100}));
    EXPECT_FALSE(layout.Set("a b", format));
    EXPECT_FALSE(layout.Arrange({5, 5}, {100, 100}));

    const TextCharacter& b = layout.Info().characters[2];
    // The mesh and the first vertex of a character lead to its four vertices, in the order of its
    // corners.
    TextMesh& mesh = layout.Meshes()[b.mesh];
    EXPECT_LT(b.corners[0].x, b.corners[2].x);
    EXPECT_LT(b.corners[0].y, b.corners[1].y);
    EXPECT_EQ(mesh.positions[b.firstVertex + 1], b.corners[1]);
    EXPECT_LT(mesh.uvs[b.firstVertex + 1].y, mesh.uvs[b.firstVertex].y) << "a page starts with its upper row";

    // Writes to the meshes as an effect does; ResetMeshes has to bring back places and colours
    // from the layout.
    mesh.positions[b.firstVertex] = {};
    mesh.colors[b.firstVertex].a = 200;
    layout.ResetMeshes();
    EXPECT_EQ(mesh.positions[b.firstVertex], b.corners[0]);
    EXPECT_EQ(mesh.colors[b.firstVertex], format.color);

    format.color = {9, 9, 9, 9};
    // A new colour alone reaches the meshes at once, without Arrange, and the reference from
    // before still shows it.
    EXPECT_TRUE(layout.Set("a b", format));
    EXPECT_EQ(mesh.colors[b.firstVertex], format.color);

    // A colour may change before the new text has its places.
    layout.Set("a", format);
    format.color = {7, 7, 7, 7};
    layout.Set("a", format);
    // True although the box is the same: the second Set, which changes only the colour, must not
    // hide that the new text is still to be placed.
    EXPECT_TRUE(layout.Arrange({5, 5}, {100, 100}));
    EXPECT_EQ(layout.Meshes()[0].colors[0], format.color);
}

TEST_F(TextLayoutTest, CaretFollowsReading)
{
    LayOut("ab\n");
    EXPECT_FLOAT_EQ(layout.Caret(0).x, 0);
    EXPECT_GT(layout.Caret(1).x, 0);
    // Place 3 is behind the line end, so the caret stands at the start of the next line, which is
    // lower.
    EXPECT_FLOAT_EQ(layout.Caret(3).x, 0);
    EXPECT_LT(layout.Caret(3).y, layout.Caret(0).y);
    LayOut("بي");
    // In Arabic the caret starts at the right and moves left.
    EXPECT_GT(layout.Caret(0).x, layout.Caret(2).x);
    LayOut("");
    EXPECT_FLOAT_EQ(layout.Caret(0).x, 0);
}

TEST_F(TextLayoutTest, BrokenAndExtremeTextsDoNoHarm)
{
    std::string marks = "a";
    for (int i = 0; i < 500; ++i)
        marks += "\u0302";
    // Broken UTF-8, an encoded surrogate, a zero byte, open direction marks, marks without a
    // letter and very long runs. The literals are split before a b because it is a hex digit and
    // would belong to the escape. The explicit length of 7 keeps what follows the zero byte.
    const std::string texts[] = {"",
                                 "\n",
                                 "\xC3",
                                 "a\xFF\xFE\xE6\x97"
                                 "b\xED\xA0\x80",
                                 std::string("a\0b\t\r\n\x1B", 7),
                                 "\u202E\u2066abc\u200D\uFEFF",
                                 "\u0302\u0E31<b>\u064B",
                                 marks,
                                 std::string(5000, 'W')};
    // Tries 243 combinations, with shrinking switched on wherever the size is above zero.
    for (TextOverflow overflow : {TextOverflow::Overflow, TextOverflow::Ellipsis, TextOverflow::Truncate})
        for (float size : {0.0f, 20.0f, 1e6f})
            for (glm::vec2 box : {glm::vec2(0, 0), glm::vec2(-5, -5), glm::vec2(300, 50)})
                for (const std::string& text : texts)
                {
                    format.overflow = overflow;
                    format.size = size;
                    format.smallestSize = size / 2;
                    const TextInfo& info = LayOut(text, box);
                    // Even an empty text has one line.
                    ASSERT_GE(info.lines.size(), 1u);
                    for (const TextMesh& mesh : info.meshes)
                        for (glm::vec3 position : mesh.positions)
                            ASSERT_TRUE(std::isfinite(position.x) && std::isfinite(position.y));
                }
    format.size = 20;
    // FF gives one replacement character, and so do the two bytes of the unfinished character
    // together.
    EXPECT_EQ(Characters(LayOut("a\xFF\xE6\x97"
                                "b")),
              "a\uFFFD\uFFFDb");

    format.font = nullptr;
    EXPECT_THROW(LayOut("a"), ArgumentError);
}

TEST_F(TextLayoutTest, EqualDigitsLetARunningNumberStandStill)
{
    format.font = Fonts::Load("heading");
    const auto width = [this](std::string_view text) { return LayOut(text).lines[0].width; };
    // The digits of this font differ in width, without which the test would show nothing.
    EXPECT_LT(width("1171"), width("0000") * 0.9f);
    format.equalDigits = true;
    EXPECT_FLOAT_EQ(width("1171"), width("0000"));
    // Only digits get the common width; the letters between them are the same in both texts.
    EXPECT_FLOAT_EQ(width("7 of 1"), width("0 of 0"));
    const TextInfo& info = LayOut("010");
    // Corners 0 and 3 are the lower left and lower right one.
    const auto middle = [&](int i) { return (info.characters[i].corners[0].x + info.characters[i].corners[3].x) / 2; };
    EXPECT_NEAR(middle(1) - middle(0), middle(2) - middle(1), 1); // a narrow one stands in the middle of its room
}
