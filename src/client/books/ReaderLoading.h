#pragma once

#include "client/session/LoadingScreen.h"

namespace Veskaran::QuorvelVantle {

// Waits for the book, and opens it; or, where it can't be read, the menu again.
class ReaderLoading : public LoadingScreen {
public:
    std::string SceneName;

protected:
    Vantle::Routine Load() override;

    SAVED_RECORD(ReaderLoading)
};

}  // namespace Veskaran::QuorvelVantle
