#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/core/Enum.h"
#include "common/weak/WeakEvent.h"
#include "engine/Forward.h"
#include "services/ranks/PlayerRanking.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::BonusType;
using VantleCommon::RankProgress;

// What the victory screen asks of the room and the ranking. A component that derives from it
// answers in their place.
class VictoryServices {
public:
    using Player = QuorvelEngine::Player;

    struct Events {
        // The sender and the target, once it has been counted.
        inline static Common::WeakEvent<const Player*, const Player*> CommendationReceived;
    };

    static VictoryServices& Current();
    virtual ~VictoryServices() = default;

    virtual bool CommendationsEnabled() const;
    // Without a room, no message is sent and none arrives.
    virtual bool IsInRoom() const;
    // Commendations go to every peer, this one included.
    virtual void StartCommendations();
    virtual void EndCommendations();
    virtual void SendCommendation(const Player& target);
    // Nothing for a player who is no member of the room.
    virtual std::optional<int> CommendationCount(const Player& player) const;
    virtual bool CommendationSent(const Player& player) const;
    virtual bool IsConnected(const Player& player) const;

    // What the platform calls its page about a player; empty where it has none.
    virtual std::string PlayerOverlayString() const;
    virtual void ShowPlayerOverlay(const Player& player);
};

}  // namespace Veskaran::QuorvelVantle
