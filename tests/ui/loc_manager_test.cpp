/*
 * Covers the way from a key to the text on screen: LocKeyHash makes the id, LocTable finds the row
 * and the cell of the language, LocManager asks its tables in order and fills in substitutions,
 * and ResolveLabelText decides what a label shows if a text is missing. Most tests put their own
 * table into the static LocManager through the fixture, which empties it again afterwards.
 */
#include "game/ui/texts/loc_label_text.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/texts/loc_struct.h"

#include "engine/core/log.h"
#include "engine/device/preferences.h"
#include "tests/device/test_data_folder.h"

#include <gtest/gtest.h>

namespace
{
// A table with all languages: each row is a key, its English and its Arabic text; the others read like English.
std::string FullTable(std::vector<std::array<std::string, 3>> rows)
{
    std::string content = "Key";
    for (const EnumTable::Member& language : EnumTableOf(LocLanguages()).Members())
        content += "\t" + language.name;
    for (auto& [key, english, arabic] : rows)
    {
        content += "\n" + key + "\t" + english + "\t" + arabic;
        // Columns 0 and 1, English and Arabic, are written above, so the copies of English begin
        // at 2.
        for (int i = 2; i < LocLanguagesCount; ++i)
            content += "\t" + english;
    }
    return content + "\n";
}

class LocManagerTest : public testing::Test
{
protected:
    void Use(std::vector<std::array<std::string, 3>> rows)
    {
        // The table's name matters, as the expected messages speak of Loc_Strings.tsv.
        LocManager::SetTables({{"Loc_Strings", FullTable(rows)}});
    }
    void TearDown() override
    {
        // Tables and language are static and would otherwise reach the next test.
        LocManager::SetTables({});
        LocManager::SetLanguage(LocLanguages::English);
    }

    TestDataFolder data;
};
} // namespace

TEST(LocID, HashesKeys)
{
    // Ids are signed 32-bit numbers, so negative ones are valid. Even the empty key has an id that
    // isn't 0. Hashing ends at a zero character: the last key gets the id of "abc", and needs its
    // length given, or the view itself would end there.
    struct
    {
        std::string_view key;
        std::int32_t id;
    } cases[] = {{"", 371857150},
                 {"abc", 1099313834},
                 {"Currency_Hard", 1426496691},
                 {"Soldier", -647911880},
                 {"Currency_NotEnough_Header_BR48cJG", 535322268},
                 {"Currency_NotEnough_Body_As8AAPJ", 1169883479},
                 {std::string_view("abc\0def", 7), 1099313834}};
    for (auto [key, id] : cases)
        EXPECT_EQ(LocKeyHash(key), id) << key;
    // Case and accents count: keys must be written exactly alike.
    EXPECT_NE(LocKeyHash("Epic"), LocKeyHash("epic"));
    EXPECT_NE(LocKeyHash("Caffè"), LocKeyHash("Caffe"));
}

TEST_F(LocManagerTest, FillsSubstitutionsInOrderAndKeepsWhatIsMissing)
{
    Use({{"Progress", "You have [0] of [1]", "لديك [0] من [1]"}, {"Gold", "Gold", "ذهب"}});
    EXPECT_EQ(LocManager::GetTextViaLocHashID({"Progress", {"3", "5"}}), "You have 3 of 5");
    // An empty substitute leaves its placeholder standing, so the gap can be seen.
    EXPECT_EQ(LocManager::GetTextViaLocHashID({"Progress", {"", "5"}}), "You have [0] of 5");
    // Substitutes go in one after the other, on the result so far: [0] becomes "[1]", and then
    // both [1] become 5.
    EXPECT_EQ(LocManager::GetTextViaLocHashID({"Progress", {"[1]", "5"}}), "You have 5 of 5");

    // The struct keeps the id of "Gold", not its word, so the same object reads in Arabic below.
    LocStruct gold("Progress", {LocID("Gold"), "5"});
    EXPECT_EQ(LocManager::GetTextViaLocHashID(gold), "You have Gold of 5");
    EXPECT_EQ(LocSubstring(LocID("Gold")), LocSubstring("Gold"));
    LocManager::SetLanguage(LocLanguages::Arabic);
    EXPECT_EQ(LocManager::GetTextViaLocHashID(gold), "لديك ذهب من 5");

    // A substitute may have substitutes of its own; the language is still Arabic here.
    LocSubstring nested(LocID("Progress"));
    nested.locSubstringsForLocId = {"1", "2"};
    EXPECT_EQ(nested.SubString(), "لديك 1 من 2");
}

TEST_F(LocManagerTest, ColoursHighlightsOnlyWhenColoursAreGiven)
{
    Use({{"Prices", "{0}Gold{/} and {1}Cash{/}", "{0}Gold{/} and {1}Cash{/}"}});
    // Colour parts from 0 to 1 become two hex digits, rounded: 0.5 is 127.5 of 255 and gives 80,
    // which is 128.
    EXPECT_EQ(LocManager::GetTextViaLocHashID({"Prices", {}, {{1, 0.5f, 0, 1}, {0, 0, 0, 1}}}),
              "<color=#FF8000FF>Gold</color> and <color=#000000FF>Cash</color>");
    EXPECT_EQ(LocManager::GetTextViaLocHashID("Prices"), "{0}Gold{/} and {1}Cash{/}");
}

TEST_F(LocManagerTest, SaysWhyATextIsMissing)
{
    Use({{"Known", "Here", ""}});
    std::string text = "old";
    // Id 0 means "no text" and isn't an error; the output is still overwritten, so "old" must go.
    EXPECT_EQ(LocManager::TryGetTextViaLocHashID(0, text), LocStatus::Success);
    EXPECT_EQ(text, "");
    // On failure the output holds a message that names the key, so callers must look at the status
    // before they show it.
    EXPECT_EQ(LocManager::TryGetTextViaLocHashID("Unknown", text), LocStatus::BadLocHashId);
    EXPECT_EQ(text, "Bad Loc Hash ID. There is no text 'Unknown' in Loc_Strings.tsv.");
    EXPECT_EQ(LocManager::TryGetTextViaLocHashID("Known", LocLanguages::Arabic, text),
              LocStatus::NoTextFoundForLanguage);
    EXPECT_EQ(text, "The text 'Known' has no Arabic in Loc_Strings.tsv.");

    LocTable table("Loc_Strings", FullTable({}));
    // Tables are asked by row number, not by id; row 7 doesn't exist in a table with only a
    // header.
    EXPECT_EQ(table.TryGetText(7, LocLanguages::English, text), LocStatus::BadLocTableLine);
}

TEST_F(LocManagerTest, FirstTableThatKnowsAnIdWins)
{
    // The order of the list is the priority. "Sell" is not in the first table and is found in the
    // second.
    LocManager::SetTables({{"Downloaded", FullTable({{"Buy", "Take it", "x"}})},
                           {"Loc_Strings", FullTable({{"Buy", "Buy", "x"}, {"Sell", "Sell", "x"}})}});
    EXPECT_EQ(LocManager::GetTextViaLocHashID("Buy"), "Take it");
    EXPECT_EQ(LocManager::GetTextViaLocHashID("Sell"), "Sell");
}

TEST_F(LocManagerTest, NewTablesSpeakTheLanguageThatWasChosen)
{
    LocManager::SetLanguage(LocLanguages::Arabic);
    LocManager::SaveLanguageSelection();
    Use({{"Buy", "Buy", "شراء"}});
    EXPECT_EQ(LocManager::GetTextViaLocHashID("Buy"), "شراء");

    // The language of this run holds against the saved Arabic, also when new tables arrive. Taking
    // it back with {} returns to Arabic.
    LocManager::SetLanguageOfThisRun(LocLanguages::English);
    Use({{"Buy", "Take it", "شراء"}});
    EXPECT_EQ(LocManager::GetTextViaLocHashID("Buy"), "Take it");
    LocManager::SetLanguageOfThisRun({});
    EXPECT_EQ(LocManager::CurrentLanguage(), LocLanguages::Arabic);
    Preferences::Reload();
    // The saved choice must not decide the language of later tests.
    Preferences::DeleteKey("CurrentLanguage");
}

TEST_F(LocManagerTest, TranslatesTheLinesOfAMessageThatItKnows)
{
    Use({{"Loading City...", "Loading City...", "جارٍ تحميل المدينة..."}});
    LocManager::SetLanguage(LocLanguages::Arabic);
    // Each line is looked up as a whole: the first is a key, the second isn't because of its "45%"
    // and stays as it is. Blank lines at the end are kept.
    EXPECT_EQ(LocManager::TranslateMessage("Loading City...\nLoading City...45%\n\n"),
              "جارٍ تحميل المدينة...\nLoading City...45%\n\n");
    EXPECT_EQ(LocManager::TranslateMessage(""), "");
}

TEST_F(LocManagerTest, ContentNamesTextsByKey)
{
    Use({{"Buy", "Buy", "x"}});
    // A string is hashed as a key, a number is taken as the id itself. The empty string gives 0,
    // not the hash of the empty key. An unknown key still yields its id but counts as a problem; a
    // number needn't be in the table.
    struct
    {
        const char* json;
        LocID id;
        int problems;
    } cases[] = {{"\"Buy\"", "Buy", 0}, {"\"\"", 0, 0},        {"535322268", 535322268, 0},
                 {"true", 7, 1},        {"\"Bye\"", "Bye", 1}, {"5000000000", 7, 1}};
    for (auto& [json, id, problems] : cases)
    {
        Log::Capture log;
        ValueReader reader;
        // The 7 shows whether the value was touched: with a wrong type, or 5000000000, which
        // doesn't fit into 32 bits, it has to remain.
        LocID read = 7;
        FromJson(read, Json::Parse(json), reader);
        EXPECT_EQ(read, id) << json;
        EXPECT_EQ(reader.Problems(), problems) << json;
    }
}

TEST(LocTable, ReadsWhatAFaultyFileStillHolds)
{
    std::string content = FullTable({{"First", "One\\nTwo", "x"}}) + "\r\n" + "Short\ta\tb\r\nFirst\tLater";
    Log::Capture log;
    LocTable table("Loc_Strings", content);
    EXPECT_EQ(log.Count(Severity::Error), 2);
    EXPECT_TRUE(log.Has(Severity::Error,
                        "Error parsing 'Loc_Strings.tsv' line 3: Incorrect number of columns (has 2, expected 13)"));

    std::string text;
    EXPECT_EQ(table.TryGetText(1, LocLanguages::English, text), LocStatus::Success);
    // A backslash and an n in the file become a real line break.
    EXPECT_EQ(text, "One\nTwo");
    EXPECT_EQ(table.RowOf("Short"), 3); // the blank line keeps its number
    // Cells that a short row does have can still be read; those beyond its end count as missing.
    EXPECT_EQ(table.TryGetText(3, LocLanguages::Arabic, text), LocStatus::Success);
    EXPECT_EQ(text, "b");
    EXPECT_EQ(table.TryGetText(3, LocLanguages::Thai, text), LocStatus::NoTextFoundForLanguage);
    EXPECT_EQ(table.RowOf("First"), 4); // the later of two rows with one key
}

TEST(LocTable, LanguagesWithoutAColumnReadEnglish)
{
    Log::Capture log;
    // Column names are matched without regard to case. Two of the thirteen languages are there,
    // which leaves eleven errors.
    LocTable table("Small", "Key\tEnglish\tFRENCH\nYes\tYes\tOui\n");
    EXPECT_EQ(log.Count(Severity::Error), 11); // one for each language that is missing, none for the row
    std::string text;
    table.TryGetText(1, LocLanguages::French, text);
    EXPECT_EQ(text, "Oui");
    // A missing column reads English with no further fuss, while an empty cell in a column that
    // exists is reported as missing.
    table.TryGetText(1, LocLanguages::German, text);
    EXPECT_EQ(text, "Yes");
}

TEST(LocLanguages, FollowTheDeviceAndWalkInACircle)
{
    using enum LocLanguages;
    // Region and encoding may follow the language in several spellings. Chinese needs a script or
    // a region, and the script wins: zh-Hant-CN is traditional. Languages that the game lacks give
    // English.
    std::pair<std::string_view, LocLanguages> locales[] = {{"de_AT.UTF-8", German},
                                                           {"pt", Brazilian_Portuguese},
                                                           {"nl_NL", English},
                                                           {"zh", English},
                                                           {"zh-Hant-CN", Chinese_Traditional},
                                                           {"zh_TW", Chinese_Traditional},
                                                           {"zh_CN.UTF-8", Chinese_Simplified},
                                                           {"ca_ES:ca:es:en", Spanish},
                                                           {"", English},
                                                           {"C", English}};
    for (auto [locale, language] : locales)
        EXPECT_EQ(GetInstalledLanguage(locale), language) << locale;
    // Thirteen languages have the numbers 0 to 12, so 13 is 0 again and -1 is 12.
    EXPECT_EQ(LocLanguageFromNumber(13), English);
    EXPECT_EQ(LocLanguageFromNumber(-1), Thai);
    EXPECT_EQ(LocLanguageFromNumber(5), French);
}

TEST_F(LocManagerTest, LabelsFallBackToEnglishForPlayersOnly)
{
    Use({{"Half", "Half", ""}, {"Digits", "7", "7"}, {"Words", "Words", "كلمات"}});
    LocManager::SetLanguage(LocLanguages::Arabic);
    Log::Capture log;

    // The last argument chooses between a player's view, with the English text, and one that shows
    // the message itself. The error is logged for players too. The fallback is English, so it
    // isn't marked as running from the right.
    LocLabelText forPlayers = ResolveLabelText("Half", "Title", false);
    EXPECT_EQ(forPlayers.text, "Half");
    EXPECT_FALSE(forPlayers.rightToLeft);
    EXPECT_TRUE(log.Has(Severity::Error, "'Title' => The text 'Half' has no "));
    EXPECT_TRUE(ResolveLabelText("Half", "Title", true).isMessage);
    // An unknown id has no English either, so players see nothing rather than a message.
    EXPECT_EQ(ResolveLabelText("Nowhere", "Title", false).text, "");

    // The language alone doesn't decide the direction: a text of digits stays left to right even
    // in Arabic.
    EXPECT_FALSE(ResolveLabelText("Digits", "Title", false).rightToLeft);
    EXPECT_TRUE(ResolveLabelText("Words", "Title", false).rightToLeft);
}
