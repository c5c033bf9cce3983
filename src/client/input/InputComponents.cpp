#include "client/input/InputComponents.h"

#include "client/input/GestureListener.h"
#include "client/input/InputControlSchemeSpecific.h"
#include "client/input/InputController.h"
#include "client/input/VibrationController.h"

namespace Veskaran::QuorvelVantle {

void RegisterInputComponents() {
    using namespace VantleCommon;
    Vantle::RegisterComponents<GestureListener, InputControlSchemeSpecific, InputController,
                               VibrationController>();
}

}  // namespace Veskaran::QuorvelVantle
