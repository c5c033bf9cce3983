#pragma once

#include <vector>

#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// Burns a computer player's cards before its dice are rolled, one card a step, and rolls early once nothing
// more is worth it.
class CardBurner {
public:
    explicit CardBurner(OldAIPlayer& player) : _player(player) {}

    void Start(CardBurnContext context);

private:
    // The damage that the fight will probably do, by the rolls so far and the dice that are left.
    struct CombatOutlook {
        int DamageToSelf;
        int DamageToOpponent;
        int PiercesOfSelf;
    };
    // How many of the candidate cards would give each result, at most one for each die.
    struct BurnChoices {
        int Hits = 0;
        int Pierces = 0;
        int Blocks = 0;
    };

    void HandOverCombatStep();
    void CombatBurnCards();

    CombatOutlook EstimateCombat(const BaseDiceRollConfig& opponentRoll) const;
    BurnChoices CountBurnChoices() const;
    // None when no burn would change anything.
    std::vector<DiceResolution> ChooseResolutions(const BaseCreature& opponent) const;
    bool BurnFirst(const std::vector<DiceResolution>& wanted);
    std::vector<Card*> CalculatePerilBurnCards();
    DiceResolution BurnResolution(const Card* card) const;
    const BaseDiceRollConfig& Roll() const;

    OldAIPlayer& _player;
    int _diceRemaining = 0;
    int _burnAttempts = 0;  // steps without a burn until the dice are rolled
    std::vector<Card*> _burnCardsInHand;
};

}  // namespace Veskaran::QuorvelEngine
