#pragma once

#include <map>
#include <set>
#include "common/core/NetworkPlayerId.h"
#include "net/NetworkErrorCode.h"
#include "net/relay/RelayMessages.h"
#include "shell/states/StateContext.h"

namespace Veskaran::VantleCommon {

class Matchmaking;
class MessagingRelay;

// A step of a relay on its way to a host. A message for which the state has no use is dropped.
class RelayState : public State<RelayState> {
public:
    void OnEnter() override;
    virtual void Update() {}

protected:
    MessagingRelay& Relay() const;
    VantleCommon::Matchmaking& Matchmaking() const;
    void EnableHalves(bool peer, bool host);
    // True, and it is the present one from now on, for a handshake that is newer than the present one.
    bool Accept(HandshakeId handshakeId);
    void AnnounceHost();

    virtual void OnEnterHandshakeState(const NetworkPlayerPtr&, RelayHostId, RelayHostId, HandshakeId) {}
    virtual void OnExitHandshakeState(const NetworkPlayerPtr& sender, RelayHostId, RelayHostId,
                                      HandshakeId handshakeId);
    virtual void OnConfirmPlayerConnectResponse(const NetworkPlayerPtr&) {}
    virtual void OnPlayerLeft(NetworkPlayerPtr, NetworkErrorCode) {}
    void AskToConfirm(NetworkPlayerPtr player);

private:
    void OnConfirmPlayerConnect(const NetworkPlayerPtr& sender);
};

class StateOffline : public RelayState {
public:
    void OnEnter() override;

private:
    void OnEnteringRoom();
};

// Lasts until all who were in the room have answered or gone. Whoever leaves a newcomer without an answer
// can't keep him there: the others would take him for the one who does nothing, and put him out.
class StateConnecting : public RelayState {
public:
    void OnEnter() override;
    void Update() override;

private:
    void OnConfirmPlayerConnectResponse(const NetworkPlayerPtr& sender) override {
        std::erase(_waitForPlayers, sender);
    }

    NetworkPlayerList _waitForPlayers;
    double _nextRequestTime = 0;
    double _endOfPatience = 0;
};

// The election: who has received most becomes the host, and among equals the lowest id. All hear the same
// positions in one order, so only the announcement of the one who is chosen counts.
class StateHandshake : public RelayState {
public:
    void OnEnter() override;
    void Update() override;
    void OnEnterHandshakeState(const NetworkPlayerPtr& sender, RelayHostId, RelayHostId nextHostId,
                               HandshakeId) override;

private:
    void OnExitHandshakeState(const NetworkPlayerPtr& sender, RelayHostId firstHostId, RelayHostId,
                              HandshakeId handshakeId) override;
    void AskForPositions();
    void TellPosition();
    // Null until the place of everybody who was there at the start and still is is known.
    NetworkPlayerPtr ChooseHost() const;
    // Puts out players who don't tell their place, and a chosen host who doesn't announce himself. Only the
    // time counts in which they are heard.
    void PutOutWhoHoldsItUp(const NetworkPlayerPtr& chosen);

    std::map<NetworkPlayerId, MessageNumber> _receivedHandshake;
    std::set<NetworkPlayerId> _corrected;
    std::map<NetworkPlayerId, float> _secondsHeldUp;
    bool _hasCaughtUp = false;
};

class StateHost : public RelayState {
public:
    void OnEnter() override;
    void Update() override;

private:
    // However many ask, and however often, they are told together.
    void OnEnterHandshakeState(const NetworkPlayerPtr&, RelayHostId, RelayHostId, HandshakeId) override {
        _isAsked = true;
    }

    bool _isAsked = false;
};

class StatePeer : public RelayState {
public:
    void OnEnter() override;

private:
    void OnEnterHandshakeState(const NetworkPlayerPtr& sender, RelayHostId firstHostId,
                               RelayHostId nextHostId, HandshakeId handshakeId) override;
    void OnPlayerLeft(NetworkPlayerPtr player, NetworkErrorCode) override;
};

}  // namespace Veskaran::VantleCommon
