#pragma once

#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/Message.h"
#include "stage/Forward.h"

namespace Vantle {
struct PostProcessingProfile;
}

namespace Veskaran::QuorvelVantle {

// Keeps the effects of the board's camera in step with the player's options and with who asks for blur.
class MapCameraPostEffects : public Common::SceneBehaviourSingleton<MapCameraPostEffects> {
public:
    struct Message {
        // Only in frames that are drawn.
        struct RenderAfterPostEffects
            : Common::IMessage<RenderAfterPostEffects, void(Vantle::Painter* painter)> {};
    };

    // From 0 to 1. Of this and the pause manager's, the greater counts.
    float MapBlurAmount = 0;

    Vantle::PostProcessingProfile& Profile() const;

protected:
    void InitSingletonInstance() override;
    void OnUpdate() override;

private:
    void OnAfterRender(Vantle::Painter* painter);
};

// Has its camera draw fewer pixels, which are then stretched over the screen.
class ViewportScaler : public Vantle::SceneBehaviour {
public:
    float Scale() const { return _scale; }
    // The scale of width and height alike; at least one pixel remains.
    void SetScale(float scale);

private:
    float _scale = 1;
};

}  // namespace Veskaran::QuorvelVantle
