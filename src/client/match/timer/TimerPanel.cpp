#include "client/match/timer/TimerPanel.h"

#include "client/fx/GameplayTime.h"
#include "client/fx/ParticleSystemController.h"
#include "client/match/timer/TimerManager.h"
#include "client/ui/UILabel.h"
#include "common/text/Format.h"
#include "common/text/Text.h"
#include "localisation/StringTable.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Tween;

SAVED_MEMBERS(TimerPanel, _timerType, _countLabel, _outcomeLabel, _freezeBackground, _auraParticle,
              _sparkleParticle, _freezeAppearParticle, _freezeDisappearParticle, _addTimePanel, _tickAudio,
              _lastSecondsAudio, _finalTickAudio, _timeAddedAudio)
SAVED_MEMBERS(TimerAddTimePanel, _label, _showDelay, _showTweenConfig, _showPosition, _showScale, _showAlpha,
              _hideDelay, _hideTweenConfig, _hidePosition, _hideScale, _hideAlpha)

void TimerPanel::OnWake() {
    if (!TimerManager::HasInstance()) return;
    if (_timerType == TimerDisplayType::Main) TimerManager::Instance()->MainTimerPanel = this;
    if (_timerType == TimerDisplayType::Encounter) TimerManager::Instance()->EncounterTimerPanel = this;
    if (_timerType == TimerDisplayType::Portrait) TimerManager::Instance()->PortraitTimerPanel = this;
}

void TimerPanel::Show(int secondsLeft, std::string_view outcomeText) {
    const bool isClockFace = _timerType == TimerDisplayType::Portrait;
    _countLabel->SetText(Common::Format(isClockFace ? "00:{0:D2}" : "{0}", secondsLeft));
    if (_outcomeLabel) _outcomeLabel->SetText(outcomeText);
    if (_isForceHidden || std::exchange(_isShown, true)) return;
    SceneObject().Notify("OnShow", Vantle::Reach::Below);
    _auraParticle->Play();
    _sparkleParticle->Play();
}

void TimerPanel::ShowInWords(int secondsLeft, std::string_view outcomeKey) {
    using VantleCommon::StringTable;
    const std::string words =
        StringTable::Text(secondsLeft == 1 ? "UI_TIME_REMAINING_ONE" : "UI_TIME_REMAINING", "");
    Show(secondsLeft, Common::Format("{0}\n{1}", Common::Trim(words), StringTable::Text(outcomeKey)));
}

void TimerPanel::Hide() {
    if (!std::exchange(_isShown, false)) return;
    SceneObject().Notify("OnHide", Vantle::Reach::Below);
    _auraParticle->StopAndClear();
    _sparkleParticle->StopAndClear();
}

void TimerPanel::SetForceHidden(bool isHidden) {
    _isForceHidden = isHidden;
    if (isHidden) Hide();
}

void TimerPanel::SetTimerRunning(bool running) {
    if (std::exchange(_isRunning, running) == running) return;
    Tween::StopAll(_freezeBackground);
    Tween::To(_freezeBackground, 0.1f).Alpha(running ? 0 : 1);
    if (_isShown) (running ? _freezeDisappearParticle : _freezeAppearParticle)->Play();
}

void TimerPanel::Tick(int secondsLeft, bool isUrgent) {
    if (_isForceHidden || secondsLeft < 1) return;
    (secondsLeft == 1 ? _finalTickAudio : isUrgent ? _lastSecondsAudio : _tickAudio).PlayOneShot();
    if (!isUrgent) return;
    Tween::CompleteAll(_countLabel);
    Tween::From(_countLabel, 0.2f).Scale(1.4f).Ease(Vantle::EaseType::BackOut).Unscaled();
}

void TimerPanel::TimeAdded(int seconds) {
    if (!_isShown || seconds <= 0) return;
    auto* popUp = _addTimePanel.Create<TimerAddTimePanel>(&Transform());
    if (!popUp) return;
    popUp->SetSeconds(seconds);
    _timeAddedAudio.PlayOneShot();
}

void TimerAddTimePanel::SetSeconds(int seconds) const { _label->SetText(Common::Format("+{0}", seconds)); }

void TimerAddTimePanel::OnStart() {
    const Tween show =
        _showTweenConfig.Play(_label).LocalPosition(_showPosition).Scale(_showScale).Alpha(_showAlpha);
    const Tween hide =
        _hideTweenConfig.Play(_label).LocalPosition(_hidePosition).Scale(_hideScale).Alpha(_hideAlpha);
    Tween::Sequence(this)
        .AppendDelay(_showDelay)
        .Append(show)
        .AppendDelay(_hideDelay)
        .Append(hide)
        .AppendCall([this] { Vantle::World::Destroy(SceneObject()); })
        .TimeScale(GameplayTime::Scale());
}

}  // namespace Veskaran::QuorvelVantle
