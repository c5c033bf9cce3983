#pragma once

#include <vector>

#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "stage/templates/Component.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

class BoardIcon;

// Hands each state of an interactive combat to the combat menu, and offers a look into the fights of others.
// The presenter's CombatDriver moves the combat on, and plays the quick ones alone.
class CombatManager : public Common::SceneBehaviourSingleton<CombatManager> {
public:
    using Symbols = std::vector<QuorvelEngine::DiceSymbol>;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    struct Message {
        struct InteractiveCombatStart : Common::IMessage<InteractiveCombatStart, void()> {};
        // A hold point: the figures have closed in.
        struct PreBattleAnimationsComplete
            : Common::IMessage<PreBattleAnimationsComplete, void(TransactionPtr transaction)> {};
        struct ActivateCombatPeeking : Common::IMessage<ActivateCombatPeeking, void()> {};
    };

    Vantle::Prefab PeekCombatPrefab;
    float PostCombatScreenApplyDelay = .75f;

    // What the dice of the next combat are to show.
    Symbols AttackerPresetRollResultSymbols, DefenderPresetRollResultSymbols;
    void SetPresetRollResultSymbols(Symbols attackerSymbols, Symbols defenderSymbols);

    void PeekIntoCombat();

protected:
    void InitSingletonInstance() override;

private:
    using CombatState = QuorvelEngine::CombatState;

    void OnPrepareCombatState(CombatState state, TransactionPtr transaction);
    void OnStartCombatState(CombatState state, TransactionPtr transaction);
    void OnCompleteCombatState(CombatState state, TransactionPtr transaction);
    void OnPrepareToStrike(TransactionPtr transaction);
    void AbortCombat();
    void CreatureCompleteCardBurning(QuorvelEngine::Creature* creature,
                                     QuorvelEngine::CardBurnContext context);

    void ApplyPresets();
    Vantle::Routine Approach();
    void CreatePeekIcon();
    void CleanUp();

    QuorvelEngine::HeldTransaction _step;
    Vantle::WeakReference<BoardIcon> _peekIcon;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(CombatManager)
};

}  // namespace Veskaran::QuorvelVantle
