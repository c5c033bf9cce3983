/*
 * Keeps one list of those who wait for a match, people and computer players alike, in the order
 * they were added. An entry without a network player counts as a computer player, and the queries
 * rest on that test. They filter or search the list and hand out shared pointers to the same
 * entries, so a change made through one shows everywhere.
 */
#include "net/session/PreGameQueue.h"

#include <algorithm>
#include <functional>

#include "common/text/Format.h"
#include "localisation/StringTable.h"
#include "net/rooms/NetworkPlayer.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::NetworkPlayerPtr;

namespace {

using QueueTest = std::function<bool(const QueuedPlayer&)>;

// The list is taken by value, so erasing from it leaves the queue itself untouched.
PreGameQueue::List Those(PreGameQueue::List entries, const QueueTest& fits) {
    std::erase_if(entries, [&](const QueuedPlayerPtr& entry) { return !fits(*entry); });
    return entries;
}

QueuedPlayerPtr FirstOf(const PreGameQueue::List& entries, const QueueTest& fits) {
    const auto found =
        std::ranges::find_if(entries, [&](const QueuedPlayerPtr& entry) { return fits(*entry); });
    return found == entries.end() ? nullptr : *found;
}

}  // namespace

bool QueuedPlayer::IsLocalPlayer() const { return NetworkPlayer && NetworkPlayer->IsLocal(); }
// Not the opposite of IsLocalPlayer: for a computer player both are false.
bool QueuedPlayer::IsRemote() const { return NetworkPlayer && !NetworkPlayer->IsLocal(); }
bool QueuedPlayer::IsReady() const { return NetworkPlayer && NetworkPlayer->IsReady(); }
int QueuedPlayer::FriendGroup() const { return NetworkPlayer ? NetworkPlayer->FriendGroup() : 0; }

bool QueuedPlayer::IsFriend(const VantleCommon::NetworkPlayer* other) const {
    return NetworkPlayer && NetworkPlayer->IsFriend(other);
}

PreGameQueue& PreGameQueue::Instance() {
    static PreGameQueue queue;
    return queue;
}

PreGameQueue::List PreGameQueue::AIPlayers() const { return Those(_players, &QueuedPlayer::IsAI); }
PreGameQueue::List PreGameQueue::RemotePlayers() const { return Those(_players, &QueuedPlayer::IsRemote); }

PreGameQueue::List PreGameQueue::NetworkPlayers() const {
    return Those(_players, std::not_fn(&QueuedPlayer::IsAI));
}

PreGameQueue::List PreGameQueue::SortedPlayers() const {
    List sorted = _players;
    std::ranges::stable_sort(sorted, {}, [](const QueuedPlayerPtr& entry) {
        // False sorts before true. A local player with sort order 5 gives (false, false, 5) and so
        // precedes a remote one with (false, true, 2); a computer player in seat 1 gives (true,
        // true, 1) and comes last. The choice in the third key also keeps a computer player's null
        // pointer from being followed. Equal keys stay in order of arrival.
        return std::tuple(entry->IsAI(), !entry->IsLocalPlayer(),
                          entry->IsAI() ? int(entry->PlayerId) : entry->NetworkPlayer->SortOrder());
    });
    return sorted;
}

QueuedPlayerPtr PreGameQueue::LocalPlayer() const { return FirstOf(_players, &QueuedPlayer::IsLocalPlayer); }

QueuedPlayerPtr PreGameQueue::GetPlayer(const NetworkPlayerPtr& networkPlayer) const {
    return FirstOf(_players, [&](const QueuedPlayer& entry) {
        // Without the IsAI test a null argument would match the first computer player.
        return !entry.IsAI() && entry.NetworkPlayer == networkPlayer;
    });
}

QueuedPlayerPtr PreGameQueue::GetNetworkPlayerByPlayerId(QuorvelEngine::PlayerId seat) const {
    // People hold the Invalid seat until the match is made, so asking for Invalid finds the first
    // of them without a seat.
    return FirstOf(_players,
                   [&](const QueuedPlayer& entry) { return !entry.IsAI() && entry.PlayerId == seat; });
}

QueuedPlayerPtr PreGameQueue::GetAIPlayer(QuorvelEngine::PlayerId seat) const {
    return FirstOf(_players,
                   [&](const QueuedPlayer& entry) { return entry.IsAI() && entry.PlayerId == seat; });
}

bool PreGameQueue::IsPlayerQueued(const NetworkPlayerPtr& networkPlayer) const {
    return networkPlayer && FirstOf(_players, [&](const QueuedPlayer& entry) {
               return !entry.IsAI() && entry.NetworkPlayer->Id() == networkPlayer->Id();
           });
}

QueuedPlayerPtr PreGameQueue::InitNetworkPlayer(const NetworkPlayerPtr& networkPlayer) {
    // The seat stays Invalid here, and no earlier entry for the same player is looked for.
    return AddPlayer({.Name = networkPlayer->Name(), .NetworkPlayer = networkPlayer});
}

QueuedPlayerPtr PreGameQueue::InitAIPlayer(QuorvelEngine::PlayerId seat) {
    const std::string_view kind = VantleCommon::StringTable::Instance()->GetText("UI_AI_PLAYER");
    // The network player stays null, which is what makes this a computer player. Seat 3 gets the
    // localised word followed by 3 as its name.
    return AddPlayer({.Name = Common::Format("{0} {1}", kind, int(seat)), .PlayerId = seat});
}

QueuedPlayerPtr PreGameQueue::AddPlayer(QueuedPlayer entry) {
    return _players.emplace_back(std::make_shared<QueuedPlayer>(std::move(entry)));
}

// Entries that others still hold live on after they leave the list.
void PreGameQueue::ClearAIPlayers() { _players = NetworkPlayers(); }

}  // namespace Veskaran::QuorvelVantle
