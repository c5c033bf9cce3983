#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "localisation/StringTableLanguage.h"

namespace Veskaran::Common {
struct CsvRecord;
}

namespace Veskaran::VantleCommon {

// The texts of one language. They stay where they are as long as the table lives.
class TextTable {
public:
    struct Entry {
        std::string IdString;  // the key, as it was first written
        std::string Text;
        // The texts of RATE_MESSAGE_1, RATE_MESSAGE_2 and so on are variants of RATE_MESSAGE.
        std::vector<const Entry*> Variants;
        // A key that only has variants has no row of its own.
        bool HasRow = false;
    };

    explicit TextTable(StringTableLanguage language) : _language(language) {}

    StringTableLanguage Language() const { return _language; }

    // The rows are keys and texts below a header whose second column names the language; a table of another
    // language is passed over. A row that is damaged or comes too late for its key is left out and logged.
    void LoadCSV(std::string_view text);
    // Two letters "\n" in the text stand for a line break. False when the key has a text already, which
    // stays.
    bool Add(std::string_view key, std::string text);
    // Frees the key for another text.
    void Retire(std::string_view key);

    const Entry* Find(uint32_t id) const;

private:
    // Why the row can't be used, or null.
    const char* AddRow(Common::CsvRecord& row);
    Entry& FindOrAdd(std::string_view key);

    StringTableLanguage _language;
    std::unordered_map<uint32_t, Entry> _entries;
    std::vector<std::unordered_map<uint32_t, Entry>::node_type> _retired;
};

}  // namespace Veskaran::VantleCommon
