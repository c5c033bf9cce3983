#pragma once

#include <string>
#include <vector>

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class MapController;
class ParticleSystemController;
class RavenFlock;

// Each level stands for the least Rot at which it is reached.
ENUM(RotLevel, int, None = 0, Low = 3, Medium = 6, High = 8)
RotLevel GetRotLevel(int rot);

// A model that shows from a level of Rot on.
struct RotDecal {
    RotLevel Level = RotLevel::Low;
    std::string Model;
    bool IsOnPalace = false;  // and fades with it; otherwise it lies among the walls

    SAVED_RECORD(RotDecal)
};

// Shows the King's Rot on and around his palace, and has the palace give way to him.
class PalaceScenery : public Common::SceneBehaviourSingleton<PalaceScenery> {
public:
    std::vector<RotDecal> RotDecals;
    Vantle::Prefab RotVinesPrefab, RotClouds;
    FMODAudioEvent RotVinesAudio;
    int RavensPerRot = 3;
    float RotChangeDuration = 1;
    TweenConfig PalaceFadeConfig;
    bool HiddenPalaceCastsShadows = true;

    void HidePalace() { FadePalace(false, _opacity); }
    void ShowPalace() { FadePalace(true, _opacity); }
    // The opacity of the palace while it is shown: below 1, what is behind it can be seen.
    void SetOpacity(float opacity) { FadePalace(_isPalaceShown, opacity); }
    void ScatterBirds() const;
    // Makes everything anew, for the Rot that the King has now.
    void LoadPalaceEffects();

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override;
    void OnStart() override { LoadPalaceEffects(); }

private:
    struct ShownDecal {
        const RotDecal* Config;
        Vantle::WeakReference<Vantle::SceneObject> Object;
    };

    void HandleRotChanged(const QuorvelEngine::CreatureStatsChange& statsChange);
    void UpdatePalaceRenderersEnabled(int rot, bool animate);
    void ShowStain(float rot);
    void PlayRotVinesAnimation(int rot, bool animate);
    void ShowRotClouds(int rot);
    void FadePalace(bool isShown, float opacity);
    void ApplyAlphas();

    Vantle::WeakReference<RavenFlock> _birds;
    std::vector<ShownDecal> _rotDecals;
    Vantle::WeakReference<Vantle::Animator> _rotVinesAnimation;
    Vantle::WeakReference<ParticleSystemController> _rotClouds;
    RotLevel _vinesLevel = RotLevel::None;
    float _shownRot = 0, _palaceAlpha = 1, _opacity = 1;
    bool _isPalaceShown = true;
    Vantle::Tween _rotChange, _palaceFade;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(PalaceScenery)
};

}  // namespace Veskaran::QuorvelVantle
