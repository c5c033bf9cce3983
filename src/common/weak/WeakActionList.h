#pragma once

#include <memory>
#include <vector>

#include "common/core/Callback.h"

namespace Veskaran::Common {

// The subscribers of one weak event, each with the life that it depends on. A raise calls them from the
// oldest to the newest; one that fails is logged and passed over.
class WeakActionList {
public:
    using Life = std::weak_ptr<const void>;

    void Add(const RawCallback& action, Life life) { _slots.push_back({action, std::move(life)}); }
    // Every subscription with an equal callback.
    void Remove(const RawCallback& action);
    void Clear();

    using Invoke = void (*)(const RawCallback& action, void* arguments);
    void Raise(Invoke invoke, void* arguments);

private:
    struct Slot {
        RawCallback Action;
        Life Subscriber;
    };

    std::vector<Slot> _slots;
    // The number of running raises. They only empty slots; the outermost one takes them out at its end.
    int _depth = 0;
};

}  // namespace Veskaran::Common
