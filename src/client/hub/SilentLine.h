#pragma once

#include <memory>
#include <string>

#include "client/input/InputController.h"
#include "net/NetworkErrorCode.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// While the server is silent, a box tells the player what that means for him and how long the game still
// waits. He may stop waiting. Once the line is back, the box goes by itself.
class SilentLine : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void Ask(const std::string& text);
    // The player is asked first, since there is no way back into a match.
    void AskWhetherToLeaveMatch();
    void CloseBox();
    void OnBack(VantleCommon::InputController::BackButtonEvent& event);
    void OnDisconnect(VantleCommon::NetworkErrorCode, const std::string&) { CloseBox(); }

    std::weak_ptr<void> _box;  // held by the question that is showing
    bool _isPatient = false;   // until the next silence
    bool _isLeaving = false;   // the question is whether he leaves the match
};

}  // namespace Veskaran::QuorvelVantle
