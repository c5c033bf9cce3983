/*
 * Sums counts and carries them from one tally to another as text. ToString writes a line for each
 * count and closes with an end mark; AddFrom adds such lines to the counts already held.
 */
#include "terminal/balance/Tally.h"

#include <numeric>
#include <sstream>

namespace Veskaran::QuorvelEngine {

namespace {

constexpr int EndMark = -1;

}  // namespace

int Tally::Of(TallySubject subject, const std::string& name) const {
    const Counts& counts = Of(subject);
    const auto found = counts.find(name);
    return found == counts.end() ? 0 : found->second;
}

int Tally::Total(TallySubject subject) const {
    const Counts& counts = Of(subject);
    return std::accumulate(counts.begin(), counts.end(), 0,
                           [](int sum, const auto& count) { return sum + count.second; });
}

std::string Tally::ToString() const {
    std::ostringstream text;
    for (size_t subject = 0; subject < _counts.size(); ++subject)
        for (const auto& [name, count] : _counts[subject])
            text << subject << ' ' << count << ' ' << name << '\n';
    text << EndMark << '\n';
    return text.str();
}

// The line "3 2 reached the palace" adds 2 to that name under WayToKing. The name comes last
// because it may contain spaces. Lines added before a bad one stay added.
bool Tally::AddFrom(const std::string& text) {
    std::istringstream lines(text);
    int subject = 0, count = 0;
    std::string name;
    while (lines >> subject && subject != EndMark) {
        if (subject < 0 || subject >= int(_counts.size()) || !(lines >> count) || lines.get() != ' ' ||
            !std::getline(lines, name))
            return false;
        Add(TallySubject(subject), name, count);
    }
    // The stream is still good if the end mark was read, and has failed if the text broke off
    // before it.
    return bool(lines);
}

}  // namespace Veskaran::QuorvelEngine
