#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/CoreEnums.h"
#include "net/rooms/NetworkPlayerPtr.h"

namespace Veskaran::QuorvelVantle {

// One of those who wait for a match.
struct QueuedPlayer {
    std::string Name;
    VantleCommon::NetworkPlayerPtr NetworkPlayer{};  // null for a computer player
    // People get their seats when the match is made.
    QuorvelEngine::PlayerId PlayerId = QuorvelEngine::PlayerId::Invalid;

    bool IsAI() const { return !NetworkPlayer; }
    bool IsLocalPlayer() const;
    bool IsRemote() const;
    bool IsReady() const;
    int FriendGroup() const;
    bool IsFriend(const VantleCommon::NetworkPlayer* other) const;
};

// Rows on the screen keep those who have left.
using QueuedPlayerPtr = std::shared_ptr<QueuedPlayer>;

// The seats of the room as they fill before a match.
class PreGameQueue {
public:
    using List = std::vector<QueuedPlayerPtr>;

    static PreGameQueue& Instance();

    // In the order of their arrival.
    const List& Players() const { return _players; }
    List AIPlayers() const;
    List NetworkPlayers() const;
    List RemotePlayers() const;
    // The players in the order of the screen: the local player, the other people, the computer players.
    List SortedPlayers() const;

    // All null when there is none such.
    QueuedPlayerPtr LocalPlayer() const;
    QueuedPlayerPtr GetPlayer(const VantleCommon::NetworkPlayerPtr& networkPlayer) const;
    QueuedPlayerPtr GetNetworkPlayerByPlayerId(QuorvelEngine::PlayerId seat) const;
    QueuedPlayerPtr GetAIPlayer(QuorvelEngine::PlayerId seat) const;
    // By id, whichever object stands for it.
    bool IsPlayerQueued(const VantleCommon::NetworkPlayerPtr& networkPlayer) const;

    QueuedPlayerPtr InitNetworkPlayer(const VantleCommon::NetworkPlayerPtr& networkPlayer);
    QueuedPlayerPtr InitAIPlayer(QuorvelEngine::PlayerId seat);
    void RemovePlayer(QueuedPlayerPtr entry) { std::erase(_players, entry); }
    void ClearAIPlayers();
    void Clear() { _players.clear(); }

private:
    QueuedPlayerPtr AddPlayer(QueuedPlayer entry);

    List _players;
};

}  // namespace Veskaran::QuorvelVantle
