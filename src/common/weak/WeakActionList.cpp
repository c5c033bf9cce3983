/*
 * Calls subscribers in order while they may subscribe, unsubscribe or raise again.
 */
#include "common/weak/WeakActionList.h"

#include "common/logging/Log.h"
#include "vantle/core/Failure.h"

namespace Veskaran::Common {

void WeakActionList::Remove(const RawCallback& action) {
    // An emptied slot counts as expired, so running raises skip it and their indices stay valid.
    for (Slot& slot : _slots)
        if (slot.Action == action) slot = {};
    if (_depth == 0) std::erase_if(_slots, [](const Slot& slot) { return slot.Subscriber.expired(); });
}

void WeakActionList::Clear() {
    if (_depth == 0) _slots.clear();
    for (Slot& slot : _slots) slot = {};
}

void WeakActionList::Raise(Invoke invoke, void* arguments) {
    ++_depth;
    // New subscribers are called by the next raise.
    size_t count = _slots.size();
    for (size_t i = 0; i < count;) {
        if (!_slots[i].Subscriber.expired()) {
            // Copied, because a subscriber added during the call may reallocate the slots.
            const RawCallback action = _slots[i++].Action;
            try {
                invoke(action, arguments);
            } catch (...) {
                // Catching everything also makes sure that the depth is counted down again.
                Log::ErrorWithoutStack(LogErrorType::Exception, Vantle::FailureText());
            }
        } else if (_depth == 1) {
            // Only without an enclosing raise, whose index would be shifted. The next slot moves
            // to i, so i stays.
            _slots.erase(_slots.begin() + ptrdiff_t(i));
            --count;
        } else {
            ++i;
        }
    }
    --_depth;
}

}  // namespace Veskaran::Common
