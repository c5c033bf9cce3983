/*
 * Splits a line into words at once, in the constructor, and then hands them out from left to
 * right. The readers share the position _next, so they have to be called in the order of the
 * words. Number and Integer take their word through Word before they parse it, so a word that
 * can't be read has been taken all the same.
 */
#include "piloting/Step.h"

#include <cmath>

#include "common/text/Format.h"
#include "common/text/ParseNumber.h"

namespace Piloting {

using Veskaran::Common::Format;

Step::Step(std::string_view line) {
    constexpr std::string_view Blanks = " \t\r";
    size_t start = line.find_first_not_of(Blanks);
    while (start != line.npos && line[start] != '#') {
        const bool isQuoted = line[start] == '"';
        // For a quoted word, start moves past the opening quote before the search. The pair ""
        // thus gives an empty word, which still counts as one.
        const size_t end = isQuoted ? line.find('"', ++start) : line.find_first_of(Blanks, start);
        if (isQuoted && end == line.npos) throw StepFailure("A quote isn't closed");
        _words.push_back({std::string(line.substr(start, end - start)), isQuoted});
        // The character at end is a blank or the closing quote, and is passed over either way.
        start = end == line.npos ? end : line.find_first_not_of(Blanks, end + 1);
    }
}

// A quoted word never matches, so "skipping" in quotes can still be the name of a folder for the
// learn step.
bool Step::Take(std::string_view word) {
    if (IsAtEnd() || IsQuoteNext() || _words[_next].Text != word) return false;
    ++_next;
    return true;
}

std::string Step::Word(std::string_view what) {
    if (IsAtEnd()) throw StepFailure(Format("{0} is missing", what));
    return _words[_next++].Text;
}

float Step::Number(std::string_view what) {
    const std::string word = Word(what);
    const auto number = Veskaran::Common::ParseNumber<float>(word);
    // Infinity and NaN are refused as well.
    if (!number || !std::isfinite(*number))
        throw StepFailure(Format("{0} is \"{1}\", not a number", what, word));
    return *number;
}

int Step::Integer(std::string_view what) {
    const std::string word = Word(what);
    const auto number = Veskaran::Common::ParseNumber<int>(word);
    if (!number) throw StepFailure(Format("{0} is \"{1}\", not a whole number", what, word));
    return *number;
}

// At least one word is needed. Several blanks between unquoted words become one.
std::string Step::Rest(std::string_view what) {
    std::string text = Word(what);
    while (!IsAtEnd()) text += " " + Word(what);
    return text;
}

void Step::ExpectEnd() const {
    if (!IsAtEnd()) throw StepFailure(Format("\"{0}\" is one word too many", _words[_next].Text));
}

int64_t MemberNamed(const Veskaran::Common::EnumInfo& members, std::string_view name) {
    if (const auto* member = members.FindIgnoringCase(name)) return member->Value;
    std::string names;
    // Each name brings its own blank, which is why the message has none after "only".
    for (const auto& member : members.Members()) names += " " + member.Name;
    throw StepFailure(Format("There is no {0} \"{1}\", only{2}", members.TypeName(), name, names));
}

}  // namespace Piloting
