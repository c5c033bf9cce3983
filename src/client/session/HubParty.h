#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/session/MatchOfFriends.h"
#include "client/session/MetaGame.h"
#include "common/messaging/MessageRegister.h"
#include "common/saving/Saved.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// What has become of an online match in whose middle the program ended.
enum class MatchLeftBehind {
    None,
    GoesOn,  // without the player
    Over     // since the others had left before him, or were computer players from the start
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

// Brings friends together again after a match, a lost line or a new start of the game. A player who has shown
// his room's code to friends gets back there until he leaves the room or meets others. After a match the
// friends meet in a new room. Its code follows from the match, so that every friend knows it and no stranger
// can open the room first. The house rules and computer players are those of the last match.
class HubParty : public Vantle::SceneBehaviour {
public:
    static HubParty& Instance() { return *MetaGame::Instance()->Service<HubParty>(); }

    bool HasParty() const { return !_party.Room.empty(); }
    void LeaveParty();
    // The room that the player should go back to; empty when he has no party, or is there.
    std::string PartyRoom() const;
    // Another room in which the friends may wait. A player who loses his line while heroes are chosen can't
    // know whether the match was launched, and so where they are.
    const std::string& OtherRoom() const { return _party.OtherRoom; }
    bool IsInPartyRoom() const { return HasParty() && PartyRoom().empty(); }
    // Whether any of the friends may be in their room while the player is elsewhere.
    bool MayFriendsWait() const {
        return HasParty() && !IsInPartyRoom() &&
               (_party.HasCompany || !_party.Match.Playing.empty() || !_party.Match.Gone.empty());
    }

    // The address of the friend's game that has served the party, or none. While it doesn't answer, the
    // player waits in a room of his own.
    const std::string& FriendsGame() const { return _friendsGame; }
    bool IsServedHere = false;  // whether it is this game that lets the friends in

    const MatchOfFriends& LastMatch() const { return _party.Match; }
    bool WasAmongStrangers() const { return _wasAmongStrangers; }
    // Whether any of the friends has left the match before the player.
    bool HasFriendGone() const { return HasParty() && !_party.Match.Gone.empty(); }
    // Tells of each match only once. From then on, the others know that the player won't be back, and he has
    // the party that he had.
    MatchLeftBehind TakeMatchLeftBehind();

    // Whether the party has moved here after a match. A friend who wasn't in that match knows only the former
    // code.
    bool HasNewCode() const { return IsInPartyRoom() && !_party.Match.Room.empty(); }
    // Whether the code is that of the room in which the last match began, while friends are still expected
    // here from it.
    bool LedHere(std::string_view code) const;
    // Friends who may still be in the match, while the player waits for them in the party's room.
    std::vector<std::string> FriendsInMatch() const;
    // Friends who are no longer in the match, and may still come to the party's room.
    std::vector<std::string> FriendsGone() const;
    bool AwaitsFriends() const { return !FriendsInMatch().empty() || !FriendsGone().empty(); }
    // Whether the player, as the host, now begins the search that he has wished to go on with.
    bool TakeSearchOn();

protected:
    void OnWake() override;

private:
    void Keep(bool isPlaying = false) const;
    void KeepMatch(bool isPlaying);
    void RememberParty();
    void OnStartRound();
    void OnMatchOver() { KeepMatch(false); }
    void OnDestroyGame();
    void OnDisconnect(VantleCommon::NetworkErrorCode);
    void OnMatchmakingStateChange();
    void OnJoinedRoom();
    void OnPlayerJoined();
    void OnPlayerLeft(VantleCommon::NetworkPlayerPtr, VantleCommon::NetworkErrorCode error);
    void NoteCompany();
    void StayAfterCallOff();
    void WelcomeParty();
    bool AreAllBack() const;

    Party _party;
    std::string _friendsGame;
    bool _hasRecalled = false;
    bool _wasAmongStrangers = false;  // in the last match
    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
