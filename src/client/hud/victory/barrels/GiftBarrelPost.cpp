/*
 * Carries barrel shares and word of gifts between the network and the victory screen, and keeps
 * what arrives before anyone is there to read it. Network events become letters: with a living
 * reader a letter is read at once and raises the matching event, otherwise it waits in a list.
 * BeginMatch empties that list and forgets the reader. GiveTo names a reader and raises the whole
 * backlog, so the reader must have subscribed to the events before that call. Outgoing messages
 * look up the room member who belongs to a player, and are not sent if there is none.
 */
#include "client/hud/victory/barrels/GiftBarrelPost.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "client/session/MetaGame.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/matchmaking/NetworkManager.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/session/MultiplayerController.h"
#include "services/inventory/Inventory.h"
#include "services/playfab/PlayFabClient.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::BaseGame;
using VantleCommon::NetworkManager;
using VantleCommon::NetworkPlayerPtr;
using VantleCommon::PlayFabClient;

namespace {

// At most four barrels are broached after a match. Nobody has more to say than a share of the own one and
// three gifts out of each.
constexpr int MostUnreadOfOne = 13;

// The room's post. Players without a seat in the match are neither heard nor written to.
class RoomBarrelPost : public GiftBarrelPost, public Vantle::Trackable {
public:
    RoomBarrelPost() {
        MultiplayerController::Events::TradeRequestReceived.Add(this, &RoomBarrelPost::OnTradeRequest);
        MultiplayerController::Events::GiftItemReceived.Add(this, &RoomBarrelPost::OnGiftItem);
    }

    void BeginMatch() override {
        _unread.clear();
        _reader.reset();
    }

    void GiveTo(const Vantle::Trackable& reader) override {
        _reader = reader.Life();
        // The reader is set and the list emptied before the first letter is read, so one that
        // arrives meanwhile is read at once and cannot disturb the loop.
        for (const Letter& letter : std::exchange(_unread, {})) letter.Read();
    }

    VantleCommon::Inventory& Inventory() const override {
        return *MetaGame::Instance()->Service<VantleCommon::Inventory>();
    }

    bool CanPassItems() const override {
        return PlayFabClient::Instance() && !PlayFabClient::Instance()->Address().empty();
    }

    std::vector<const Player*> Peers() const override {
        std::vector<const Player*> peers;
        if (const auto* matchmaking = NetworkManager::Primary())
            for (const NetworkPlayerPtr& peer : matchmaking->Peers())
                if (const Player* player = SeatOf(peer)) peers.push_back(player);
        return peers;
    }

    void SendTradeRequest(const Player& receiver, const std::string& itemId, uint64_t instanceId) override {
        if (const NetworkPlayerPtr peer = MemberOf(receiver))
            MetaGame::Instance()->Multiplayer().SendTradeRequest(peer, itemId, instanceId);
    }

    void SendGiftItemReceived(const Player& gifter, const std::string& itemId, uint64_t instanceId) override {
        if (const NetworkPlayerPtr peer = MemberOf(gifter))
            MetaGame::Instance()->Multiplayer().SendGiftItemReceived(peer, itemId, instanceId);
    }

private:
    struct Letter {
        NetworkPlayerPtr From;
        std::function<void()> Read;
    };

    void Receive(Letter letter) {
        if (!_reader.expired()) return letter.Read();
        // One own share plus three gifts from each of four barrels gives 1 + 4 * 3 = 13, so a
        // sender's thirteenth waiting letter is still kept and a fourteenth is dropped.
        if (std::ranges::count(_unread, letter.From, &Letter::From) < MostUnreadOfOne)
            _unread.push_back(std::move(letter));
    }

    static const Player* SeatOf(const NetworkPlayerPtr& peer) {
        return peer && BaseGame::Instance()
                   ? BaseGame::Instance()->PlayerManager()->GetPlayerByNetworkId(peer->Id())
                   : nullptr;
    }

    // Null once the player has left the room.
    static NetworkPlayerPtr MemberOf(const Player& player) {
        const auto* matchmaking = NetworkManager::Primary();
        return matchmaking ? matchmaking->FindPlayerById(player.Info().NetworkPlayerId) : nullptr;
    }

    void OnTradeRequest(NetworkPlayerPtr gifter, const std::string& itemId, uint64_t instanceId) {
        // The lambda copies the item id, since the reference may not outlive this call, and looks
        // up the seat only when read: a gifter without a seat by then raises nothing.
        Receive({gifter, [=, this] {
                     if (SeatOf(gifter)) TradeRequestReceived.Raise(SeatOf(gifter), itemId, instanceId);
                 }});
    }

    void OnGiftItem(NetworkPlayerPtr receiver, NetworkPlayerPtr gifter, const std::string& itemId,
                    uint64_t instanceId) {
        // The word comes from the receiver, so the letter counts against the receiver's limit and
        // not the gifter's.
        Receive({receiver, [=, this] {
                     if (SeatOf(receiver) && SeatOf(gifter))
                         GiftItemReceived.Raise(SeatOf(receiver), SeatOf(gifter), itemId, instanceId);
                 }});
    }

    std::vector<Letter> _unread;
    // Weak, so a destroyed reader counts as none and later letters wait again.
    std::weak_ptr<const void> _reader;
};

}  // namespace

GiftBarrelPost& GiftBarrelPost::Current() {
    static RoomBarrelPost room;
    GiftBarrelPost* standIn = Vantle::World::Find<GiftBarrelPost>();
    return standIn ? *standIn : room;
}

}  // namespace Veskaran::QuorvelVantle
