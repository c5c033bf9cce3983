#pragma once

#include <string_view>

#include "stage/Forward.h"
#include "vantle/core/Trackable.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

// A double of a figure in the coat that it wore until now. It moves with the figure, and fades from it.
class CoatFade : public Vantle::SceneBehaviour {
public:
    // The figure wears the new coat at once, below its double. The seconds are gameplay time.
    static void Change(Vantle::ModelRenderer& figure, std::string_view modelInNewCoat, float seconds);
    static void TakePose(Vantle::ModelRenderer& copy, const Vantle::ModelRenderer& figure);

protected:
    void OnLateUpdate() override;

private:
    Vantle::WeakReference<Vantle::ModelRenderer> _figure, _double;
    float _seconds = 0, _elapsed = 0;
};

}  // namespace Veskaran::QuorvelVantle
