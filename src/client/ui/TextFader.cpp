#include "client/ui/TextFader.h"

#include <cmath>

#include "stage/tween/TweenWidget.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

void TextFader::OnStart() { _startAlpha = Vantle::AlphaOf(this).Present; }

void TextFader::OnUpdate() {
    const float faded = 1 - std::abs(2 * float(std::fmod(Vantle::Clock::ScaledTime(), 1)) - 1);
    Vantle::AlphaOf(this).Approach(Vantle::Lerp(_startAlpha, 0.5f, faded));
}

}  // namespace Veskaran::QuorvelVantle
