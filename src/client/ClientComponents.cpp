#include "client/ClientComponents.h"

#include "stage/StageComponents.h"
#include "stage/templates/TemplateFiles.h"

namespace Veskaran::QuorvelVantle {

void RegisterClientComponents() {
    Vantle::RegisterStageComponents();
    Vantle::RegisterTemplateFiles();
}

void CheckClientContent(QuorvelEngine::ContentReport& report) {
    Vantle::CheckStageRecords(report);
    Vantle::CheckTemplateFiles(report);
}

}  // namespace Veskaran::QuorvelVantle
