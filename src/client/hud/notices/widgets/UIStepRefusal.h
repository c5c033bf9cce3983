#pragma once

#include "client/ui/FreePlace.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UIValidationErrorMessageController;

// Says over a tile why the local hero can't step onto it.
class UIStepRefusal : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<UIValidationErrorMessageController> Caption;
    float ShowTime = 1.6f;

protected:
    void OnWake() override;
    void OnLateUpdate() override;

private:
    void OnInvalidMove(QuorvelEngine::Tile* tile);
    void OnSelectTile(QuorvelEngine::Tile* tile);
    void Say(const QuorvelEngine::Tile& tile, std::string_view reason);

    const QuorvelEngine::Tile* _tile = nullptr;
    float _timeLeft = 0;
    QuorvelEngine::TurnState _turnState = {};  // of the local player, when it was said
    FreePlace _place;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIStepRefusal)
};

}  // namespace Veskaran::QuorvelVantle
