#include "client/hud/states/EncounterGameStates.h"
#include "client/play/PlayGameState.h"
#include "engine/combat/Combat.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void PlayGameState::HandleInteractiveCombat() {
    const Combat& combat = *BaseGame::Instance()->Combat();
    if (combat.LocalPlayerInCombat() || combat.KingInCombat()) Present<InteractiveCombatGameState>(__func__);
}

void PlayGameState::OnPerilChallengeStart(PerilChallenge* challenge) {
    if (challenge->LocalPlayerInPeril()) Present<InteractivePerilChallengeGameState>(__func__);
}

void PlayGameState::OnActivatePerilVision(Peril* peril, Vantle::SceneObject* icon) {
    if (auto* state = PresentIfFree<PerilVisionGameState>()) state->Show(*peril, *icon);
}

void PlayGameState::OnActivatePeeking() { PresentIfFree<PeekEncounterGameState>(); }

}  // namespace Veskaran::QuorvelVantle
