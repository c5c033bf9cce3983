#pragma once

#include <optional>
#include <string_view>

#include "engine/Forward.h"
#include "vantle/math/Vector3.h"

namespace Vantle {
class SceneObject;
}

namespace Veskaran::QuorvelVantle {

enum class CardLayer : int;

// What a card asks about the match and the screen around it.
namespace CardSurroundings {

QuorvelEngine::Player& LocalPlayer();
bool IsLocalPlayerBurningCards();
// False until the prologue has taught it, which comes late.
bool IsBurningAllowed(QuorvelEngine::CardBurnContext context);
// Whether burning the card does anything for the dice of the local hero; true while he has none.
bool HelpsInEncounter(const QuorvelEngine::Card& card);
// The key of why the card can be played nowhere now; empty if it can, or may be burnt.
std::string_view WhyUnplayable(const QuorvelEngine::Card& card);
// Whether the local player's hand holds a card that can be played somewhere now.
bool IsAnyPlayable();
// Whether dropping the card on this creature feeds the local hero's cauldron.
bool IsDevour(const QuorvelEngine::Card& card, const QuorvelEngine::Creature* target);
// Whether the local hero could play the card now on himself, or on the tile where he stands, if there were no
// cauldron.
bool WorksHere(const QuorvelEngine::Card& card);

// From pixels to the interface.
Vantle::Vector3 FromScreen(const Vantle::Vector3& screenPoint);
// Where an object of the board or of the interface is seen, in pixels.
Vantle::Vector3 ToScreen(const Vantle::SceneObject& object);
// The cauldron's place in the interface; nothing for a hero who carries none.
std::optional<Vantle::Vector3> CauldronPoint();
bool IsRendered(CardLayer layer);

}  // namespace CardSurroundings

}  // namespace Veskaran::QuorvelVantle
