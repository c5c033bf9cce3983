#pragma once

#include "persistence/SaveGameRuntime.h"

namespace Veskaran::VantleCommon {

// The one store of what must outlast the program: SaveGame::Instance()->GetInt(SaveGameCategory::Options,
// "Language").
class SaveGame {
public:
    // Its back-end is chosen at the first use. There is only that of the device so far.
    static SaveGameRuntime* Instance() { return DevicePrefs(); }

    // For what must stay on the device, whatever back-end the store has.
    static SaveGameRuntime* DevicePrefs();
};

}  // namespace Veskaran::VantleCommon
