/*
 * Flattens what CsvReader yields into one string, so that a whole table of records can be compared
 * at once.
 */
#include "common/text/CsvReader.h"

#include <gtest/gtest.h>

namespace Veskaran::Common {
namespace {

// Fields are joined by "|", records by ";"; a damaged record ends with "!".
std::string Read(std::string_view text) {
    std::string result;
    CsvReader reader(text);
    // One record is used for all rounds, so Next has to replace the fields and the damage mark of
    // the round before.
    for (CsvRecord record; reader.Next(record);) {
        for (size_t index = 0; index < record.Fields.size(); ++index)
            result += (index ? "|" : "") + record.Fields[index];
        result += record.IsDamaged ? "!;" : ";";
    }
    return result;
}

TEST(CsvReaderTest, ReadsFieldsAndRecords) {
    // Blank lines and lines that start with # give no record, but a comma at the end gives an
    // empty last field.
    const struct {
        std::string_view Text, Records;
    } cases[] = {
        {"", ""},
        {"a,b\nc,d", "a|b;c|d;"},
        {"\xEF\xBB\xBF"
         "a , b c \r\n\r\n  \n# no, record\nd,",
         "a|b c;d|;"},
        {"a,\" b, \"\"c\"\" \"\n", "a| b, \"c\" ;"},
        {"\"\",\"\"\"\" ,\"two\nlines\"\r\nnext", "|\"|two\nlines;next;"},
        {"a,b \"c\" d\n#", "a|b \"c\" d;"},
    };
    for (const auto& [text, records] : cases) EXPECT_EQ(Read(text), records) << text;
}

TEST(CsvReaderTest, LosesOnlyTheLineWithAQuoteTooMany) {
    // The quote before b would run on to the one before d. Instead the record ends with the fields
    // before the fault, and reading starts again on the next line.
    EXPECT_EQ(Read("a,\"b\nc,\"d\"\ne,f"), "a!;c|d;e|f;");
    EXPECT_EQ(Read("a,\"b\" c\nd,\"e"), "a!;d!;");
}

}  // namespace
}  // namespace Veskaran::Common
