#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "client/session/FrontendLobby.h"
#include "client/session/MetaGame.h"
#include "common/messaging/MessageRegister.h"
#include "common/saving/Saved.h"
#include "engine/core/TransactionPtr.h"
#include "net/NetworkErrorCode.h"
#include "net/rooms/NetworkPlayerPtr.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Whoever plays with friends, and where they meet: in the room that he was in, or after a match in the next
// one.
struct Party {
    std::string Room;                  // empty when there are no friends
    std::string OtherRoom;             // where they may be instead, until the match has begun
    std::string RoomBefore;            // that of the match
    std::string Host;                  // who led the match's room
    int Friends = 0;                   // without those who have left the match on purpose
    std::vector<std::string> Playing;  // who saw its end, or else was in it when the player left
    std::vector<std::string> Gone;     // who left it before, or lost the line
    bool HasCompany = false;           // in the room, or when the player was last there
    std::string Day;                   // how far it was then: "Day 3". Empty if he has seen its end
    std::map<int32_t, int> Rules;      // the ids of the options, by that of the rule
    bool HadComputers = false;         // who took the empty seats
    SAVED_RECORD(Party)
};

// What outlasts the program, however it ends. After a day nobody waits any more.
struct KeptParty {
    std::string Device;
    std::string Secret;  // by which the server knows the program
    QuorvelVantle::Party Party;
    bool IsPlaying = false;  // in the middle of a match with others
    int64_t Time = 0;        // when it was kept, in seconds since 1970
    SAVED_RECORD(KeptParty)
};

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

    // Whoever has shown his room's code to friends finds back there, until he leaves it or finds others.
    // After a match, each finds the way to the next room by himself, since its code follows from the match.
    // Nobody else knows it, who could open that room first and lead it. It has the last match's house rules
    // and computer players.
    bool HasParty() const override { return !_party.Room.empty(); }
    bool MayFriendsWait() const override {
        return HasParty() && !IsInPartyRoom() &&
               (_party.HasCompany || !_party.Playing.empty() || !_party.Gone.empty());
    }
    bool HasFriendGone() const override { return HasParty() && !_party.Gone.empty(); }
    void ReturnToParty() override { _returns = true; }
    bool TakeReturnToParty() override;
    bool WasAmongStrangers() const override { return _wasAmongStrangers; }
    void SearchOn() override;
    bool IsToSearchOn() const { return _searchesOn; }
    // True once, for whoever leads the room.
    bool TakeSearchOn();
    MatchLeftBehind TakeMatchLeftBehind() override;
    // Empty when there is no party, or the player is there.
    std::string PartyRoom() const;
    // Where the others may wait in place of the party's room. Whoever loses his line while heroes are chosen
    // can't know whether the match has been launched before it was called off.
    const std::string& OtherRoom() const { return _party.OtherRoom; }
    bool IsInPartyRoom() const { return HasParty() && PartyRoom().empty(); }
    void LeaveParty();
    // A match has led here, so whoever wasn't in it knows only the room before.
    bool HasNewCode() const { return IsInPartyRoom() && !_party.RoomBefore.empty(); }
    // The code of the room in which the last match has surely begun, after which those who are still expected
    // come here.
    bool LedHere(std::string_view code) const;
    // While the player waits in the party's room: who is still to come from the match.
    std::vector<std::string> FriendsInMatch() const;
    // Likewise, who left the match before him or lost the line, and may come.
    std::vector<std::string> FriendsGone() const;
    bool AwaitsFriends() const { return !FriendsInMatch().empty() || !FriendsGone().empty(); }
    const std::string& DayOfLeaving() const { return _party.Day; }

    // True once for each room that the player has made, when it has stood so long.
    bool TakeLongWait(float seconds);

protected:
    void OnWake() override;

private:
    void OnCreatedRoom();
    void RememberParty();
    static std::optional<int> CodeOfFriends();
    static std::string RoomAfterMatch(int code);
    void OnMatchmakingStateChange();
    void StayAfterCallOff();
    void NoteMatch();
    void OnStartRound(QuorvelEngine::TransactionPtr);
    void KeepMatch();
    void Keep(bool isPlaying = false) const;
    void OnMatchOver();
    void NoteArrivals();
    void NoteCompany();
    void WelcomeParty();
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
    bool _searchesOn = false;
    bool _hasRecalled = false;
    bool _wasAmongStrangers = false;  // in the last match
    Party _party;
    Common::MessageRegister _messageRegister;
    std::optional<float> _roomCreationTime;  // on the game's clock; none once the wait has been taken
};

}  // namespace Veskaran::QuorvelVantle
