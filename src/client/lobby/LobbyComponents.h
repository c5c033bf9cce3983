#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterLobbyComponents();

}  // namespace Veskaran::QuorvelVantle
