#pragma once

#include <optional>
#include <string>

namespace Veskaran::QuorvelVantle {

// Adds to the message that the connection is lost what becomes of the match, the search or the room. Any
// other message stays. Ask while the session is still where it has failed.
std::string WhatBecomesOfSession(const std::string& message);
// Likewise, whether there is a room with friends to which he can return.
bool CanReturnAfter(const std::string& message);

// Until the game gives up a server that is silent. None while it is heard, and none outside online play.
std::optional<int> SecondsOfOwnSilenceLeft();

// Who serves the rooms: the server, or a friend's game.
std::string NameOfServer();

// The server is silent, and is given up after so many more seconds.
std::string WhatSilenceMeans(int secondsLeft);

}  // namespace Veskaran::QuorvelVantle
