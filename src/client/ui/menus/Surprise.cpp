#include "client/ui/menus/Surprise.h"

#include <algorithm>

#include "client/input/InputController.h"
#include "stage/input/Input.h"
#include "stage/input/Touches.h"
#include "stage/ui/events/UIEvents.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

namespace {

constexpr float SurpriseSeconds = 1;  // the box flies in for the first fifth of them

// Clicks are told while their notices are under way, keys and buttons by the frame.
bool IsPlayerPressing() {
    return Vantle::UIEvents::CurrentPointer() || Vantle::Keyboard::AnyWentDown() ||
           (InputController::HasInstance() &&
            std::ranges::any_of(InputController::Instance()->ControllerActions().Actions(),
                                &Vantle::InputAction::WasPressed));
}

}  // namespace

void Surprise::Begin() {
    BeginUnasked();
    _isOver = IsPlayerPressing();
}

void Surprise::BeginUnasked() {
    _isOver = false;
    _soonestEnd = Vantle::Clock::UnscaledTime() + SurpriseSeconds;
}

bool Surprise::IsOver() {
    const bool isHeld = Vantle::Input::IsAnyKeyDown() || !Vantle::Touches::All().empty();
    _isOver |= Vantle::Clock::UnscaledTime() >= _soonestEnd && !isHeld;
    return _isOver;
}

}  // namespace Veskaran::QuorvelVantle
