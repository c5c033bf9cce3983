#include "client/match/MatchComponents.h"

#include "client/match/Fireworks.h"
#include "client/match/GameController.h"
#include "client/match/PlayGameState.h"
#include "client/match/PlayerInput.h"
#include "client/match/states/ChooseRumourGameState.h"
#include "client/match/states/ConfirmGameState.h"
#include "client/match/states/EncounterGameStates.h"
#include "client/match/states/EncounterQuestGameState.h"
#include "client/match/states/ExploreGameState.h"
#include "client/match/states/GainSpiritStoneGameState.h"
#include "client/match/states/HeroShelfGameState.h"
#include "client/match/states/KingsDeclarationGameState.h"
#include "client/match/states/LoseSpiritStoneGameState.h"
#include "client/match/states/PlayerDisconnectedGameState.h"
#include "client/match/states/SpawnNightSpiritStoneGameState.h"
#include "client/match/states/SpawnQuestGameState.h"
#include "client/match/states/VisualizeCardLossStates.h"
#include "client/match/states/VisualizeKingsEffectState.h"
#include "client/match/timer/TimerManager.h"
#include "client/match/timer/TimerPanel.h"
#include "client/match/timer/UIAfkWarningButton.h"
#include "client/match/utilities/SceneUtilities.h"

namespace Veskaran::QuorvelVantle {

void RegisterMatchComponents() {
    Vantle::RegisterComponents<GameController, PlayerInput, Fireworks>();
    Vantle::RegisterComponents<VisualizeCardsLostFromShelfState, VisualizeCardsStolenFromHandState,
                               VisualizeCardsStolenFromShelfState>();
    Vantle::RegisterComponents<ChooseRumourGameState, SpawnQuestGameState, EncounterQuestGameState,
                               ExploreGameState, KingsDeclarationGameState,
                               KingsDeclarationNightPhaseGameState>();
    Vantle::RegisterComponents<TimerManager, TimerPanel, UIAfkWarningButton>();
    Vantle::RegisterComponents<Rotate, SetSkinnedMeshUpdateRate, ShowFPS, SnapshotToLocalPosition>();
    Vantle::RegisterComponents<GainSpiritStoneGameState, LoseSpiritStoneGameState,
                               SpawnNightSpiritStoneGameState, VisualizeKingsEffectState>();
    Vantle::RegisterComponents<InteractiveCombatGameState, InteractivePerilChallengeGameState,
                               PeekEncounterGameState, PerilVisionGameState>();
    Vantle::RegisterComponents<PlayGameState, ConfirmGameState, HeroShelfGameState,
                               PlayerDisconnectedGameState>();
}

}  // namespace Veskaran::QuorvelVantle
