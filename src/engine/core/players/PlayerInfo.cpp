/*
 * Builds a seat's identity from its configuration and turns both into text for output.
 */
#include "engine/core/players/PlayerInfo.h"

#include "common/text/Format.h"

namespace Veskaran::QuorvelEngine {

// NetworkPlayerId and HostPlayerId are not listed here.
SAVED_MEMBERS(PlayerInfo, Name, Id, State, Type)

std::string PlayerConfig::ToString() const { return Common::Format("[PlayerConfig: name={0}]", Name); }

// The configuration has no state, so State starts as None.
PlayerInfo::PlayerInfo(PlayerType type, const PlayerConfig& config)
    : Name(config.Name),
      Id(config.PlayerId),
      NetworkPlayerId(config.NetworkPlayerId),
      HostPlayerId(config.HostPlayerId),
      Type(type) {}

std::string PlayerInfo::ToString() const {
    return Common::Format("[PlayerInfo: Name={0}, Id={1}, State={2}, Type={3}]", Name, Id, State, Type);
}

}  // namespace Veskaran::QuorvelEngine
