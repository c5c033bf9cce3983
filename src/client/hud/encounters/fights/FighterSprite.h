#pragma once

#include "stage/templates/Component.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

// A fighter at rest, who breathes, nods, weighs the weapon and blinks. The frames are made by bending the one
// idle picture, since each that was baked would weigh 4 MB; all fighters have their joints in the same
// places.
class FighterSprite : public Vantle::UISprite {
public:
    // The eyelid that goes with a fighter's picture in any skin. Null for one who never blinks.
    static const Vantle::PictureData* EyelidFor(std::string_view picture);

protected:
    void OnUpdate() override;
    void Fill(Vantle::UIGeometry& geometry, float pixelsPerUnit) override;

private:
    float _seconds = 0;
};

}  // namespace Veskaran::QuorvelVantle
