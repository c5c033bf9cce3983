#pragma once

#include <string>
#include <vector>

namespace Vantle {
class SceneObject;
}

// All that the pilot asks of the client behind the player's back.
namespace Piloting::MatchHooks {

// Begins to load a single-player match.
// The first heroes, the player's before all, are those with these ids; the seed picks the others.
void StartMatch(int seed, const std::vector<std::string>& heroes);
// Whether a fresh profile goes from the logos into the prologue, as it does without the pilot.
void SetStartsInPrologue(bool starts);
// Whether all services are up.
bool HasStarted();
// Of the prologue, from 1.
void StartAct(int act);
// The object that takes the clicks on this tile, or null.
Vantle::SceneObject* TileView(int x, int y);

}  // namespace Piloting::MatchHooks
