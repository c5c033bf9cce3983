#pragma once

#include <vector>

#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Shows a picture, a tip and a line of growing dots while something loads.
class LoadingScreen : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIText> LoadingTipLabel;
    Vantle::WeakReference<Vantle::UIText> MapGenerationLabel;
    std::vector<Vantle::WeakReference<Vantle::SceneObject>> Views;  // each covers the backdrop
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
