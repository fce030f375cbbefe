#include "game/ui/texts/loc_check.h"

#include "game/ui/texts/loc_languages.h"

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

namespace
{
// A row with the same text in every language but German.
std::string Row(const std::string& key, const std::string& english, const std::string& german)
{
    std::string row = key;
    for (int i = 0; i < LocLanguagesCount; ++i)
        row += "\t" + (LocLanguages(i) == LocLanguages::German ? german : english);
    return row + "\n";
}

std::string Header()
{
    std::string header = "Key";
    for (const EnumTable::Member& language : EnumTableOf(LocLanguages()).Members())
        header += "\t" + language.name;
    return header + "\n";
}
} // namespace

TEST(LocCheck, NamesThePlaceOfEachFault)
{
    // Places read name:line:column, and columns count characters, not bytes. German has six
    // languages before it: "Buy" plus six times a tab and "Buy" is 27, the next tab is 28, so its
    // cell begins at 29. With the four letters of "Ядро" it begins at 35.
    std::pair<std::string, std::string> cases[] = {
        {Row("Buy", "Buy", "Kaufen"), ""},
        {Row("Gold", "{0}[0]{/} gold", "{0}[0]{/} Gold"), ""},
        {Row("Buy", "Buy", ""), "T:2:29: Buy, German: no text"},
        {Row("Buy", "Ядро", " Kern"), "T:2:35: Buy, German: a blank at the start or the end"},
        {Row("Buy", "Buy [0]", "Kaufe [1]"), "T:2:53: Buy, German: other placeholders than in English"},
        {Row("Buy", "Buy {0}it{/}", "Kaufe {0}es"), "T:2:83: Buy, German: other placeholders than in English"},
        {"Buy\tBuy\n", "T:2:1: Buy has 2 cells, the header 14"},
        {Row("", "Buy", "Kaufen"), "T:2:1: no key"},
        {"\n", "T:2:1: a blank line or one with a carriage return"},
        {Row("Buy", "Buy", "Kaufen") + Row("Buy", "Take", "Nimm"), "T:3:1: Buy stands here twice"},
        // Two keys that collide, and one that has the id of the empty text.
        {Row("Currency_NotEnough_Header_BR48cJG", "a", "a") + Row("Currency_NotEnough_Header_152n6qu", "b", "b"),
         "T:3:1: Currency_NotEnough_Header_152n6qu has the same id as Currency_NotEnough_Header_BR48cJG"},
    };
    for (auto& [rows, fault] : cases)
    {
        auto faults = CheckLocTable("T", Header() + rows);
        EXPECT_EQ(faults.empty() ? "" : faults[0], fault);
        // One mistake must give one message, not a series of follow-up faults.
        EXPECT_LE(faults.size(), 1u);
    }
    // Thirteen fits twelve absent languages plus Dutch, which is none of the known ones.
    EXPECT_EQ(CheckLocTable("T", "Key\tEnglish\tDutch\n").size(), 13u);
    EXPECT_EQ(CheckLocTable("T", "Key\nBuy\n").size(), 13u); // no language at all
}

TEST(LocCheck, TellsWhatIsStillToBeTranslated)
{
    auto lists = ListTextsLeftInEnglish(Header() + Row("Yes", "Of course", "Of course") + Row("Name", "Capo", "Capo") +
                                        Row("No", "Not today", "Heute nicht"));
    ASSERT_EQ(lists.size(), 12u);
    // English has no list of its own, so an index is one below the number of the language. "Capo"
    // is the same in all languages too, but isn't listed.
    EXPECT_EQ(lists[5], "German: Yes");
    EXPECT_EQ(lists[6], "Italian: Yes, No");
}

TEST(LocCheck, ShippedTextsAreSound)
{
    const std::string path = "content/texts/Loc_Strings.tsv";
    std::ifstream file(SOURCE_FOLDER "/" + path);
    std::stringstream content;
    content << file.rdbuf();
    // A file that can't be opened leaves the stream empty, so the size shows that there was
    // something to check.
    ASSERT_GT(content.str().size(), 10000u);
    for (const std::string& fault : CheckLocTable(path, content.str()))
        ADD_FAILURE() << fault;
}
