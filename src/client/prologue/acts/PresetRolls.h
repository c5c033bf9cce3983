#pragma once

#include "client/hub/ISaveGameData.h"
#include "common/messaging/MessageRegister.h"
#include "engine/cards/CardEnums.h"
#include "engine/core/SimpleTransaction.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// What the first dice of the next combat and of the next peril will show. Each list serves one encounter.
class PresetRolls : public Vantle::SceneBehaviour, public QuorvelEngine::ISaveGameData {
public:
    std::vector<QuorvelEngine::DiceSymbol> AttackerSymbols, DefenderSymbols, PerilSymbols;

    void ListSaveGameData(Common::MemberList& members) override;

protected:
    void OnWake() override;
    void OnDestroy() override { _messageRegister.Clear(); }

private:
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    void OnStartCombatState(QuorvelEngine::CombatState state, TransactionPtr);
    void OnCompleteCombatState(QuorvelEngine::CombatState state, TransactionPtr);
    void OnCombatAbort(TransactionPtr) { AttackerSymbols = DefenderSymbols = {}; }
    void OnStartPerilState(QuorvelEngine::PerilChallengeState, TransactionPtr);

    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
