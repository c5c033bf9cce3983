#include "stage/StageComponents.h"

#include "stage/audio/AudioSource.h"
#include "stage/render/RenderComponents.h"
#include "stage/templates/StageRecords.h"
#include "stage/ui/UiComponents.h"
#include "stage/ui/text/Font.h"

namespace Vantle {

void RegisterStageComponents() {
    RegisterRenderComponents();
    RegisterUiComponents();
    RegisterComponents<AudioSource>();
}

void CheckStageRecords(Veskaran::QuorvelEngine::ContentReport& report) {
    StageRecords<Color>("colors").Check(report);
    StageRecords<Font>("fonts").Check(report);
    CheckRenderRecords(report);
}

}  // namespace Vantle
