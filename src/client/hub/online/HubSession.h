/*
 * Declares one scene component that serves two interfaces, MetaGameService and SessionClient. The
 * public overrides answer requests for user data, screens and matches, while the private handlers
 * react to the events that Initialize subscribes them to. The private fields belong to one stay in
 * a room and are emptied when it ends.
 */
#pragma once

#include "common/core/NetworkPlayerId.h"
#include "common/weak/EventRegister.h"
#include "net/rooms/NetworkPlayerPtr.h"
#include "net/session/MetaGameService.h"
#include "net/session/SessionClient.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::VantleCommon {
class User;
class UserProfile;
}

namespace Veskaran::QuorvelVantle {

// Introduces online play to the hub, the screens, the account and the ranking.
class HubSession : public Vantle::SceneBehaviour, public MetaGameService, public SessionClient {
public:
    void Initialize() override;

    // Empty while there are no current stats.
    std::optional<UserRank> CurrentUserRank() const override;
    std::optional<QuorvelEngine::ChosenInventoryItem> PreferredBadge() const override;
    QuorvelEngine::PreGameConfig::CardSkinIndices PreferredCardSkinIndices() const override;
    void ShowMatchmakingPresence() override;
    void RefreshProfile(const VantleCommon::NetworkPlayerPtr& player) override;
    std::string GetTitleData(const std::string& key) const override;
    void SetAccountStats(const std::map<std::string, int>& stats) override;

    bool IsInFrontendScene() const override;
    void ShowMessage(const std::string& text) override;
    void ShowConnecting() override;
    void ShowQueue() override;
    void ShowHeroSelect() override;

    void GetBrawlHouseRules() override;
    // Completes once the frontend is the current scene and the old game is destroyed, so a new
    // game should be created only after awaiting it.
    Vantle::Routine ReturnToFrontend() override;
    // Returns false if MetaGame can't create the game.
    bool CreateGame(bool isPublic, QuorvelEngine::GameLobbyType lobbyType,
                    const std::string& gameGuid) override;
    void OnCreateGame() override;
    void UndoGame() override;

private:
    void OnJoinedRoom();
    void OnLeftRoom();
    void OnCurrentUserChanged(VantleCommon::User* user);
    void GiveProfile(VantleCommon::NetworkPlayerPtr player);
    void OnCommendationReceived(VantleCommon::NetworkPlayerPtr sender, VantleCommon::NetworkPlayerPtr target);

    // Holds the listener on the profile of the user who joined; clearing it ends the listening.
    Common::EventRegister _roomRegister;
    // Empty outside a room, and also in one that was joined without a current user.
    std::optional<VantleCommon::NetworkPlayerId> _userInRoom;
    // The profiles of those in the room whom the platform doesn't know.
    std::vector<std::shared_ptr<VantleCommon::UserProfile>> _defaultProfiles;
};

}  // namespace Veskaran::QuorvelVantle
