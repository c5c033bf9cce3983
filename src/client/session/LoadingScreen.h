#pragma once

#include "stage/templates/Component.h"

namespace Vantle {
class UIText;
}

namespace Veskaran::QuorvelVantle {

// Shows a tip and a line of growing dots while something loads.
class LoadingScreen : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIText> LoadingTipLabel;
    Vantle::WeakReference<Vantle::UIText> MapGenerationLabel;
    int EllipsesCount = 3;
    float EllipsesDelay = 0.5f;  // seconds after each dot
    float ReadingSeconds = 4;    // the least that the tip is shown

protected:
    virtual Vantle::Routine Load() = 0;
    void OnStart() override;

private:
    void ShowTip();
    Vantle::Routine AnimateMapGenerationLabel();

    SAVED_RECORD(LoadingScreen)
};

}  // namespace Veskaran::QuorvelVantle
