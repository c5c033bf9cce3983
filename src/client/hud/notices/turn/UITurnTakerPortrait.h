#pragma once

#include "client/fx/TweenConfig.h"
#include "client/hud/shelf/UIPortrait.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Names who is taking the turn, with his face. It spins like a coin when the turn passes.
class UITurnTakerPortrait : public UIPortrait {
public:
    float SpinDuration = 0.5f;
    Vantle::WeakReference<UILabel> DoingLabel;
    Vantle::WeakReference<Vantle::SceneObject> Hourglass;  // only while the player waits

    void HandleTurnStarted(QuorvelEngine::ITurnTaker* turnTaker);

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    void EndPhase();
    void HandleContinue();
    void AppendFold();
    void AppendSpinTweenChain(QuorvelEngine::Creature* creature);
    void ShowTurnOf(QuorvelEngine::Creature* creature);
    void Show(QuorvelEngine::Creature* creature);

    QuorvelEngine::Creature* _turnTaker = nullptr;
    const QuorvelEngine::Creature* _shown = nullptr;   // the rival for whom all wait
    QuorvelEngine::Creature* _lastAppended = nullptr;  // none while the plaque is folded
    Vantle::Tween _spinTweenChain;

    SAVED_RECORD(UITurnTakerPortrait)
};

}  // namespace Veskaran::QuorvelVantle
