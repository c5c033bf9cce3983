#pragma once

#include <string>

#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

// Puts the hero's name wherever the text says "<hero>".
std::string WithHeroName(std::string text, const QuorvelEngine::BaseCreature& hero);
std::string NameOfCreature(const QuorvelEngine::BaseCreature& creature);
// The same, with the name of the friend who plays it. None of it is markup.
std::string NameWithPlayer(const QuorvelEngine::BaseCreature& creature);
// The name as it stands in the middle of a sentence: "the King", "a Bane", "Sigga · Anna".
std::string NameInSentence(const QuorvelEngine::BaseCreature& creature);
// The sound by which the hero's clan is known; empty without one.
std::string ClanStingOf(const QuorvelEngine::Hero& hero);
// The opacity of the words on a plaque that unrolls or spins. They show only while it is as good as open,
// since squeezed letters look broken.
float LegibilityAt(float openness);

}  // namespace Veskaran::QuorvelVantle
