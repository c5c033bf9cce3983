/*
 * Cuts records out of a text that is not copied as a whole: _rest is the part still to be read,
 * and reading shortens it from the front. Next passes over lines without data, reads fields as
 * long as a comma follows, and then drops what is left of the line.
 */
#include "common/text/CsvReader.h"

#include <algorithm>

#include "common/text/Text.h"

namespace Veskaran::Common {
namespace {

constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF";
constexpr std::string_view Blanks = " \t";

}  // namespace

CsvReader::CsvReader(std::string_view text) : _rest(text) {
    if (_rest.starts_with(ByteOrderMark)) _rest.remove_prefix(ByteOrderMark.size());
}

bool CsvReader::Next(CsvRecord& record) {
    record.Fields.clear();
    record.IsDamaged = false;
    SkipToRecord();
    if (_rest.empty()) return false;

    const std::string_view start = _rest;
    for (bool hasMore = true; hasMore;) {
        if (!ReadField(record.Fields.emplace_back())) {
            record.Fields.pop_back();
            record.IsDamaged = true;
            // Going back to the record's start makes the skip below drop one line only; otherwise
            // a lone quote could swallow the records behind it.
            _rest = start;
            break;
        }
        hasMore = _rest.starts_with(',');
        if (hasMore) _rest.remove_prefix(1);
    }
    SkipLine();
    return true;
}

void CsvReader::SkipToRecord() {
    while (!_rest.empty()) {
        const std::string_view line = _rest;
        // Tested before blanks are skipped, so a "#" behind a blank is data.
        if (!line.starts_with('#')) {
            SkipBlanks();
            if (!IsAtEndOfLine()) {
                _rest = line;
                return;
            }
        }
        SkipLine();
    }
}

void CsvReader::SkipLine() {
    const size_t end = _rest.find('\n');
    _rest.remove_prefix(end == _rest.npos ? _rest.size() : end + 1);
}

void CsvReader::SkipBlanks() { _rest = TrimStart(_rest, Blanks); }

bool CsvReader::IsAtEndOfLine() const {
    return _rest.empty() || _rest.starts_with('\n') || _rest.starts_with("\r\n");
}

bool CsvReader::ReadField(std::string& field) {
    SkipBlanks();
    if (_rest.starts_with('"')) return ReadQuoted(field);
    const size_t end = std::min(_rest.find_first_of(",\n"), _rest.size());
    // Trim also takes off the '\r' of a line that ends in "\r\n".
    field = Trim(_rest.substr(0, end));
    _rest.remove_prefix(end);
    return true;
}

bool CsvReader::ReadQuoted(std::string& field) {
    // For "a""b" the first round adds the a and one quote; the second adds the b and finds no
    // further quote behind the closing one.
    do {
        _rest.remove_prefix(1);
        const size_t quote = _rest.find('"');
        if (quote == _rest.npos) return false;
        field += _rest.substr(0, quote);
        _rest.remove_prefix(quote + 1);
        if (_rest.starts_with('"')) field += '"';
    } while (_rest.starts_with('"'));
    SkipBlanks();
    return IsAtEndOfLine() || _rest.starts_with(',');
}

}  // namespace Veskaran::Common
