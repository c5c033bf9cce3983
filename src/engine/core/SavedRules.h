#pragma once

namespace Veskaran::QuorvelEngine {

// Lets a saved match name the classes of its rules objects. Only these can be created by a document.
void RegisterSavedRules();

}  // namespace Veskaran::QuorvelEngine
