#include "client/lobby/MultiplayerLobby.h"

#include "client/ui/UILabel.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(MultiplayerLobby, Slots, Status)

}  // namespace Veskaran::QuorvelVantle
