/*
 * Passes a listed notice to the target's own scripts alone, and ignores what arrives while it does
 * so, which keeps two that target each other from recursing.
 */
#include "stage/ui/events/UIForwardEvents.h"

#include <algorithm>

namespace Vantle {

SAVED_MEMBERS(UIForwardEvents, Target, Notices)

void UIForwardEvents::OnNotice(const Notice& notice) {
    if (!Enabled() || !Target || _isForwarding || std::ranges::count(Notices, notice.Name()) == 0) return;
    _isForwarding = true;
    Target->Notify(notice, Reach::Own);
    _isForwarding = false;
}

}  // namespace Vantle
