#pragma once

#include <vector>

#include "engine/Forward.h"
#include "engine/board/Pos.h"

namespace Veskaran::QuorvelEngine {

// Chooses cards to play and what to play them on. It only asks for the play, like a person would; the rules
// verify every request. Each run returns the card it chose, or null.
class CardPlayPlanner {
public:
    explicit CardPlayPlanner(OldAIPlayer& player) : _player(player) {}

    Card* RunForSelf();
    Card* RunForCreatures();
    Card* RunForSettlements();
    // Lays traps where the computer players are expected to walk: on hostile routes, and not on its own.
    Card* RunForIntercepts();

    static bool IsBeneficialForTarget(const Card& card, const Creature& targetCreature);

private:
    // The higher its weight, the likelier a target; those at 0 or below are out.
    struct Target {
        Pos Position;
        float Weight;
    };
    using Targets = std::vector<Target>;

    Card* PlayCardsToTargets(const std::vector<Card*>& cards, Targets targets, bool toSettlements);
    std::vector<Card*> FindCandidates(bool toSettlements) const;
    bool TryPlay(const Card* card, Pos pos) const;
    bool TryDevour(const Card* card) const;
    bool TryPlayOnSelf(const Card* card) const;

    bool ValidateCard(const Card& card) const;
    bool ShouldPlayOnCreature(const Card& card, const Creature& targetCreature, bool isFriendly) const;
    bool DoesEffectMakeSense(const Card& card, const Creature& targetCreature) const;
    bool ShouldPlayOnTile(const Card& card, const Tile& tile) const;
    bool IsThreat(const Creature& creature) const;
    const QuorvelEngine::Creature& Creature() const;

    OldAIPlayer& _player;
};

}  // namespace Veskaran::QuorvelEngine
