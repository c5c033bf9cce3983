/*
 * Runs one process's side of a match by pumping matchmaking, clock and world by hand. Nearly all
 * waiting goes through RunUntil, which runs frames until a condition holds or patience runs out.
 * Join has to come first, since the later steps work on the room's players, and Finish last, since
 * it takes down the network and leaves. Departures are queued when matchmaking tells of them and
 * reach the match only through ReceiveNext or ReceiveIfAny.
 */
#include "terminal/peers/PeerSession.h"

#include <algorithm>
#include <cstdio>

#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/events/NetworkGameEventManager.h"
#include "net/matchmaking/MatchmakingPhoton.h"
#include "net/messages/MessagingDirect.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelEngine {

using VantleCommon::NetworkPlayer;

PeerSession::PeerSession(PlayerId seat, std::vector<PlayerId> seats, int reports)
    : _seat(seat),
      _seats(std::move(seats)),
      _reports(reports),
      _matchmaking(&Vantle::World::NewObject("Peer").AddComponent<VantleCommon::MatchmakingPhoton>()) {
    _matchmaking->PlayerLeft.Add(this, &PeerSession::OnPlayerLeft);
    _messages.Add<NetworkGameEventManager::Message::GaveUpOnPlayer>(this, &PeerSession::OnGaveUpOnPlayer);
    // The network is built on the matchmaking component, so it can only come after it and has to
    // go before the connection does.
    _network.emplace(*_matchmaking, RoomMatchNetwork::Delivery::OnDemand);
    Vantle::Clock::SetCaptureFrameRate(FramesPerSecond);
    VantleCommon::MessagingDirect::LimitSpeakers = false;  // these talk faster than any game with a screen
}

VantleCommon::NetworkPlayerId PeerSession::NetworkIdOf(PlayerId seat) const {
    const VantleCommon::NetworkPlayerPtr player = _matchmaking->Room()->FindPlayerByName(NameOf(seat));
    return player ? player->Id() : VantleCommon::NetworkPlayerId::Invalid;
}

VantleCommon::Matchmaking& PeerSession::Matchmaking() const { return *_matchmaking; }

bool PeerSession::Join(uint16_t serverPort) {
    _matchmaking->ServerAddress = VantleCommon::HostAddress{.Port = serverPort}.ToString();
    const bool isComplete =
        _matchmaking->Connect("peers", NameOf(_seat)) &&
        RunUntil([&] { return _matchmaking->IsConnected(); }) &&
        _matchmaking->JoinOrCreateRoom("Match", GameLobbyType::Private, int(_seats.size()), false) &&
        RunUntil([&] { return _matchmaking->JoinedRelayPlayers().size() == _seats.size(); });
    // The closed room is the signal that everybody has arrived. Only the master closes it, and all
    // wait for that, the master too, so no peer goes on by its own count alone.
    if (isComplete && _matchmaking->IsMasterClient()) _matchmaking->Room()->SetOpen(false);
    return isComplete && RunUntil([&] { return !_matchmaking->Room()->IsOpen(); });
}

bool PeerSession::BeginMatch() {
    _matchmaking->Player()->SetBeginMatchComplete(true);
    return RunUntil(
        [&] { return std::ranges::all_of(_matchmaking->Players(), &NetworkPlayer::IsBeginMatchComplete); });
}

bool PeerSession::TakeSeat() {
    _matchmaking->Player()->SetDesiredPlayerId(_seat);
    // Each peer joined under the name of its seat, so it is seated once the seat it asks for has
    // the same name as the player.
    const auto isSeated = [](const auto& player) {
        return NameOf(player->DesiredPlayerId()) == player->Name();
    };
    return RunUntil([&] { return std::ranges::all_of(_matchmaking->Players(), isSeated); });
}

// The others may still need this process as their relay host.
bool PeerSession::Finish() {
    _network.reset();
    // A process that has already fallen out of the room can't wait for the others, and that counts
    // as a failure.
    if (!_matchmaking->IsInRoom()) return false;
    _matchmaking->Player()->SetReady(true);
    const bool areAllDone =
        RunUntil([&] { return std::ranges::all_of(_matchmaking->Players(), &NetworkPlayer::IsReady); });
    _matchmaking->Disconnect();
    return areAllDone;
}

// Leaving the room also ends the wait, so that it doesn't last until the deadline; the second
// check turns that case into false. A departure is handed on only when no event is waiting.
bool PeerSession::ReceiveNext() {
    return RunUntil(
               [&] { return !_matchmaking->IsInRoom() || _network->DeliverNext() || DeliverDeparture(); }) &&
           _matchmaking->IsInRoom();
}

void PeerSession::ReceiveIfAny() {
    RunFrame();
    if (_matchmaking->IsInRoom() && !_network->DeliverNext()) DeliverDeparture();
}

// Hands on one departure a call, the one queued last first.
bool PeerSession::DeliverDeparture() {
    if (_departures.empty()) return false;
    PlayerManager* players = BaseGame::Instance()->PlayerManager();
    players->HandlePlayerLeft(players->GetPlayerByNetworkId(_departures.back()));
    _departures.pop_back();
    return true;
}

void PeerSession::RunFrame() {
    _matchmaking->Wait(1);
    Vantle::Clock::Tick();
    Vantle::World::RunFrame();
}

// The condition is asked before the first frame, so nothing runs if it already holds. It may have
// effects, such as delivering an event, and so isn't asked again once it has given true. The
// deadline goes by real time, not by the fixed steps of the frames.
bool PeerSession::RunUntil(const std::function<bool()>& isDone) {
    const double deadline = Vantle::Clock::RealTimeSinceStart() + PatienceSeconds;
    while (!isDone()) {
        if (Vantle::Clock::RealTimeSinceStart() > deadline) return false;
        RunFrame();
    }
    return true;
}

// Writes straight to the descriptor, past the buffers of stdio, so a report isn't lost when the
// process ends right after it. The line break marks the end of a report for the reader.
void PeerSession::Report(const std::string& report) const { dprintf(_reports, "%s\n", report.c_str()); }

void PeerSession::PlanLoss(PeerLoss loss, std::function<bool()> getLeave) {
    _loss = loss;
    _getLeave = std::move(getLeave);
}

void PeerSession::LeaveIfDue(int events, const NetworkGameEvent& last) const {
    // The number is a lower bound: with AtEvent 10, a process that first has the role after event
    // 12 can still leave then.
    if (_loss.AtEvent == 0 || events < _loss.AtEvent || (_loss.IsMoment && !_loss.IsMoment(last))) return;
    const bool isHost = _matchmaking->MessagingRelay()->HostPlayer() == _matchmaking->Player();
    const bool isMaster = _matchmaking->IsMasterClient();
    // A process that is both host and master fits either of these roles, but not the bystander's.
    const bool hasRole = _loss.Role == PeerRole::Host     ? isHost
                         : _loss.Role == PeerRole::Master ? isMaster
                                                          : !isHost && !isMaster;
    // The leave is asked for last because asking may use it up. A process without the role would
    // otherwise take it from the one that should go.
    if (!hasRole || !_getLeave()) return;
    std::printf("lost at event=%d (%s) host=%d master=%d authority=%d\n", events, last.Class().Name().c_str(),
                isHost, isMaster, BaseGame::Instance()->IsAuthority());
    // Needed because _Exit doesn't have to flush the buffers. It also runs no destructors, so the
    // session isn't closed in an orderly way.
    std::fflush(stdout);
    Report(LossReport);
    std::_Exit(0);
}

// Does nothing if the seat has no player or that player is no longer found in matchmaking.
void PeerSession::OnGaveUpOnPlayer(PlayerId seat) {
    const Player* player = BaseGame::Instance()->GetPlayer(seat);
    if (const auto person = player ? _matchmaking->FindPlayerById(player->Info().NetworkPlayerId) : nullptr)
        _matchmaking->PutOut(person, VantleCommon::NetworkErrorCode::PeerKicked);
}

void PeerSession::OnPlayerLeft(VantleCommon::NetworkPlayerPtr player) { _departures.push_back(player->Id()); }

}  // namespace Veskaran::QuorvelEngine
