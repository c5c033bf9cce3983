#pragma once

#include "client/session/FrontendLobby.h"
#include "net/rooms/NetworkPlayerPtr.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Shows the room to the main menu, the house rules and the victory screen.
class HubLobby : public Vantle::SceneBehaviour, public FrontendLobby {
public:
    QuorvelEngine::GameLobbyType RoomLobbyType() const override;
    void SetDesiredLobbyType(QuorvelEngine::GameLobbyType lobbyType) override;
    void Disconnect() override;

    bool IsMasterClient() const override;
    int RoomRule(size_t index) const override;
    void SetRoomRule(size_t index, int option) override;
    bool AreRulesSettled() const override;

    // True once for each room that the player has made, when it has stood so long.
    bool TakeLongWait(float seconds);

protected:
    void OnWake() override;

private:
    void OnCreatedRoom();
    void OnLeftRoom() { _roomCreationTime.reset(); }
    void OnJoinedRoom() { Events::JoinedRoom.Raise(); }
    void OnRoomPropertiesChanged() { Events::RoomPropertiesChanged.Raise(); }
    void OnMasterClientSwitched(VantleCommon::NetworkPlayerPtr) { Events::MasterClientSwitched.Raise(); }
    void OnStartCommendations();
    void OnEndCommendations();
    void OnCommendationReceived(VantleCommon::NetworkPlayerPtr sender, VantleCommon::NetworkPlayerPtr target);

    std::optional<float> _roomCreationTime;  // on the game's clock; none once the wait has been taken
};

}  // namespace Veskaran::QuorvelVantle
