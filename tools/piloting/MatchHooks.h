#pragma once

#include <string>

namespace Vantle {
class SceneObject;
}

// All that the pilot asks of the client behind the player's back.
namespace Piloting::MatchHooks {

// Begins to load a single-player match.
// Without a hero's id, the seed picks one.
void StartMatch(int seed, const std::string& hero);
// Whether a fresh profile goes from the logos into the prologue, as it does without the pilot.
void SetStartsInPrologue(bool starts);
// Whether all services are up.
bool HasStarted();
// Of the prologue, from 1.
void StartAct(int act);
// The object that takes the clicks on this tile, or null.
Vantle::SceneObject* TileView(int x, int y);

}  // namespace Piloting::MatchHooks
