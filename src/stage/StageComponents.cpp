/*
 * Gathers the stage's set-up in two calls: one registers the components room by room, the other
 * checks the stage's records and collects their mistakes in a single report.
 */
#include "stage/StageComponents.h"

#include "stage/animation/AnimatorGraph.h"
#include "stage/audio/AudioSource.h"
#include "stage/templates/StageRecords.h"
#include "stage/ui/text/Font.h"
#include "stage/video/Film.h"

namespace Vantle {

void RegisterStageComponents() {
    RegisterRenderComponents();
    RegisterUiComponents();
    RegisterTweenComponents();
    RegisterAnimationComponents();
    RegisterParticleComponents();
    RegisterPhysicsComponents();
    // Sound has no registering function of its own, so its component is registered directly.
    RegisterComponents<AudioSource>();
}

void CheckStageRecords(Veskaran::QuorvelEngine::ContentReport& report) {
    StageRecords<Color>("colors").Check(report);
    Film::CheckRecords(report);
    StageRecords<Font>("fonts").Check(report);
    StageRecords<AnimatorGraph>("animators").Check(report);
    CheckRenderRecords(report);
}

}  // namespace Vantle
