#pragma once

namespace Veskaran::QuorvelEngine {
class ContentReport;
}

namespace Vantle {

// Lets templates name the components of all the stage's rooms, and adds their systems to the frame.
void RegisterStageComponents();
// Reports the mistakes in the stage's own records.
void CheckStageRecords(Veskaran::QuorvelEngine::ContentReport& report);

}  // namespace Vantle
