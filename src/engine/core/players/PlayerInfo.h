#pragma once

#include <string>

#include "common/core/NetworkPlayerId.h"
#include "common/saving/Saved.h"
#include "engine/core/CoreEnums.h"

namespace Veskaran::QuorvelEngine {

// The facts from which the player of a seat is made.
struct PlayerConfig {
    std::string Name;
    QuorvelEngine::PlayerId PlayerId = QuorvelEngine::PlayerId::Invalid;
    VantleCommon::NetworkPlayerId NetworkPlayerId;
    // The seat of the peer that runs this seat.
    QuorvelEngine::PlayerId HostPlayerId = QuorvelEngine::PlayerId::Invalid;

    std::string ToString() const;
};

// The identity of a seat, as its player keeps it.
struct PlayerInfo {
    PlayerInfo() = default;
    PlayerInfo(PlayerType type, const PlayerConfig& config);

    std::string Name;
    PlayerId Id = PlayerId::Invalid;
    VantleCommon::NetworkPlayerId NetworkPlayerId;
    // Invalid for computer players and for a seat whose human has left.
    PlayerId HostPlayerId = PlayerId::Invalid;
    PlayerState State = PlayerState::None;
    PlayerType Type = PlayerType::Local;

    std::string ToString() const;

    SAVED_RECORD(PlayerInfo)
};

}  // namespace Veskaran::QuorvelEngine
