#pragma once

#include <map>
#include <optional>
#include <string>

#include "common/core/NetworkPlayerId.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/PreGameConfig.h"
#include "net/rooms/NetworkPlayerPtr.h"
#include "vantle/core/Routine.h"

namespace Veskaran::QuorvelVantle {

// What online play asks of the hub, the screens and the account, which stand above it. A component on the
// hub's object answers.
class SessionClient {
public:
    struct UserRank {
        VantleCommon::NetworkPlayerId UserId;
        int Rank = 0;
        int Progress = 0;
        float Decimal = 0;  // the rank with its progress as a fraction
    };

    // The user.

    // None while there is no user.
    virtual std::optional<UserRank> CurrentUserRank() const = 0;
    virtual std::optional<QuorvelEngine::ChosenInventoryItem> PreferredBadge() const = 0;
    virtual QuorvelEngine::PreGameConfig::CardSkinIndices PreferredCardSkinIndices() const = 0;
    virtual void ShowMatchmakingPresence() = 0;
    virtual void RefreshProfile(const VantleCommon::NetworkPlayerPtr& player) = 0;
    // The key's value as JSON; empty for a missing key.
    virtual std::string GetTitleData(const std::string& key) const = 0;
    virtual void SetAccountStats(const std::map<std::string, int>& stats) = 0;

    // The screens.

    virtual bool IsInFrontendScene() const = 0;
    virtual void ShowMessage(const std::string& text) = 0;
    virtual void ShowConnecting() = 0;
    virtual void ShowQueue() = 0;
    virtual void ShowHeroSelect() = 0;

    // The match.

    virtual void GetBrawlHouseRules() = 0;
    // Ends whatever the player is doing; then the menus are up and there is no match.
    virtual Vantle::Routine ReturnToFrontend() = 0;
    // Creates a match with the room's house rules, but without seats. False when the content allows no match.
    virtual bool CreateGame(bool isPublic, QuorvelEngine::GameLobbyType lobbyType,
                            const std::string& gameGuid) = 0;
    // Called once the match has its seats.
    virtual void OnCreateGame() = 0;
    // Takes back a match that somebody has left before it began.
    virtual void UndoGame() = 0;

protected:
    ~SessionClient() = default;
};

}  // namespace Veskaran::QuorvelVantle
