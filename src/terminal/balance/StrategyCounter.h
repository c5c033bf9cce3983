#pragma once

#include "common/messaging/MessageRegister.h"
#include "terminal/balance/Tally.h"

namespace Veskaran::QuorvelEngine {

class CombatResult;
class Hero;
class ITurnTaker;

// Counts which victories the computer players play for, and how near they come to the King.
class StrategyCounter {
public:
    explicit StrategyCounter(Tally& tally);

private:
    void OnEndTurn(ITurnTaker* turnTaker);
    void OnEnterPalace(Hero* hero);
    void OnCombatEnd(CombatResult* result);

    Tally& _tally;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelEngine
