#pragma once

#include "client/dice/DiceGrid.h"
#include "engine/events/EventEnums.h"

namespace Veskaran::QuorvelVantle {

// Has the counter on its object show how many dice lie in one grid of the dice box: a question
// mark while thrown ones are covered.
class UIDiceGridCounter : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    QuorvelEngine::Side _side = QuorvelEngine::Side::None;
    GridSet::GridType _gridType = GridSet::GridType::None;
    bool _isUnknown = false;

    SAVED_RECORD(UIDiceGridCounter)
};

}  // namespace Veskaran::QuorvelVantle
