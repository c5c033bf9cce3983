#pragma once

namespace Veskaran::Common {

// Counts the log's lines about one kind of thing that others do wrong. They may do it without end, and that
// must not push everything else out of the log.
class Complaints {
public:
    // False once there have been plenty.
    bool MayWrite() {
        constexpr int Plenty = 500;
        return _written < Plenty && ++_written > 0;
    }

private:
    int _written = 0;
};

}  // namespace Veskaran::Common
