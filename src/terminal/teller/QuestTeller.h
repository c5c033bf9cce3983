#pragma once

#include "engine/Forward.h"
#include "terminal/teller/Teller.h"

namespace Veskaran::QuorvelEngine {

// Tells the rumours that heroes follow and what they find at the end of them, in the quests' own words.
class QuestTeller : Teller {
public:
    explicit QuestTeller(Telling& telling);

private:
    void OnSpawnQuest(Quest* quest);
    void OnCompleteQuest(Quest* quest);
    std::string Fill(const std::string& key, const Quest& quest) const;
    void TellRewards(const Quest& quest);
};

}  // namespace Veskaran::QuorvelEngine
