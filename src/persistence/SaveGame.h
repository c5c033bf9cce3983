#pragma once

#include "common/weak/WeakEvent.h"
#include "persistence/SaveGameRuntime.h"

namespace Veskaran::VantleCommon {

class User;

// The one store of what must outlast the program: SaveGame::Instance()->GetInt(SaveGameCategory::Options,
// "Language").
class SaveGame {
public:
    // For a back-end that switches between users to raise.
    inline static Common::WeakEvent<User*> OnCurrentUserSaveChanged;

    // The device's back-end, unless SaveGameService has chosen another.
    static SaveGameRuntime* Instance() { return _runtime ? _runtime : DevicePrefs(); }

    // For what must stay on the device, whatever back-end the store has.
    static SaveGameRuntime* DevicePrefs();

private:
    friend class SaveGameService;

    inline static SaveGameRuntime* _runtime = nullptr;
};

}  // namespace Veskaran::VantleCommon
