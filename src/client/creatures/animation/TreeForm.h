#pragma once

#include <string>
#include <vector>

#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// The boughs and leaves of a hero who takes root. They keep their size whatever clip the figure plays.
class TreeForm : public Vantle::SceneBehaviour {
public:
    // Parts of the model. Those of the head grow together, those of the body each in its own time.
    std::vector<std::string> HeadParts, BodyParts;
    float GhorScaleDelayVariance = 0.5f, GhorScaleDurationVariance = 0.5f;

    // The figure shrinks when it isn't to be grown. A duration of 0 does it at once.
    void Grow(Vantle::ModelRenderer& figure, bool isGrown, float duration, float delay);

protected:
    void OnLateUpdate() override;

private:
    struct Growth {
        Vantle::WeakReference<Vantle::Transform> Part;
        float Size = 0;
    };

    std::vector<Growth> _growths;  // of the head, and then of the body

    SAVED_RECORD(TreeForm)
};

}  // namespace Veskaran::QuorvelVantle
