#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "common/saving/Saved.h"
#include "net/NetworkErrorCode.h"
#include "net/rooms/NetworkPlayerPtr.h"

namespace Veskaran::QuorvelVantle {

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

    // The one that the room is about to begin.
    static MatchOfFriends InRoom();
    // Notes which friends are in the running match, and how far it has come.
    void Note();
    void NoteLeaver(const VantleCommon::NetworkPlayerPtr& player, VantleCommon::NetworkErrorCode error);

    // Friends who were in the match when the player left it, for as long as it may last.
    std::vector<std::string> StillPlaying() const;
    // Friends who are no longer in the match, and may still come to the player's room.
    std::vector<std::string> GoneElsewhere() const;
    // Tells how far the match had come, and so how soon they may be here.
    std::string Outlook() const;
    // Gives the player's room the house rules of the match.
    void RestoreRules() const;

    SAVED_RECORD(MatchOfFriends)

private:
    bool MayGoOn() const;
};

}  // namespace Veskaran::QuorvelVantle
