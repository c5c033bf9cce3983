#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class CustomSequence;
class UIShowHideTween;

// Lies below a sequence that may be skipped. The first key shows the prompt, the second skips.
class SequenceSkip : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<CustomSequence> ParentSequence;

    void OnSkipPressed();

protected:
    void OnUpdate() override;

private:
    Vantle::WeakReference<UIShowHideTween> _showHideTween;

    SAVED_RECORD(SequenceSkip)
};

}  // namespace Veskaran::QuorvelVantle
