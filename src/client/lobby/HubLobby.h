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

// The friends with whom the player plays, and where they meet: in their present room, or after a match in the
// next.
struct Party {
    std::string Room;                  // empty when there are no friends
    std::string OtherRoom;             // where they may be instead, until the match has begun
    std::string RoomBefore;            // the room in which the last match began
    std::string Host;                  // who led the match's room
    int Friends = 0;                   // without those who have left the match on purpose
    std::vector<std::string> Playing;  // friends who saw the match's end, or were in it when he left
    std::vector<std::string> Gone;     // friends who had left it before, or lost the line
    bool HasCompany = false;           // whether friends are in the room, or were when he left it
    std::string Day;                   // how far the match was when he left: "Day 3"; or empty
    std::map<int32_t, int> Rules;      // the house rules: ids of options by those of rules
    bool HadComputers = false;         // who took the empty seats
    SAVED_RECORD(Party)
};

// The party as the device keeps it, so that it survives a crash. After a day it no longer counts.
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

    // A player who has shown his room's code to friends gets back there until he leaves the room or meets
    // others. After a match the friends meet in a new room. Its code follows from the match, so that every
    // friend knows it and no stranger can open the room first. The house rules and computer players are those
    // of the last match.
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
    // True once, and only for the host, who then begins the search.
    bool TakeSearchOn();
    MatchLeftBehind TakeMatchLeftBehind() override;
    // The room that the player should go back to; empty when he has no party, or is there.
    std::string PartyRoom() const;
    // Another room in which the friends may wait. A player who loses his line while heroes are chosen can't
    // know whether the match was launched, and so where they are.
    const std::string& OtherRoom() const { return _party.OtherRoom; }
    bool IsInPartyRoom() const { return HasParty() && PartyRoom().empty(); }
    void LeaveParty();
    // Whether the party has moved here after a match. A friend who wasn't in that match knows only the former
    // code.
    bool HasNewCode() const { return IsInPartyRoom() && !_party.RoomBefore.empty(); }
    // Whether the code is that of the room in which the last match began, while friends are still expected
    // here from it.
    bool LedHere(std::string_view code) const;
    // Friends who are still in the match, while the player waits for them in the party's room.
    std::vector<std::string> FriendsInMatch() const;
    // Friends who had left the match before the player or lost the line, and may come to the party's room.
    std::vector<std::string> FriendsGone() const;
    bool AwaitsFriends() const { return !FriendsInMatch().empty() || !FriendsGone().empty(); }
    const std::string& DayOfLeaving() const { return _party.Day; }

    // True once for each room that the player has opened, when it has been open for so long.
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
    std::optional<double> _roomCreationTime;  // on the game's clock; none once the wait has been taken
};

}  // namespace Veskaran::QuorvelVantle
