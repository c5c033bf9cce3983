#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

struct Pronouns {
    std::string_view Subject;  // he
    std::string_view Object;   // him
    std::string_view Possessive;
    std::string_view Reflexive;
};

// How the telling speaks of the match's creatures and cards. Heroes have the colour of their seat.

const Pronouns& PronounsOf(const BaseCreature* creature);
// For the margin.
std::string LabelOf(const BaseCreature* creature);
// For the middle of a sentence.
std::string NameFor(const BaseCreature* creature);
std::string NameFor(const Hero* hero);
// Once it has been spoken of: "the Bane".
std::string NameAgain(const BaseCreature* creature);
std::string NameFor(const Card* card);

// "1 settlement", "2 settlements"
std::string Count(int count, std::string_view thing);
// "a, b and c"
std::string JoinWords(const std::vector<std::string>& words);

// A text of the string table, or nothing.
std::string TextFor(std::string_view key);

}  // namespace Veskaran::QuorvelEngine
