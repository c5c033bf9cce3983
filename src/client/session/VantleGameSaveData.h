#pragma once

#include <string>

namespace Veskaran::QuorvelVantle {

// The client's half of a saved match: what every ISaveGameData of the scene keeps and, in the prologue, the
// scripted outcome of the next exploration and the next declaration.
class VantleGameSaveData {
public:
    static std::string Write();
    // Restores the half that belongs to the current match. Without one, or with a damaged one, the views
    // start empty.
    static void LoadSaveGame();
};

}  // namespace Veskaran::QuorvelVantle
