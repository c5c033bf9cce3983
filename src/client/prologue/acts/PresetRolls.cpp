#include "client/prologue/acts/PresetRolls.h"

#include "common/saving/Saved.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/presenter/CombatDriver.h"
#include "engine/presenter/PerilDriver.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void PresetRolls::OnWake() {
    _messageRegister.Add<CombatDriver::Message::StartCombatState>(this, &PresetRolls::OnStartCombatState);
    _messageRegister.Add<CombatDriver::Message::CompleteCombatState>(this,
                                                                     &PresetRolls::OnCompleteCombatState);
    _messageRegister.Add<Combat::Message::Abort>(this, &PresetRolls::OnCombatAbort);
    _messageRegister.Add<PerilDriver::Message::StartPerilState>(this, &PresetRolls::OnStartPerilState);
    _messageRegister.Add<PerilChallenge::Message::End>(this, &PresetRolls::OnPerilOver);
    _messageRegister.Add<PerilChallenge::Message::Abort>(this, &PresetRolls::OnPerilOver);
}

void PresetRolls::SetPresetRollResultSymbols(Symbols attackerSymbols, Symbols defenderSymbols) {
    _attackerSymbols = std::move(attackerSymbols);
    _defenderSymbols = std::move(defenderSymbols);
}

void PresetRolls::OnStartCombatState(CombatState state) {
    if (state != CombatState::BattlePrep) return;
    const Combat& combat = *BaseGame::Instance()->Combat();
    combat.GetFighterConfig(CombatRole::Attacker)
        ->BaseDiceRollConfig()
        ->SetPresetRollResults(_attackerSymbols);
    combat.GetFighterConfig(CombatRole::Defender)
        ->BaseDiceRollConfig()
        ->SetPresetRollResults(_defenderSymbols);
}

void PresetRolls::OnCompleteCombatState(CombatState state) {
    if (state == CombatState::Resolution) SetPresetRollResultSymbols({}, {});
}

void PresetRolls::OnStartPerilState(PerilChallengeState state) {
    BaseDiceRollConfig* dice = BaseGame::Instance()->ActivePerilChallenge()->BaseDiceConfig();
    if (dice && state == PerilChallengeState::BuildDiceRollConfig) dice->SetPresetRollResults(_perilSymbols);
}

void PresetRolls::ListSaveGameData(Common::MemberList& members) {
    static const Common::MemberNames names(
        "CombatAttackerPresetRollResultSymbols, CombatDefenderPresetRollResultSymbols, "
        "PerilsPresetRollResultSymbols");
    members.Add(names, {_attackerSymbols, _defenderSymbols, _perilSymbols});
}

}  // namespace Veskaran::QuorvelVantle
