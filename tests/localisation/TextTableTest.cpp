#include "localisation/TextTable.h"

#include <gtest/gtest.h>

#include "localisation/IdHash.h"

namespace Veskaran::VantleCommon {
namespace {

class TextTableTest : public testing::Test {
protected:
    // Loads the rows and returns the warnings without their times.
    std::string Load(const std::string& rows, const std::string& header = "ID,English\n") {
        testing::internal::CaptureStderr();
        _table.LoadCSV(header + rows);
        std::string warnings = testing::internal::GetCapturedStderr();
        for (size_t at = 0; (at = warnings.find("Warning: ", at)) != warnings.npos;) {
            const size_t start = warnings.rfind('\n', at) + 1;
            warnings.erase(start, at + 9 - start);
            at = start;
        }
        return warnings;
    }
    std::string Text(std::string_view key) const {
        const TextTable::Entry* entry = _table.Find(IdHash(key));
        return entry ? entry->Text : "(none)";
    }

    TextTable _table{StringTableLanguage::English};
};

TEST_F(TextTableTest, ReadsOnlyTablesOfItsLanguage) {
    EXPECT_EQ(Load("UI_BACK,Zurück\n", "ID,German\n") + Load("UI_BACK,x", "ID,english\n") + Load("", "ID\n"),
              "");
    EXPECT_EQ(Text("UI_BACK"), "(none)");
    EXPECT_EQ(Load("UI_BACK,Back,ignored\nUI_EMPTY,\nUI_LINES,\"a\\nb\nc\"\n", "any,English,more\n"), "");
    EXPECT_EQ(Text("ui_back"), "Back") << "letter case doesn't matter";
    EXPECT_EQ(Text("UI_EMPTY"), "");
    EXPECT_EQ(Text("UI_LINES"), "a\nb\nc");
}

TEST_F(TextTableTest, LeavesOutDamagedRowsAndSaysWhere) {
    EXPECT_EQ(Load("A,\"two\nlines\"\n# no row\n\n,text\na,again\nB,\"open\nC\nD,d\n"),
              "English: bad string table line: 3: the key is missing\n"
              "English: bad string table id: a line: 4: the key is there already\n"
              "English: bad string table id: B line: 5: a quote has no partner\n"
              "English: bad string table id: C line: 6: the text is missing\n");
    EXPECT_EQ(Text("A"), "two\nlines");
    EXPECT_EQ(Text("B"), "(none)");
    EXPECT_EQ(Text("D"), "d");
}

TEST_F(TextTableTest, GroupsNumberedKeysInAnyOrder) {
    EXPECT_EQ(Load("WARNING_1_0,a\nRATE_1,c\nRATE,own\nB9,no\n"), "");
    EXPECT_EQ(Load("WARNING_1_1,b\n"), "");
    const TextTable::Entry* group = _table.Find(IdHash("WARNING_1"));
    ASSERT_TRUE(group);
    ASSERT_EQ(group->Variants.size(), 2u) << "groups span files";
    EXPECT_EQ(group->Variants[1]->Text, "b");
    EXPECT_EQ(group->Text, "");
    EXPECT_EQ(Text("RATE"), "own");
    EXPECT_EQ(_table.Find(IdHash("RATE"))->Variants.size(), 1u);
    EXPECT_TRUE(_table.Find(IdHash("B9"))->Variants.empty());
    EXPECT_EQ(Text("B"), "(none)");
    Load("_1,x\n");
    EXPECT_EQ(Text(""), "(none)") << "an empty key never has a text";
}

}  // namespace
}  // namespace Veskaran::VantleCommon
