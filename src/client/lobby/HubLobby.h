#pragma once

#include "client/session/FrontendLobby.h"
#include "client/session/MetaGame.h"
#include "client/session/options/GameplayModifierSetup.h"
#include "common/messaging/MessageRegister.h"
#include "net/NetworkErrorCode.h"
#include "net/rooms/NetworkPlayerPtr.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Shows the room to the main menu, the house rules and the victory screen.
class HubLobby : public Vantle::SceneBehaviour, public FrontendLobby {
public:
    QuorvelEngine::GameLobbyType RoomLobbyType() const override;
    void SetDesiredLobbyType(QuorvelEngine::GameLobbyType lobbyType) override;
    void Disconnect() override;
    void AskForRoomCode() override { _asksForCode = true; }
    std::string TypedCode;  // the last that the player has tried
    bool TakeCodeQuestion() { return std::exchange(_asksForCode, false); }

    bool IsMasterClient() const override;
    int RoomRule(size_t index) const override;
    void SetRoomRule(size_t index, int option) override;
    bool AreRulesSettled() const override;

    // Those who have played with friends meet again: each finds the way by himself, since the code of that
    // room follows upon the last one's. It has the last match's house rules and computer players.
    bool HasParty() const override { return !_partyRoom.empty(); }
    bool IsPartyTogether() const override { return HasParty() && _friends > 0; }
    void ReturnToParty() override { _returns = true; }
    bool TakeReturnToParty() override;
    // Empty when there is no party, or the player is there.
    std::string PartyRoom() const;
    void LeaveParty() { _partyRoom.clear(); }
    // Of the party, who are still to come into the room in which the player is.
    int AbsentFriends() const;
    // How far the match was when the player left it: "Day 3". Empty if he has seen its end.
    const std::string& DayOfLeaving() const { return _dayOfLeaving; }

    // True once for each room that the player has made, when it has stood so long.
    bool TakeLongWait(float seconds);

protected:
    void OnWake() override;

private:
    void OnCreatedRoom();
    void RememberParty();
    void OnDestroyGame(MetaGame::GameExitReason, VantleCommon::NetworkErrorCode);
    void OnDisconnect(VantleCommon::NetworkErrorCode, const std::string&);
    void OnLeftRoom() { _roomCreationTime.reset(); }
    void OnJoinedRoom();
    void OnRoomPropertiesChanged() { Events::RoomPropertiesChanged.Raise(); }
    void OnPlayerJoined(VantleCommon::NetworkPlayerPtr);
    void OnPlayerLeft(VantleCommon::NetworkPlayerPtr, VantleCommon::NetworkErrorCode error);
    void OnMasterClientSwitched(VantleCommon::NetworkPlayerPtr) { Events::MasterClientSwitched.Raise(); }
    void OnStartCommendations();
    void OnEndCommendations();
    void OnCommendationReceived(VantleCommon::NetworkPlayerPtr sender, VantleCommon::NetworkPlayerPtr target);

    bool _asksForCode = false;
    bool _returns = false;
    std::string _partyRoom, _dayOfLeaving;
    Common::MessageRegister _messageRegister;
    int _partySize = 0;
    int _friends = 0;  // of the last match, without those who left it on purpose
    std::vector<GameplayModifierSetup::Selection> _partyRules;
    bool _hadComputers = false;              // who took the last match's empty seats
    std::optional<float> _roomCreationTime;  // on the game's clock; none once the wait has been taken
};

}  // namespace Veskaran::QuorvelVantle
