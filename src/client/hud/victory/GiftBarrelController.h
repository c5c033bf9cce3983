#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"

namespace Vantle {
class UISprite;
}

namespace Veskaran::QuorvelVantle {

class UILabel;
struct OpenedBarrel;

// One gift out of a barrel, and who has got it.
class GiftBarrelGift : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UISprite> Picture, Portrait;
    Vantle::WeakReference<UILabel> Title, Receiver;

    SAVED_RECORD(GiftBarrelGift)
};

// The page on which a player's barrel shakes, bursts and hands out its gifts.
class GiftBarrelController : public Vantle::SceneBehaviour {
public:
    void Configure(const OpenedBarrel& barrel);
    void Show();
    void Hide();

private:
    Vantle::WeakReference<Vantle::SceneObject> _page, _barrel;
    Vantle::WeakReference<UILabel> _gifterLabel;
    std::vector<Vantle::WeakReference<GiftBarrelGift>> _gifts;
    Vantle::Prefab _burstEffect;
    FMODAudioEvent _burstAudio;
    float _shakeSeconds = 0.7f;

    Vantle::Tween _presentation;

    SAVED_RECORD(GiftBarrelController)
};

}  // namespace Veskaran::QuorvelVantle
