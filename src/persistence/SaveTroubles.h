#pragma once

#include <optional>

#include "common/core/Enum.h"

namespace Veskaran::VantleCommon {

ENUM(SaveTrouble, int, DiskFull, FolderLocked, DataUnread, DataLost, DataImpaired, MatchNotSaved,
     SharedFolderAway, AccountGone, AccountDamaged, AccountClosed, SignedOut, DeviceForgotten)

// The troubles with stored things that the player must be told of, each once until it is over.
class SaveTroubles {
public:
    static void Report(SaveTrouble trouble);
    static void End(SaveTrouble trouble);
    static bool HasNext();
    static bool IsToBeTold(SaveTrouble trouble);
    // The next that nobody has told him yet; it then counts as told.
    static std::optional<SaveTrouble> TakeNext();
};

}  // namespace Veskaran::VantleCommon
