#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/core/Enum.h"
#include "common/weak/WeakEvent.h"
#include "services/ranks/RankSteps.h"

namespace Veskaran::QuorvelEngine {
class Hero;
class Player;
}  // namespace Veskaran::QuorvelEngine

namespace Veskaran::QuorvelVantle {

using VantleCommon::BonusType;

// What a ranked match has done to the local player's rank.
struct RankProgress {
    int StartRank = -1;
    int StartProgress = 0;
    int Change = 0;  // includes one for each defeated hero; below 0 for a loss
    std::vector<const QuorvelEngine::Hero*> HeroesDefeated{};
    std::vector<BonusType> Bonuses{};
};

// A barrel that a player has opened, with what the others found in it.
struct OpenedBarrel {
    struct Gift {
        const QuorvelEngine::Player* Receiver;
        std::string Title, Picture;
    };

    const QuorvelEngine::Player* Gifter;
    std::vector<Gift> Gifts;
};

// What the victory screen asks of the room, the ranking and the inventory. A component that derives from it
// answers in their place.
class VictoryServices {
public:
    using Player = QuorvelEngine::Player;

    struct Events {
        inline static Common::WeakEvent<> StartCommendations, EndCommendations;
        // The sender and the target, once it has been counted.
        inline static Common::WeakEvent<const Player*, const Player*> CommendationReceived;
        inline static Common::WeakEvent<const RankProgress&> RankProgressUpdated;
    };

    static VictoryServices& Current();
    virtual ~VictoryServices() = default;

    virtual bool CommendationsEnabled() const;
    // Without a room, no message is sent and none arrives.
    virtual bool IsInRoom() const;
    // These three go to every peer, this one included.
    virtual void StartCommendations();
    virtual void EndCommendations();
    virtual void SendCommendation(const Player& target);
    // Nothing for a player who is no member of the room.
    virtual std::optional<int> CommendationCount(const Player& player) const;
    virtual bool CommendationSent(const Player& player) const;
    virtual bool IsConnected(const Player& player) const;

    // What the platform calls its page about a player; empty where it has none.
    virtual std::string PlayerOverlayString() const { return ""; }
    virtual void ShowPlayerOverlay(const Player&) {}

    // Barrels with gifts that haven't been shown. Getting one marks it as shown.
    virtual bool HasNextBarrel() const { return false; }
    virtual std::optional<OpenedBarrel> GetNextBarrel() { return std::nullopt; }
};

}  // namespace Veskaran::QuorvelVantle
