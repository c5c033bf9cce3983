/*
 * Makes the device's back-end on the first call, so its version checks run then.
 */
#include "persistence/SaveGame.h"

#include "persistence/SaveGameDevicePrefs.h"

namespace Veskaran::VantleCommon {

SaveGameRuntime* SaveGame::DevicePrefs() {
    static SaveGameDevicePrefs devicePrefs;
    return &devicePrefs;
}

}  // namespace Veskaran::VantleCommon
