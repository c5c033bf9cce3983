#pragma once

#include <string_view>

#include "common/core/Enum.h"
#include "engine/core/CoreEnums.h"

namespace Veskaran::QuorvelVantle {

// What a player can do in a room, in the order of the menu.
ENUM(QueueAction, int, FindGame, ServeFriends, Ready, RecruitAI, HouseRules, InviteFriends, ShowCode,
     JoinRoom, Leave)

// Everything that decides which of the actions are offered.
struct QueueSituation {
    QuorvelEngine::GameLobbyType LobbyType = QuorvelEngine::GameLobbyType::None;
    bool ShowsRoom = false;  // not between rooms, nor behind the platform's invitation dialog
    bool IsCountingDown = false;
    bool IsSearching = false;
    bool IsMaster = false;
    bool IsWithFriends = false;
    bool IsReady = false;
    bool AreSeatsTaken = false;
    bool IsRoomFull = false;  // and everybody can be reached, which takes whoever comes some seconds
    bool IsAIEnabled = false;
    bool HasAIPlayers = false;
    bool CanInvite = false;
    bool UsesRoomCodes = false;
    bool ShowsRoomCode = false;
    bool HasLeftParty = false;     // since the screen came up
    bool IsWithoutServer = false;  // so nobody else is to be found
    bool AwaitsFriends = false;    // who are still to come from the last match
    int Humans = 0;
    int PenaltySeconds = 0;

    bool operator==(const QueueSituation&) const = default;
};

struct QueueOffer {
    std::string_view Label;  // a key
    bool IsListed = false;
    bool IsUsable = false;
    std::string_view Obstacle{};  // the key of why it isn't, unless that is plain
};

QueueOffer OfferOf(QueueAction action, const QueueSituation& situation);
// The key of the line that says what the room waits for. That of a countdown takes its seconds.
std::string_view StatusOf(const QueueSituation& situation, int countdown);

}  // namespace Veskaran::QuorvelVantle
