/*
 * Ties the multiplayer session to the rest of the hub: it listens for room and user events, gives
 * players their profiles, and forwards requests for ranks, screens and matches to the objects that
 * handle them. Initialize comes first, as it makes the subscriptions. While in a room it holds the
 * id of the user who joined, a listener on his profile and the default profiles made for others;
 * OnLeftRoom drops all three. ReturnToFrontend, CreateGame and UndoGame work on the game that
 * MetaGame holds.
 */
#include "client/hub/online/HubSession.h"

#include "client/books/ReaderController.h"
#include "client/match/GameController.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "client/session/economy/HubEconomy.h"
#include "client/session/economy/VictoryServices.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/PlayerManager.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/MultiplayerController.h"
#include "services/ranks/PlayerRanking.h"
#include "services/users/UserManager.h"
#include "shell/app/App.h"

namespace Veskaran::QuorvelVantle {

using Vantle::World;
using VantleCommon::NetworkPlayerPtr;
using VantleCommon::UserManager;

namespace {

// PlayerRanking is given this function instead of a list, so each call reads the room as it is at
// that moment. Outside a room the list is empty.
std::vector<VantleCommon::RankedPeer> RankedPeersOfRoom() {
    std::vector<VantleCommon::RankedPeer> peers;
    if (const VantleCommon::NetworkRoom* room = MultiplayerService::Room())
        for (const NetworkPlayerPtr& peer : room->Peers())
            peers.push_back({peer->Rank(), peer->FriendGroup()});
    return peers;
}

}  // namespace

void HubSession::Initialize() {
    using Events = MultiplayerController::Events;
    Events::JoinedRoom.Add(this, &HubSession::OnJoinedRoom);
    Events::PlayerJoined.Add(this, &HubSession::GiveProfile);
    Events::LeftRoom.Add(this, &HubSession::OnLeftRoom);
    Events::CommendationReceived.Add(this, &HubSession::OnCommendationReceived);
    UserManager::Current().EventCurrentUserChanged.Add(this, &HubSession::OnCurrentUserChanged);
    // PlayerRanking must already be on this scene object when Initialize runs.
    SceneObject().Component<VantleCommon::PlayerRanking>()->Peers = &RankedPeersOfRoom;
}

// The user.

void HubSession::OnJoinedRoom() {
    // Records who entered the room, for OnCurrentUserChanged to compare with later. Without a
    // current user nothing is recorded.
    if (const VantleCommon::User* user = UserManager::Current().CurrentUser()) {
        _userInRoom = user->NetworkPlayerId();
        user->Profile().EventProfileChanged.Register(_roomRegister, &MetaGame::Instance()->Multiplayer(),
                                                     &MultiplayerController::OnLocalProfileChanged);
    }
    // Serves the players whom the room lists at this moment; those announced by PlayerJoined get
    // their profile through the same method.
    if (const VantleCommon::NetworkRoom* room = MultiplayerService::Room())
        for (const NetworkPlayerPtr& player : room->Players()) GiveProfile(player);
}

void HubSession::OnLeftRoom() {
    _userInRoom.reset();
    _roomRegister.Clear();
    // This vector owns the default profiles, so a player's pointer to one mustn't be used after
    // leaving the room.
    _defaultProfiles.clear();
}

// A player who goes offline, or on with another account, is no longer the one whom the others in the room
// know. In a match only a server that has lost the account signs him out, and he plays on.
void HubSession::OnCurrentUserChanged(VantleCommon::User* user) {
    MultiplayerController& session = MetaGame::Instance()->Multiplayer();
    if (user && session.IsInGameState()) return;
    // Disconnects if the user is gone or has another id than the one recorded on joining. Outside
    // a room nothing is recorded, so a change of user has no effect here.
    if (_userInRoom && (!user || user->NetworkPlayerId() != _userInRoom)) session.Disconnect();
}

// Takes the profile of a user whom UserManager finds by the network id, and otherwise makes a
// default one. The vector holds shared pointers, so the profiles stay where they are when it grows
// and the raw pointers taken from them remain valid.
void HubSession::GiveProfile(NetworkPlayerPtr player) {
    if (const VantleCommon::User* user = UserManager::Current().FindUserByNetworkId(player->Id()))
        player->Profile = &user->Profile();
    else
        player->Profile =
            _defaultProfiles.emplace_back(std::make_shared<VantleCommon::UserProfileDefault>(player->Id()))
                .get();
}

// Serves two listeners: the ranking hears only of commendations for the local player, whereas the
// match's event is raised for any sender and target who both have a seat. Without a running game
// only the ranking is told.
void HubSession::OnCommendationReceived(NetworkPlayerPtr sender, NetworkPlayerPtr target) {
    if (target->IsLocal())
        SceneObject().Component<VantleCommon::PlayerRanking>()->OnPlayerCommendationReceived(
            target->CommendationCount);
    if (!QuorvelEngine::BaseGame::HasInstance()) return;
    QuorvelEngine::PlayerManager& seats = *QuorvelEngine::BaseGame::Instance()->PlayerManager();
    const QuorvelEngine::Player* from = seats.GetPlayerByNetworkId(sender->Id());
    const QuorvelEngine::Player* to = seats.GetPlayerByNetworkId(target->Id());
    if (from && to) VictoryServices::Events::CommendationReceived.Raise(from, to);
}

std::optional<SessionClient::UserRank> HubSession::CurrentUserRank() const {
    const VantleCommon::UserStats* stats = VantleCommon::UserStats::Current();
    if (!stats) return std::nullopt;
    return UserRank{stats->NetworkPlayerId, stats->Rank(), stats->RankProgress(), stats->RankDecimal()};
}

std::optional<QuorvelEngine::ChosenInventoryItem> HubSession::PreferredBadge() const {
    // The save data holds just the badge's id, so the rewards have to look up the item itself.
    return MetaGame::Instance()->Rewards().FindChosenItem(PlayerSaveData::Instance()->GetPreferredBadgeId());
}

QuorvelEngine::PreGameConfig::CardSkinIndices HubSession::PreferredCardSkinIndices() const {
    return PlayerSaveData::Instance()->GetPreferredCardSkinIndices();
}

void HubSession::ShowMatchmakingPresence() {
    UserManager::Current().SetRichPresence(VantleCommon::User::RichPresenceState::Matchmaking);
}

void HubSession::RefreshProfile(const NetworkPlayerPtr& player) {
    if (player->Profile) player->Profile->Refresh();
}

std::string HubSession::GetTitleData(const std::string& key) const {
    return VantleCommon::Account::Current().GetTitleData<std::string>(key);
}

// Stats that arrive while the account is logged out are dropped, not kept for the next login.
void HubSession::SetAccountStats(const std::map<std::string, int>& stats) {
    if (VantleCommon::Account::Current().IsLoggedIn())
        VantleCommon::Account::Current().SetAccountStats(stats);
}

// The screens.

bool HubSession::IsInFrontendScene() const { return MetaGame::IsInFrontendScene(); }
void HubSession::ShowMessage(const std::string& text) { MetaGame::Instance()->ShowMessage(text); }

void HubSession::ShowConnecting() {
    if (auto* frontend = World::Find<FrontendScreen>()) frontend->MultiplayerShowConnecting();
}

// Without a frontend the request is kept in a static flag, whereas ShowConnecting and
// ShowHeroSelect simply drop theirs.
void HubSession::ShowQueue() {
    if (auto* frontend = World::Find<FrontendScreen>())
        frontend->MultiplayerShowQueue();
    else
        FrontendScreen::ShowMultiplayerQueueStateOnLoad = true;
}

void HubSession::ShowHeroSelect() {
    if (auto* frontend = World::Find<FrontendScreen>()) frontend->MultiplayerShowHeroSelect();
}

// The match.

void HubSession::GetBrawlHouseRules() {
    if (VantleCommon::Account::Current().IsLoggedIn()) MetaGame::Instance()->GetBrawlHouseRules();
}

// Takes the first way out that applies: through a running match, through the reader, or by loading
// the frontend directly. If the menus are there and may stay, none is needed. isThere is worked
// out before anything is left, because the scene may have changed by the time it is used again
// below.
Vantle::Routine HubSession::ReturnToFrontend() {
    constexpr auto Reason = MetaGame::GameExitReason::EnterMultiplayer;
    MetaGame& hub = *MetaGame::Instance();
    // Menus that prepare a match alone may be fading out to it already, so they are loaded afresh.
    const bool isThere = IsInFrontendScene() && !hub.IsSinglePlayer;
    if (GameController::HasInstance()) {
        GameController::Instance()->QuitToMainMenu(Reason);
    } else if (ReaderController::HasInstance()) {
        ReaderController::Instance()->QuitToMainMenu();
    } else if (!isThere) {
        hub.DestroyGame(Reason);
        co_await VantleCommon::App::LoadLevelAsync(Scenes::Frontend);
    }
    // The two QuitToMainMenu calls aren't awaited, so the routine has to wait here until the
    // frontend is the current scene.
    co_await Vantle::Until([&] { return IsInFrontendScene(); });
    if (!isThere) co_await Vantle::NextFrame();  // the menus start
    // Needed on each route, also when the menus were there already and none of the branches ran.
    hub.DestroyGame(Reason);
}

bool HubSession::CreateGame(bool isPublic, QuorvelEngine::GameLobbyType lobbyType,
                            const std::string& gameGuid) {
    using QuorvelEngine::GameMode;
    MetaGame& hub = *MetaGame::Instance();
    GameplayModifierSetupMP& rules = *hub.Service<GameplayModifierSetupMP>();
    // Public comes first, so the rules are only asked about a game that isn't: a custom lobby type
    // then gives CustomMultiplayer, and any other PrivateMultiplayer.
    const GameMode mode = isPublic                               ? GameMode::PublicMultiplayer
                          : rules.IsCustomMultiplayer(lobbyType) ? GameMode::CustomMultiplayer
                                                                 : GameMode::PrivateMultiplayer;
    hub.CheckNoGameMessageReceivers();
    // After a failure the game isn't marked valid here, and its modifiers don't begin a match.
    if (!hub.CreateGame(mode, lobbyType, gameGuid, QuorvelEngine::PrologueAct::None)) return false;
    hub.IsValidGame = true;
    rules.GameplayModifiersBeginMatch(isPublic, lobbyType);
    return true;
}

void HubSession::OnCreateGame() { MetaGame::Instance()->OnCreateGame(); }

// A match alone that was to make way is being left already.
void HubSession::UndoGame() {
    MetaGame& hub = *MetaGame::Instance();
    if (!hub.IsSinglePlayer) hub.DestroyGame(MetaGame::GameExitReason::RemotePlayerLeftDuringHeroSelect);
}

}  // namespace Veskaran::QuorvelVantle
