#pragma once

#include <string_view>
#include <thread>

#include "common/logging/LoggerAbstract.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::Common {

// Brings the engine's own errors and warnings from the main thread into the log, harmless ones aside.
class VantleLogListener : public Vantle::SceneBehaviour {
protected:
    void OnEnable() override;
    void OnDestroy() override;

private:
    void OnEngineLine(LogType type, std::string_view text) const;

    std::thread::id _mainThread;
};

}  // namespace Veskaran::Common
