#include "net/matchmaking/NetworkService.h"

#include "net/matchmaking/Matchmaking.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::VantleCommon {

void NetworkService::OnWake() { _matchmaking = SceneObject().Component<VantleCommon::Matchmaking>(); }

void NetworkService::OnDisable() {
    MessageRegister.Clear();
    EventRegister.Clear();
}

}  // namespace Veskaran::VantleCommon
