#pragma once

#include <stdexcept>
#include <string>
#include <vector>

#include "common/core/Enum.h"

namespace Piloting {

// Ends the script; it says what was wrong.
class StepFailure : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// One line of a script, read word by word. Quotes keep words together; "#" at a word's start begins a
// comment. Whatever is missing or can't be read throws StepFailure.
class Step {
public:
    explicit Step(std::string_view line);

    bool IsAtEnd() const { return _next == _words.size(); }
    bool IsQuoteNext() const { return !IsAtEnd() && _words[_next].IsQuoted; }
    // Takes the next word only if it is this one.
    bool Take(std::string_view word);

    // Each reader is told what the word stands for, to name it in a failure.
    std::string Word(std::string_view what);
    float Number(std::string_view what);
    int Integer(std::string_view what);
    // All words that are left, with a blank between them.
    std::string Rest(std::string_view what);
    void ExpectEnd() const;

private:
    struct Token {
        std::string Text;
        bool IsQuoted;
    };

    std::vector<Token> _words;
    size_t _next = 0;
};

// The member with this name in any letter case. The failure lists them all.
int64_t MemberNamed(const Veskaran::Common::EnumInfo& members, std::string_view name);

}  // namespace Piloting
