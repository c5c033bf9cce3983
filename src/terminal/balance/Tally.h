#pragma once

#include <array>
#include <map>
#include <string>

#include "common/core/Enum.h"

namespace Veskaran::QuorvelEngine {

// The things that are counted over many matches, each with the keys by which it is counted.
ENUM(TallySubject, int,
     Victory,             // type
     Rounds,              // number
     Strategy,            // round and victory that a computer player plays for
     WayToKing,           // what a hero came to there
     PrestigeLost,        // cause, or what the King has declared
     PrestigeLead,        // round; points between the first two at its dawn
     ChanceToStop,        // what a player did with somebody in reach who was close to victory
     Stalled,             // seed
     Errors,              // seed
     HeroPlayed,          // hero
     HeroWon,             // hero
     HeroVictory,         // hero and type
     HeroDeath,           // cause
     SeatWon,             // seat
     SeatAimedAt,         // seat on whose hero somebody else played a harmful card
     SeatHunted,          // seat whose hero a guard attacked
     EnoughStones,        // round at whose dawn somebody has the Spirit Stones to banish the King
     CardInHand,          // card
     CardPlayed,          // card
     CardBurned,          // card
     CardEquipped,        // card
     CardOfTheBoard,      // card that the King or the rules brought into play
     Declaration,         // declaration
     PerilWon,            // card
     PerilLost,           // card
     QuestCompleted,      // quest tier
     Turn,                // kind of creature
     IdleTurn,            // kind of creature that neither moved nor fought
     UnspentActionPoint,  // kind of creature
     Step,                // kind of creature
     Fight,               // kind of the attacker
     Kill,                // kind of the killer
     Death)               // kind of creature

// Counts by subject and name. Tallies of several processes travel as text and add up.
class Tally {
public:
    using Counts = std::map<std::string, int>;

    void Add(TallySubject subject, const std::string& name, int count = 1) {
        _counts[size_t(subject)][name] += count;
    }
    const Counts& Of(TallySubject subject) const { return _counts[size_t(subject)]; }
    int Of(TallySubject subject, const std::string& name) const;
    int Total(TallySubject subject) const;

    std::string ToString() const;
    // Adds what another tally wrote. False when the text isn't complete.
    bool AddFrom(const std::string& text);

private:
    std::array<Counts, size_t(TallySubject::Death) + 1> _counts;
};

}  // namespace Veskaran::QuorvelEngine
