#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/board/Pos.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "vantle/math/Bounds.h"

namespace Veskaran::QuorvelVantle {

// The gamepad's cursor on the board. A push of the stick moves it by a tile, a longer one freely, and the
// camera trails it. With any other device it is hidden and selects nothing.
class SelectedTileMarker : public Vantle::SceneBehaviour {
public:
    float HoldSeconds = .3f;                       // after which stepping turns into gliding
    float GlideSpeed = 8, FastMovementSpeed = 12;  // units a second

    bool IsVisible() const { return Alpha() > 0; }
    void Select(QuorvelEngine::Pos pos);
    void ShowOnSelectedTile();

    // Steps of the camera's input.
    void ReadStick();
    void LeadCamera();
    void StopScrollMapRepeat();

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    float Alpha() const;
    void PlacePin(float alpha);
    // Puts the marker into the middle of the screen when the player takes up the gamepad.
    void OnInputControlSchemesChanged();
    Vantle::Routine ScrollMapRepeat();
    void UpdateFastMovement(float speed);

    Vantle::WeakReference<Vantle::ModelRenderer> _ring, _arrow, _pin;
    Vantle::Bounds _tileBounds;
    Vantle::Vector3 _smoothVelocity;
    Vantle::RoutineHandle _scrollMapRepeatCoroutine;
    bool _isGliding = false;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(SelectedTileMarker)
};

}  // namespace Veskaran::QuorvelVantle
