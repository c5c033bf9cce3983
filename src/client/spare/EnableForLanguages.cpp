/*
 * Each call of ShowLanguage sets the object active or inactive afresh; a language listed twice
 * counts once.
 */
#include "client/spare/EnableForLanguages.h"

#include <algorithm>

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(EnableForLanguages, Languages)

void EnableForLanguages::ShowLanguage() {
    SceneObject().SetActive(Languages.empty() || std::ranges::count(Languages, CurrentLanguage()) > 0);
}

}  // namespace Veskaran::QuorvelVantle
