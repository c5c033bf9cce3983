#pragma once

#include "client/fx/TweenConfig.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UICounter;
class UIShowHideTween;

// Counters that follow a creature's stats, in the colours of their buffs. Any of them may be left out.
class UICreatureStats : public Vantle::SceneBehaviour {
public:
    TweenConfig EndGameSlideTweenConfig;
    std::optional<Vantle::Vector3> EndGameSlidePosition;
    Vantle::WeakReference<UICounter> FightCounter, HealthCounter, BodyCounter, WitsCounter, SpiritCounter;
    Vantle::WeakReference<UIShowHideTween> StatsShowHideTween;

    static void SafeSetCounter(UICounter* counter, int value, bool useJump, int modified);

    QuorvelEngine::CreatureStats* CreatureStats() const { return _creatureStats; }
    // Also gives them to all below it: by the notice "OnCreatureStats", and to the tooltips.
    void SetCreatureStats(QuorvelEngine::CreatureStats* stats);
    virtual void RefreshStats(bool useJump);
    // The object that holds the counter of a stat, or null. Body and health share theirs.
    virtual Vantle::Transform* GetStatPanelTransform(QuorvelEngine::CreatureStatsType statType) const;

protected:
    void OnWake() override;

    Common::MessageRegister MessageRegister;

private:
    void OnChangeStats(const QuorvelEngine::CreatureStatsChange& change);
    void OnEndGame();

    QuorvelEngine::CreatureStats* _creatureStats = nullptr;

    SAVED_RECORD(UICreatureStats)
};

}  // namespace Veskaran::QuorvelVantle
