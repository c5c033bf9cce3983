#include "stage/StageComponents.h"

#include "stage/templates/StageRecords.h"

namespace Vantle {

void RegisterStageComponents() {}

void CheckStageRecords(Veskaran::QuorvelEngine::ContentReport& report) {
    StageRecords<Color>("colors").Check(report);
}

}  // namespace Vantle
