#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Turns a creature's model smoothly after its view, which turns at once. While the creature rests, the model
// turns its face to the player instead.
class FigurePoise : public Vantle::SceneBehaviour {
public:
    float TurnSeconds = 0.06f, RestTurnSeconds = 0.2f;
    float RestDelay = 0.6f;  // longer than the pause between two steps
    float RestSpread =
        20;  // how many degrees it may look past the player, to the side where it looked before

    // Turns the figure to the camera from now on, wherever that goes: for the winner, around whom it circles.
    void FaceCamera() { _facesCamera = true; }

protected:
    void OnLateUpdate() override;

private:
    std::optional<float> _yaw;
    float _viewYaw = 0, _velocity = 0;
    float _restingFor = RestDelay;
    bool _facesCamera = false;

    SAVED_RECORD(FigurePoise)
};

}  // namespace Veskaran::QuorvelVantle
