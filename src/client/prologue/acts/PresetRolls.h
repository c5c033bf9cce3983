#pragma once

#include "client/session/ISaveGameData.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/SimpleTransaction.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// What the first dice of the next combat and of the next peril will show. Each list serves one encounter.
class PresetRolls : public Vantle::SceneBehaviour, public QuorvelEngine::ISaveGameData {
public:
    using Symbols = std::vector<QuorvelEngine::DiceSymbol>;

    // Symbols that are set while an encounter of that kind is under way go with it, unused.
    void SetPresetRollResultSymbols(Symbols attackerSymbols, Symbols defenderSymbols);
    void SetPresetRollResultSymbols(Symbols perilSymbols) { _perilSymbols = std::move(perilSymbols); }

    void ListSaveGameData(Common::MemberList& members) override;

protected:
    void OnWake() override;

private:
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    void OnStartCombatState(QuorvelEngine::CombatState state);
    void OnCompleteCombatState(QuorvelEngine::CombatState state);
    void OnCombatAbort() { SetPresetRollResultSymbols({}, {}); }
    void OnStartPerilState(QuorvelEngine::PerilChallengeState state);
    void OnPerilOver() { _perilSymbols.clear(); }

    Symbols _attackerSymbols, _defenderSymbols, _perilSymbols;
    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
