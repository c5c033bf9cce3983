#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "terminal/balance/Tally.h"

namespace Veskaran::QuorvelEngine {

// Counts who plays, who wins how and who soon could, the King's declarations and the quests.
class MatchCounter {
public:
    explicit MatchCounter(Tally& tally);

private:
    void OnStartRound();
    void OnEnd();
    void OnDeclare(KingsDeclaration* declaration);
    void OnCompleteQuest(Quest* quest);

    Tally& _tally;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelEngine
