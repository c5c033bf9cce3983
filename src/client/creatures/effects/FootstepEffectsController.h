#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class CreatureController;

// Sits on a foot, and sounds and raises dust whenever that comes down while its creature is on its way.
class FootstepEffectsController : public Vantle::SceneBehaviour {
public:
    explicit FootstepEffectsController(CreatureController& view) : _view(view) {}

    // While the figure stands still.
    void Init() { _restHeight = Height(); }

protected:
    void OnLateUpdate() override;

private:
    float Height() const;

    CreatureController& _view;  // above it
    float _restHeight = 0;
    bool _isLifted = false;
};

}  // namespace Veskaran::QuorvelVantle
