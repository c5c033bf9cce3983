// Makes the names and ids of StringIndex from the patterns of their keys:
//     MakeStringIndex <patterns> <result>
#include <algorithm>
#include <cctype>
#include <charconv>
#include <cstdio>
#include <fstream>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "localisation/IdHash.h"

namespace {

using Texts = std::vector<std::string>;

// Where the brace that opens the pattern is closed.
size_t ClosingBrace(std::string_view pattern) {
    // Counts nested braces: in "{a{b}c}" the depth goes 1, 2, 1, 0, and the last brace, at 6, is
    // the answer. If the depth never returns to 0 the result is npos.
    int depth = 0;
    for (size_t at = 0; at < pattern.size(); ++at) {
        if (pattern[at] == '{') ++depth;
        if (pattern[at] == '}' && --depth == 0) return at;
    }
    return pattern.npos;
}

// "{001..050}" without its braces.
Texts ExpandNumbers(std::string_view range) {
    // Expand calls this only if ".." is there, so dots is a valid position.
    const size_t dots = range.find("..");
    const std::string_view first = range.substr(0, dots), last = range.substr(dots + 2);
    // from_chars leaves its target alone when it finds no digits, so "..3" counts from 0.
    int from = 0, to = 0;
    std::from_chars(first.data(), first.data() + first.size(), from);
    std::from_chars(last.data(), last.data() + last.size(), to);
    Texts numbers;
    for (int number = from; number <= to; ++number) {
        std::string digits = std::to_string(number);
        // A leading zero asks for the width of the first number: with "001", 7 becomes "007". The
        // min keeps the subtraction from going below zero when a number is longer than that, as
        // 100 is after "08".
        if (first.starts_with('0'))
            digits.insert(0, first.size() - std::min(first.size(), digits.size()), '0');
        numbers.push_back(digits);
    }
    return numbers;
}

// Declared early because ExpandParts and Expand call each other for nested braces.
Texts Expand(std::string_view pattern);

// "A,B{1,2}" into "A", "B1" and "B2".
Texts ExpandParts(std::string_view parts) {
    Texts expanded;
    int depth = 0;
    size_t start = 0;
    // Goes one step past the end, so that the last part, which no comma follows, is added too. An
    // empty part counts as well: ",S" gives an empty text and "S".
    for (size_t at = 0; at <= parts.size(); ++at) {
        if (at < parts.size() && parts[at] == '{') ++depth;
        if (at < parts.size() && parts[at] == '}') --depth;
        if (at < parts.size() && (parts[at] != ',' || depth > 0)) continue;
        const Texts part = Expand(parts.substr(start, at - start));
        expanded.insert(expanded.end(), part.begin(), part.end());
        start = at + 1;
    }
    return expanded;
}

// Joins the text before the first brace with each alternative and each expansion of the rest:
// "A{1,2}B{3,4}" gives A1B3, A1B4, A2B3 and A2B4. Commas outside braces are plain text.
Texts Expand(std::string_view pattern) {
    const size_t open = pattern.find('{');
    if (open == pattern.npos) return {std::string(pattern)};
    // Counted from the open brace, not from the start of the pattern. In "A{1,2}B" open is 1 and
    // length 4, so the inside is 3 long and the rest starts at 6.
    const size_t length = ClosingBrace(pattern.substr(open));
    if (length == pattern.npos) {
        std::fprintf(stderr, "a brace isn't closed: %.*s\n", int(pattern.size()), pattern.data());
        std::exit(1);
    }
    const std::string_view inside = pattern.substr(open + 1, length - 1);
    // Only digits and dots make a range; "A..B" is a list with one part.
    const bool isRange =
        inside.find_first_not_of("0123456789.") == inside.npos && inside.find("..") != inside.npos;
    Texts expanded;
    const Texts ends = Expand(pattern.substr(open + length + 1));
    for (const std::string& part : isRange ? ExpandNumbers(inside) : ExpandParts(inside))
        for (const std::string& end : ends)
            expanded.push_back(std::string(pattern.substr(0, open)) + part + end);
    return expanded;
}

// The patterns of the file; one that goes on behind a comma may do so on the next line.
Texts ReadPatterns(std::istream& file) {
    Texts patterns;
    bool goesOn = false;
    for (std::string line; std::getline(file, line);) {
        // Takes out blanks within the line too, so an indented '#' still begins a comment. The
        // parameter is unsigned because isspace isn't defined for negative values.
        line.erase(std::remove_if(line.begin(), line.end(), [](unsigned char c) { return std::isspace(c); }),
                   line.end());
        // Skipped lines leave goesOn as it is, so a pattern may go on after a comment or an empty
        // line.
        if (line.empty() || line[0] == '#') continue;
        if (goesOn)
            patterns.back() += line;
        else
            patterns.push_back(line);
        goesOn = line.ends_with(',');
    }
    return patterns;
}

// An underscore comes before all letters and digits, like the blank that it stands for.
bool ComesBefore(const std::string& a, const std::string& b) {
    // In ASCII '_' comes after the capitals, so "AB" would stand before "A_B". Keys contain no
    // blanks by now, so no two different keys rank as equal and the set loses none.
    const auto rank = [](char letter) { return letter == '_' ? ' ' : letter; };
    return std::lexicographical_compare(a.begin(), a.end(), b.begin(), b.end(),
                                        [&](char x, char y) { return rank(x) < rank(y); });
}

}  // namespace

int main(int argc, char** argv) {
    // Without exactly two arguments no file is named, so no keys are read and the usage message
    // below is reached.
    std::ifstream patterns(argc == 3 ? argv[1] : "");
    std::ofstream result(argc == 3 ? argv[2] : "");
    std::set<std::string, bool (*)(const std::string&, const std::string&)> keys(ComesBefore);
    std::map<uint32_t, std::string> ids;
    for (const std::string& pattern : ReadPatterns(patterns)) {
        for (const std::string& key : Expand(pattern)) {
            keys.insert(key);
            // When the id is taken, emplace changes nothing and returns the earlier key for the
            // message. A key that the patterns give twice ends here as well, paired with itself.
            const auto [other, isNew] = ids.emplace(Veskaran::VantleCommon::IdHash(key), key);
            if (isNew) continue;
            std::fprintf(stderr, "%s and %s have the same id\n", key.c_str(), other->second.c_str());
            return 1;
        }
    }
    for (const std::string& key : keys)
        result << "STRING_KEY(" << key << ", " << Veskaran::VantleCommon::IdHash(key) << ")\n";
    // Closing writes out what is still buffered, so the check of result also notices a write that
    // fails at the very end.
    result.close();
    if (keys.empty() || !result) {
        std::fprintf(stderr, "usage: MakeStringIndex <patterns> <result>\n");
        return 1;
    }
    return 0;
}
