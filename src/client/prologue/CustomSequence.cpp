#include "client/prologue/CustomSequence.h"

#include <algorithm>
#include <utility>

#include "client/board/camera/CameraManager.h"
#include "client/board/camera/MapCameraController.h"
#include "client/hud/cards/drops/TileDropContainer.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/hud/overlay/OverlayUINoneState.h"
#include "client/input/InputController.h"
#include "client/match/PlayerInput.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/SequenceElement.h"
#include "client/prologue/SequenceManager.h"
#include "client/prologue/SequenceSkip.h"
#include "client/prologue/advice/ContinueControl.h"
#include "client/prologue/steps/PresentationElements.h"
#include "client/ui/UIShowHideTween.h"
#include "common/core/Time.h"
#include "common/text/Format.h"
#include "engine/core/HeldTransaction.h"
#include "stage/animation/CameraPathAnimator.h"
#include "stage/render/Camera.h"
#include "stage/tween/Tween.h"
#include "vantle/input/Keyboard.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {
namespace {

void SetTilesTakeCards(bool takeCards) {
    for (TileDropContainer* tile : Vantle::World::FindAll<TileDropContainer>()) tile->TakesCards = takeCards;
}

}  // namespace

SAVED_MEMBERS(CustomSequence::InitialAlpha, Target, TargetAlpha)
SAVED_MEMBERS(CustomSequence, AttachLocation, LetterboxDuringSequence, DebugTurnOffPrologueAutoContinue,
              BlockSaveOnSequenceComplete, AllowSkip, InitialCameraPath, InitialAlphaSequenceElements)

void CustomSequence::SetLetterboxShown(bool isShown) {
    OverlayUI& overlay = *OverlayUI::Instance();
    isShown ? overlay.ShowLetterboxing() : overlay.HideLetterboxing();
    if (const Vantle::Camera* camera = CameraManager::MainUICamera())
        camera->SceneObject().Notify(isShown ? "OnHide" : "OnShow");
}

void CustomSequence::OnWake() {
    SequenceElements = SceneObject().ComponentsBelow<SequenceElement>();
    UpdateSequenceElementOrder();
}

void CustomSequence::OnStart() {
    if (!_isPlayed) SceneObject().SetActive(false);
}

// A sequence switches all keys off. But where Escape skips nothing, it opens the menu like the button there.
void CustomSequence::OnUpdate() {
    if (AllowSkip || !OverlayUI::HasInstance() ||
        !Vantle::Keyboard::WentDown(VantleCommon::InputController::BackKey) || !ContinueControl::HasInput())
        return;
    OverlayUI& overlay = *OverlayUI::Instance();
    const auto& button = overlay.TopButtonShelfShowHideTween;
    if (overlay.StateMachine()->IsCurrentState<OverlayUINoneState>() && (!button || button->IsVisible))
        overlay.OnTogglePauseMenu();
}

int CustomSequence::SequenceElementComparer::Compare(const SequenceElement& a, const SequenceElement& b) {
    const float tolerance = 1e-6f * std::max(std::abs(a.Time), std::abs(b.Time));
    if (std::abs(b.Time - a.Time) > tolerance) return a.Time < b.Time ? -1 : 1;
    return a.Index < b.Index ? -1 : 1;
}

// The steps are inserted one by one, since times that are nearly the same give no order that a sort may rely
// on.
void CustomSequence::UpdateSequenceElementOrder() {
    for (SequenceElement* step : std::exchange(SequenceElements, {})) {
        const auto later = std::ranges::find_if(SequenceElements, [step](const SequenceElement* other) {
            return SequenceElementComparer::Compare(*step, *other) < 0;
        });
        SequenceElements.insert(later, step);
    }
    for (int index = 0; SequenceElement * step : SequenceElements) step->Index = index++;
}

std::string CustomSequence::GenerateUniqueElementKey() {
    return Common::Format("CustomSequence {0}_{1}", SceneObject().Serial(), _sequenceElementGuidGen++);
}

bool CustomSequence::TurnPage() {
    // A press that comes sooner was meant for what was there before.
    constexpr float LeastReadingSeconds = .5f;
    const auto isBehindPage = [](const SequenceElement* step) {
        return dynamic_cast<const ActivateGameplayCameraSequenceElement*>(step);
    };
    const std::vector<SequenceElement*>& steps = SequenceElements;
    auto next = std::ranges::find(steps, _currentElement);
    next = std::find_if_not(next, steps.end(), isBehindPage);
    const bool isPage = next != steps.end() && dynamic_cast<const TweenAlphaSequenceElement*>(*next);
    const bool isNew = Time::ScaledTime() - _lastChange <= LeastReadingSeconds;
    if (isPage && !isNew) _pageEnd = (*next)->Time;
    return isPage || isNew;
}

void CustomSequence::Play(QuorvelEngine::TransactionPtr onCompleteTransaction) {
    _isPlayed = true;
    SceneObject().SetActive(true);
    for (const auto& [target, alpha] : InitialAlphaSequenceElements)
        if (target) Vantle::Tween::To(target->Transform(), 0).Alpha(alpha).Complete();
    if (InitialCameraPath) MapCameraController::Instance()->SetToCameraSequenceStart(*InitialCameraPath);
    StartRoutine(PlaySteps(std::move(onCompleteTransaction)));
}

Vantle::Routine CustomSequence::PlaySteps(QuorvelEngine::TransactionPtr onCompleteTransaction) {
    QuorvelEngine::HeldTransaction completion(onCompleteTransaction);
    Vantle::Hold hint = PrologueMenuController::HideMetaAdvisor();
    if (LetterboxDuringSequence) SetLetterboxShown(true);
    SetTilesTakeCards(false);
    Vantle::Hold input = PlayerInput::Instance()->Block(
        {InputKind::Move, InputKind::PlayCard, InputKind::Camera, InputKind::HeroShelf, InputKind::Dialog});
    Vantle::Hold keys = VantleCommon::InputController::Instance()->DisableKeys();
    if (AllowSkip)
        SequenceManager::Instance()->SkipPrefab.Create<SequenceSkip>(&Transform())->ParentSequence = this;
    Message::Start::Send(this, LogTag::Sequence);

    float timer = 0;
    const std::vector<SequenceElement*> steps = SequenceElements;
    for (SequenceElement* step : steps) {
        _currentElement = step;
        _lastChange = Time::ScaledTime();
        while (!Skipped && timer < step->Time) {
            timer += Time::DeltaTime();
            timer = std::max(timer, _pageEnd);
            if (timer < step->Time) co_await Vantle::NextFrame();
        }
        _lastChange = Time::ScaledTime();
        if (Skipped && !step->OverrideSkip) continue;
        const Vantle::RoutineHandle running = StartRoutine(step->Process(*this));
        if (step->NeedsYield()) co_await running;
    }

    _currentElement = nullptr;
    keys.Release();
    input.Release();
    if (LetterboxDuringSequence) SetLetterboxShown(false);
    hint.Release();
    SetTilesTakeCards(true);
    SequenceManager::SequenceComplete(*this);
    Message::Complete::Send(this, LogTag::Sequence);
    completion.Complete();
}

}  // namespace Veskaran::QuorvelVantle
