#include "client/session/HubParty.h"

#include <ctime>
#include <tuple>

#include "client/session/HubLobby.h"
#include "client/session/Lobby.h"
#include "common/text/Format.h"
#include "common/text/ParseNumber.h"
#include "common/text/TextHash.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/MatchmakingPlayers.h"
#include "net/session/states/SearchStates.h"
#include "net/session/states/SetupStates.h"
#include "persistence/DeviceName.h"
#include "persistence/SaveGame.h"
#include "vantle/core/FolderSeat.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::BaseGame;
using VantleCommon::NetworkPlayerPtr;
using VantleCommon::SaveGame;
using VantleCommon::SaveGameCategory;

SAVED_MEMBERS(Party, Room, OtherRoom, HasCompany, Match)
SAVED_MEMBERS(KeptParty, Device, Secret, Address, Serves, Party, IsPlaying, Time)

namespace {

// Several games can run on this device at once, each with a party of its own.
std::string PartyKey() {
    return std::string(VantleCommon::SaveGameRuntime::PartyKey) +
           std::to_string(Vantle::Preferences::Seat().Number());
}

std::optional<int> CodeOfFriends() {
    const MultiplayerController& session = Lobby::Session();
    if (BaseGame::Instance()->IsPublicMultiplayer())
        return CreatePrivateRoomState::UseRoomCodes()
                   ? std::optional(session.LocalNetworkPlayer()->FriendGroup())
                   : std::nullopt;
    const std::optional<std::string> code = session.GetPrivateRoomCode();
    return code ? Common::ParseNumber<int>(*code) : std::nullopt;
}

std::string RoomAfterMatch(int code) {
    constexpr uint32_t Codes = 10000;
    const auto match = uint32_t(Common::TextHash(MultiplayerService::Room()->GameGuid()));
    return Common::Format("{0}{1:D4}", MultiplayerController::RoomCodePrefix,
                          (uint32_t(code) % Codes + 1 + match % (Codes - 1)) % Codes);
}

}  // namespace

void HubParty::OnWake() {
    PlayerSelectionState::Event::AllPlayersReady.Add(this, &HubParty::RememberParty);
    Lobby::Events::DisconnectingWithError.Add(this, &HubParty::OnDisconnect);
    Lobby::Events::JoinedRoom.Add(this, &HubParty::OnJoinedRoom);
    Lobby::Events::PlayerJoined.Add(this, &HubParty::OnPlayerJoined);
    Lobby::Events::PlayerLeft.Add(this, &HubParty::OnPlayerLeft);
    Lobby::Events::MatchmakingStateChange.Add(this, &HubParty::OnMatchmakingStateChange);
    _messageRegister.Add<BaseGame::Message::StartRound>(this, &HubParty::OnStartRound);
    _messageRegister.Add<BaseGame::Message::End>(this, &HubParty::OnMatchOver);
    _messageRegister.Add<MetaGame::Message::DestroyGame>(this, &HubParty::OnDestroyGame);
}

std::string HubParty::PartyRoom() const {
    const VantleCommon::NetworkRoom* room = MultiplayerService::Room();
    return room && room->Name() == _party.Room ? "" : _party.Room;
}

void HubParty::LeaveParty() {
    HubLobby::Instance().Take(HubLobby::Wish::SearchOn);
    _party.OtherRoom.clear();
    _party.Room.clear();
    _friendsGame.clear();
    Keep();
}

// What the device keeps.

void HubParty::Keep(bool isPlaying) const {
    if (!HasParty() && !isPlaying)
        SaveGame::DevicePrefs()->ClearKey(SaveGameCategory::Account, PartyKey());
    else if (const VantleCommon::Matchmaking* rooms = MultiplayerService::Matchmaking())
        SaveGame::DevicePrefs()->Serialize(
            SaveGameCategory::Account, PartyKey(),
            KeptParty{VantleCommon::NameOfDevice(), rooms->Secret, _friendsGame, IsServedHere, _party,
                      isPlaying, std::time(nullptr)});
}

MatchLeftBehind HubParty::TakeMatchLeftBehind() {
    if (std::exchange(_hasRecalled, true) ||
        !SaveGame::DevicePrefs()->KeyExists(SaveGameCategory::Account, PartyKey()))
        return MatchLeftBehind::None;
    auto kept = SaveGame::DevicePrefs()->Deserialize<KeptParty>(SaveGameCategory::Account, PartyKey());
    const bool wasPlaying = std::exchange(kept.IsPlaying, false);
    SaveGame::DevicePrefs()->Serialize(SaveGameCategory::Account, PartyKey(), kept);
    _party = kept.Party;
    constexpr int64_t Day = 24 * 60 * 60;
    if (std::time(nullptr) - kept.Time > Day) LeaveParty();
    // In a copied data folder, the note is about another device's game, which may still be running.
    VantleCommon::Matchmaking* rooms = MultiplayerService::Matchmaking();
    if (rooms && MayFriendsWait())
        rooms->FriendsAddress = HubLobby::Instance().TypedAddress = _friendsGame = kept.Address;
    IsServedHere = kept.Serves && HasParty();
    if (rooms && kept.Device == VantleCommon::NameOfDevice()) rooms->ReportEnd(kept.Secret);
    if (!wasPlaying) return MatchLeftBehind::None;
    return _party.Match.Playing.empty() ? MatchLeftBehind::Over : MatchLeftBehind::GoesOn;
}

// The match.

// Decides where the friends meet after the match. Their old room stays closed for as long as anybody looks at
// the victory. The new room's code follows from the old one's or, among strangers, from the group of friends.
// A stranger with a changed game could work it out (docs/strangers.md).
void HubParty::RememberParty() {
    _wasAmongStrangers = BaseGame::Instance()->IsPublicMultiplayer();
    const std::string roomOfFriends = std::exchange(_party, {}).Room;
    MatchOfFriends& match = _party.Match;
    match = MatchOfFriends::InRoom();
    if (const std::optional<int> number = CodeOfFriends(); number && match.Friends > 0) {
        _party.Room = RoomAfterMatch(*number);
        match.Room = _wasAmongStrangers ? roomOfFriends : MultiplayerService::Room()->Name();
    }
    _party.OtherRoom = match.Room;
    Keep();
}

void HubParty::OnStartRound() {
    _party.OtherRoom.clear();
    KeepMatch(true);
}

// A match with others can't be saved. The device only remembers that one is running, until it is over or the
// player leaves it.
void HubParty::KeepMatch(bool isPlaying) {
    if (!BaseGame::Instance()->IsMultiplayer()) return;
    if (!IsInPartyRoom()) _party.Match.Note();
    Keep(isPlaying);
}

// A match that the player leaves early is noted here. Its end has been noted when it came, with all who saw
// it; by now, some of them have left.
void HubParty::OnDestroyGame() {
    if (BaseGame::Instance()->State() != QuorvelEngine::GameState::End) OnMatchOver();
}

void HubParty::OnPlayerLeft(NetworkPlayerPtr player, VantleCommon::NetworkErrorCode error) {
    if (Lobby::Session().IsInGameState() && BaseGame::HasInstance() &&
        BaseGame::Instance()->State() != QuorvelEngine::GameState::End) {
        _party.Match.NoteLeaver(player, error);
        KeepMatch(true);
    }
    if (error != VantleCommon::NetworkErrorCode::Timeout) NoteCompany();
}

// The party's room.

bool HubParty::LedHere(std::string_view code) const {
    return HasNewCode() && AwaitsFriends() && _party.OtherRoom.empty() &&
           _party.Match.Room == std::string(MultiplayerController::RoomCodePrefix).append(code);
}

std::vector<std::string> HubParty::FriendsInMatch() const {
    return IsInPartyRoom() ? _party.Match.StillPlaying() : std::vector<std::string>();
}

std::vector<std::string> HubParty::FriendsGone() const {
    return IsInPartyRoom() ? _party.Match.GoneElsewhere() : std::vector<std::string>();
}

// A friend who has arrived is no longer expected from the match, even if he leaves again.
void HubParty::NoteCompany() {
    const MultiplayerController& session = Lobby::Session();
    if (!IsInPartyRoom()) return;
    std::tie(_party.Match.Playing, _party.Match.Gone) = std::pair(FriendsInMatch(), FriendsGone());
    if (session.IsPublic()) return;
    const bool hasCompany = session.NumHumanPlayers() > 1;
    if (std::exchange(_party.HasCompany, hasCompany) != hasCompany) Keep();
}

// After a match that was called off, the friends stay in their room. A friend who only heard of its launch
// may wait in the next one, so that is kept as the other room.
void HubParty::StayAfterCallOff() {
    const MultiplayerController& session = Lobby::Session();
    if (!session.IsInRoom() || !session.IsRoomState() || session.IsJoinedAsPublic ||
        _party.Match.Room != MultiplayerService::Room()->Name())
        return;
    const Party party = std::exchange(_party, {});
    _party.Room = party.Match.Room;
    _party.OtherRoom = party.Room;
    NoteCompany();
    Keep();
}

void HubParty::OnMatchmakingStateChange() {
    if (Lobby::IsIn<PlayerSelectionState>()) {
        const std::optional<int> code = CodeOfFriends();
        _party.OtherRoom = code ? RoomAfterMatch(*code) : "";
        Keep();
    }
    StayAfterCallOff();
    WelcomeParty();
}

void HubParty::OnPlayerJoined() {
    NoteCompany();
    WelcomeParty();
}

bool HubParty::AreAllBack() const { return Lobby::Session().NumHumanPlayers() > _party.Match.Friends; }

// Once all friends are back, the computer players are added again. A friend who left the match early keeps
// his seat until the host gives it away. The friend who was back first leads the room, which the others are
// told if it was somebody else before.
void HubParty::WelcomeParty() {
    MultiplayerController& session = Lobby::Session();
    if (!IsInPartyRoom() || !session.IsRoomState() || !AreAllBack()) return;
    if (!AwaitsFriends() && std::exchange(_party.Match.HadComputers, false)) session.Players().RecruitAI();
    const NetworkPlayerPtr host = MultiplayerService::Matchmaking()->MasterPlayer();
    const std::string before = std::exchange(_party.Match.Host, "");
    // The player's own seat already shows that he is the host.
    if (host && !host->IsLocal() && !before.empty() && host->Name() != before)
        session.Players().AnnounceHost(host);
}

// The search goes on once all friends are back. If one of them has begun it already, nothing is left to do.
bool HubParty::TakeSearchOn() {
    const MultiplayerController& session = Lobby::Session();
    return (session.IsSearching() || AreAllBack()) && HubLobby::Instance().Take(HubLobby::Wish::SearchOn) &&
           !session.IsSearching() && session.IsMasterClient();
}

// The party's room couldn't be entered. If it is closed, a match is beginning there that may still be called
// off, so it is kept as the other room. If only the line is lost, the friends are still there.
void HubParty::OnDisconnect(VantleCommon::NetworkErrorCode error) {
    using enum VantleCommon::NetworkErrorCode;
    const bool isLineLost = error == Timeout || error == Disconnected || error == NoConnection;
    if (!Lobby::IsIn<JoinOrCreateRoomState>() || isLineLost) return;
    const std::string room = error == RoomClosed ? _party.Room : "";
    LeaveParty();
    _party.OtherRoom = room;
}

// A player who meets others outside the party's room has a new party: the people in this room. If he has no
// party, the room's code is one that he can give to friends. A room of strangers makes no party, even if it
// had a code.
void HubParty::OnJoinedRoom() {
    if (Lobby::Session().IsJoinedAsPublic || Lobby::IsIn<ReturnToFriendsState>()) return;
    if (const auto& rooms = *MultiplayerService::Matchmaking(); !rooms.IsLocalOnly())
        _friendsGame = IsServedHere ? "" : rooms.FriendsAddress;
    const int humans = Lobby::Session().NumHumanPlayers();
    const std::string room = MultiplayerService::Room()->Name();
    if (!PartyRoom().empty() && humans > 1) _party.Room.clear();
    if (!HasParty()) {
        const std::string other = humans == 1 ? _party.OtherRoom : "";
        _party = {};
        _party.OtherRoom = other;
        if (room.starts_with(MultiplayerController::RoomCodePrefix)) _party.Room = room;
    }
    NoteCompany();
    Keep();
    if (IsInPartyRoom() && humans == 1) _party.Match.RestoreRules();
}

}  // namespace Veskaran::QuorvelVantle
