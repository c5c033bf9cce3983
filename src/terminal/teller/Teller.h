#pragma once

#include <set>

#include "common/messaging/MessageRegister.h"
#include "common/text/Format.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "terminal/teller/Names.h"
#include "terminal/teller/PlaceNames.h"
#include "terminal/teller/Story.h"

namespace Veskaran::QuorvelEngine {

// The text on which all tellers of a match work.
struct Telling {
    Telling(std::ostream& out, Paper paper) : Story(out, paper) {}

    QuorvelEngine::Story Story;
    PlaceNames Places;
    std::set<GameDatabaseAssetId> ExplainedCards;
};

// Listens to one subject of the match and tells what matters of it. A teller answers nothing and changes
// nothing.
class Teller {
protected:
    explicit Teller(Telling& telling) : _telling(telling) {}
    ~Teller() = default;

    QuorvelEngine::Story& Story() const { return _telling.Story; }
    PlaceNames& Places() const { return _telling.Places; }
    std::string Place(const Tile* tile) const {
        return QuorvelEngine::Story::MarkPlace(_telling.Places.For(tile));
    }
    // The card's main effect, when it is heard of for the first time.
    std::string NewRule(const Card& card) const;

    Common::MessageRegister _messages;

private:
    Telling& _telling;
};

}  // namespace Veskaran::QuorvelEngine
