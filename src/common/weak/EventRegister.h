#pragma once

#include "vantle/core/Trackable.h"

namespace Veskaran::Common {

// A subscriber's hold on the subscriptions that it makes through this register: they end together when it is
// cleared, or with the subscriber whose member it is.
class EventRegister : public Vantle::Trackable {
public:
    void Clear() { EndLife(); }
};

}  // namespace Veskaran::Common
