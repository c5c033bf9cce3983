#include "client/session/HubLobby.h"

#include "client/session/Lobby.h"
#include "common/core/Time.h"

namespace Veskaran::QuorvelVantle {

void HubLobby::OnWake() {
    Lobby::Events::CreatedRoom.Add(this, &HubLobby::OnCreatedRoom);
    Lobby::Events::LeftRoom.Add(this, &HubLobby::OnLeftRoom);
}

void HubLobby::Play(QuorvelEngine::GameLobbyType lobbyType) {
    Lobby::Session().DesiredLobbyType = lobbyType;
    _wish = Wish::None;
    MetaGame::Instance()->StartMultiplayer();
}

void HubLobby::SearchOn() {
    Play(Lobby::Session().Audience());
    _wish = Wish::SearchOn;
}

bool HubLobby::Take(Wish wish) {
    if (_wish != wish) return false;
    _wish = Wish::None;
    return true;
}

void HubLobby::OnCreatedRoom() { _roomCreationTime = Time::ScaledTime(); }

bool HubLobby::TakeLongWait(float seconds) {
    if (!_roomCreationTime || Time::ScaledTime() - *_roomCreationTime <= seconds) return false;
    _roomCreationTime.reset();
    return true;
}

}  // namespace Veskaran::QuorvelVantle
