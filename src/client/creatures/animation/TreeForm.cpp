/*
 * Grow sets or tweens a stored size for each named part, and OnLateUpdate writes these sizes to
 * the model every frame; before the first Grow there are none, and the parts are left alone.
 */
#include "client/creatures/animation/TreeForm.h"

#include <algorithm>

#include "common/core/Random.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(TreeForm, HeadParts, BodyParts, GhorScaleDelayVariance, GhorScaleDurationVariance)

void TreeForm::Grow(Vantle::ModelRenderer& figure, bool isGrown, float duration, float delay) {
    // The nodes are looked up once, in the figure of the first call. Head parts must come first,
    // as the index test below relies on it.
    if (_growths.empty())
        for (const auto* parts : {&HeadParts, &BodyParts})
            for (const std::string& name : *parts) _growths.push_back({figure.Node(name)});

    Vantle::Tween::StopAll(this);
    const float size = isGrown ? 1 : 0;
    for (size_t i = 0; i < _growths.size(); ++i) {
        if (duration == 0) {
            _growths[i].Size = size;
            continue;
        }
        const bool varies = i >= HeadParts.size();
        const float later = varies ? Random::Range(0.f, 1.f) * GhorScaleDelayVariance : 0;
        // At the default variance of 0.5, a duration of 1 becomes 0.75 to 1.25.
        const float longer = varies ? Random::Range(-0.5f, 0.5f) * GhorScaleDurationVariance : 0;
        Vantle::Tween::To(this, duration + longer).Field(_growths[i].Size, size).Delay(delay + later);
    }
}

// After the animator, which has set every part to its size at rest.
void TreeForm::OnLateUpdate() {
    constexpr float Unseen = 0.01f;
    for (const auto& [part, size] : _growths)
        if (part) part->SetLocalScale(Vantle::Vector3::One * std::max(size, Unseen));
}

}  // namespace Veskaran::QuorvelVantle
