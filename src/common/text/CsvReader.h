#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Veskaran::Common {

struct CsvRecord {
    std::vector<std::string> Fields;
    // A quote has no partner: the record is cut off before that field and ends with its first line.
    bool IsDamaged = false;
};

// Reads comma-separated values. A field may stand in double quotes: then it keeps its blanks, may hold commas
// and line breaks, and has each of its own quotes written twice. Empty lines and those that begin with "#"
// are passed over.
class CsvReader {
public:
    // The text must outlive the reader.
    explicit CsvReader(std::string_view text);

    // False at the end.
    bool Next(CsvRecord& record);

private:
    void SkipToRecord();
    void SkipLine();
    void SkipBlanks();
    bool IsAtEndOfLine() const;
    // False when a quote has no partner.
    bool ReadField(std::string& field);
    bool ReadQuoted(std::string& field);

    std::string_view _rest;
};

}  // namespace Veskaran::Common
