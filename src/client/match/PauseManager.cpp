#include "client/match/PauseManager.h"

#include "common/core/Time.h"
#include "common/logging/Log.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(PauseManager, BlurTime)

namespace {

// The hold leaves its list first, since whoever hears of its end may ask anew.
bool TakeBack(std::vector<Hold>& requests) {
    if (requests.empty()) return false;
    const Hold last = std::move(requests.back());
    requests.pop_back();
    return true;
}

}  // namespace

void PauseManager::SetPauseEnabled(bool pauseEnabled) {
    if (pauseEnabled)
        _pauseRequests.push_back(Pause());
    else
        TakeBack(_pauseRequests);
}

void PauseManager::SetBlurEnabled(bool blurEnabled) {
    if (blurEnabled)
        _blurRequests.push_back(Blur());
    else if (!TakeBack(_blurRequests))
        Log::Warn("_blurEnabledRefCount has gone negative!");
}

void PauseManager::DestroySingletonInstance() {
    _isEnding = true;
    Time::SetPaused(false);
}

void PauseManager::OnPauseChanged(bool paused) const {
    if (_isEnding) return;
    Message::Pause::Send(paused, LogTag::UI);
    Time::SetPaused(Paused());
}

void PauseManager::FadeBlur() {
    if (_isEnding) return;
    _blurFade.Stop();
    _blurFade =
        Tween::To(this, BlurTime).Field(_blurAmount, BlurEnabled() && !_look.IsHeld() ? 1.f : 0.f).Unscaled();
}

}  // namespace Veskaran::QuorvelVantle
