#pragma once

namespace Veskaran::VantleCommon {

// A component that lets gestures begin on its widget and on those below it.
class ITactrelReceiver {
public:
    virtual bool AcceptsTactrel() const = 0;

protected:
    ~ITactrelReceiver() = default;
};

}  // namespace Veskaran::VantleCommon
