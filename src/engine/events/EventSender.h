#pragma once

#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// Whose peer may raise an event. A human's own peer hosts that seat; the authority hosts the computer
// players, the King and his creatures.
enum class EventSender {
    Authority,
    Prompted,     // the authority, each time when the rules of every peer have come to where it does so
    Human,        // the human of the seat that the first parameter names
    Seat,         // the host of the seat that the first parameter names
    DrawingSeat,  // the same, while that computer player is drawing cards
    Thief,        // the same, once after a combat that lets it steal from the seat named last
    TurnTaker,    // the host of whoever is on turn, or the authority
    FightLeader,  // the host of the one human who fights; between two or none, the authority
    Opponent,     // of two humans who fight, the host of the one who isn't the authority
    Roller,   // the host of the seat or creature named first; for a computer who fights, the fight's leader;
              // in a peril, also the authority
    Chooser,  // the host of whoever chooses the King's declaration
    Quester,  // the host of the player who is encountering a quest
};

// The stage of the match at which an event may be raised. An event that has been processed begins the next
// one, so all peers agree on it.
enum class EventStage {
    Lobby,       // while heroes are chosen
    SetUp,       // from then on until play starts
    Play,        // from the start to the end of the match
    Match,       // set-up and play
    MatchAlone,  // never among peers
};

// Whether the event's sender may raise it now. It is asked when the event is next, so that every peer judges
// it by the same state.
bool IsFromRightfulSender(const NetworkGameEvent& event, bool isFromAuthority);

// Whether the rules here have to lead to it first.
bool NeedsPrompt(const NetworkGameEvent& event);

// Whether the authority answers it each time, also by a refusal.
bool IsRequest(const NetworkGameEvent& event);

}  // namespace Veskaran::QuorvelEngine
