/*
 * Draws one act's button with its lock, hero and reward, and plays the animations that open the
 * act or award the die. Setup puts everything in its resting state with input closed, and
 * EnableButton opens it later. PlayUnlockAnim leads to BreakLock, and PlayDiceUnlockAnim leads to
 * PayReward. The die's preview exists only after SetUpReward has found a die, so the methods that
 * show or spin it check for it first.
 */
#include "client/frontend/prologue/UIPrologueButton.h"

#include "assets/GameDatabaseLookups.h"
#include "assets/RuleAssets.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/frontend/UIVirtualCurrencyController.h"
#include "client/frontend/account/LegalDocuments.h"
#include "client/fx/ParticleSystemController.h"
#include "client/input/UIControllerSelection.h"
#include "client/input/UIControllerSelectionItem.h"
#include "client/items/UI3DItemPreview.h"
#include "client/session/HubScreens.h"
#include "client/session/MetaGame.h"
#include "common/core/Platform.h"
#include "services/account/Account.h"
#include "services/inventory/Inventory.h"
#include "services/inventory/InventoryItem.h"
#include "shell/app/App.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace QuorvelEngine;
using namespace VantleCommon;
using Common::Platform;

namespace {

// The distance kept between the two labels at the end of PayReward: with DiceUnlockLabelEndY at
// 100, the currency stops at 40.
constexpr float CurrencyBelowLabel = 60;
constexpr float HeroDelayAfterLock = 0.25f;
constexpr Color UnwonDieTint{0.85f, 0.85f, 0.85f, 1};

void ShowAmount(UIText& label, int amount) {
    // An amount of zero hides the label, so "+0" is never seen.
    label.SceneObject().SetActive(amount > 0);
    label.SetText("+" + std::to_string(amount));
}

}  // namespace

SAVED_MEMBERS(UIPrologueButton, Act, HeroSprite, PlaceSprite, LockSprite, NextMark, NextLabel,
              HeroSpriteFadeInTime, LockedTint, UnlockShakeDuration, UnlockShakeMagnitude,
              LockBreakParticleSystem, ActUnlockParticle, DiceUnlockAudio, LockBreakAudio, LockShakeAudio,
              DiceWidget, ItemPreviewPrefab, DiceUnlockParticlePrefab, DiceRotation, DiceBackingParticle,
              DiceSpinCurve, DiceColorCurve, DiceUnlockSpinRevolutions, DiceUnlockAnimationTime,
              DiceUnlockParticleDelay, DiceUnlockLabel, DiceUnlockLabelAnimationTime, DiceUnlockLabelStartY,
              DiceUnlockLabelEndY, DiceUnlockLabelAlphaCurve, DiceUnlockLabelTweenUpCurve,
              CurrencyRewardContainer, RoyalsRewardLabel, ShardsRewardLabel)

void UIPrologueButton::OnWake() {
    _backgroundSprite = SceneObject().Component<UISprite>();
    // The die's preview makes way for the store while that is open.
    FrontendStore::Events::OpenStore.Add(this, &UIPrologueButton::HideDiePreview);
    FrontendStore::Events::CloseStore.Add(this, &UIPrologueButton::ShowDiePreview);
    HeroSprite->SetAlpha(0);
    DiceUnlockLabel->Transform().SetLocalPosition({0, DiceUnlockLabelStartY, 0});
}

void UIPrologueButton::Setup(bool locked) {
    // A fade left from an earlier visit would otherwise go on and raise the alpha again after the
    // next line.
    Tween::StopAll(HeroSprite);
    HeroSprite->SetAlpha(0);
    SetTakesInput(false);
    ShowLocked(locked);
    NextMark->SetActive(false);
    CurrencyRewardContainer->SceneObject().SetActive(false);
    DiceUnlockLabel->SetAlpha(0);
    // Without an account, the dice of all acts are promised once, at the end.
    const bool hasPromise = !Platform::IsMobilePlatform() && Act == PrologueAct::Act4;
    if (Reward() && (hasPromise || App::Instance()->IsGDPRCompliant())) SetUpReward();
}

void UIPrologueButton::MarkAsNext(bool isBegun) {
    NextMark->SetActive(true);
    NextLabel->SetText(isBegun ? "UI_CONTINUE" : "UI_START");
}

void UIPrologueButton::EnableButton(bool defaultControllerSelection) {
    SetTakesInput(true);
    auto* item = SceneObject().Component<UIControllerSelectionItem>();
    // The other buttons leave the selection alone, so the order in which they are enabled does not
    // matter.
    if (defaultControllerSelection) item->Selection->SetSelection(item);
}

void UIPrologueButton::SetTakesInput(bool takesInput) {
    // The collider serves the pointer and the item serves the gamepad. They change together, or
    // one device could reach a button closed to the other.
    SceneObject().Component<PickCollider>()->SetEnabled(takesInput);
    SceneObject().Component<UIControllerSelectionItem>()->SetEnabled(takesInput);
}

void UIPrologueButton::FadeInHero(float delay) {
    Tween::To(HeroSprite, HeroSpriteFadeInTime).Alpha(1).Delay(delay);
}

// The lock.

void UIPrologueButton::ShowLocked(bool locked) {
    for (UISprite* sprite : {_backgroundSprite, PlaceSprite}) {
        sprite->SetGreyscale(locked);
        sprite->SetColor(locked ? LockedTint : Color::White);
    }
    LockSprite->SceneObject().SetActive(locked);
}

void UIPrologueButton::RattleLock() {
    constexpr float Seconds = 0.3f;
    LockShakeAudio.PlayOneShot();
    // Brings an earlier shake to its end first, so that quick clicks do not start from a lock that
    // is half turned.
    Tween::CompleteAll(LockSprite);
    Tween::To(LockSprite, Seconds).ShakeRotation(Vector3::One * UnlockShakeMagnitude);
}

void UIPrologueButton::PlayUnlockAnim() {
    LockShakeAudio.PlayOneShot();
    // The lock breaks only when the shake is over. Until then the button looks locked, as Setup
    // has drawn it.
    Tween::To(LockSprite, UnlockShakeDuration)
        .ShakeRotation(Vector3::One * UnlockShakeMagnitude)
        .OwnedBy(this)
        .OnComplete([this] { BreakLock(); });
}

void UIPrologueButton::BreakLock() {
    FadeInHero(HeroDelayAfterLock);
    ActUnlockParticle->Play();
    LockBreakParticleSystem->Play();
    LockBreakAudio.PlayOneShot();
    ShowLocked(false);
}

// The reward: a bundle of a die and some currency.

const InventoryAsset* UIPrologueButton::Reward() const {
    const PrologueAsset* act = GetPrologueAsset(Act);
    const InventoryAsset* bundle = act ? act->RewardOnCompleteDieAsset() : nullptr;
    // An empty bundle counts as no reward, so whoever gets a result may take its first item.
    return bundle && !bundle->Bundle.Items.empty() ? bundle : nullptr;
}

int UIPrologueButton::RewardIn(std::string_view currencyCode) const {
    const Inventory* inventory = MetaGame::Instance()->Service<Inventory>();
    if (!inventory || !inventory->IsVirtualCurrencySupported()) return 0;
    int amount = 0;
    // Reward() is used here without a check. Both callers run only for a button whose reward
    // SetUpReward has already found.
    for (const InventoryBundleItem& part : Reward()->Bundle.Items)
        if (const InventoryAsset* item = FindInventoryAsset(part.Item);
            item && item->VirtualCurrencyCode == currencyCode)
            amount = part.Quantity;
    return amount;
}

void UIPrologueButton::SetUpReward() {
    // The die has to be the first item of the bundle; the currencies are found by their codes
    // instead.
    const InventoryAsset* die = FindInventoryAsset(Reward()->Bundle.Items.front().Item);
    if (!die) return;
    // Created once and then reused, as Setup runs again on each visit.
    if (!_dicePreview) _dicePreview = ItemPreviewPrefab.Create<UI3DItemPreview>(&DiceWidget->Transform());
    _dicePreview->Initialise(InventoryItem(*die));
    if (auto* model = _dicePreview->Item())
        model->Transform().SetLocalRotation(Quaternion::Euler(DiceRotation));

    // An act that has only just been completed does not count as won yet. Its die stays grey so
    // that PlayDiceUnlockAnim can colour it.
    const bool isWon = GetPrologueAsset(Act)->IsCompleted() && Act != FrontendScreen::PrologueActCompleted;
    SetDieGreyness(isWon ? 0 : 1);
    if (isWon) DiceBackingParticle->Play();
    const bool isPaid = App::Instance()->Account().IsLoggedIn();
    CurrencyRewardContainer->SceneObject().SetActive(isPaid && !isWon);
    ShowAmount(*RoyalsRewardLabel, RewardIn(SoftCurrencyCode));
    ShowAmount(*ShardsRewardLabel, RewardIn(HardCurrencyCode));
    // The first case that fits decides. Off mobile, a player who is logged out but has answered
    // the prompt reads the offline text if there is a server.
    DiceUnlockLabel->SetText(Platform::IsMobilePlatform()           ? "UI_DICE_AVAILABLE"
                             : isPaid                               ? "UI_DICE_UNLOCKED"
                             : !Account::HasRespondedToGDPRPrompt() ? "UI_DICE_UNLOCKED_SOON"
                             : HasServer()                          ? "UI_DICE_UNLOCKED_OFFLINE"
                                                                    : "UI_DICE_UNLOCKED_SERVERLESS");
}

void UIPrologueButton::SetDieGreyness(float greyness) {
    auto* picture = _dicePreview->SceneObject().Component<UIWidget>();
    // Greyscale can only be on or off, so it switches halfway while the tint glides. At 0.6 the
    // die is still grey with its red at 0.91; at 0.4 it has its colours.
    picture->SetGreyscale(greyness > 0.5f);
    picture->SetColor(Lerp(Color::White, UnwonDieTint, greyness));
}

void UIPrologueButton::ShowDiePreview() {
    if (_dicePreview) _dicePreview->ShowPreview();
}

void UIPrologueButton::HideDiePreview() {
    if (_dicePreview) _dicePreview->HidePreview();
}

void UIPrologueButton::PlayDiceUnlockAnim(std::function<void()> onComplete) {
    if (!_dicePreview || !_dicePreview->Item()) {
        // UnlockSequence waits for this call, so it has to come even when there is nothing to
        // spin.
        if (onComplete) onComplete();
        return;
    }
    DiceUnlockAudio.PlayOneShot();
    DiceBackingParticle->Play();
    Tween::To(_dicePreview->Item()->Transform(), DiceUnlockAnimationTime)
        .LocalEulerAngles({0, 360.f * float(DiceUnlockSpinRevolutions), 0})
        .Relative()
        .Ease(DiceSpinCurve)
        .OnComplete(std::move(onComplete));
    Tween::To(this, DiceUnlockAnimationTime)
        .Value(1.f, 0.f, [this](float greyness) { SetDieGreyness(greyness); })
        .Ease(DiceColorCurve);
    // This tween changes nothing and serves as a timer, so the reward is paid after
    // DiceUnlockParticleDelay whether or not the spin has ended.
    Tween::To(this, DiceUnlockParticleDelay).OnComplete([this] { PayReward(); });
}

void UIPrologueButton::PayReward() {
    const float seconds = DiceUnlockLabelAnimationTime;
    ParticleSystemController::PlayOnce(DiceUnlockParticlePrefab, &DiceWidget->Transform());
    Tween::To(DiceUnlockLabel, seconds).Alpha(1).Ease(DiceUnlockLabelAlphaCurve);
    Tween::To(DiceUnlockLabel, seconds).LocalY(DiceUnlockLabelEndY).Ease(DiceUnlockLabelTweenUpCurve);
    Tween::To(CurrencyRewardContainer, seconds)
        .Alpha(0)
        .LocalY(DiceUnlockLabelEndY - CurrencyBelowLabel)
        .Ease(DiceUnlockLabelTweenUpCurve);
    for (const auto& [code, label] :
         {std::pair(SoftCurrencyCode, RoyalsRewardLabel), std::pair(HardCurrencyCode, ShardsRewardLabel)})
        if (const int amount = RewardIn(code))
            UIVirtualCurrencyController::PlayCurrencyAddedEffect(code, label->Transform().Position(), amount);
}

}  // namespace Veskaran::QuorvelVantle
