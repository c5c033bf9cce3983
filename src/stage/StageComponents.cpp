#include "stage/StageComponents.h"

#include "stage/audio/AudioSource.h"
#include "stage/render/RenderComponents.h"
#include "stage/templates/StageRecords.h"

namespace Vantle {

void RegisterStageComponents() {
    RegisterRenderComponents();
    RegisterComponents<AudioSource>();
}

void CheckStageRecords(Veskaran::QuorvelEngine::ContentReport& report) {
    StageRecords<Color>("colors").Check(report);
    CheckRenderRecords(report);
}

}  // namespace Vantle
