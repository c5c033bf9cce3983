#pragma once

#include "common/core/Enum.h"

namespace Veskaran::VantleCommon {

// Why a connection failed or ended. The numbers travel between peers and never change.
ENUM(NetworkErrorCode, int, None, Failure, NoConnection, Disconnected, NoMatchmakingService, Timeout,
     InvalidParameters, RoomDoesNotExist, RandomRoomDoesNotExist, RoomNameAlreadyExists, RoomFull, RoomClosed,
     PeerLeftRoom, PeerKicked, PeerKickedAFK, PeerTimeout, PeerTimeoutDisconnect, PeerKickedNotReady,
     NotSignedIn, SignedOut, Forbidden, AgeRestricted, NoUserRegistered, SystemUpdateRequired,
     GameUpdateRequired, NotAuthoritized = 26, VersionMismatch, AccountBanned)

}  // namespace Veskaran::VantleCommon
