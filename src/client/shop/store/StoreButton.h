#pragma once

#include "client/shop/store/StoreFacts.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;
class StoreChatMessageController;

// The way into the store from the main menu: the shopkeeper, or in his place the countdown of an offer. It
// slides in on "OnShow" if the player is signed in, and out on "OnHide".
class StoreButton : public Vantle::SceneBehaviour {
public:
    bool IsVisible() const { return _isVisible; }

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void ShowButton();
    void HideButton();
    void StartMessageLoop();
    void OpenStore();
    void OnHovered(Vantle::SceneObject*, bool isOver) { isOver&& _isVisible ? OnHoverOver() : OnHoverOut(); }
    void OnHoverOver();
    void OnHoverOut();
    void OnCloseStore();
    void OnPurchaseConfirmed() { CheckItemOffers(); }
    void CheckItemOffers();
    Vantle::Routine RefreshOfferTimer();

    Vantle::WeakReference<Vantle::Transform> _tweenTarget;
    Vantle::WeakReference<Vantle::UIButton> _button;  // slides with it
    Vantle::WeakReference<Vantle::SceneObject> _zuruzeHead, _offer;
    Vantle::WeakReference<Vantle::UIText> _offerTimer;
    Vantle::WeakReference<ParticleSystemController> _particle;
    Vantle::WeakReference<StoreChatMessageController> _messageController;
    float _xPosOnScreen = 0, _xPosOffScreen = 400, _phoneScale = 1.5f;
    bool _shouldSlideOffScreen = true;  // else it comes and goes in its place

    Vantle::RoutineHandle _musicStart;
    bool _isWanted = false, _isVisible = false, _storeJustClosed = false, _playsMusic = false,
         _hasSlidIn = false;

    SAVED_RECORD(StoreButton)
};

}  // namespace Veskaran::QuorvelVantle
