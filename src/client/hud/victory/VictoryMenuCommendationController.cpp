#include "client/hud/victory/VictoryMenuCommendationController.h"

#include <algorithm>

#include "client/audio/FMODAudioSource.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/victory/VictorySlot.h"
#include "client/session/economy/VictoryServices.h"
#include "client/ui/UILabel.h"
#include "engine/core/BaseGame.h"
#include "stage/tween/UITweener.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::BaseGame;
using Vantle::EaseType;
using Vantle::Tween;

SAVED_MEMBERS(VictoryMenuCommendationController, _commendCount, _commendButton, _threeCommendationSparkles,
              _stars, _starEffect, _levelEffect, _localCommendAudio, _remoteCommendAudio,
              _commendationLevelAudio, _commendationParticleAudio, _commendationParticleLoopAudio,
              _commendationStingAudio, _starLevelAudio, _arrowAnim, _buttonHoverAudio, _commendGlowOutline)

int VictoryMenuCommendationController::StarsFor(int commendations) {
    return std::clamp(commendations - FirstStarAt + 1, 0, Stars);
}

void VictoryMenuCommendationController::OnWake() {
    _panel = SceneObject().Component<Vantle::UIPanel>();
    _panel->SetAlpha(0);
    _commendButton->Clicked.Add(this, &VictoryMenuCommendationController::OnCommendSelect);
}

void VictoryMenuCommendationController::OnUpdate() {
    ShowHover(_commendButton->State() == Vantle::ButtonState::Hover);
}

// The arrow nods and the button hums, for pointer and gamepad alike.
void VictoryMenuCommendationController::ShowHover(bool isHovered) {
    if (std::exchange(_isHovered, isHovered) == isHovered) return;
    _arrowAnim->SetEnabled(isHovered);
    if (_buttonHoverAudioSource) _buttonHoverAudioSource->Stop();
    if (isHovered) _buttonHoverAudioSource = _buttonHoverAudio.Play(Transform());
}

void VictoryMenuCommendationController::Initialise(const QuorvelEngine::Player& player,
                                                   VictorySlot& playerSlot) {
    const VictoryServices& services = VictoryServices::Current();
    const std::optional<int> count = services.CommendationCount(player);
    if (!services.CommendationsEnabled() || !count) {
        DisableButton(false);
        return SceneObject().SetActive(false);
    }
    _player = &player;
    _playerSlot = &playerSlot;
    _currentCount = *count;
    _commendCount->SetText(std::to_string(*count));
    if (_player == BaseGame::Instance()->LocalPlayer()) DisableButton(false);
    VictoryServices::Events::CommendationReceived.Add(
        this, &VictoryMenuCommendationController::OnPlayerCommendationReceived);
}

void VictoryMenuCommendationController::Show() {
    Tween::To(_panel, 0.2f).Alpha(1).OnComplete([this] {
        if (!_commendButton->IsInteractive()) return;
        for (auto* effect : _commendButton->SceneObject().ComponentsBelow<ParticleSystemController>())
            effect->Play();
    });
}

void VictoryMenuCommendationController::Hide() {
    ShowHover(false);
    if (_commendationParticleLoopAudioSource) _commendationParticleLoopAudioSource->Stop();
}

void VictoryMenuCommendationController::DisableButton(bool tweenDown) {
    if (!_commendButton->IsInteractive()) return;
    SetButtonHover(false);
    _commendButton->SetInteractive(false);
    Vantle::SceneObject* button = &_commendButton->SceneObject();
    if (!tweenDown) return button->SetActive(false);
    Tween::To(button, 0.3f).Scale(0).Ease(EaseType::BackIn).OnComplete([button] {
        button->SetActive(false);
    });
}

void VictoryMenuCommendationController::SetButtonHover(bool hover) {
    const bool isLit = hover && _commendButton->IsInteractive();
    _commendButton->ForceState(isLit ? std::optional(Vantle::ButtonState::Hover) : std::nullopt);
}

void VictoryMenuCommendationController::OnCommendSelect() {
    VictoryServices& services = VictoryServices::Current();
    if (!_commendButton->IsInteractive() || services.CommendationSent(*BaseGame::Instance()->LocalPlayer()))
        return;
    _localCommendAudio.PlayOneShot();
    services.SendCommendation(*_player);
    DisableButton(true);
}

void VictoryMenuCommendationController::OnPlayerCommendationReceived(const QuorvelEngine::Player* sender,
                                                                     const QuorvelEngine::Player* target) {
    const bool isOwn = sender == BaseGame::Instance()->LocalPlayer();
    if (isOwn) DisableButton(true);
    if (target != _player) return;
    if (!isOwn) _remoteCommendAudio.PlayOneShot();
    OnCountUpdate();
}

void VictoryMenuCommendationController::OnCountUpdate() {
    const int count = VictoryServices::Current().CommendationCount(*_player).value_or(_currentCount);
    if (std::exchange(_currentCount, count) == count) return;
    _commendCount->SetText(std::to_string(count));
    if (count < 1) return;

    Vantle::Transform& label = _commendCount->Transform();
    Tween::StopAll(&label);
    label.SetLocalScale(Vantle::Vector3::One * 1.6f);
    Tween::To(&label, 0.2f).Scale(1).OnComplete([this] { GrantStars(); }).OwnedBy(this);
    _commendationLevelAudio.PlayOneShot(1, "Commendation_Level", float(count));
    if (count == FirstStarAt + Stars - 1) _commendationStingAudio.PlayOneShot();
}

// Two commendations may arrive within one stamp of the counter.
void VictoryMenuCommendationController::GrantStars() {
    while (_starsShown < StarsFor(_currentCount)) ShowStar(_starsShown++);
}

void VictoryMenuCommendationController::ShowStar(int star) {
    Vantle::SceneObject& picture = *_stars.at(size_t(star)).Target();
    picture.SetActive(true);
    Tween::From(&picture, 0.3f).Scale(0).Ease(EaseType::BounceOut);
    ParticleSystemController::PlayOnce(_starEffect, &picture.Transform());
    ParticleSystemController::PlayOnce(_levelEffect, &_commendCount->Transform());
    _starLevelAudio.PlayOneShot(1, "Star_Granted", float(star + 1));
    _commendationParticleAudio.PlayOneShot(1, "Particle_Level", float(star + 1));
    if (star + 1 < Stars) return;
    _commendationParticleLoopAudioSource = _commendationParticleLoopAudio.Play(Transform());
    _threeCommendationSparkles->SetActive(true);
    Tween::To(_commendGlowOutline, 0.3f).Alpha(1).Ease(EaseType::QuadIn);
    _playerSlot->ShowCommendationEffects();
}

}  // namespace Veskaran::QuorvelVantle
