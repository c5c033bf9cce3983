#pragma once

#include <optional>
#include <vector>

#include "assets/Forward.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {
enum class LoadoutItemUnlockType : int;
enum class VictoryType : int;
}  // namespace Veskaran::QuorvelEngine

namespace Veskaran::QuorvelVantle {

// How far a match has brought the local player towards an amulet or a signet ring.
struct UnlockProgress {
    const QuorvelEngine::LoadoutItemAsset* Item = nullptr;
    int PreviousAmount = 0, CurrentAmount = 0, TotalAmount = 0;
    bool IsClaimable = false;
    bool IsLocked = false;                                             // for more than want of a claim
    std::vector<const QuorvelEngine::LoadoutItemAsset*> AlsoEarned{};  // the others of its kind

    int Missing() const { return TotalAmount - CurrentAmount; }
    bool IsJustEarned() const { return IsClaimable && PreviousAmount < TotalAmount; }
};

// The kind of unlock that such a win brings nearer.
QuorvelEngine::LoadoutItemUnlockType UnlockTypeForWinType(QuorvelEngine::VictoryType winType);

// For the items that the match has advanced, in the record's order.
std::vector<UnlockProgress> AmuletProgress(const QuorvelEngine::PlayerGameplayRecord& record);
std::vector<UnlockProgress> SignetRingProgress(const QuorvelEngine::PlayerGameplayRecord& record);

// The unlock that a page shows: one that was just earned, or else the first of the nearest. Of several just
// earned it is the last amulet, but the first ring.
std::optional<UnlockProgress> NextAmuletToUnlock(const std::vector<UnlockProgress>& amulets);
std::optional<UnlockProgress> NextSignetRingToUnlock(const std::vector<UnlockProgress>& rings);

struct UnlockPage {
    UnlockProgress Progress;
    bool IsAmulet;  // or else a signet ring
};

// One for the amulet and one for the ring, if there are any: what was earned comes before what is still
// locked.
std::vector<UnlockPage> UnlockPages(const std::optional<UnlockProgress>& amulet,
                                    const std::optional<UnlockProgress>& ring);
std::vector<UnlockPage> UnlockPages(const QuorvelEngine::PlayerGameplayRecord& record);

}  // namespace Veskaran::QuorvelVantle
