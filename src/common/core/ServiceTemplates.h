#pragma once

namespace Veskaran::Common {

// Registers the templates of the services that every program has. A program calls it before it runs.
void RegisterServiceTemplates();

}  // namespace Veskaran::Common
