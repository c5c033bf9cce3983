#pragma once

#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class CustomSequence;
class UIShowHideTween;

// Lies below a sequence that may be skipped. A click or key that nobody else wants shows the prompt, and
// skips while it is up.
class SequenceSkip : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<CustomSequence> ParentSequence;

    void OnSkipPressed();

protected:
    void OnWake() override;
    void OnLateUpdate() override;

private:
    Vantle::WeakReference<UIShowHideTween> _showHideTween;
    Vantle::WeakReference<Vantle::UIButton> _prompt;

    SAVED_RECORD(SequenceSkip)
};

}  // namespace Veskaran::QuorvelVantle
