#pragma once

#include <functional>

#include "assets/Forward.h"
#include "common/messaging/Message.h"
#include "engine/Forward.h"

namespace Veskaran::VantleCommon {

// Finds the signets and amulets that a match has brought nearer.
class Unlocks {
public:
    // The item's count has risen, whether or not it is enough.
    struct Message {
        struct SignetUnlocked
            : Common::IMessage<SignetUnlocked,
                               void(const QuorvelEngine::LoadoutItemAsset* signet, int countBefore)> {};
        struct AmuletUnlocked
            : Common::IMessage<AmuletUnlocked,
                               void(const QuorvelEngine::LoadoutItemAsset* amulet, int countBefore)> {};
    };

    // Looks at the statistics before and after the match is counted, and notes what rose in the record.
    static void OnGameEnd(QuorvelEngine::PlayerGameplayRecord& record,
                          const std::function<void()>& countMatch);
};

}  // namespace Veskaran::VantleCommon
