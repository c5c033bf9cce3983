#include "client/match/MatchComponents.h"

#include "client/match/GameController.h"
#include "client/match/PlayGameState.h"
#include "client/match/PlayerInput.h"
#include "client/match/StandInAnswers.h"
#include "client/match/states/ConfirmGameState.h"
#include "client/match/states/HeroShelfGameState.h"
#include "client/match/states/PlayerDisconnectedGameState.h"

namespace Veskaran::QuorvelVantle {

void RegisterMatchComponents() {
    Vantle::RegisterComponents<GameController, PlayerInput, StandInAnswers>();
    Vantle::RegisterComponents<PlayGameState, ConfirmGameState, HeroShelfGameState,
                               PlayerDisconnectedGameState>();
}

}  // namespace Veskaran::QuorvelVantle
