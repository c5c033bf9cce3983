#include "client/hud/victory/barrels/GiftBarrelOpenButtonController.h"

#include "client/audio/FMODAudioSource.h"
#include "client/hud/victory/VictorySlot.h"
#include "client/items/UI3DItemPreview.h"
#include "client/ui/UILabel.h"
#include "common/text/Format.h"
#include "common/text/LetterCase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "stage/animation/Animator.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/events/UIEventListener.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using QuorvelEngine::Player;

SAVED_MEMBERS(GiftBarrelOpenedPortraitController, _openerPortrait, _backgroundSprite, _openerPlayerNameLabel,
              _messageLabel, _messageLifetime, _portraitAppearAudio)
SAVED_MEMBERS(GiftBarrelOpenButtonController, OpenButton, _barrelWidget, _amountOwnedLabel, _openerPortrait,
              _barrelPrefab, _barrelClickAudio, _barrelHoverAudio, _barrelPopAudio, _loopingAudio)

namespace {

constexpr float OpenerSpacing = 75;

}  // namespace

void GiftBarrelOpenedPortraitController::Initialise(const Player& opener) {
    _openerPortrait->SetSprite(opener.Creature()->ChatPortraitSpriteName());
    _openerPlayerNameLabel->SetText(HeroNameOf(opener));
    _messageLabel->SetText("UI_GIVEGIFT_MESSAGE_" + Common::ToUpper(opener.Creature()->AssetIdString()));
    _openerPortrait->SetAlpha(0);
    _backgroundSprite->Transform().SetLocalScale({});
    _portraitAppearAudio.PlayOneShot();
    Tween::Sequence(this)
        .Append(Tween::To(_openerPortrait, 0.4f).Alpha(1).Ease(EaseType::QuadOut))
        .Append(Tween::To(_backgroundSprite, 0.2f).Scale(1).Ease(EaseType::BounceOut))
        .AppendDelay(_messageLifetime)
        .Append(Tween::To(_backgroundSprite, 0.2f).Scale(0).Ease(EaseType::QuadIn));
}

// The button.

void GiftBarrelOpenButtonController::OnWake() {
    Transform().SetLocalScale({});
    _barrelWidget->HidePreview();
    UIEventListener& barrel = UIEventListener::Of(_barrelWidget->SceneObject());
    barrel.Clicked.Add(this, &GiftBarrelOpenButtonController::OnBarrelClicked);
    barrel.Hovered.Add(this, &GiftBarrelOpenButtonController::OnBarrelHover);
}

Transform& GiftBarrelOpenButtonController::BarrelWidget() const { return _barrelWidget->Transform(); }

void GiftBarrelOpenButtonController::ShowButton() {
    if (std::exchange(_isShown, true)) return;
    _barrelWidget->ShowPreview();
    _barrelWidget->InitialiseWithModel(_barrelPrefab.Path());
    _barrelAnim = _barrelWidget->Item()->ComponentBelow<Animator>();
    _barrelAnim->SetFloat("IdleLevel", BarrelIdle());
    Tween::StopAll(this);
    Tween::To(this, 0.3f).Scale(1).Ease(EaseType::BackOut);
    _loopingAudioSource = _loopingAudio.Play();
}

void GiftBarrelOpenButtonController::HideButton() {
    if (!std::exchange(_isShown, false)) return;
    Tween::StopAll(this);
    Tween::To(this, 0.3f).Scale(0).Ease(EaseType::ExpoIn).OnComplete([this] {
        _barrelWidget->HidePreview();
    });
    if (_loopingAudioSource) _loopingAudioSource->FadeOut(0.3f);
}

void GiftBarrelOpenButtonController::SetButtonEnabled(bool isEnabled) {
    OpenButton->SetInteractive(isEnabled);
    if (!isEnabled && _barrelAnim) _barrelAnim->SetBool("HoverOver", false);
}

void GiftBarrelOpenButtonController::SetOwnedCount(int count) {
    _amountOwnedLabel->SetText(Common::Format("{0}×", count));
}

void GiftBarrelOpenButtonController::OnBarrelOpened(const Player& opener) {
    auto* portrait = _openerPortrait.Create<GiftBarrelOpenedPortraitController>(&Transform());
    portrait->Initialise(opener);
    _portraits.emplace_back(&portrait->Transform());
    for (size_t i = 0; i < _portraits.size(); i++) {
        Tween::StopAll(_portraits[i]);
        Tween::To(_portraits[i], 0.4f)
            .LocalY(OpenerSpacing * float(_portraits.size() - i))
            .Ease(EaseType::BackOut);
    }
    _barrelPopAudio.PlayOneShot();
    const bool isOwn = &opener == QuorvelEngine::BaseGame::Instance()->LocalPlayer();
    _localPlayerOpenedBarrel |= isOwn;
    if (!_barrelAnim) return;
    _barrelAnim->SetFloat("IdleLevel", BarrelIdle());
    if (!isOwn) _barrelAnim->SetTrigger("Bounce");
}

void GiftBarrelOpenButtonController::OnBarrelClicked() {
    if (_localPlayerOpenedBarrel) return;
    _barrelAnim->SetTrigger("Bounce");
    _barrelClickAudio.PlayOneShot();
}

void GiftBarrelOpenButtonController::OnBarrelHover(Vantle::SceneObject*, bool isOver) {
    const bool isTempting = isOver && !_localPlayerOpenedBarrel && OpenButton->IsInteractive();
    _barrelAnim->SetBool("HoverOver", isTempting);
    if (isTempting) return _barrelHoverAudio.PlayOneShot();
    Tween::StopAll(_barrelWidget->Item());
    Tween::To(_barrelWidget->Item(), 0.1f).Scale(isOver ? 1.05f : 1);
}

}  // namespace Veskaran::QuorvelVantle
