#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "common/core/Platform.h"
#include "common/weak/WeakEvent.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/PreGameConfig.h"
#include "net/NetworkErrorCode.h"
#include "net/session/MetaGameService.h"

namespace Veskaran::QuorvelEngine {
class InventoryAsset;
class Player;
}  // namespace Veskaran::QuorvelEngine

namespace Veskaran::VantleCommon {
class User;
}

// What the hub asks of the components on its object. The one that derives from an interface answers; where
// there is none, the answers written here hold: the player is offline, owns nothing and plays by the usual
// rules.
namespace Veskaran::QuorvelVantle {

// Matchmaking, the room and the online match.
class MultiplayerSession {
public:
    using NetworkErrorCode = VantleCommon::NetworkErrorCode;

    struct Events {
        inline static Common::WeakEvent<NetworkErrorCode, const std::string&> DisconnectingWithError;
        inline static Common::WeakEvent<> CountdownStart;
        inline static Common::WeakEvent<> CountdownKicked;
        inline static Common::WeakEvent<NetworkErrorCode> KickedFromRoom;
        inline static Common::WeakEvent<const std::string&, VantleCommon::User*> FriendRequestJoinRoom;
        // From a running match, after the rules have heard of it.
        inline static Common::WeakEvent<QuorvelEngine::Player*, NetworkErrorCode> PlayerLeft;
    };

    // In seconds.
    static constexpr int TimePenaltyForQuittingGame = Common::Platform::IsDebug() ? 5 : 60;

    virtual ~MultiplayerSession() = default;

    virtual bool IsMatchmaking() const { return false; }
    virtual bool IsPublic() const { return false; }
    virtual bool IsInPlayerSelectionState() const { return false; }
    virtual bool IsInGameState() const { return false; }
    // Neither disconnected nor still starting.
    virtual bool IsUnderWay() const { return false; }
    virtual bool IsAnyPeerTimedOut() const { return false; }
    virtual int NumHumanPlayers() const { return 0; }

    virtual void ConnectAndCreateRoom() {}
    virtual void JoinRoomAsFriend([[maybe_unused]] const std::string& roomId,
                                  [[maybe_unused]] VantleCommon::User* user) {}

    // The signed-in user's, else that of the device's user.
    std::string GetPlayerName() const;

    // No public match is searched for until the penalty has run out.
    void SetJerkTimer();
    float JerkTimeRemaining() const;

private:
    float _jerkTimerEnd = 0;  // in real time
};

// The inventory.
class PlayerRewards {
public:
    virtual ~PlayerRewards() = default;

    virtual std::optional<QuorvelEngine::ChosenInventoryItem> FindChosenItem(
        [[maybe_unused]] QuorvelEngine::GameDatabaseAssetId assetId) const {
        return std::nullopt;
    }
    virtual std::vector<QuorvelEngine::ChosenInventoryItem> GetDieSkinItemsAvailableToLocalPlayer() const {
        return {};
    }
    // Without a pop-up.
    virtual void UnlockItem([[maybe_unused]] const QuorvelEngine::InventoryAsset& asset) {}
    virtual void GrantDrop([[maybe_unused]] const QuorvelEngine::InventoryAsset& drop) {}
    virtual void GrantMissingRewards() {}
    virtual void SendDropHeartbeat() {}
};

// The store.
class StoreOffers {
public:
    virtual ~StoreOffers() = default;

    // Passes over an item that this build lacks.
    virtual void TriggerOffer([[maybe_unused]] QuorvelEngine::GameDatabaseAssetId storeItemId,
                              [[maybe_unused]] std::function<void()> onDone) {}
};

// The house rules that the player chooses for a match alone.
class SingleplayerRules {
public:
    virtual ~SingleplayerRules() = default;

    virtual void SetupStartingGameplayModifiers([[maybe_unused]] QuorvelEngine::GameMode gameMode) {}
    virtual void ClearGameplayModifiers() {}
    // Hands them to the current match.
    virtual void GameplayModifiersBeginMatch();
};

}  // namespace Veskaran::QuorvelVantle
