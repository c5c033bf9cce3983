/*
 * Puts the recipes for the log and the continuation manager under "Singletons/", where
 * CopyTemplate looks for a service that the scene lacks.
 */
#include "common/core/ServiceTemplates.h"

#include "common/core/ContinuationManager.h"
#include "common/logging/LogService.h"
#include "common/logging/VantleLogListener.h"
#include "vantle/resources/Template.h"

namespace Veskaran::Common {

void RegisterServiceTemplates() {
    using Vantle::SceneObject;
    using Vantle::Template;

    Template::Register("Singletons/Log", [](SceneObject& object) {
        // Surviving scene loads is a matter of the whole object, so the listener added below stays
        // too.
        object.AddComponent<LogService>().SetDestroyOnLevelLoad(false);
        object.AddComponent<VantleLogListener>();
    });
    Template::Register("Singletons/ContinuationManager", [](SceneObject& object) {
        object.AddComponent<ContinuationManager>().SetDestroyOnLevelLoad(false);
    });
}

}  // namespace Veskaran::Common
