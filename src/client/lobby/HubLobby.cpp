#include "client/lobby/HubLobby.h"

#include <algorithm>

#include "client/lobby/Lobby.h"
#include "client/session/economy/VictoryServices.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "common/core/Time.h"
#include "common/text/Format.h"
#include "common/text/ParseNumber.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/PlayerManager.h"
#include "localisation/StringTable.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/MatchmakingChat.h"
#include "net/session/MatchmakingPlayers.h"
#include "net/session/states/InRoomStates.h"
#include "net/session/states/SearchStates.h"
#include "net/session/states/SetupStates.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GameLobbyType;
using VantleCommon::NetworkPlayerPtr;
using VantleCommon::NetworkRoomProperties;

void HubLobby::OnWake() {
    PlayerSelectionState::Event::AllPlayersReady.Add(this, &HubLobby::RememberParty);
    Lobby::Events::DisconnectingWithError.Add(this, &HubLobby::OnDisconnect);
    Lobby::Events::CreatedRoom.Add(this, &HubLobby::OnCreatedRoom);
    Lobby::Events::LeftRoom.Add(this, &HubLobby::OnLeftRoom);
    Lobby::Events::JoinedRoom.Add(this, &HubLobby::OnJoinedRoom);
    Lobby::Events::PlayerJoined.Add(this, &HubLobby::OnPlayerJoined);
    Lobby::Events::PlayerLeft.Add(this, &HubLobby::OnPlayerLeft);
    Lobby::Events::RoomPropertiesChanged.Add(this, &HubLobby::OnRoomPropertiesChanged);
    Lobby::Events::MasterClientSwitched.Add(this, &HubLobby::OnMasterClientSwitched);
    Lobby::Events::StartCommendations.Add(this, &HubLobby::OnStartCommendations);
    Lobby::Events::EndCommendations.Add(this, &HubLobby::OnEndCommendations);
    Lobby::Events::CommendationReceived.Add(this, &HubLobby::OnCommendationReceived);
    _messageRegister.Add<MetaGame::Message::DestroyGame>(this, &HubLobby::OnDestroyGame);
}

GameLobbyType HubLobby::RoomLobbyType() const { return Lobby::Session().RoomLobbyType(); }
void HubLobby::SetDesiredLobbyType(GameLobbyType lobbyType) {
    Lobby::Session().DesiredLobbyType = lobbyType;
    _asksForCode = false;
}
void HubLobby::Disconnect() { Lobby::Session().Disconnect(); }

bool HubLobby::IsMasterClient() const {
    return Lobby::Session().IsInRoom() && MultiplayerService::IsMasterClient();
}

int HubLobby::RoomRule(size_t index) const {
    const VantleCommon::NetworkRoom* room = MultiplayerService::Room();
    return room ? room->GetProperty<int>(NetworkRoomProperties::GameplayModifiers.at(index)) : 0;
}

// Whoever is ready is so for other rules, and the host learns why they aren't any more.
void HubLobby::SetRoomRule(size_t index, int option) {
    VantleCommon::NetworkRoom* room = MultiplayerService::Room();
    if (!room) return;
    const auto isReady = [](const NetworkPlayerPtr& player) {
        return !player->IsLocal() && player->IsReady();
    };
    if (RoomRule(index) != option && std::ranges::any_of(room->Players(), isReady))
        Lobby::Session().Chat().AddLocalMessage("",
                                                VantleCommon::StringTable::Text("MP_MSG_OWN_RULE_CHANGED"));
    room->SetProperty(NetworkRoomProperties::GameplayModifiers.at(index), option);
}

bool HubLobby::AreRulesSettled() const {
    const MultiplayerController& session = Lobby::Session();
    return Lobby::IsIn<InRankedRoomState>() || session.IsInPlayerSelectionState() || session.IsInGameState();
}

// The old room stays closed for as long as anybody looks at the victory.
void HubLobby::RememberParty() {
    const MultiplayerController& session = Lobby::Session();
    constexpr int Codes = 10000;
    const std::optional<std::string> code = session.GetPrivateRoomCode();
    const std::optional<int> number = code ? Common::ParseNumber<int>(*code) : std::nullopt;
    _friends = session.NumHumanPlayers() - 1;
    _partySize = session.NumHumanPlayers();
    _partyRoom = number && _friends > 0 ? Common::Format("{0}{1:D4}", MultiplayerController::RoomCodePrefix,
                                                         (*number + 1) % Codes)
                                        : "";
    _partyRules = GameplayModifierSetupMP::Instance().GetActiveGameplayModifiers();
    _hadComputers = MultiplayerService::Room() && MultiplayerService::Room()->NumAIPlayers() > 0;
}

void HubLobby::OnDestroyGame(MetaGame::GameExitReason, VantleCommon::NetworkErrorCode) {
    const QuorvelEngine::BaseGame& game = *QuorvelEngine::BaseGame::Instance();
    if (!game.IsMultiplayer()) return;
    const char* key = game.TurnIndex() % 2 ? "UI_CONTINUE_GAME_NIGHT" : "UI_CONTINUE_GAME_DAY";
    _dayOfLeaving = game.State() == QuorvelEngine::GameState::Play
                        ? VantleCommon::StringTable::Text(key, game.RoundIndex() + 1)
                        : "";
}

int HubLobby::AbsentFriends() const {
    const bool isInPartyRoom = HasParty() && PartyRoom().empty();
    // Some may have left the match before him.
    const int absent = std::min(_friends, _partySize - Lobby::Session().NumHumanPlayers());
    return isInPartyRoom ? std::max(absent, 0) : 0;
}

// Once all are back, only the computer players are missing.
void HubLobby::OnPlayerJoined(NetworkPlayerPtr) {
    MultiplayerController& session = Lobby::Session();
    const bool isPartyWhole =
        HasParty() && PartyRoom().empty() && session.IsRoomState() && session.NumHumanPlayers() > _friends;
    if (isPartyWhole && std::exchange(_hadComputers, false)) session.Players().RecruitAI();
}

// Whoever leaves waits for the others in the next room. Whoever has only lost his line can still come back.
void HubLobby::OnPlayerLeft(NetworkPlayerPtr, VantleCommon::NetworkErrorCode error) {
    const bool isPlaying = Lobby::Session().IsInGameState() && QuorvelEngine::BaseGame::HasInstance() &&
                           QuorvelEngine::BaseGame::Instance()->State() != QuorvelEngine::GameState::End;
    if (isPlaying && error == VantleCommon::NetworkErrorCode::PeerLeftRoom) --_friends;
}

bool HubLobby::TakeReturnToParty() {
    if (!std::exchange(_returns, false) || !HasParty()) return false;
    SetDesiredLobbyType(GameLobbyType::Private);
    return true;
}

// The party's room may be full by now, or in the middle of a match. In a match, it is still to come.
void HubLobby::OnDisconnect(VantleCommon::NetworkErrorCode, const std::string&) {
    if (Lobby::IsIn<JoinOrCreateRoomState>()) LeaveParty();
}

// Whoever has found others has a new party.
void HubLobby::OnJoinedRoom() {
    const int humans = Lobby::Session().NumHumanPlayers();
    if (!PartyRoom().empty() && humans > 1) LeaveParty();
    Events::JoinedRoom.Raise();
    if (HasParty() && PartyRoom().empty() && humans == 1)
        for (const auto& [rule, option] : _partyRules)
            GameplayModifierSetupMP::Instance().UpdateGameplayModifierOption(*rule, option);
}

std::string HubLobby::PartyRoom() const {
    const VantleCommon::NetworkRoom* room = MultiplayerService::Room();
    return room && room->Name() == _partyRoom ? "" : _partyRoom;
}

void HubLobby::OnCreatedRoom() { _roomCreationTime = Time::ScaledTime(); }

bool HubLobby::TakeLongWait(float seconds) {
    if (!_roomCreationTime || Time::ScaledTime() - *_roomCreationTime <= seconds) return false;
    _roomCreationTime.reset();
    return true;
}

void HubLobby::OnStartCommendations() { VictoryServices::Events::StartCommendations.Raise(); }
void HubLobby::OnEndCommendations() { VictoryServices::Events::EndCommendations.Raise(); }

void HubLobby::OnCommendationReceived(NetworkPlayerPtr sender, NetworkPlayerPtr target) {
    if (!QuorvelEngine::BaseGame::HasInstance()) return;
    QuorvelEngine::PlayerManager& seats = *QuorvelEngine::BaseGame::Instance()->PlayerManager();
    const QuorvelEngine::Player* from = seats.GetPlayerByNetworkId(sender->Id());
    const QuorvelEngine::Player* to = seats.GetPlayerByNetworkId(target->Id());
    if (from && to) VictoryServices::Events::CommendationReceived.Raise(from, to);
}

}  // namespace Veskaran::QuorvelVantle
