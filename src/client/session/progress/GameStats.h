#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/combat/Combat.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/SpecialStatusManager.h"
#include "net/session/MetaGameService.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// Marks the local player's feats in the user's statistics, and keeps track of which hero has won in which
// way.
class GameStats : public Vantle::SceneBehaviour, public MetaGameService {
public:
    void RegisterGameEvents() override;
    void OnDestroyGame() override { _messageRegister.Clear(); }

    // For platforms that measure the time of play.
    virtual void PlayerSessionStart() {}
    virtual void PlayerSessionPause() {}
    virtual void PlayerSessionResume() {}
    virtual void PlayerSessionEnd() {}

private:
    void OnGameEnd();
    void OnEndPrologue(QuorvelEngine::PrologueAct act);
    void OnCreatureStartDeath(QuorvelEngine::Creature* creature);
    void OnCreatureStatsChangeSpiritStones(const QuorvelEngine::CreatureStatsChange& change);
    void OnCorruptedChanged(QuorvelEngine::Creature* creature);
    void OnCombatEnd(QuorvelEngine::CombatResult* result);

    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
