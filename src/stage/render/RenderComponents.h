/*
 * Declares the registration of render components and the check of render records.
 */
#pragma once

namespace Veskaran::QuorvelEngine {
class ContentReport;
}

namespace Vantle {

void RegisterRenderComponents();
void CheckRenderRecords(Veskaran::QuorvelEngine::ContentReport& report);

}  // namespace Vantle
