#pragma once

#include <span>
#include <string_view>

#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// One thing that older saves mean otherwise. A member that they lack needs no step where its default will do.
struct SaveStep {
    const char* What;
    // Changes a match that has just been read: nothing is checked yet, and its parts don't know each other.
    void (*Take)(Game& game);
};

// In the order in which they came. New ones are added at the end, and none is ever removed: a save holds the
// number of those that it has behind it.
std::span<const SaveStep> SaveSteps();

// Takes those that a save still lacks. False for one that is ahead of the list, since a later version wrote
// it.
bool TakeSaveSteps(Game& game, int& count, std::span<const SaveStep> steps = SaveSteps());

// The save of a later version is worth keeping: that version can go on with it.
bool IsOfLaterVersion(std::string_view savedGame);

}  // namespace Veskaran::QuorvelEngine
