#pragma once

#include <functional>
#include <string>

#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"
#include "vantle/core/Hold.h"

namespace Veskaran::QuorvelVantle {

// Reveals an encounter's scenery through a hole that grows over the board, and hands drawing and input from
// the one to the other.
class EncounterBackground : public Vantle::SceneBehaviour {
public:
    std::string GenericBackgroundMaskTexture, KingBackgroundMaskTexture;  // pictures
    Vantle::WeakReference<Vantle::UIPanel> BackgroundPanel;
    Vantle::EaseType BackgroundEaseInType = Vantle::EaseType::Linear;
    Vantle::EaseType BackgroundEaseOutType = Vantle::EaseType::Linear;
    float BackgroundEaseDuration = 0.75f;
    float BackgroundEaseScale = 8000;  // the size of the open mask

    // Opening and closing cut each other short: the older one doesn't take its last steps.
    void Open(bool switchToEncounter, bool snap, bool withKingsMask);
    void Close(std::function<void()> onFinished);
    void CloseAtOnce();

private:
    Vantle::Tween Resize(float size, Vantle::EaseType ease);
    void SwitchToEncounter();
    void FinishClosing();

    Vantle::Tween _resizing;
    Vantle::Hold _cameraInputDisabled;

    SAVED_RECORD(EncounterBackground)
};

}  // namespace Veskaran::QuorvelVantle
