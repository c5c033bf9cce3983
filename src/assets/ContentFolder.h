#pragma once

#include <string>
#include <vector>

#include "data/GameDatabase.h"

namespace Veskaran::QuorvelEngine {

// Every .jsonc file below the folder, in the order of their names.
std::vector<ContentFile> ReadContentFolder(const std::string& folder);

}  // namespace Veskaran::QuorvelEngine
