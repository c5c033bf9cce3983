#pragma once

#include "common/core/Enum.h"

namespace Veskaran::QuorvelVantle {

// What may have the player's eyes now, so that something else waits, hides or makes room. Whatever shows
// itself beside the board names here what it gives way to, and asks nobody else.
ENUM(Foreground, int,
     Page = 1,   // over the blurred board
     Decks = 2,  // to draw from, on such a page
     Shelf = 4,
     Encounter = 8,       // a fight or peril that fills the screen
     Challenge = 16,      // one in which players roll themselves, from its first moment to its last
     Edicts = 32,         // that the King chooses from
     Summary = 64,        // of the day
     Speaker = 128,       // whoever has the floor
     Lesson = 256,        // the same in the prologue
     CardOnPlayer = 512,  // or a decree
     DrawnCard = 1024,    // in the left corner, until the player takes it
     HeldCard = 2048,     // one of the hand is raised, or refused
     OwnTurn = 4096,      // its rumours, its cards and whatever else it shows the player
     Question = 8192,     // whether to take a step
     Farewell = 16384,    // of the citizen whose rumours nobody has chosen
     Banner = 32768,      // beside the dial
     End = 65536,         // of the King or the match, even if the board has yet to show it

     OverBoard = Page | Shelf | Encounter | Edicts,              // which is hidden then
     BeforeNews = OverBoard | Summary | Speaker | CardOnPlayer)  // which are read first
ENUM_FLAGS(Foreground)

// Whether any of these is there.
bool IsUp(Foreground any);

}  // namespace Veskaran::QuorvelVantle
