#pragma once

#include <atomic>
#include <map>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "client/session/MetaGame.h"
#include "common/messaging/MessageRegister.h"
#include "common/saving/Saved.h"
#include "net/NetworkErrorCode.h"
#include "net/rooms/NetworkPlayerPtr.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// What has become of an online match in whose middle the program ended.
enum class MatchLeftBehind {
    None,
    GoesOn,  // without the player
    Over     // since the others had left before him, or were computer players from the start
};

// The last match that friends have played together, from which they find each other again.
struct MatchOfFriends {
    std::string Room;                  // in which it began; empty while they haven't played
    std::string Host;                  // who led that room
    int Friends = 0;                   // without those who have left the match on purpose
    std::vector<std::string> Playing;  // friends who saw its end, or were in it when the player left
    std::vector<std::string> Gone;     // friends who had left it before, or lost the line
    std::optional<int> Turn;           // the latest, or none once the match is over
    int64_t Time = 0;                  // of that, in seconds since 1970
    std::map<int32_t, int> Rules;      // the house rules: ids of options by those of rules
    bool HadComputers = false;         // who took the empty seats
    SAVED_RECORD(MatchOfFriends)
};

// The friends with whom the player plays, and where they meet: in their present room, or after a match in the
// next.
struct Party {
    std::string Room;         // empty when there are no friends
    std::string OtherRoom;    // where they may be instead, until the match has begun
    bool HasCompany = false;  // whether friends are in the room, or were when the player left it
    MatchOfFriends Match;
    SAVED_RECORD(Party)
};

// The party as the device keeps it, so that it survives a crash. After a day it no longer counts.
struct KeptParty {
    std::string Device;
    std::string Secret;   // by which the server knows the program
    std::string Address;  // of the friend's game that served the room
    bool Serves = false;  // whether this device served it
    QuorvelVantle::Party Party;
    bool IsPlaying = false;  // in the middle of a match with others
    int64_t Time = 0;        // when it was kept, in seconds since 1970
    SAVED_RECORD(KeptParty)
};

// The player's room as the menus and the match see it, and the friends whom he meets there.
class HubLobby : public Vantle::SceneBehaviour {
public:
    static HubLobby& Instance() { return *MetaGame::Instance()->Service<HubLobby>(); }

    // None outside a room.
    QuorvelEngine::GameLobbyType RoomLobbyType() const;
    void SetDesiredLobbyType(QuorvelEngine::GameLobbyType lobbyType);
    void Disconnect();

    // Players without a server meet at the game of one of them. The first lets others in the network reach
    // the rooms of this game until it is closed, and after a new start once the player returns to the party.
    void ServeFriends();
    // Whether others would lose their room, their match or the way to each other with this game.
    bool ServesOthers() const;
    void JoinFriendsAt(const std::string& address);
    std::string TypedAddress;  // the last that the player has tried
    // The friend's game that has served the party, or none. While it doesn't answer, the player waits in a
    // room of his own.
    const std::string& FriendsGame() const { return _friendsGame; }

    // What the player wants next. It waits until the menus, or his room, can do it, and the latest wish
    // counts.
    enum class Wish {
        None,
        TypeCode,       // of a friend's room, as soon as he sits in one himself
        ReturnToParty,  // as soon as the menus have nothing else to show
        SearchOn        // for another match with strangers, once the friends who have come along are back
    };
    void AskForRoomCode() { _wish = Wish::TypeCode; }
    std::string TypedCode;  // the last that the player has tried
    void ReturnToParty() { _wish = Wish::ReturnToParty; }
    void SearchOn();
    bool IsToSearchOn() const { return _wish == Wish::SearchOn; }
    // Each wish can be taken once.
    bool TakeCodeQuestion() { return Take(Wish::TypeCode); }
    bool TakeReturnToParty();
    // Only for the host, who then begins the search.
    bool TakeSearchOn();

    // A player who has shown his room's code to friends gets back there until he leaves the room or meets
    // others. After a match the friends meet in a new room. Its code follows from the match, so that every
    // friend knows it and no stranger can open the room first. The house rules and computer players are those
    // of the last match.
    bool HasParty() const { return !_party.Room.empty(); }
    // Whether any of the friends may be in their room while the player is elsewhere.
    bool MayFriendsWait() const {
        return HasParty() && !IsInPartyRoom() &&
               (_party.HasCompany || !_party.Match.Playing.empty() || !_party.Match.Gone.empty());
    }
    // Whether any of them has left the match before the player.
    bool HasFriendGone() const { return HasParty() && !_party.Match.Gone.empty(); }
    bool WasAmongStrangers() const { return _wasAmongStrangers; }
    // Tells of each match only once. From then on, the others know that the player won't be back, and he has
    // the party that he had.
    MatchLeftBehind TakeMatchLeftBehind();
    // The room that the player should go back to; empty when he has no party, or is there.
    std::string PartyRoom() const;
    // Another room in which the friends may wait. A player who loses his line while heroes are chosen can't
    // know whether the match was launched, and so where they are.
    const std::string& OtherRoom() const { return _party.OtherRoom; }
    bool IsInPartyRoom() const { return HasParty() && PartyRoom().empty(); }
    void LeaveParty();
    // Whether the party has moved here after a match. A friend who wasn't in that match knows only the former
    // code.
    bool HasNewCode() const { return IsInPartyRoom() && !_party.Match.Room.empty(); }
    // Whether the code is that of the room in which the last match began, while friends are still expected
    // here from it.
    bool LedHere(std::string_view code) const;
    // Friends who come from the match, while the player waits for them in the party's room.
    std::vector<std::string> FriendsInMatch() const;
    // Friends who have gone elsewhere from the match, and may still come to the party's room.
    std::vector<std::string> FriendsGone() const;
    bool AwaitsFriends() const { return !FriendsInMatch().empty() || !FriendsGone().empty(); }
    // Tells how far the match of those friends has come, and so how soon they may be here.
    std::string OutlookOfMatch() const;

    // True once for each room that the player has opened, when it has been open for so long.
    bool TakeLongWait(float seconds);

protected:
    void OnWake() override;

private:
    std::string Serve();
    void MeetAt(const std::string& address);
    Vantle::Routine FollowFriendsGame();
    // Whether the player has wished for this, which is done with.
    bool Take(Wish wish);
    bool IsMatchRecent() const;
    std::vector<std::string> StillExpected(std::vector<std::string> friends) const;
    void OnCreatedRoom();
    void RememberParty();
    static std::optional<int> CodeOfFriends();
    static std::string RoomAfterMatch(int code);
    void OnMatchmakingStateChange();
    void StayAfterCallOff();
    void NoteMatch();
    void OnStartRound();
    void KeepMatch();
    void Keep(bool isPlaying = false) const;
    void OnMatchOver();
    void NoteArrivals();
    void NoteCompany();
    void WelcomeParty();
    void OnDestroyGame();
    void OnDisconnect(VantleCommon::NetworkErrorCode);
    void OnLeftRoom() { _roomCreationTime.reset(); }
    void OnJoinedRoom();
    void OnPlayerJoined();
    void OnPlayerLeft(VantleCommon::NetworkPlayerPtr, VantleCommon::NetworkErrorCode error);

    Wish _wish = Wish::None;
    bool _hasRecalled = false;
    bool _wasAmongStrangers = false;  // in the last match
    Party _party;
    std::string _friendsGame;
    bool _servesFriends = false;
    std::atomic<size_t> _roomsServed = 0;
    std::jthread _roomServer;
    Common::MessageRegister _messageRegister;
    std::optional<double> _roomCreationTime;  // on the game's clock; none once the wait has been taken
};

}  // namespace Veskaran::QuorvelVantle
