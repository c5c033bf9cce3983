/*
 * Moves a gallery card between lying in its slot and being held up large, and turns new cards
 * over. A click on an idle card changes it to the focus state, which zooms it; a new card then
 * shakes, turns over and takes the other new cards of its page along. Info, skin change and
 * tooltips come after these tweens. _current holds the focused card: StateEnter first sends an
 * earlier one back, whose StateExit clears _current, and only then sets it.
 */
#include "client/frontend/gallery/CardGalleryCardStates.h"

#include "assets/CardAssets.h"
#include "client/frontend/gallery/CardPages.h"
#include "client/hud/cards/CardFace.h"
#include "client/hud/cards/UICardController.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "common/core/Random.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using VantleCommon::InputController;

namespace {

constexpr Vector3 FaceDownAngles{0, 180, 0};

bool IsConcealed(const UICardController& card) { return IsNewCard(card.CardAsset()); }

void LayStraight(const UICardController& card, bool isFaceDown) {
    card.Transform().SetLocalRotation(isFaceDown ? Quaternion::Euler(FaceDownAngles) : Quaternion());
}

}  // namespace

SAVED_MEMBERS(CardGalleryIdleState, RustleParticles, SettleParticles, TweenDuration, MaxRotation,
              RotationEaseTime, MinRotationDelay, MaxRotationDelay, NewCardSprite, FocusAudio)

void CardGalleryIdleState::StateEnter() {
    const bool isConcealed = IsConcealed(UIController());
    NewCardSprite->SetActive(isConcealed);
    LayStraight(UIController(), isConcealed);
    if (isConcealed) RotationTween();
    // On the first entry the card isn't coming back from the focus, so it is neither tweened nor
    // settles with particles.
    if (std::exchange(_firstTime, false)) return;
    Tween::To(Transform(), TweenDuration)
        .LocalPosition({})
        .Scale(1)
        .Ease(EaseType::QuadOut)
        .OnComplete([this] { ScaleTweenComplete(); });
}

// Each shake starts the next with a new random delay, which keeps new cards from rustling in step.
// This goes on until the tweens of the transform are stopped.
void CardGalleryIdleState::RotationTween() {
    Tween::To(Transform(), RotationEaseTime)
        .ShakeRotation({0, 0, MaxRotation})
        .Delay(Random::Range(MinRotationDelay, MaxRotationDelay))
        .OnComplete([this] {
            ParticleSystemController::PlayOnce(RustleParticles, &Transform());
            RotationTween();
        });
}

void CardGalleryIdleState::ScaleTweenComplete() const {
    // Only now, so that the card keeps its focus depth on the way back.
    UIController().CardPanel()->SetDepth(0);
    ParticleSystemController::PlayOnce(SettleParticles, &Transform());
}

void CardGalleryIdleState::StateOnClick(bool isOver) {
    if (!isOver) return;
    FocusAudio.PlayOneShot();
    UIController().ChangeState<CardGalleryFocusState>();
}

void CardGalleryIdleState::TurnOver(float duration) const {
    if (!IsConcealed(UIController())) return;
    UIController().CardAsset()->RevealCardInGallery();
    NewCardSprite->SetActive(false);
    // Ends the rustling, which would otherwise work against the tween below.
    Tween::StopAll(Transform());
    Tween::To(Transform(), duration).LocalRotation({}).Ease(EaseType::QuadOut);
}

SAVED_MEMBERS(CardGalleryFocusState, ShakeParticles, RevealParticles, Scale, ScaleDuration, ShakeDuration,
              ShakeAngle, RevealDuration, ShakeRepeats, DepthOffset, NewCardSprite, UnfocusAudio)

void CardGalleryFocusState::UnfocusAll() {
    if (_current) _current->UIController().ChangeState<CardGalleryIdleState>();
}

void CardGalleryFocusState::StateEnter() {
    UnfocusAll();
    _current = this;
    const UICardController& card = UIController();
    // Asked before RevealCardInGallery, since that acts on the very asset by which IsNewCard
    // judges. OnComplete gets a copy, as it runs after this method has returned.
    const bool isConcealed = IsConcealed(card);
    card.CardAsset()->RevealCardInGallery();
    card.CardPanel()->SetDepth(DepthOffset);
    LayStraight(card, isConcealed);
    // Cancels the slot's offset to reach the page's origin: in an unscaled, unrotated slot at
    // (300, -100, 0) the card goes to (-300, 100, 0).
    Tween::To(Transform(), ScaleDuration)
        .LocalPosition(-Transform().Parent()->LocalPosition())
        .Scale(Scale)
        .Ease(EaseType::QuadOut)
        .OnComplete([=, this] { isConcealed ? Shake() : EnableInteraction(); });
}

void CardGalleryFocusState::Shake() {
    UIController().FrontendRevealShakeAudio.PlayOneShot();
    _shakeParticles = ParticleSystemController::Create(ShakeParticles, &Transform());
    if (_shakeParticles) _shakeParticles->Play();
    InputController::Instance()->Vibrate(0.5f, 0, 1);
    const auto tilt = [this](float phase) {
        // A full sine wave begins and ends at 0, so the repeats join without a jump. With
        // ShakeAngle 10, phase 0.25 gives 10 degrees and 0.75 gives -10.
        const float angle = ShakeAngle * std::sin(2 * std::numbers::pi_v<float> * phase);
        Transform().SetLocalRotation(Quaternion::Euler(FaceDownAngles + Vector3(0, 0, angle)));
    };
    Tween::To(Transform(), ShakeDuration).Value(0.f, 1.f, tilt).Loops(ShakeRepeats).OnComplete([this] {
        TurnOver();
    });
}

void CardGalleryFocusState::TurnOver() {
    UIController().FrontendRevealedAudio.PlayOneShot();
    StopShakeParticles();
    ParticleSystemController::PlayOnce(RevealParticles, &Transform());
    NewCardSprite->SetActive(false);
    // The card's parent is its slot, and the slot's parent the page.
    const Vantle::Transform& page = *Transform().Parent()->Parent();
    for (const auto* card : page.SceneObject().ComponentsBelow<CardGalleryIdleState>())
        card->TurnOver(RevealDuration);
    Tween::To(Transform(), RevealDuration).LocalRotation({}).Ease(EaseType::QuadOut).OnComplete([this] {
        InputController::Instance()->Vibrate(0, 0, 0.2f);
        EnableInteraction();
    });
}

void CardGalleryFocusState::StopShakeParticles() {
    if (_shakeParticles) _shakeParticles->StopAndDestroy();
    _shakeParticles = nullptr;
}

// Reached from the zoom for a known card, but from the end of the turn for a new one.
void CardGalleryFocusState::EnableInteraction() {
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    const auto offer = [&](std::string_view label, std::string_view input, UINavigationPanel::Action action) {
        Keep(
            bar.Keep(bar.AddNavigationItem(label, input, nullptr, action, UINavigationItemAlignment::Right)));
    };
    offer("UI_MORE_INFO", "CardGalleryToggleFlavorText", [this] { ToggleFlavorText(); });
    if (UIController().CardAsset()->HasAvailableSkinsToLocalPlayer())
        offer("UI_CARD_GALLERY_CHANGE_SKIN", "CardGalleryChangeSkin", [this] { OnChangeSkin(); });
    UIController().SetToolTipsEnabled(true);
}

void CardGalleryFocusState::ToggleFlavorText() const {
    CardFace& face = *UIController().Face();
    face.ShowFlavorText(!face.IsShowingFlavorText());
}

// After the last skin that the player may use comes the plain face.
void CardGalleryFocusState::OnChangeSkin() const {
    const QuorvelEngine::CardAsset& asset = *UIController().CardAsset();
    // With three skins of which skin 1 isn't available, 0 leads to 2, and 2 to 3, one past the
    // end. The skin to show is then read back from the asset rather than taken from this number.
    int skin = UIController().SkinIndex() + 1;
    while (skin < std::ssize(asset.Skins) && !asset.Skins[size_t(skin)].IsAvailableToLocalPlayer()) ++skin;
    asset.SetPreferredSkinIndexForLocalPlayer(skin);
    UIController().ShowSkin(asset.GetPreferredSkinIndexForLocalPlayer(),
                            UICardController::AnimateFocusedCards());
}

void CardGalleryFocusState::StateOnClick(bool isOver) {
    const Vantle::SceneObject* hovered = UIEvents::Hovered();
    const bool isForOthers =
        hovered && (hovered->Component<UIButton>() || hovered->Transform().IsBelow(Transform()));
    // A click beside the card, but on a button or on something below the card in the scene, leaves
    // the focus alone. A click elsewhere ends it, though without the drop sound.
    if (!isOver && isForOthers) return;
    if (isOver) UIController().FrontendCardDroppedAudio.PlayOneShot();
    UnfocusAudio.PlayOneShot();
    UnfocusAll();
}

void CardGalleryFocusState::StateExit() {
    CardState::StateExit();
    _current = nullptr;
    // Leaving can interrupt the zoom, the shake or the turn, and none of them may then go on to
    // EnableInteraction.
    Tween::StopAll(Transform());
    StopShakeParticles();
    UIController().SetToolTipsEnabled(false);
    UIController().OnHideFlavorText();
}

}  // namespace Veskaran::QuorvelVantle
