/*
 * Registers the concrete game states of the HUD as components, in one function that gathers their
 * headers. The calls are grouped by kind, and each passes its classes as template arguments. A new
 * state needs its header included here and its class added to one of the lists.
 */
#include "client/hud/states/ChooseRumourGameState.h"
#include "client/hud/states/ConfirmGameState.h"
#include "client/hud/states/EncounterGameStates.h"
#include "client/hud/states/EncounterQuestGameState.h"
#include "client/hud/states/ExploreGameState.h"
#include "client/hud/states/GainSpiritStoneGameState.h"
#include "client/hud/states/HeroShelfGameState.h"
#include "client/hud/states/KingsDeclarationGameState.h"
#include "client/hud/states/LoseSpiritStoneGameState.h"
#include "client/hud/states/PlayerDisconnectedGameState.h"
#include "client/hud/states/SpawnNightSpiritStoneGameState.h"
#include "client/hud/states/SpawnQuestGameState.h"
#include "client/hud/states/VisualizeCardLossStates.h"
#include "client/hud/states/VisualizeKingsEffectState.h"

namespace Veskaran::QuorvelVantle {

void RegisterGameStates() {
    // The shared bases VisualizeCardLossState and VisualizeShelfLossState aren't listed: each has
    // a pure virtual method, Show or ShowOnShelf, so neither can be instantiated.
    Vantle::RegisterComponents<VisualizeCardsLostFromShelfState, VisualizeCardsStolenFromHandState,
                               VisualizeCardsStolenFromShelfState>();
    // Both King's declaration states are listed by their own class; DeclarationEffectState, which
    // they share, is not.
    Vantle::RegisterComponents<ChooseRumourGameState, SpawnQuestGameState, EncounterQuestGameState,
                               ExploreGameState, KingsDeclarationGameState,
                               KingsDeclarationNightPhaseGameState>();
    Vantle::RegisterComponents<GainSpiritStoneGameState, LoseSpiritStoneGameState,
                               SpawnNightSpiritStoneGameState, VisualizeKingsEffectState>();
    Vantle::RegisterComponents<InteractiveCombatGameState, InteractivePerilChallengeGameState,
                               PeekEncounterGameState, PerilVisionGameState>();
    Vantle::RegisterComponents<ConfirmGameState, HeroShelfGameState, PlayerDisconnectedGameState>();
}

}  // namespace Veskaran::QuorvelVantle
