#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {

enum class PlayerActionType : int;

// Decides for the person at this device where no screen does: draws from any deck, takes any rumour, the
// first way through a quest and any declaration.
class LocalPlayerAnswers {
public:
    // Acts for the person when it is his turn.
    using Action = void (*)();

    // The answers that are given here; the rest is left to the screens.
    struct Duties {
        bool Draws, Rumours, Quests, Declarations, CountsActions;
    };

    // Without an action the person acts himself.
    explicit LocalPlayerAnswers(Pump& pump, Action action = &CompleteTurn,
                                Duties duties = {true, true, true, true, true});

    // Ends the turn of the local player, unless it is ending already.
    static void CompleteTurn();
    // Takes a step to any side, or ends the turn when there is none to take.
    static void Wander();

private:
    void OnTakeAction();
    void OnDrawCardsFromDecks(int cardCapacity, TransactionPtr transaction);
    void OnForceChooseRumour(ResultTransactionPtr<bool> transaction);
    void OnEncounterQuest(Quest* quest);
    void OnBeginDeclaration(KingsDeclaration* declaration);
    void OnPlayerAction(Player* player, PlayerActionType action);

    Pump& _pump;
    Action _action;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelEngine
