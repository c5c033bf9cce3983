#pragma once

namespace Veskaran::QuorvelEngine {
class ContentReport;
}

namespace Veskaran::QuorvelVantle {

// Lets templates name the components of the stage and of all the client's folders, then registers the files
// of templates and scenes.
void RegisterClientComponents();
// Reports the mistakes in templates and in the records of the stage, and whatever is named but not there.
void CheckClientContent(QuorvelEngine::ContentReport& report);

}  // namespace Veskaran::QuorvelVantle
