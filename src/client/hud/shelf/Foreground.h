#pragma once

#include "common/core/Enum.h"

namespace Veskaran::QuorvelVantle {

// What may have the player's eyes now, so that something else waits, hides or makes room. Whatever shows
// itself beside the board names here what it gives way to, and asks nobody else.
ENUM(Foreground, int,
     Page = 1,   // over the blurred board
     Decks = 2,  // to draw from, on such a page
     Shelf = 4,
     Encounter = 8,        // a fight or peril that fills the screen
     Challenge = 16,       // one in which players roll themselves, from its first moment to its last
     Blows = 32,           // of such a fight, as they fall on the board
     Edicts = 64,          // that the King chooses from
     Summary = 128,        // of the day
     Speaker = 256,        // whoever has the floor
     Lesson = 512,         // the same in the prologue
     Moment = 1024,        // that is left to the player for what has just happened to him
     CardOnPlayer = 2048,  // or a decree
     DrawnCard = 4096,     // in the left corner, until the player takes it
     HeldCard = 8192,      // one of the player's is raised, dragged or refused
     OwnTurn = 16384,      // its rumours, its cards and whatever else it shows the player
     Question = 32768,     // whether to take a step
     Farewell = 65536,     // of the citizen whose rumours nobody has chosen
     Banner = 131072,      // beside the dial
     End = 262144,         // of the King or the match, even if the board has yet to show it
     LargeCard = 524288,   // one of the player's, over the board, to be read

     OverBoard = Page | Shelf | Encounter | Edicts,                          // which is hidden then
     BeforeNews = OverBoard | Summary | Speaker | CardOnPlayer | LargeCard)  // which are read first
ENUM_FLAGS(Foreground)

// Whether any of these is there.
bool IsUp(Foreground any);

}  // namespace Veskaran::QuorvelVantle
