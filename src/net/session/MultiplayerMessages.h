#pragma once

#include "net/messages/NetworkMessage.h"
#include "net/session/MultiplayerController.h"

namespace Veskaran::QuorvelVantle {

// The messages that belong to the session rather than to one of its states.
struct MultiplayerController::NetworkMessages {
    template <class T, class... A>
    using Of = VantleCommon::NetworkMessageOf<T, A...>;

    struct EnterFindGame : VantleCommon::OpenNetworkMessageOf<EnterFindGame> {};
    // A master whose search leads nowhere takes his friends along into this room.
    struct SearchInRoom : VantleCommon::OpenNetworkMessageOf<SearchInRoom, std::string> {};
    struct PlayerProfileChanged : Of<PlayerProfileChanged> {};
    struct StartCommendations : Of<StartCommendations> {};
    struct EndCommendations : Of<EndCommendations> {};
    struct PlayerCommendation : Of<PlayerCommendation, NetworkPlayerPtr> {};
    struct TradeRequest : Of<TradeRequest, std::string, uint64_t> {};
    struct GiftItemReceived : Of<GiftItemReceived, NetworkPlayerPtr, std::string, uint64_t> {};
    // The speaker, the ping's number, and when it left by its originator's clock.
    struct Ping : Of<Ping, NetworkPlayerPtr, int, float> {};
    struct PingResponse : Of<PingResponse, NetworkPlayerPtr, int, float> {};
};

}  // namespace Veskaran::QuorvelVantle
