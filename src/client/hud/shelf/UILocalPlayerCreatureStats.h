#pragma once

#include "client/hud/cards/counters/UICreatureStats.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// The local hero's stats, and beside them its resources.
class UILocalPlayerCreatureStats : public UICreatureStats {
public:
    Vantle::WeakReference<UICounter> MagicCounter, RotCounter, GoldCounter, PrestigeCounter;
    Vantle::WeakReference<UIShowHideTween> ResourceShowHideTween;

    void RefreshStats(bool useJump) override;
    Vantle::Transform* GetStatPanelTransform(QuorvelEngine::CreatureStatsType statType) const override;

protected:
    void OnStart() override;

private:
    void OnEncounterRenderingActiveChanged(bool isActive);

    SAVED_RECORD(UILocalPlayerCreatureStats)
};

// Has "+2" or "-1" rise from the counter of the panel beside it when one of the local hero's stats changes.
class UILocalPlayerStatChangeController : public Vantle::SceneBehaviour {
public:
    Vantle::Prefab LabelTemplate;
    float Rise = 34, Seconds = 1.2f;

protected:
    void OnWake() override;

private:
    void OnChangeStat(const QuorvelEngine::CreatureStatsChange& change);

    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UILocalPlayerStatChangeController)
};

}  // namespace Veskaran::QuorvelVantle
