#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Lets the text on its object pulse to half its opacity and back, once a second.
class TextFader : public Vantle::SceneBehaviour {
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    float _startAlpha = 1;
};

}  // namespace Veskaran::QuorvelVantle
