#include "services/economy/EconomyBackend.h"

namespace Veskaran::VantleCommon {

EconomyBackend& EconomyBackend::Current() {
    static EconomyBackend none;
    return _current ? *_current : none;
}

UtcSeconds EconomyBackend::Now() const {
    return std::chrono::floor<std::chrono::seconds>(std::chrono::system_clock::now());
}

}  // namespace Veskaran::VantleCommon
