#pragma once

#include "client/ui/tooltips/ToolTip.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

// The painter and the animator of the card that the controller lies on. A card without an artist shows none.
class ArtistInfoToolTip : public ToolTip {
public:
    Vantle::WeakReference<UILabel> ArtistHeadingLabel, ArtistBodyLabel, AnimatorHeadingLabel,
        AnimatorBodyLabel;
    Vantle::WeakReference<Vantle::UISprite> ArtistSignature, AnimatorSignature;

    bool Show(ToolTipController& controller) override;

    SAVED_RECORD(ArtistInfoToolTip)
};

}  // namespace Veskaran::QuorvelVantle
