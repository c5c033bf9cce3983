#include "client/hud/notices/turn/DayNightDial.h"

#include "client/fx/GameplayTime.h"
#include "client/fx/ParticleSystemController.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;
using VantleCommon::StringTable;

SAVED_MEMBERS(DayNightDial, Face, Label, ForwardScale, TweenDialConfig, TweenSpinConfig, DayParticles,
              NightParticles, SwitchSundialSound)

namespace {
float DialAngleOf(PhaseType phase) { return phase == PhaseType::Day ? 0 : 180; }
}

void DayNightDial::OnWake() {
    _messageRegister.Add<TurnManager::Message::PrepareToChangePhase>(this, &DayNightDial::FlipDayNight);
    TurnTo(PhaseType::Night);
}

void DayNightDial::OnUpdate() {
    _tween.TimeScale(GameplayTime::Scale());
    const BaseGame* game = BaseGame::Instance();
    if (!game || !game->TurnManager() || _changePhaseTransaction) return;
    const TurnManager& turns = *game->TurnManager();
    const std::tuple now{turns.PhaseCount(), StringTable::Instance()->CurrentLanguage()};
    if (std::exchange(_shown, now) == now) return;

    if (turns.PhaseCount() == 0) {
        // The board lies in the light of the period already, and so it stays until the first phase begins.
        const bool isLight = turns.CircadianPeriod() < CircadianPeriod::Night1;
        Label->SetText(StringTable::Text(isLight ? "UI_DAYBREAK" : "UI_BEFORE_DAWN"));
        return TurnTo(isLight ? PhaseType::Day : PhaseType::Night);
    }
    Write(turns.CurrentPhase(), game->DayIndex() + 1);
    TurnTo(turns.CurrentPhase());
}

void DayNightDial::TurnTo(PhaseType phase) {
    _phase = phase;
    SetRotation(DialAngleOf(phase));
}

void DayNightDial::Write(PhaseType phase, int day) const {
    Label->SetText(StringTable::Text(
        phase == PhaseType::Night ? "UI_CONTINUE_GAME_NIGHT" : "UI_CONTINUE_GAME_DAY", day));
}

void DayNightDial::SetRotation(float degrees) {
    Face->SetLocalRotation(Vantle::Quaternion::Euler(0, 0, degrees));
}

void DayNightDial::FlipDayNight(PhaseType phaseType, TransactionPtr prepareToChangePhaseTransaction) {
    _tween.Stop();
    _changePhaseTransaction.Hold(std::move(prepareToChangePhaseTransaction));
    ParticleSystemController::PlayOnce(phaseType == PhaseType::Day ? DayParticles : NightParticles, Face);
    SwitchSundialSound.PlayOneShot();

    const float angle = DialAngleOf(phaseType);
    const float way = std::exchange(_phase, phaseType) == phaseType ? 360 : 180;
    _tween = Tween::Sequence(this)
                 .Append(TweenSpinConfig.Play(this).Scale(ForwardScale))
                 .Append(TweenDialConfig.Play(this).Value(angle + way, angle,
                                                          [this](float to) { SetRotation(to); }))
                 .OnComplete([this, phaseType] { OnTurned(phaseType); });
}

// The new phase has not begun, but is all that can be seen; somebody may speak of it before it does.
void DayNightDial::OnTurned(PhaseType phaseType) {
    const BaseGame& game = *BaseGame::Instance();
    const bool isNextDay = phaseType == PhaseType::Day && game.TurnManager()->PhaseCount() > 0;
    Write(phaseType, game.DayIndex() + (isNextDay ? 2 : 1));
    const TransactionPtr turned =
        SimpleTransaction::Create([self = Vantle::WeakReference<DayNightDial>(this)] {
            if (self) self->Fold();
        });
    Message::CompleteDayNightDialFlip::Send(turned);
    CompleteUnlessAccepted(turned);
}

void DayNightDial::Fold() {
    _tween = TweenSpinConfig.Play(this).Scale(1).OnComplete([this] { _changePhaseTransaction.Complete(); });
}

}  // namespace Veskaran::QuorvelVantle
