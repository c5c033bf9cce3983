#include "client/match/MatchComponents.h"

#include "client/match/GameController.h"
#include "client/match/PlayGameState.h"
#include "client/match/PlayerInput.h"
#include "client/match/StandInAnswers.h"
#include "client/match/states/HeroShelfGameState.h"

namespace Veskaran::QuorvelVantle {

void RegisterMatchComponents() {
    Vantle::RegisterComponents<GameController, PlayerInput, StandInAnswers>();
    Vantle::RegisterComponents<PlayGameState, HeroShelfGameState>();
}

}  // namespace Veskaran::QuorvelVantle
