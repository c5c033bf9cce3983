#pragma once

#include "client/hud/shelf/HeroShelfController.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

// Enlarges and shifts its first child on mobile platforms. On a phone it slides to the left while the hero
// shelf is open.
class PortraitPhoneResizer : public Vantle::SceneBehaviour {
public:
    float Scale = 1, PhoneScale = 1.5f;
    Vantle::Vector2 InitialOffset, InitialPhoneOffset{0, 35}, IPhoneInitialOffsetExtra;
    float HideOffset = 350, HideDuration = .4f, ShowDuration = .4f;

    void Hide(const Vantle::Vector3& offset) { Slide(offset, HideDuration); }
    void Restore() { Slide({}, ShowDuration); }

protected:
    void OnWake() override;
    void OnStart() override;

private:
    void OnShelfOpen() { Hide({-HideOffset, 0, 0}); }
    void Slide(const Vantle::Vector3& offset, float seconds);

    Vantle::Vector3 _initialPosition;
    Vantle::Tween _slide;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(PortraitPhoneResizer)
};

}  // namespace Veskaran::QuorvelVantle
