/*
 * Copies a script's lines and writes its tables out in full: the steps of a table are repeated row
 * after row, with the row's parts filled in. An "each" between "each" and "of" is copied like any
 * other step, so tables don't nest.
 */
#include "piloting/Script.h"

#include <algorithm>
#include <stdexcept>

#include "common/text/Text.h"

namespace Piloting {

using Veskaran::Common::Trim;

namespace {

// A part that the row lacks leaves nothing.
std::string FillIn(std::string step, std::string_view row) {
    for (char number = '1'; number <= '9'; ++number) {
        // Without a bar, the whole rest is the part and the row is then empty. "a | b" gives "a"
        // for $1, "b" for $2 and nothing for $3 to $9.
        const size_t bar = std::min(row.find('|'), row.size());
        const std::string key{'$', number};
        for (size_t place = step.find(key); place != step.npos; place = step.find(key, place))
            step.replace(place, key.size(), Trim(row.substr(0, bar)));
        row.remove_prefix(std::min(bar + 1, row.size()));
    }
    return step;
}

}  // namespace

std::vector<ScriptLine> ReadScript(const std::vector<std::string>& lines) {
    const auto find = [&](size_t from, std::string_view word) {
        while (from < lines.size() && Trim(lines[from]) != word) ++from;
        if (from == lines.size()) throw std::runtime_error("A table lacks its \"" + std::string(word) + "\"");
        return from;
    };
    std::vector<ScriptLine> script;
    for (size_t index = 0; index < lines.size(); ++index) {
        if (Trim(lines[index]) != "each") {
            script.push_back({lines[index], int(index) + 1});
            continue;
        }
        const size_t of = find(index, "of"), end = find(of, "end");
        // A line made from a table bears its row's number, counted from one, not that of its step.
        for (size_t row = of + 1; row < end; ++row)
            for (size_t step = index + 1; step < of; ++step)
                script.push_back({FillIn(lines[step], lines[row]), int(row) + 1});
        // The loop's own increment then passes the "end".
        index = end;
    }
    return script;
}

}  // namespace Piloting
