#include "client/lobby/MultiplayerQueuePlayerIcon.h"

#include "client/session/Lobby.h"
#include "client/ui/UILabel.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/session/MatchmakingPlayers.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(MultiplayerQueuePlayerIcon, PlayerIndex, Icon, Empty, Leader, Friend, Public, AI, ReadyTick,
              TimedOut, Label)

void MultiplayerQueuePlayerIcon::Refresh() const {
    const QueuedPlayerPtr entry = Lobby::PlayerAt(PlayerIndex);
    const bool isTimedOut = entry && entry->NetworkPlayer && entry->NetworkPlayer->IsConnectionTimedOut();
    Icon->SetSprite(LookOf(entry.get()));
    TimedOut->SetActive(isTimedOut);
    ReadyTick->SetActive(entry && entry->IsReady() && !isTimedOut && Lobby::Session().IsMatchmaking());
    if (!Label) return;
    Label->SetPlayerText(isTimedOut || ReadyTick->ActiveSelf() ? "" : std::to_string(PlayerIndex + 1));
}

const std::string& MultiplayerQueuePlayerIcon::LookOf(const QueuedPlayer* entry) const {
    if (!entry) return Empty;
    if (!entry->NetworkPlayer) return AI;
    if (entry->FriendGroup() == 0) return Empty;
    if (!entry->IsLocalPlayer() && !entry->IsFriend(MultiplayerService::LocalNetworkPlayer().get()))
        return Public;
    const bool leads =
        MultiplayerService::IsMaster(entry->NetworkPlayer) && Lobby::Session().Players().IsMatchWithFriends();
    return leads ? Leader : Friend;
}

}  // namespace Veskaran::QuorvelVantle
