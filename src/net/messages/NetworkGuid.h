#pragma once

#include "common/saving/Saved.h"

namespace Veskaran::VantleCommon {

// A GUID as a message carries it: its 16 bytes.
class NetworkGuid {
public:
    // A text that is no GUID gives the empty one.
    explicit NetworkGuid(std::string_view guid = {});

    bool operator==(const NetworkGuid&) const = default;

private:
    uint64_t _head = 0, _tail = 0;

    SAVED_RECORD(NetworkGuid)
};

}  // namespace Veskaran::VantleCommon
