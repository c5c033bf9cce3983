#pragma once

#include <functional>

#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

// Burns away the card that is its parent. A camera of its own draws the card into a texture, which a widget
// shows in the card's place, through the shader "Dissolve". Afterwards the card is as it was, and the caller
// hides it. A card gets all this as a child {"From": "fx/Dissolve"}.
class Dissolve : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::Camera> UICamera;  // by default the one that draws the card
    float ClipTime = 1, CharTime = 0.8f;
    Vantle::WeakReference<Vantle::UITexture> DissolveTex;
    Vantle::WeakReference<Vantle::UIWidget>
        BackTexture;  // frames what is drawn; by default DissolveTex itself
    Vantle::Prefab ParticlesPrefab;
    Vantle::Vector3 ParticlesOffset;  // of the line that they sweep along

    // The handler is called on the game's clock, whether or not the card is drawn or active.
    void StartDissolve(std::function<void()> completionHandler = nullptr, float durationModifier = 1);
    // Puts the card back without calling the handler.
    void Cancel();
    bool IsDissolving() const { return bool(_camera); }
    float GetOrthographicSize() const;

protected:
    void OnWake() override;
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    Vantle::UIWidget& Frame() const;
    Vantle::SceneObject& Card() const { return Transform().Parent()->SceneObject(); }
    void CreateCamera(int dissolveLayer);
    void FollowCard();
    void CreateParticles(float time);
    void Restore();

    Vantle::Tween _burn;
    Vantle::WeakReference<Vantle::Camera> _camera;
    int _cardLayer = 0;

    SAVED_RECORD(Dissolve)
};

}  // namespace Veskaran::QuorvelVantle
