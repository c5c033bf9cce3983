/*
 * Shows and hides the store's button and decides whether it carries the shopkeeper's head or an
 * offer's countdown. Notices set _isWanted, and OnUpdate combines it with the store's availability
 * into _isVisible, calling ShowButton or HideButton when the result changes. While visible, a
 * routine repeats CheckItemOffers, which store events also trigger. The head's active state is
 * shared: StartMessageLoop does nothing while an offer has taken its place.
 */
#include "client/shop/store/StoreButton.h"

#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/fx/ParticleSystemController.h"
#include "client/shop/store/StoreChatMessageController.h"
#include "client/shop/store/StorePanel.h"
#include "client/ui/widgets/UILongPressIndicator.h"
#include "common/core/Platform.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/events/UIEventListener.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using Common::Platform;

SAVED_MEMBERS(StoreButton, _tweenTarget, _button, _zuruzeHead, _offer, _offerTimer, _particle,
              _messageController, _xPosOnScreen, _xPosOffScreen, _phoneScale, _shouldSlideOffScreen)

namespace {
constexpr float ButtonSlideSeconds = 0.5f;
constexpr float FirstSlideDelay = 0.5f;  // while the scene fades in
}

void StoreButton::OnWake() {
    // The first slide starts from here; a button that doesn't slide is put in its final place at
    // once.
    _tweenTarget->SetLocalPosition({_shouldSlideOffScreen ? _xPosOffScreen : _xPosOnScreen, 0, 0});
    _tweenTarget->SceneObject().SetActive(false);  // with the gamepad's button for it
    if (Platform::IsDeviceScreenPhone()) Transform().SetLocalScale(Transform().LocalScale() * _phoneScale);
    _button->Clicked.Add(this, &StoreButton::OpenStore);
    UIEventListener::Of(_button->SceneObject()).Hovered.Add(this, &StoreButton::OnHovered);
    StorePanel::Events::CloseStore.Add(this, &StoreButton::OnCloseStore);
    Store::Events::LoadComplete.Add(this, &StoreButton::CheckItemOffers);
    Store::Events::OfferStatusChanged.Add(this, &StoreButton::CheckItemOffers);
    Store::Events::PurchaseConfirmed.Add(this, &StoreButton::OnPurchaseConfirmed);
}

void StoreButton::OnNotice(const Notice& notice) {
    if (notice == "OnShow") _isWanted = true;
    if (notice == "OnHide") _isWanted = false;
}

void StoreButton::OnUpdate() {
    const bool isVisible = _isWanted && IsStoreOpenToPlayer();
    // The new value is stored before either call, so RefreshOfferTimer already finds _isVisible
    // true when ShowButton starts it.
    if (std::exchange(_isVisible, isVisible) != isVisible) isVisible ? ShowButton() : HideButton();
}

void StoreButton::ShowButton() {
    _tweenTarget->SceneObject().SetActive(true);
    _messageController->ReAttachHisHead();
    // The countdown routine of an earlier showing may still be in its 60-second wait. Without
    // this, a quick hide and show would leave two of them running.
    StopAllRoutines();
    StartRoutine(RefreshOfferTimer());
    if (!_shouldSlideOffScreen) return StartMessageLoop();
    // Also drops the completion of an unfinished slide out, which would switch the button off
    // again.
    Tween::StopAll(_tweenTarget.Target());
    Tween::To(_tweenTarget.Target(), ButtonSlideSeconds)
        .LocalX(_xPosOnScreen)
        .Ease(EaseType::BackOut)
        .Delay(std::exchange(_hasSlidIn, true) ? 0 : FirstSlideDelay)
        .OnComplete([this] { StartMessageLoop(); });
}

void StoreButton::HideButton() {
    // The pointer may still rest on the button, so the hover effects are ended by hand.
    OnHoverOut();
    _button->SceneObject().Component<UITooltipController>()->HideTooltip();
    _messageController->StopMessageLoop();
    if (!_shouldSlideOffScreen) return _tweenTarget->SceneObject().SetActive(false);
    // Keeps an interrupted slide in from starting the messages once the button is on its way out.
    Tween::StopAll(_tweenTarget.Target());
    Tween::To(_tweenTarget.Target(), ButtonSlideSeconds)
        .LocalX(_xPosOffScreen)
        .Ease(EaseType::BackIn)
        .OnComplete([this] { _tweenTarget->SceneObject().SetActive(false); });
}

void StoreButton::StartMessageLoop() {
    if (!_zuruzeHead->ActiveSelf()) return;
    _messageController->StartMessageLoop();
    // The flag is used up by one message. If an offer hides the head, the return above leaves it
    // set, and the message waits for the head.
    if (std::exchange(_storeJustClosed, false))
        _messageController->ShowMessage(StoreChatMessageManager::MenuMessageType::LeftStore, true,
                                        Platform::IsMobilePlatform() ? 0.75f : 0);
}

void StoreButton::OpenStore() {
    const FrontendManager& frontend = *FrontendManager::Instance();
    // During the slide out the button is still active but _isVisible is already false, so a late
    // click does nothing.
    if (_isVisible && !frontend.IsMessageShowing() && frontend.StateMachine().IsShowing("MainMenuState"))
        frontend.ShowStore();
}

void StoreButton::OnHoverOver() {
    StopRoutine(_musicStart);
    _particle->Play();
    // A pointer that merely passes over within a tenth of a second starts no music, as OnHoverOut
    // cancels the wait. _playsMusic is set only once the tune begins, so OnHoverOut stops just
    // what was started here.
    _musicStart = After(0.1f, [this] {
        _playsMusic = true;
        FrontendManager::Instance()->PlayStoreAudio();
    });
}

void StoreButton::OnHoverOut() {
    StopRoutine(_musicStart);
    _particle->StopAndClear();
    // The open store goes on with the tune.
    if (std::exchange(_playsMusic, false) && !FrontendStore::Get().IsOpen())
        FrontendManager::Instance()->StopStoreAudio();
}

void StoreButton::OnCloseStore() {
    // Set before the check, which may bring the head back and start the messages that use the
    // flag.
    _storeJustClosed = true;
    CheckItemOffers();
}

void StoreButton::CheckItemOffers() {
    const Store& store = CurrentStore();
    std::string countdown;
    // The first unowned timed offer in the store's order supplies the countdown, even if a later
    // one ends sooner.
    for (const StoreItemPtr& item : store.AvailableItems())
        if (countdown.empty() && item->Asset->IsTimedOffer && store.IsOfferAvailable(*item->Asset) &&
            !item->OwnsItem())
            countdown = FormatButtonCountdown(*TimeLeft(*item));

    // Read before the head is switched on below, to tell its return from a head that was there all
    // along. Otherwise every check would start the messages again.
    const bool isHeadBack = countdown.empty() && !_zuruzeHead->ActiveSelf();
    _offerTimer->SetText(countdown);
    _offer->SetActive(!countdown.empty());
    _zuruzeHead->SetActive(countdown.empty());
    if (!countdown.empty()) _messageController->StopMessageLoop();
    if (isHeadBack && _isVisible) StartMessageLoop();
}

Routine StoreButton::RefreshOfferTimer() {
    while (_isVisible) {
        // Checking before the wait sets the text at the start of a showing; after a hide, the loop
        // ends at its next wake-up.
        CheckItemOffers();
        co_await RealSeconds(60);
    }
}

}  // namespace Veskaran::QuorvelVantle
