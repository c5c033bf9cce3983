#pragma once

#include <string>
#include <string_view>

#include "assets/Forward.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

enum class Ground { Paper, Ink };

// Markup for words in the colour of a hero's seat, made darker or lighter until they can be read there.
std::string InSeatColor(std::string_view words, const QuorvelEngine::HeroAsset& hero, Ground ground);

// A computer player's name is translated, a human's never. Show it with UILabel::SetPlayerText.
std::string PlayerName(const QuorvelEngine::Player& player);
// The same, but that a computer among humans is called what it is, and that it has taken over a seat.
std::string WhoPlays(const QuorvelEngine::Player& player);

// The name of a player's hero, with his own name too if he is another human: "Hroar · Anna". Wherever there
// is room for one line about a player, it is this one. Before he has a hero, it is his own name.
std::string FullName(const QuorvelEngine::Player& player);
std::string FullName(const QuorvelEngine::HeroAsset* hero, const QuorvelEngine::Player& player);

}  // namespace Veskaran::QuorvelVantle
