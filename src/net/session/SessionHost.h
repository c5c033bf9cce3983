#pragma once

#include <string>
#include <vector>

#include "assets/Forward.h"
#include "data/GameDatabaseAssetId.h"

class Random;

// What the session's components ask of the others on their object.
namespace Veskaran::QuorvelVantle {

// The hub.
class SessionHost {
public:
    // For the choices of computer players.
    virtual ::Random& SelectionRandom() const = 0;
    virtual bool IsAvailable(const QuorvelEngine::UnlockableGameDatabaseAsset* asset) const = 0;

protected:
    ~SessionHost() = default;
};

// The decks that the player has built. Without this component they are all empty.
class SavedDecks {
public:
    // In the deck's order, each card as often as the deck holds it.
    virtual std::vector<QuorvelEngine::GameDatabaseAssetId> CardsOfDeck(const std::string& name) = 0;

protected:
    ~SavedDecks() = default;
};

}  // namespace Veskaran::QuorvelVantle
