#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/tween/EaseType.h"

namespace Veskaran::VantleCommon {
class InventoryItem;
}

namespace Veskaran::QuorvelVantle {

class GiftBarrelOpenButtonController;
class GiftBarrelPlayerController;
class UI3DItemPreview;
class UILabel;
struct GiftBarrel;

// One barrel's show: it flies from its button to the middle, spins and bursts, and every player's gifts
// appear.
class GiftBarrelController : public Vantle::SceneBehaviour {
public:
    void Configure(const GiftBarrel& barrel);
    void Show();
    // At any step of the show.
    void Hide();

protected:
    void OnWake() override;

private:
    // The gifter's first.
    std::vector<GiftBarrelPlayerController*> Panels() const;
    Vantle::Routine ShowSequence();
    void FlyIn();
    Vantle::Routine BurstItems();
    void BurstItem(const VantleCommon::InventoryItem& item, const Vantle::Vector3& target) const;

    Vantle::WeakReference<GiftBarrelPlayerController> _gifter;
    std::vector<Vantle::WeakReference<GiftBarrelPlayerController>> _giftees;
    Vantle::WeakReference<GiftBarrelOpenButtonController> _barrelButton;
    Vantle::WeakReference<Vantle::Transform> _scaleRoot;
    Vantle::WeakReference<UI3DItemPreview> _barrelWidget;
    Vantle::WeakReference<Vantle::SceneObject> _givingGifts;  // a widget around the next two
    Vantle::WeakReference<Vantle::UISprite> _givingGiftsPortrait;
    Vantle::WeakReference<UILabel> _givingGiftsLabel;
    int _barrelSpinRevolutions = 3;
    Vantle::EaseType _barrelSpinCurve = Vantle::EaseType::QuadInOut;
    float _barrelTweenInTime = 0.5f, _barrelSpinTime = 1.3f, _barrelExplodeDelay = 1,
          _explodeItemsDelay = 0.3f;
    float _barrelExplodeTime = 0.7f, _explodeItemsScale = 0.5f;
    Vantle::Prefab _barrelPrefab, _barrelOpenParticlePrefab;
    FMODAudioEvent _barrelAppearAudio, _barrelExplodeAudio;

    Vantle::WeakReference<Vantle::Animator> _barrelAnim;
    Vantle::WeakReference<FMODAudioSource> _barrelExplodeAudioSource;

    SAVED_RECORD(GiftBarrelController)
};

}  // namespace Veskaran::QuorvelVantle
