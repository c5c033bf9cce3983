#pragma once

#include <vector>

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/presenter/CombatDriver.h"
#include "engine/presenter/PerilDriver.h"

namespace Veskaran::QuorvelEngine {

// Answers what the rules ask of the presentation, and holds the rules that are paced by it: respawning, the
// end of the match, the King's effects one after another. It is subscribed before all views, so a view is
// asked first, and what a view accepts is left to it.
class MatchPresenter {
public:
    struct Message {
        // A computer player on this peer chooses when the transaction completes.
        struct PrepareToChooseDeclaration
            : Common::IMessage<PrepareToChooseDeclaration,
                               void(KingsDeclaration* declaration, TransactionPtr transaction)> {};
    };

    explicit MatchPresenter(Pump& pump);

    // Whether the cards that the player has just played have taken effect, and a fight that one of them has
    // started somewhere else is over.
    static bool IsReadyToAct(const Player& player);
    // Nobody dies and no encounter runs.
    static bool IsBoardAtRest();

    // Draws one of the declarations on offer and asks for it.
    static void ChooseDeclaration(const KingsDeclaration& declaration);

private:
    void CompleteLater(const TransactionPtr& transaction);

    // Moments that only take time. What the message tells before its transaction doesn't matter.
    template <class... Told>
    void LetPass(Told..., TransactionPtr transaction) {
        CompleteLater(transaction);
    }
    void OnRouted(Creature* creature, Pos towardPos, TransactionPtr moveTransaction,
                  TransactionPtr networkTransaction);

    // The turns of computer players.
    void OnPrepareToTakeAction(AIPlayer* player, TransactionPtr takeAction);
    void OnPrepareToBurnCard(AIPlayer* player, TransactionPtr burnCard);

    // Death and the end of the match.
    void OnDeathBegin(Creature* creature, CreatureHealthChangeSource source, TransactionPtr transaction);
    void OnChangeHealth(const CreatureStatsChange& change);
    void OnDeathEnd(Creature* creature);

    // The King's effects.
    void OnApplyEffectInSequence(Creature* creature, TransactionPtr transaction);
    void OnApplyEffect(const KingsDeclarationInfo* declaration, TransactionPtr transaction);
    void OnApplySequenceComplete();
    void OnBeginKingsDecNightPhase(TransactionPtr nightPhaseComplete, TransactionPtr nightPhaseStart);
    void OnEndKingsDecNightPhaseSequence();
    void OnBeginDeclaration(KingsDeclaration* declaration);

    void OnSpawnNightSpiritStone(Tile* tile, TransactionPtr transaction);
    void OnHumanPlayerLeft(const std::string& name, PlayerId playerId);

    Pump& _pump;
    CombatDriver _combatDriver{_pump};
    PerilDriver _perilDriver{_pump};
    // Held until the steps of the effect, or of the night, are over.
    std::vector<TransactionPtr> _appliedEffects;
    std::vector<TransactionPtr> _nightPhases;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelEngine
