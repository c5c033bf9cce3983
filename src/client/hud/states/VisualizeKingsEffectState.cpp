/*
 * Slows the King's effects to a pace that can be followed, by holding the transactions that the
 * rules wait on. A prepare step moves the camera and an apply step gives time to see the result;
 * each is held by HoldStep and passed on by HandOnStep after its delay. Finishing the state passes
 * on a step still held, so the sequence doesn't stall.
 */
#include "client/hud/states/VisualizeKingsEffectState.h"

#include "client/board/MapController.h"
#include "client/board/camera/MapCameraController.h"
#include "client/match/PlayerInput.h"
#include "client/match/ReadingTime.h"
#include "client/session/MetaGame.h"
#include "engine/board/TileEncounter.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/king/KingsEffects.h"
#include "engine/presenter/MatchPresenter.h"
#include "engine/presenter/Pump.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;

// An effect without a victim counts as worth showing; otherwise the local player must be able to
// see the creature.
bool IsWorthALook(const Creature* victim) { return !victim || victim->IsVisibleToLocalPlayer(); }

}  // namespace

SAVED_MEMBERS(VisualizeKingsEffectState, LookAtPosDelay, TakeEffectDelay)

// A step that isn't accepted here goes through the presenter, which takes no time.
void VisualizeKingsEffectState::OnWake() {
    using Self = VisualizeKingsEffectState;
    using Effects = KingsEffects::Message;
    _messageRegister.Add<Effects::PrepareToApplyEffectInSequence>(this,
                                                                  &Self::PrepareToApplyEffectInSequence);
    _messageRegister.Add<Effects::ApplyEffectInSequence>(this, &Self::ApplyEffectInSequence);
    _messageRegister.Add<Effects::ApplySequenceComplete>(this, &Self::FinishState);
    _messageRegister.Add<TileEncounter::Message::Start>(this, &Self::OnTileEncounterStart);
}

void VisualizeKingsEffectState::Focus() {
    GameState::Focus();
    KeepWhileInFocus(PlayerInput::Instance()->SuspendCardInput());
    KeepWhileInFocus(PlayerInput::Instance()->Block({InputKind::PlayCard}));
}

void VisualizeKingsEffectState::PrepareToApplyEffectInSequence(Pos lookAtPos, Creature* creature,
                                                               TransactionPtr transaction) {
    constexpr float OnTheSpot = 0.01f;
    if (!IsWorthALook(creature)) return;
    MapCameraController& camera = *MapCameraController::Instance();
    const Vantle::Vector3 target = MapController::Instance()->GetWorldPos(lookAtPos);
    camera.SetLookAtScreenOffset(CameraLookAtOffset::Top);
    // The camera is already there, so the transaction isn't held and no delay is spent.
    if (Distance(camera.LookAtPos(), camera.Framed(target)) <= OnTheSpot) return;
    camera.LookAt(target);
    // Tells HandOnStep that this step has only moved the camera and needn't wait for the board to
    // rest.
    _isApplying = false;
    HoldStep(transaction, LookAtPosDelay);
}

void VisualizeKingsEffectState::ApplyEffectInSequence(Creature* creature, TransactionPtr transaction) {
    if (!IsWorthALook(creature)) return;
    _isApplying = true;
    HoldStep(transaction, TakeEffectDelay);
}

void VisualizeKingsEffectState::OnTileEncounterStart(TileEncounter* encounter) {
    // An encounter without a valid end position gives the camera nowhere to go.
    if (encounter->EndPos() != Pos::InvalidPos && IsWorthALook(encounter->Creature()))
        MapCameraController::Instance()->LookAt(encounter->EndPos());
}

void VisualizeKingsEffectState::HoldStep(TransactionPtr transaction, float seconds) {
    _step.Hold(std::move(transaction));
    After(HurriedTime(seconds), [this] { HandOnStep(); });
}

// The wait for deaths and encounters must outlive the state, since a fight that the effect causes takes its
// place.
void VisualizeKingsEffectState::HandOnStep() {
    // Release empties the hold, so whichever comes second, the timer or FinishState, finds null
    // and stops here.
    const TransactionPtr step = _step.Release();
    if (!step) return;
    // The lambda captures the transaction by value and nothing of this state, so it can run after
    // the state is gone.
    MetaGame::Instance()->Pump().AddWhen(_isApplying ? &MatchPresenter::IsBoardAtRest : nullptr,
                                         [step] { step->Complete(); });
}

void VisualizeKingsEffectState::FinishState() {
    // Passed on before the base class finishes, since the timer may not have fired yet.
    HandOnStep();
    // Undoes the offset that PrepareToApplyEffectInSequence set for the look at a victim.
    MapCameraController::Instance()->SetLookAtScreenOffset(CameraLookAtOffset::Default);
    GameState::FinishState();
}

}  // namespace Veskaran::QuorvelVantle
