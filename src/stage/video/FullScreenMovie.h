#pragma once

#include "vantle/math/Color.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Vantle {

class VideoPlayer;

// Shows a film over everything else, whole and in its own proportions, and goes when the film is over.
class FullScreenMovie : public SceneBehaviour {
public:
    enum class ControlMode { Hidden, CancelOnInput };

    // False when there is no such film.
    static bool Play(const std::string& url, const Color& background, ControlMode controlMode);

protected:
    void OnUpdate() override;
    void OnDrawGui(ImmediateGui& gui) override;

private:
    WeakReference<VideoPlayer> _player;
    Color _background;
    ControlMode _controlMode = ControlMode::Hidden;
};

}  // namespace Vantle
