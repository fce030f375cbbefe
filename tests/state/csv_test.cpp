/*
 * Tests how tables are parsed, how a downloaded table takes the place of a shipped one, and how
 * the check reports faults in all tables at once. Tables are written into a temporary content
 * folder through Ship and then read by CSVLoader or CheckTables, while Parse skips the files and
 * works on a text. The folder and the loaded tables are shared by the whole process, so the
 * fixture resets both after a test.
 */
#include "engine/core/content.h"
#include "engine/core/log.h"
#include "game/state/csv_loader.h"
#include "game/state/table_check.h"
#include "tests/device/test_data_folder.h"

#include <gtest/gtest.h>

using Groups = std::vector<std::vector<std::string>>;

class CSVTest : public testing::Test
{
protected:
    CSVTest() { Content::SetFolder(folder.path + "/content"); }
    ~CSVTest() override
    {
        Content::ResetFolder();
        // The loader keeps what it has loaded, and the next test would get this one's Rackets.
        CSVLoader::ResetLoadedCSVs();
    }

    void Ship(const std::string& name, std::string_view text)
    {
        Files::Write(folder.path + "/content/tables/" + name + ".csv", text);
    }

    TestDataFolder folder;
};

static CSVData Parse(std::string_view text)
{
    std::vector<std::string> faults;
    CSVData table("test", text, faults);
    // The message is built only if the check fails, so faults[0] is not touched when the list is
    // empty.
    EXPECT_TRUE(faults.empty()) << faults[0];
    return table;
}

TEST_F(CSVTest, CellsAreFoundByColumnAndRow)
{
    CSVData table =
        Parse("Rackets,,\r\ntext,number,text,ignored\r\nId,Base Cost,Note\r\n\r\nRow One,12,\"a\",more\r\n\n"
              "row2, 7 ,N/A\r\n");
    EXPECT_EQ(table.RowCount(), 2);
    EXPECT_EQ(table.GetColumnIds(), (std::vector<std::string>{"id", "basecost", "note"}));
    EXPECT_EQ(table.TryGetColumnValue("basecost", 0), "12");
    EXPECT_EQ(table.TryGetColumnValue("basecost", 1), " 7 ");
    // Row numbers are clamped: -5 reads the first row and 99 the last.
    EXPECT_EQ(table.TryGetColumnValue("basecost", -5), "12");
    EXPECT_EQ(table.TryGetColumnValue("basecost", 99), " 7 ");
    EXPECT_EQ(table.TryGetColumnValue("note", 0), "\"a\"");
    // Columns are looked up by the lowered id without blanks, and the argument is not converted.
    // Row names are: ' ROWONE ' finds 'Row One'.
    EXPECT_EQ(table.TryGetColumnValue("Base Cost", 0), std::nullopt);
    EXPECT_EQ(table.TryGetColumnValues("basecost")->ColumnId, "Base Cost");
    EXPECT_EQ(table.TryGetColumnValues("basecost")->ValidationTag, "number");

    EXPECT_EQ(table.TryGetRowIndex(" ROWONE "), 0);
    EXPECT_EQ(table.TryGetRowIndex("row2"), 1);
    EXPECT_EQ(table.TryGetRowIndex("id"), std::nullopt);
    EXPECT_EQ(table.TryGetRowIndex("row3"), std::nullopt);
    EXPECT_EQ(Parse("a\nb\nc").TryGetColumnValue("c", 0), "N/A");
}

TEST_F(CSVTest, RowsAreCountedByDistinctFirstCells)
{
    // 'A' is the same row as 'a', so there are 3 rows and 'c' has index 2, while the column keeps
    // all 4 cells. Of two columns with the same id the later one is found.
    CSVData table = Parse("title,\ntext,text\nId,Id\na,1\nb,2\nA,3\nc,4\n");
    EXPECT_EQ(table.RowCount(), 3);
    EXPECT_EQ(table.TryGetRowIndex("c"), 2);
    EXPECT_EQ(table.TryGetColumnValues("id")->ColumnValues, (std::vector<std::string>{"1", "2", "3", "4"}));
}

TEST_F(CSVTest, ADownloadedTableReplacesTheShippedOneUnlessItIsBroken)
{
    Ship("Rackets", "t,\nx,x\nId,Cost\na,1\n");
    auto cost = [] { return CSVLoader::TryGetCSV("Rackets")->TryGetColumnValue("cost", 0); };
    EXPECT_EQ(cost(), "1");
    CSVLoader::AssignRemoteCSVs("Rackets", "t,\nx,x\nId,Cost\na,2\n");
    EXPECT_EQ(cost(), "2");
    EXPECT_EQ(cost(), "2");

    for (const char* broken : {"", "\n\n", "t,\nx,x", "t,\nx,x\nId,Cost\na\n"})
    {
        CSVLoader::AssignRemoteCSVs("Rackets", broken);
        // Capturing starts after the assignment, so the errors must come from the read: that is
        // when a downloaded table is parsed and, if broken, given up for the shipped one.
        Log::Capture log;
        EXPECT_EQ(cost(), "1") << broken;
        EXPECT_TRUE(log.Has(Severity::Error, "A downloaded table is broken")) << broken;
        EXPECT_TRUE(log.Has(Severity::Error, "\nRackets:")) << broken;
    }
}

TEST_F(CSVTest, AMissingCellOfAShippedTableReadsNA)
{
    Ship("Rackets", "t,\nx,x\nId,Cost\na\nb,2\n");
    Log::Capture log;
    auto table = CSVLoader::TryGetCSV("Rackets");
    // One short row condemns a downloaded table, but a shipped one has nothing to fall back on, so
    // it stays in use and the fault is logged.
    EXPECT_TRUE(log.Has(Severity::Error, "/tables/Rackets.csv:4: expected 2 cells, found 1"));
    EXPECT_EQ(table->TryGetColumnValue("cost", 0), "N/A");
    EXPECT_EQ(table->TryGetColumnValue("cost", 1), "2");
}

TEST_F(CSVTest, UnknownTablesAreNone)
{
    Ship("Empty", "");
    // A readable table outside the content folder, exactly where '../../secret' leads from
    // content/tables. The name itself has to be refused.
    Files::Write(folder.path + "/secret.csv", "a\nb\nc\n");
    Log::Capture log;
    for (const char* name : {"Nothing", "Empty", "N/A", "../../secret", ""})
        EXPECT_FALSE(CSVLoader::TryGetCSV(name)) << name;
}

TEST_F(CSVTest, CellsSplitIntoGroups)
{
    EXPECT_EQ(CSVLoader::SplitCSVByGroups("[1|2]/[3|4]"), (Groups{{"1", "2"}, {"3", "4"}}));
    // Slashes part the groups and bars the values. Nothing between two separators, or after the
    // last, still counts as an empty text.
    EXPECT_EQ(CSVLoader::SplitCSVByGroups("a//b|"), (Groups{{"a"}, {""}, {"b", ""}}));
    // There is one group with one empty text, so a caller may take the first value without asking
    // for the size.
    for (const char* empty : {"", "N/A"})
        EXPECT_EQ(CSVLoader::SplitCSVByGroups(empty), (Groups{{""}}));
}

TEST_F(CSVTest, TheCheckFindsFaultsWithLineAndColumn)
{
    // Tags also hold for grouped cells, value by value; N/A passes as a number or a row, and rows
    // are found whatever their case.
    Ship("Bosses", "Bosses,,\ntext,integer,row of Rackets\nId,Level,Racket\nVito,3,[bets|Numbers]\nSal,N/A,N/A\n");
    Ship("Rackets", "Rackets,\ntext,number\nId,Cost\nBets,0.5\nNumbers,[1|2]/[3]\n");
    EXPECT_EQ(CheckTables(), std::vector<std::string>());

    Ship("Bosses",
         "Bosses,,\ntext,integer,row of Rackets\nId,Level,Racket\nVito,3.5,bets\nSal,,Id\n\nVito,1\nIda,[1|x],bets\n"
         "id,1,bets\n");
    Ship("Rackets", "Rackets,\ntext,row of Shops\nId, id\nBets,0.5\n");
    Ship("Shops", "Shops\ntext\n");
    Ship("Typo", "Typo\nwhole number\nId\n");
    std::vector<std::string> expected = {
        "Bosses.csv:7:1: 'Vito' names the row of line 4 already",
        "Bosses.csv:9:1: 'id' names the row of line 3 already",
        "Bosses.csv:4:6: expected a whole number, found '3.5'",
        "Bosses.csv:5:5: a cell without a value reads N/A",
        "Bosses.csv:5:6: 'Id' is no row of Rackets",
        "Bosses.csv:7:6: expected 3 cells, found 2",
        "Bosses.csv:8:5: expected a whole number, found 'x'",
        "Rackets.csv:3:4: a second column ' id'",
        "Rackets.csv:4:6: '0.5' is no row of Shops",
        "Shops.csv:1:1: expected a title, a line of tags and a line of column ids",
        "Typo.csv:2:1: 'whole number' is no tag for a column",
    };
    for (std::string& fault : expected)
        fault = folder.path + "/content/tables/" + fault;
    EXPECT_EQ(CheckTables(), expected);
}

TEST_F(CSVTest, TheCheckKnowsWhatElseIsInContent)
{
    Files::Write(folder.path + "/content/pictures/hat.svg", "");
    Files::Write(folder.path + "/content/templates/people/sal.json", "{}");
    Files::Write(folder.path + "/content/texts/Loc_Strings.tsv", "Key\tEnglish\nHat\tHat\n");
    Ship("People", "People,,,,\nmember of Rarity,picture,template,table,key of a text\nGrade,Icon,Prefab,Own,Title\n"
                   "Epic,hat,people/sal,People,Hat\nRare,N/A,N/A,N/A,N/A\n");
    EXPECT_EQ(CheckTables(), std::vector<std::string>());

    Ship("People", "People,,,,,\nmember of Rarity,picture,template,table,key of a text,member of "
                   "Hats\nGrade,Icon,Prefab,Own,Title,Hat\n"
                   "epic,cap,people/ida,Shops,Cap,Fedora\n");
    std::vector<std::string> expected = {
        "4:1: 'epic' is no member of Rarity",      "4:6: there is no picture 'cap'",
        "4:10: there is no template 'people/ida'", "4:21: there is no table 'Shops'",
        "4:27: there is no key of a text 'Cap'",   "2:55: there is no enumeration 'Hats'"};
    for (std::string& fault : expected)
        fault = folder.path + "/content/tables/People.csv:" + fault;
    EXPECT_EQ(CheckTables(), expected);
}

// Not a CSVTest, so no temporary folder is set and the game's own content is checked.
TEST(Tables, TheShippedOnesAreSound)
{
    EXPECT_EQ(CheckTables(), std::vector<std::string>());
}
