#pragma once

#include <map>
#include <string>

namespace Veskaran::QuorvelEngine {

class Card;

// Where each card of the running match lies; a card in two places has both, separated by a blank.
std::map<const Card*, std::string> FindCardPlaces();

// Fails the running test for every deck card that isn't in exactly one place. Only between match events,
// since a card changes its place within one.
void ExpectEveryCardInOnePlace();

}  // namespace Veskaran::QuorvelEngine
