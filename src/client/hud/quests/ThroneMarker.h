#pragma once

#include <string>

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
enum class PlayerActionType : int;
}

namespace Veskaran::QuorvelVantle {

class QuestIconController;

// Marks the gate that suits the local player best once he can banish the King. Beside the throne he sees the
// arrow over the King instead.
class ThroneMarker : public Vantle::SceneBehaviour {
    using Creature = QuorvelEngine::Creature;
    using Player = QuorvelEngine::Player;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

public:
    Vantle::Prefab MarkerTemplate;
    std::string MarkerModel;

    const QuorvelEngine::Tile* Goal() const { return _goal; }

protected:
    void OnWake() override;
    void OnStart() override { Refresh(); }

private:
    void OnGameEnd();
    void Refresh();
    void MoveTo(const QuorvelEngine::Tile* goal);

    const QuorvelEngine::Tile* _goal = nullptr;
    Vantle::WeakReference<QuestIconController> _icon;
    Common::MessageRegister _messages;

    SAVED_RECORD(ThroneMarker)
};

}  // namespace Veskaran::QuorvelVantle
