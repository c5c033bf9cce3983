/*
 * Turns the settings into a tween that hasn't started, and into text; the duration is added only
 * when Play starts it.
 */
#include "client/fx/TweenConfig.h"

#include "common/logging/Log.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(TweenConfig, Duration, EaseType, IgnoreTimeScale)

Vantle::Tween TweenConfig::MakeMainTweenConfig() const {
    // Checked before the value is used, as an enum field can hold a number that names no member.
    if (!IsMember(EaseType)) Log::FatalError("Invalid ease type: {0}", int(EaseType));
    return Vantle::Tween::Unstarted().Ease(EaseType).Unscaled(IgnoreTimeScale);
}

std::string TweenConfig::ToString() const {
    return Common::Format("[TweenConfig: Duration={0}, EaseType={1}]", Duration, NameOf(EaseType));
}

}  // namespace Veskaran::QuorvelVantle
