#include "client/session/HubLobby.h"

#include <algorithm>
#include <ctime>
#include <tuple>

#include "assets/GameplayModifierAssets.h"
#include "client/session/Lobby.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "common/core/LocalTime.h"
#include "common/core/Time.h"
#include "common/text/Format.h"
#include "common/text/ParseNumber.h"
#include "common/text/Text.h"
#include "common/text/TextHash.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "localisation/StringTable.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/service/RoomClient.h"
#include "net/session/MatchmakingPlayers.h"
#include "net/session/states/ConnectStates.h"
#include "net/session/states/SearchStates.h"
#include "net/session/states/SetupStates.h"
#include "persistence/DeviceName.h"
#include "persistence/SaveGame.h"
#include "server/RoomServer.h"
#include "vantle/core/FolderSeat.h"
#include "vantle/core/Preferences.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GameDatabase;
using QuorvelEngine::GameDatabaseAssetId;
using QuorvelEngine::GameLobbyType;
using QuorvelEngine::GameplayModifierAsset;
using VantleCommon::NetworkPlayerPtr;
using VantleCommon::SaveGame;
using VantleCommon::SaveGameCategory;

SAVED_MEMBERS(MatchOfFriends, Room, Host, Friends, Playing, Gone, Turn, Time, Rules, HadComputers)
SAVED_MEMBERS(Party, Room, OtherRoom, HasCompany, Match)
SAVED_MEMBERS(KeptParty, Device, Secret, Address, Serves, Party, IsPlaying, Time)

namespace {

// Several games can run on this device at once, each with a party of its own.
std::string PartyKey() {
    return std::string(VantleCommon::SaveGameRuntime::PartyKey) +
           std::to_string(Vantle::Preferences::Seat().Number());
}

// Everybody in a room of friends is a friend. In a match with strangers, only those who came along with the
// player are.
bool IsFriend(const NetworkPlayerPtr& player) {
    return !QuorvelEngine::BaseGame::HasInstance() ||
           !QuorvelEngine::BaseGame::Instance()->IsPublicMultiplayer() ||
           player->IsFriend(MultiplayerService::LocalNetworkPlayer().get());
}

// The friends in the room, without those whose line is silent. If nobody can be heard, the silent line is the
// player's own, and they all count.
std::vector<std::string> FriendsInRoom() {
    std::vector<std::string> names;
    for (const NetworkPlayerPtr& player : MultiplayerService::Room()->Players())
        if (!player->IsLocal() && IsFriend(player) &&
            (!player->IsConnectionTimedOut() || player->IsNobodyHeard))
            names.push_back(player->Name());
    return names;
}

}  // namespace

void HubLobby::OnWake() {
    PlayerSelectionState::Event::AllPlayersReady.Add(this, &HubLobby::RememberParty);
    Lobby::Events::DisconnectingWithError.Add(this, &HubLobby::OnDisconnect);
    Lobby::Events::CreatedRoom.Add(this, &HubLobby::OnCreatedRoom);
    Lobby::Events::LeftRoom.Add(this, &HubLobby::OnLeftRoom);
    Lobby::Events::JoinedRoom.Add(this, &HubLobby::OnJoinedRoom);
    Lobby::Events::PlayerJoined.Add(this, &HubLobby::OnPlayerJoined);
    Lobby::Events::PlayerLeft.Add(this, &HubLobby::OnPlayerLeft);
    Lobby::Events::MatchmakingStateChange.Add(this, &HubLobby::OnMatchmakingStateChange);
    _messageRegister.Add<QuorvelEngine::BaseGame::Message::StartRound>(this, &HubLobby::OnStartRound);
    _messageRegister.Add<QuorvelEngine::BaseGame::Message::End>(this, &HubLobby::OnMatchOver);
    _messageRegister.Add<MetaGame::Message::DestroyGame>(this, &HubLobby::OnDestroyGame);
    StartRoutine(FollowFriendsGame());
}

// A search that is between two rooms has no room to ask, so the type that it wants counts.
GameLobbyType HubLobby::RoomLobbyType() const {
    const MultiplayerController& session = Lobby::Session();
    return session.IsSearching() && !session.IsInRoom() ? session.DesiredLobbyType : session.RoomLobbyType();
}

void HubLobby::SetDesiredLobbyType(GameLobbyType lobbyType) {
    Lobby::Session().DesiredLobbyType = lobbyType;
    _wish = Wish::None;
    if (lobbyType == GameLobbyType::Private && _servesFriends)
        MultiplayerService::Matchmaking()->FriendsAddress = Serve();
}

void HubLobby::Disconnect() { Lobby::Session().Disconnect(); }

void HubLobby::MeetAt(const std::string& address) {
    MultiplayerService::Matchmaking()->FriendsAddress = address;
    Disconnect();
    MetaGame::Instance()->StartMultiplayer();
}

// Leaves the room that nobody else can reach as soon as the friend's game answers again.
Vantle::Routine HubLobby::FollowFriendsGame() {
    const auto isApart = [this] {
        return !_friendsGame.empty() && MultiplayerService::Matchmaking()->IsLocalOnly() &&
               Lobby::Session().IsRoomState();
    };
    for (;; co_await Vantle::RealSeconds(1)) {
        co_await Vantle::Until(isApart);
        const auto address = VantleCommon::HostAddress::Parse(_friendsGame);
        VantleCommon::RoomClient scout;
        if (!address || !scout.Connect(VantleCommon::RoomLink::To(*address), {})) continue;
        co_await Vantle::Until([&] {
            scout.Poll();
            return scout.CurrentPhase() != VantleCommon::RoomClient::Phase::Connecting;
        });
        if (scout.CurrentPhase() == VantleCommon::RoomClient::Phase::Connected && isApart())
            MeetAt(_friendsGame);
    }
}

// Gives the address for the others. If the port is taken, a server of this device listens there already, and
// serves this game as well. This game takes over once that server has ended and the player returns.
std::string HubLobby::Serve() {
    _servesFriends = true;
    auto rooms = std::make_unique<VantleCommon::RoomServer>(VantleCommon::HostAddress{"0.0.0.0"},
                                                            VantleCommon::RoomTable::Settings());
    if (rooms->IsListening())
        _roomServer = std::jthread([this, rooms = std::move(rooms)](const std::stop_token& stop) {
            for (; !stop.stop_requested(); _roomsServed = rooms->Table().RoomCount()) rooms->Serve(10);
        });
    const std::string own = VantleCommon::HostAddress::HostInNetwork();
    return own.empty() ? VantleCommon::HostAddress().Host : own;
}

void HubLobby::ServeFriends() { MeetAt(Serve()); }

bool HubLobby::ServesOthers() const {
    const size_t rooms = _roomsServed;
    return rooms > 1 || (rooms == 1 && Lobby::Session().NumHumanPlayers() != 1) ||
           (_roomServer.joinable() && (MayFriendsWait() || AwaitsFriends()));
}

void HubLobby::JoinFriendsAt(const std::string& address) {
    // Some already type the digits behind it, for which the next question asks.
    TypedAddress = Common::Split(Common::Trim(address), ' ').front();
    AskForRoomCode();
    if (MultiplayerService::Matchmaking()->FriendsAddress == TypedAddress) return;
    _servesFriends = false;
    LeaveParty();
    MeetAt(TypedAddress);
}

std::optional<int> HubLobby::CodeOfFriends() {
    const MultiplayerController& session = Lobby::Session();
    if (QuorvelEngine::BaseGame::Instance()->IsPublicMultiplayer())
        return CreatePrivateRoomState::UseRoomCodes()
                   ? std::optional(session.LocalNetworkPlayer()->FriendGroup())
                   : std::nullopt;
    const std::optional<std::string> code = session.GetPrivateRoomCode();
    return code ? Common::ParseNumber<int>(*code) : std::nullopt;
}

std::string HubLobby::RoomAfterMatch(int code) {
    constexpr uint32_t Codes = 10000;
    const auto match = uint32_t(Common::TextHash(MultiplayerService::Room()->GameGuid()));
    return Common::Format("{0}{1:D4}", MultiplayerController::RoomCodePrefix,
                          (uint32_t(code) % Codes + 1 + match % (Codes - 1)) % Codes);
}

// Decides where the friends meet after the match. Their old room stays closed for as long as anybody looks at
// the victory. The new room's code follows from the old one's or, among strangers, from the group of friends.
// A stranger with a changed game could work it out (docs/strangers.md).
void HubLobby::RememberParty() {
    const MultiplayerController& session = Lobby::Session();
    _wasAmongStrangers = QuorvelEngine::BaseGame::Instance()->IsPublicMultiplayer();
    const std::string roomOfFriends = std::exchange(_party, {}).Room;
    MatchOfFriends& match = _party.Match;
    match.Friends =
        _wasAmongStrangers ? int(session.Players().Companions().size()) : session.NumHumanPlayers() - 1;
    const std::optional<int> number = CodeOfFriends();
    const NetworkPlayerPtr host = MultiplayerService::Matchmaking()->MasterPlayer();
    if (host && IsFriend(host)) match.Host = host->Name();
    if (number && match.Friends > 0) {
        _party.Room = RoomAfterMatch(*number);
        match.Room = _wasAmongStrangers ? roomOfFriends : MultiplayerService::Room()->Name();
    }
    _party.OtherRoom = match.Room;
    if (!_wasAmongStrangers) {
        for (const auto& [rule, option] : GameplayModifierSetupMP::Instance().GetActiveGameplayModifiers())
            match.Rules[int(rule->AssetId())] = int(option->AssetId());
        match.HadComputers = MultiplayerService::Room() && MultiplayerService::Room()->NumAIPlayers() > 0;
    }
    Keep();
}

// Notes which friends are in the match, and how far it has come. Friends whose line is silent don't count,
// since they may not come back. If the player's own line is lost, the last list stays. After a match that was
// called off, nobody is still to come.
void HubLobby::NoteMatch() {
    if (IsInPartyRoom()) return;
    const QuorvelEngine::BaseGame& game = *QuorvelEngine::BaseGame::Instance();
    const bool isPlaying = game.State() == QuorvelEngine::GameState::Play;
    _party.Match.Turn = isPlaying ? std::optional(game.TurnIndex()) : std::nullopt;
    _party.Match.Time = std::time(nullptr);
    if (MultiplayerService::Room()) _party.Match.Playing = FriendsInRoom();
}

void HubLobby::OnStartRound() {
    _party.OtherRoom.clear();
    KeepMatch();
}

// A match with others can't be saved. The device only remembers that one is running, until it is over or the
// player leaves it.
void HubLobby::KeepMatch() {
    if (!QuorvelEngine::BaseGame::Instance()->IsMultiplayer()) return;
    NoteMatch();
    Keep(true);
}

void HubLobby::Keep(bool isPlaying) const {
    if (!HasParty() && !isPlaying)
        SaveGame::DevicePrefs()->ClearKey(SaveGameCategory::Account, PartyKey());
    else if (const VantleCommon::Matchmaking* rooms = MultiplayerService::Matchmaking())
        SaveGame::DevicePrefs()->Serialize(
            SaveGameCategory::Account, PartyKey(),
            KeptParty{VantleCommon::NameOfDevice(), rooms->Secret, _friendsGame, _servesFriends, _party,
                      isPlaying, std::time(nullptr)});
}

void HubLobby::OnMatchOver() {
    if (!QuorvelEngine::BaseGame::Instance()->IsMultiplayer()) return;
    NoteMatch();
    Keep();
}

// A match that the player leaves early is noted here. Its end has been noted when it came, with all who saw
// it; by now, some of them have left.
void HubLobby::OnDestroyGame() {
    if (QuorvelEngine::BaseGame::Instance()->State() != QuorvelEngine::GameState::End) OnMatchOver();
}

MatchLeftBehind HubLobby::TakeMatchLeftBehind() {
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
    if (rooms && MayFriendsWait()) rooms->FriendsAddress = TypedAddress = _friendsGame = kept.Address;
    _servesFriends = kept.Serves && HasParty();
    if (rooms && kept.Device == VantleCommon::NameOfDevice()) rooms->ReportEnd(kept.Secret);
    if (!wasPlaying) return MatchLeftBehind::None;
    return _party.Match.Playing.empty() ? MatchLeftBehind::Over : MatchLeftBehind::GoesOn;
}

void HubLobby::LeaveParty() {
    Take(Wish::SearchOn);
    _party.OtherRoom.clear();
    _party.Room.clear();
    _friendsGame.clear();
    Keep();
}

bool HubLobby::LedHere(std::string_view code) const {
    return HasNewCode() && AwaitsFriends() && _party.OtherRoom.empty() &&
           _party.Match.Room == std::string(MultiplayerController::RoomCodePrefix).append(code);
}

// Nobody tells the player that a friend's match is over, or that the friend has closed his game. So friends
// are expected only for as long as the rest of a match may last, or the rewards after it.
bool HubLobby::IsMatchRecent() const {
    constexpr int64_t Minute = 60;
    const MatchOfFriends& match = _party.Match;
    return std::time(nullptr) - match.Time < (match.Turn ? 180 : 15) * Minute;
}

std::vector<std::string> HubLobby::FriendsInMatch() const {
    return IsMatchRecent() ? StillExpected(_party.Match.Playing) : std::vector<std::string>();
}

std::vector<std::string> HubLobby::FriendsGone() const {
    std::vector<std::string> friends = _party.Match.Gone;
    const std::vector<std::string>& playing = _party.Match.Playing;
    if (!IsMatchRecent()) friends.insert(friends.end(), playing.begin(), playing.end());
    return StillExpected(std::move(friends));
}

std::string HubLobby::OutlookOfMatch() const {
    using VantleCommon::StringTable;
    const std::optional<int>& turn = _party.Match.Turn;
    if (!turn) return StringTable::Text("WAIT_PARTY");
    const char* key = *turn % 2 ? "UI_CONTINUE_GAME_NIGHT" : "UI_CONTINUE_GAME_DAY";
    return StringTable::Text("WAIT_PARTY_SINCE", StringTable::Text(key, *turn / 2 + 1),
                             Common::Format("{0:HH:mm}", Common::LocalTime(_party.Match.Time)));
}

std::vector<std::string> HubLobby::StillExpected(std::vector<std::string> friends) const {
    if (!IsInPartyRoom()) return {};
    for (const std::string& name : FriendsInRoom())
        if (const auto found = std::ranges::find(friends, name); found != friends.end()) friends.erase(found);
    return friends;
}

// A friend who has arrived is no longer expected from the match, even if he leaves again.
void HubLobby::NoteArrivals() {
    if (!IsInPartyRoom()) return;
    std::tie(_party.Match.Playing, _party.Match.Gone) = std::pair(FriendsInMatch(), FriendsGone());
}

void HubLobby::NoteCompany() {
    const MultiplayerController& session = Lobby::Session();
    if (!IsInPartyRoom() || session.IsPublic()) return;
    const bool hasCompany = session.NumHumanPlayers() > 1;
    if (std::exchange(_party.HasCompany, hasCompany) != hasCompany) Keep();
}

// After a match that was called off, the friends stay in their room. A friend who only heard of its launch
// may wait in the next one, so that is kept as the other room.
void HubLobby::StayAfterCallOff() {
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

void HubLobby::OnMatchmakingStateChange() {
    if (Lobby::IsIn<PlayerSelectionState>()) {
        const std::optional<int> code = CodeOfFriends();
        _party.OtherRoom = code ? RoomAfterMatch(*code) : "";
        Keep();
    }
    StayAfterCallOff();
    WelcomeParty();
}

void HubLobby::OnPlayerJoined() {
    NoteArrivals();
    NoteCompany();
    WelcomeParty();
}

// Once all friends are back, the computer players are added again. A friend who left the match early keeps
// his seat until the host gives it away. The friend who was back first leads the room, which the others are
// told if it was somebody else before.
void HubLobby::WelcomeParty() {
    MultiplayerController& session = Lobby::Session();
    if (!IsInPartyRoom() || !session.IsRoomState() || session.NumHumanPlayers() <= _party.Match.Friends)
        return;
    if (!AwaitsFriends() && std::exchange(_party.Match.HadComputers, false)) session.Players().RecruitAI();
    const NetworkPlayerPtr host = MultiplayerService::Matchmaking()->MasterPlayer();
    const std::string before = std::exchange(_party.Match.Host, "");
    // The player's own seat already shows that he is the host.
    if (host && !host->IsLocal() && !before.empty() && host->Name() != before)
        session.Players().AnnounceHost(host);
}

// A friend who leaves the match on purpose will wait in the next room. One who has only lost his line can
// still come back.
void HubLobby::OnPlayerLeft(NetworkPlayerPtr player, VantleCommon::NetworkErrorCode error) {
    const bool isPlaying = Lobby::Session().IsInGameState() && QuorvelEngine::BaseGame::HasInstance() &&
                           QuorvelEngine::BaseGame::Instance()->State() != QuorvelEngine::GameState::End;
    if (isPlaying && IsFriend(player)) {
        if (error == VantleCommon::NetworkErrorCode::PeerLeftRoom) --_party.Match.Friends;
        _party.Match.Gone.push_back(player->Name());
    }
    if (isPlaying) KeepMatch();
    if (error != VantleCommon::NetworkErrorCode::Timeout) NoteCompany();
}

bool HubLobby::Take(Wish wish) {
    if (_wish != wish) return false;
    _wish = Wish::None;
    return true;
}

bool HubLobby::TakeReturnToParty() {
    if (!Take(Wish::ReturnToParty) || !HasParty()) return false;
    SetDesiredLobbyType(GameLobbyType::Private);
    return true;
}

void HubLobby::SearchOn() {
    SetDesiredLobbyType(Lobby::Session().Audience());
    _wish = Wish::SearchOn;
    MetaGame::Instance()->StartMultiplayer();
}

// The search goes on once all friends are back. If one of them has begun it already, nothing is left to do.
bool HubLobby::TakeSearchOn() {
    const MultiplayerController& session = Lobby::Session();
    if (!session.IsSearching() && session.NumHumanPlayers() <= _party.Match.Friends) return false;
    return Take(Wish::SearchOn) && !session.IsSearching() && session.IsMasterClient();
}

// The party's room couldn't be entered. If it is closed, a match is beginning there that may still be called
// off, so it is kept as the other room. If only the line is lost, the friends are still there. If no friend's
// game answers, the next room is this game's own again.
void HubLobby::OnDisconnect(VantleCommon::NetworkErrorCode error) {
    using enum VantleCommon::NetworkErrorCode;
    if (Lobby::IsIn<ConnectState>()) MultiplayerService::Matchmaking()->FriendsAddress.clear();
    const bool isLineLost = error == Timeout || error == Disconnected || error == NoConnection;
    if (!Lobby::IsIn<JoinOrCreateRoomState>() || isLineLost) return;
    const std::string room = error == RoomClosed ? _party.Room : "";
    LeaveParty();
    _party.OtherRoom = room;
}

// A player who meets others outside the party's room has a new party: the people in this room. If he has no
// party, the room's code is one that he can give to friends. A room of strangers makes no party, even if it
// had a code.
void HubLobby::OnJoinedRoom() {
    if (Lobby::Session().IsJoinedAsPublic || Lobby::IsIn<ReturnToFriendsState>()) return;
    if (const auto& rooms = *MultiplayerService::Matchmaking(); !rooms.IsLocalOnly())
        _friendsGame = rooms.FriendsAddress == TypedAddress ? TypedAddress : "";
    const int humans = Lobby::Session().NumHumanPlayers();
    const std::string room = MultiplayerService::Room()->Name();
    if (!PartyRoom().empty() && humans > 1) _party.Room.clear();
    if (!HasParty()) {
        const std::string other = humans == 1 ? _party.OtherRoom : "";
        _party = {};
        _party.OtherRoom = other;
        if (room.starts_with(MultiplayerController::RoomCodePrefix)) _party.Room = room;
    }
    NoteArrivals();
    NoteCompany();
    Keep();
    if (IsInPartyRoom() && humans == 1)
        for (const auto& [id, option] : _party.Match.Rules)
            if (const auto* rule = GameDatabase::Lookup<GameplayModifierAsset>(GameDatabaseAssetId(id)))
                GameplayModifierSetupMP::Instance().UpdateGameplayModifierOption(
                    *rule, rule->FindOption(GameDatabaseAssetId(option)));
}

std::string HubLobby::PartyRoom() const {
    const VantleCommon::NetworkRoom* room = MultiplayerService::Room();
    return room && room->Name() == _party.Room ? "" : _party.Room;
}

void HubLobby::OnCreatedRoom() { _roomCreationTime = Time::ScaledTime(); }

bool HubLobby::TakeLongWait(float seconds) {
    if (!_roomCreationTime || Time::ScaledTime() - *_roomCreationTime <= seconds) return false;
    _roomCreationTime.reset();
    return true;
}

}  // namespace Veskaran::QuorvelVantle
