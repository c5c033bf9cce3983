#pragma once

#include "assets/Forward.h"
#include "client/fx/TweenConfig.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class UILabel;

// One seat's place on the stage. It has a figure of its own, so two places may show the same hero. The figure
// is on the layer of its spot, which is all that the lights there shine on.
class HeroSelectPedestal : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::ModelRenderer> Base;  // takes the clan's coat
    Vantle::WeakReference<Vantle::Transform> Spot;      // where the figure stands
    Vantle::WeakReference<Vantle::Transform> NamePlace;
    Vantle::WeakReference<ParticleSystemController> UnselectedParticles;
    Vantle::Prefab ArrivalEffect;
    std::string AnimatorGraph = "hero-select";
    TweenConfig Arrival{0.3f, Vantle::EaseType::BackOut};
    float MobilePhoneScale = 1.2f;

    // Without a hero it is empty. The same hero in another skin goes on with its movement.
    void Show(const QuorvelEngine::HeroAsset* hero, const QuorvelEngine::CreatureSkinAsset* skin);
    bool IsEmpty() const { return !_hero; }
    void Taunt() const;
    void StopParticles() const;

private:
    void MakeFigure(const std::string& coat);

    const QuorvelEngine::HeroAsset* _hero = nullptr;
    Vantle::WeakReference<Vantle::SceneObject> _figure;

    SAVED_RECORD(HeroSelectPedestal)
};

// The stage on which the seats' heroes stand. It lies in the world, and is seen through a widget.
class HeroSelectCameraController : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::Camera> Camera;
    std::vector<Vantle::WeakReference<HeroSelectPedestal>> Pedestals;  // the local player's first
    Vantle::Prefab NamePlatePrefab;                                    // has a label
    // The camera's place while a strip covers the stage's foot, and when the heroes have all of it.
    Vantle::WeakReference<Vantle::Transform> HeroesUpView, HeroesDownView;

    // The names become the widget's children.
    void ShowIn(Vantle::UITexture& window);

    // An id that names no hero empties the player's pedestal, and one that names no skin gives the plain
    // figure.
    void OnHeroChosen(const QuorvelEngine::Player& player, QuorvelEngine::GameDatabaseAssetId heroAssetId,
                      QuorvelEngine::GameDatabaseAssetId heroSkinAssetId);
    // Names the player where his hero will stand, until he has one.
    void ShowWhoChooses(const QuorvelEngine::Player& player);
    void DisableModelForPlayer(const QuorvelEngine::Player& player) { OnHeroChosen(player, {}, {}); }
    // The others' pedestals are dealt out afresh.
    void ClearOtherPlayers();
    // Empties all pedestals, and puts out their lights.
    void ClearModels();
    void PlayHeroTauntForHeroAssociatedWithPlayer(const QuorvelEngine::Player& player);

    // Each slide ends the other, whose completion then never comes.
    Vantle::Tween SlideHeroesDown(const TweenConfig& tween) {
        return MoveCamera(tween, *HeroesDownView.Target());
    }
    Vantle::Tween SlideHeroesUp(const TweenConfig& tween) {
        return MoveCamera(tween, *HeroesUpView.Target());
    }

    void SetCameraDepth(float depth) const;
    void ResetCameraDepth() const { SetCameraDepth(_cameraDefaultDepth); }

protected:
    void OnWake() override;
    void OnLateUpdate() override;

private:
    // Players keep the pedestal that they got when they were first shown.
    size_t PedestalOf(const QuorvelEngine::Player& player);
    Vantle::Tween MoveCamera(const TweenConfig& tween, const Vantle::Transform& view);
    void FitPicture();

    Vantle::WeakReference<Vantle::UITexture> _window;
    std::vector<Vantle::WeakReference<Vantle::SceneObject>> _namePlates;  // one for each pedestal
    std::vector<QuorvelEngine::PlayerId> _otherPlayers;
    float _cameraDefaultDepth = 0;

    SAVED_RECORD(HeroSelectCameraController)
};

}  // namespace Veskaran::QuorvelVantle
