#pragma once

#include <string>

#include "common/weak/WeakEvent.h"
#include "stage/templates/Component.h"

namespace Vantle {

// A flip-book: shows the pictures whose names begin alike in the sprite of its object, in the order of their
// names, on unscaled time.
class UISpriteAnimation : public SceneBehaviour {
public:
    std::string NamePrefix;
    float FramesPerSecond = 30;
    bool Loop = true;
    bool Reverse = false;
    bool IsPlaying = true;
    // After the last frame, unless it loops.
    Veskaran::Common::WeakEvent<> Finished;

    void ResetToBeginning();
    // Takes up other pictures.
    void Play(std::string_view namePrefix);

protected:
    void OnUpdate() override;

private:
    void ShowFrame();

    double _seconds = 0;

    SAVED_RECORD(UISpriteAnimation)
};

}  // namespace Vantle
