/*
 * Holds the state of the sky between messages. The phase handlers both go through BlendTo, whose
 * tween calls ShowBlend for each value on the way, while clouds and weather are replaced as whole
 * objects.
 */
#pragma once

#include <vector>

#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
class GraphicsOptions;
}

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;

// Covers the whole board with the dark of night, the season's clouds, and the weather that a declaration
// brings.
class BoardSky : public Common::SceneBehaviourSingleton<BoardSky> {
public:
    // Lengths of the tweens at a change of phase; OnStart sets the blend at once and doesn't use
    // them.
    float DayBlendDuration = 1, NightBlendDuration = 1;  // seconds

    // From 0 by day to 1 at night.
    float TimeOfDayBlend() const { return _timeOfDayBlend; }
    void SetupClouds(bool enabled);

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override;
    void OnStart() override;

private:
    void DayBlend() { BlendTo(0, DayBlendDuration); }
    void NightBlend() { BlendTo(1, NightBlendDuration); }
    void BlendTo(float blend, float duration);
    void ShowBlend(float blend);
    void OnBeginKingsDeclarationSequence(const QuorvelEngine::KingsDeclarationInfo* kingsDecInfo);
    void OnEndKingsDeclarationSequence();
    void OnViewOptionsChanged(const QuorvelEngine::GraphicsOptions* preset);

    // ShowBlend sets it together with the shader parameter, so that the two stay equal.
    float _timeOfDayBlend = 0;
    bool _cloudsEnabled = true;
    std::vector<Vantle::WeakReference<Vantle::SceneObject>> _clouds;
    // At most one at a time: a new declaration's weather ends the old before taking its place.
    Vantle::WeakReference<ParticleSystemController> _kingsDecWeatherEffect;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(BoardSky)
};

}  // namespace Veskaran::QuorvelVantle
