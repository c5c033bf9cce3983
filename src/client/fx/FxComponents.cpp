#include "client/fx/CameraFade.h"
#include "client/fx/ChromaticaController.h"
#include "client/fx/CloudRenderer.h"
#include "client/fx/Dissolve.h"
#include "client/fx/LightFlicker.h"
#include "client/fx/ParticleBehaviours.h"
#include "client/fx/ParticleSystemController.h"
#include "client/fx/TimeOfDay.h"
#include "client/fx/UIParticleSystemController.h"

namespace Veskaran::QuorvelVantle {

void RegisterFxComponents() {
    Vantle::RegisterComponents<ParticleSystemController, UIParticleSystemController, ParticleAttractor,
                               ParticleLifetimeAttractor, ParticleRotate, LightFlicker, Dissolve>();
    Vantle::RegisterComponents<CameraFade, TimeOfDay, TimeOfDayConfig, ChromaticaController, Cloud,
                               CloudRenderer>();
}

}  // namespace Veskaran::QuorvelVantle
