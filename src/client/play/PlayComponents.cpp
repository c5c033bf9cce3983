#include "client/play/Fireworks.h"
#include "client/play/MapCameraDirector.h"
#include "client/play/PlayGameState.h"
#include "client/play/audio/BoardListener.h"
#include "client/play/audio/GameAudioController.h"

namespace Veskaran::QuorvelVantle {

void RegisterPlayComponents() {
    Vantle::RegisterComponents<PlayGameState, MapCameraDirector, GameAudioController, BoardListener,
                               Fireworks>();
}

}  // namespace Veskaran::QuorvelVantle
