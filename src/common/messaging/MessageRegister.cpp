/*
 * Keeps a subscriber's record in step with the delegates of each message: an add or a remove is
 * made on both sides, and Clear takes back whatever is still recorded.
 */
#include "common/messaging/MessageRegister.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"

namespace Veskaran::Common {

void MessageRegister::AddDelegate(Message& message, const RawCallback& callback) {
    const Receiver receiver{&message, callback};
    if (Contains(_receivers, receiver))
        Log::Error("Trying to add a duplicate message to {0}: {1}, {2}", "MessageRegister",
                   message.TypeName(), "Callback");
    message.AddDelegate(callback);
    _receivers.push_back(receiver);
}

void MessageRegister::RemoveDelegate(Message& message, const RawCallback& callback) {
    // The newest equal record goes, while the message drops its oldest equal delegate. As they are
    // equal, the numbers on both sides still agree.
    const auto newest = std::find(_receivers.rbegin(), _receivers.rend(), Receiver{&message, callback});
    if (newest == _receivers.rend()) {
        Log::Error("Trying to remove nonexistant message from {0}: {1}, {2}", "MessageRegister",
                   message.TypeName(), "Callback");
        return;
    }
    message.RemoveDelegate(callback);
    // The base of a reverse iterator stands one past its element, hence the step before it is
    // taken.
    _receivers.erase(std::next(newest).base());
}

void MessageRegister::Clear() {
    for (const Receiver& receiver : _receivers) receiver.Type->RemoveDelegate(receiver.Callback);
    _receivers.clear();
}

}  // namespace Veskaran::Common
