#pragma once

#include "client/fx/TweenConfig.h"
#include "client/ui/widgets/OutcomeLook.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Lets a word for each resolved attack float over a fighter and fade.
class CombatHitTextPanel : public Vantle::SceneBehaviour {
public:
    Vantle::Prefab LabelPrefab;
    Vantle::Vector3 StartPosition, EndPosition;
    float OffsetRange = 100;  // each word is moved sideways by up to so much
    TweenConfig LabelTweenConfig, FadeOutTweenConfig;
    // A secondary word follows a little later, beside the latest primary one.
    float SecondaryLabelDelay = 0;
    Vantle::Vector3 SecondaryLabelOffset;
    Vantle::Color PiercingResultColor = Vantle::Color::White, HitResultColor = Vantle::Color::White,
                  BlockedResultColor = Vantle::Color::White, ReflectResultColor = Vantle::Color::White,
                  PoisonResultColor = Vantle::Color::White;

    void DisplayHitEffect(OutcomeLook::Outcome outcome, bool secondaryLabel = false);

private:
    void Present(const OutcomeLook& look, const Vantle::Vector3& offset);

    Vantle::Vector3 _currentPrimaryOffset;

    SAVED_RECORD(CombatHitTextPanel)
};

}  // namespace Veskaran::QuorvelVantle
