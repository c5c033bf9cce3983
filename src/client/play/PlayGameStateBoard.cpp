// What the states show on the board itself: spirit stones and the King's cards.

#include "client/hud/states/GainSpiritStoneGameState.h"
#include "client/hud/states/SpawnNightSpiritStoneGameState.h"
#include "client/hud/states/VisualizeKingsEffectState.h"
#include "client/play/PlayGameState.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/players/Player.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

void PlayGameState::ResolveNightSpiritStoneSpawned(Tile* stoneCircleTile, TransactionPtr transaction) {
    if (auto* state = Present<SpawnNightSpiritStoneGameState>(__func__))
        state->Begin(stoneCircleTile, transaction);
}

// A stone that no state takes, the tile's view removes.
void PlayGameState::HandleCreatureGainSpiritStone(Tile* tile, Creature* creature) {
    if (creature != BaseGame::Instance()->LocalPlayer()->Creature()) return;
    if (auto* state = PresentFind<GainSpiritStoneGameState>()) state->GainSpiritStoneFromTile(tile);
}

void PlayGameState::OnKingPrepareToPlayCards(GameFlowTransactionPtr transaction) {
    InterruptPushedState(__func__, true);
    const Vantle::WeakReference<GameState> state =
        PushFromTemplate<VisualizeKingsEffectState>(VisualizeKingsEffectDefaultStatePrefab);
    const auto finish = [state] {
        if (state && !state->IsFinished()) state->FinishState();
    };
    transaction->InsertCompleteAction(finish);
    transaction->InsertAbortAction([finish](TransactionPtr) { finish(); });
}

}  // namespace Veskaran::QuorvelVantle
