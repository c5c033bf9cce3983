#pragma once

#include <list>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {

enum class CardType : int;

// A test match with the King on his tile, whose declarations need no choice. Each quadrant of the board holds
// every second tile of every second row.
class KingMatch : public TestMatch {
public:
    explicit KingMatch(const Rows& rows = {". . . .", " . . ."});

    QuorvelEngine::King* King() const { return BaseGame::Instance()->King(); }

    // Perils for any tile off the palace, one of each in the decks.
    void AddPerils(const std::vector<std::pair<std::string, CardType>>& cards);

    // A card in nobody's hand.
    Card* AddCard(CardType type);

    // A declaration comes into force, its night part runs, and the next declaration ends it.
    void Declare(const KingsDeclarationInfo& declaration);
    void PassNight();
    void Revoke();

private:
    std::vector<std::unique_ptr<const Card>> _cards;
    std::list<KingsDeclarationInfo> _declarations;  // the King points to the one in force
};

}  // namespace Veskaran::QuorvelEngine
