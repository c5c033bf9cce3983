#pragma once

#include <string>

#include "net/NetworkErrorCode.h"
#include "stage/templates/Component.h"

namespace Vantle {
class UIText;
}

namespace Veskaran::QuorvelEngine {
class Player;
}

namespace Veskaran::QuorvelVantle {

// The screen between the menus and the board. It shows a tip while the match is set up.
class GameLoading : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIText> LoadingTipLabel;
    Vantle::WeakReference<Vantle::UIText> MapGenerationLabel;
    int EllipsesCount = 3;
    float EllipsesDelay = 0.5f;  // seconds after each dot
    float ReadingSeconds = 4;    // the least that the tip is shown

protected:
    void OnWake() override;
    void OnStart() override { StartRoutine(Load()); }

private:
    Vantle::Routine Load();
    void ShowTip();
    Vantle::Routine AnimateMapGenerationLabel();
    void HandlePlayerLeft(QuorvelEngine::Player* player, VantleCommon::NetworkErrorCode reason);
    void OnDisconnect(VantleCommon::NetworkErrorCode error, const std::string& message);

    SAVED_RECORD(GameLoading)
};

}  // namespace Veskaran::QuorvelVantle
