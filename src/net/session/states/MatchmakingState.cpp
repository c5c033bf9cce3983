/*
 * Gives the online states their shared ground: access to the back-ends, entry, clean-up and the
 * ways on by countdown or error. Derived states subscribe through the two registers, and StateExit
 * empties both and stops the routines, so a state that overrides it has to call this one too.
 */
#include "net/session/states/MatchmakingState.h"

#include <functional>

#include "common/util/ListExtensions.h"
#include "localisation/StringTable.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/matchmaking/NetworkManager.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/rooms/NetworkRoom.h"
#include "net/session/states/CountdownState.h"
#include "shell/states/StateMachine.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::NetworkManager;

VantleCommon::Matchmaking* MatchmakingState::MatchmakingSecondary() {
    return NetworkManager::Instance()->MatchmakingSecondary;
}

VantleCommon::Matchmaking* MatchmakingState::MatchmakingInvite() {
    return NetworkManager::Instance()->MatchmakingInvite;
}

VantleCommon::Matchmaking* MatchmakingState::MatchmakingInviteSecondary() {
    return NetworkManager::Instance()->MatchmakingInviteSecondary;
}

std::vector<VantleCommon::Matchmaking*> MatchmakingState::BackEnds() {
    std::vector backEnds{Matchmaking(), MatchmakingSecondary()};
    // Null entries are dropped, so callers can use each element unchecked, but the result may be
    // empty.
    std::erase(backEnds, nullptr);
    return backEnds;
}

std::string MatchmakingState::Text(std::string_view key) {
    return std::string(VantleCommon::StringTable::Instance()->GetText(key));
}

void MatchmakingState::Enter() { StateMachine()->ChangeState(this); }

void MatchmakingState::StateExit() {
    MessageRegister.Clear();
    EventRegister.Clear();
    StopAllRoutines();
}

void MatchmakingState::CloseRoom() {
    Room()->SetOpen(false);
    Room()->SetVisible(false);
}

MultiplayerController& MatchmakingState::Multiplayer() const {
    return *SceneObject().Component<MultiplayerController>();
}

Vantle::Routine MatchmakingState::PutOutIdlers(bool (VantleCommon::NetworkPlayer::*isDone)() const) {
    VantleCommon::NetworkPlayerList idlers = Matchmaking()->Players();
    std::erase_if(idlers, std::mem_fn(isDone));
    // With players A (master), B and C, and only C not done, A and B aim at C. C finds himself
    // among the idlers and aims at A instead, as everyone does when all are done.
    if (idlers.empty() || Common::Contains(idlers, LocalPlayer())) idlers = {Matchmaking()->MasterPlayer()};
    // The entry is null when there is no master, and local when the master himself runs this; then
    // nobody is put out, but the wait below still takes place.
    for (const NetworkPlayerPtr& idler : idlers)
        if (idler && !idler->IsLocal()) Matchmaking()->PutOut(idler, NetworkErrorCode::PeerKicked);
    constexpr float Patience = 30;
    co_await Vantle::RealSeconds(Patience);
}

void MatchmakingState::DisconnectWithError(NetworkErrorCode error, std::string_view textKey) const {
    Multiplayer().DisconnectWithError(error, Text(textKey));
}

void MatchmakingState::OnMatchmakingCountdown(const NetworkPlayerPtr& sender, int time) {
    // Any peer could send the message, so one that doesn't come from the master is dropped.
    if (IsMaster(sender)) StateMachine()->GetState<CountdownState>()->Enter(time);
}

}  // namespace Veskaran::QuorvelVantle
