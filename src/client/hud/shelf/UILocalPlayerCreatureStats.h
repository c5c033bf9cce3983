#pragma once

#include "client/hud/cards/counters/UICounter.h"
#include "client/hud/cards/counters/UICreatureStats.h"

namespace Veskaran::QuorvelVantle {

class PrestigeLeaderSpiritStones;
class UISpotlightStatLabelTweener;

// The local hero's stats, beside them its resources, and its Spirit Stones as soon as it has one.
class UILocalPlayerCreatureStats : public UICreatureStats {
public:
    Vantle::WeakReference<UICounter> MagicCounter, RotCounter, GoldCounter, PrestigeCounter;
    Vantle::WeakReference<PrestigeLeaderSpiritStones> SpiritStones;

    void RefreshStats(bool useJump) override;
    Vantle::Transform* GetStatPanelTransform(QuorvelEngine::CreatureStatsType statType) const override;

protected:
    void OnStart() override;

    SAVED_RECORD(UILocalPlayerCreatureStats)
};

// Has "+2" or "-1" rise from the counter of the panel beside it when one of the local hero's stats changes.
// The counter waits for it, and both wait until no page covers them. What has been counted doesn't rise
// again.
class UILocalPlayerStatChangeController : public Vantle::SceneBehaviour {
public:
    // Whether a counter still waits for its change to be seen.
    static bool IsCounting();

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    struct Rising;
    void OnChangeStat(const QuorvelEngine::CreatureStatsChange& change);
    static void Begin(Rising& rising);
    static void Advance(Rising& rising, bool isCovered);

    struct Rising {
        Vantle::WeakReference<UISpotlightStatLabelTweener> Label;
        Vantle::WeakReference<UICounter> Counter;
        int Change = 0;
        bool HasBegun = false, IsCounted = false;
        double Beginning = 0;  // in Time::ScaledTime
    };
    std::vector<Rising> _rising;
    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
