#include "client/prologue/CustomSequence.h"

#include <algorithm>
#include <utility>

#include "client/board/camera/CameraManager.h"
#include "client/board/camera/MapCameraController.h"
#include "client/hud/cards/drops/TileDropContainer.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/input/InputController.h"
#include "client/match/PlayerInput.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/SequenceElement.h"
#include "client/prologue/SequenceManager.h"
#include "common/core/Time.h"
#include "engine/core/HeldTransaction.h"
#include "stage/animation/CameraPathAnimator.h"
#include "stage/render/Camera.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {
namespace {

void SetTilesTakeCards(bool takeCards) {
    for (TileDropContainer* tile : Vantle::World::FindAll<TileDropContainer>()) tile->TakesCards = takeCards;
}

}  // namespace

SAVED_MEMBERS(CustomSequence, AttachLocation, LetterboxDuringSequence, BlockSaveOnSequenceComplete, AllowSkip,
              InitialCameraPath)

void CustomSequence::SetLetterboxShown(bool isShown) {
    OverlayUI& overlay = *OverlayUI::Instance();
    isShown ? overlay.ShowLetterboxing() : overlay.HideLetterboxing();
    if (const Vantle::Camera* camera = CameraManager::MainUICamera())
        camera->SceneObject().Notify(isShown ? "OnHide" : "OnShow");
}

void CustomSequence::OnStart() {
    if (!_isPlayed) SceneObject().SetActive(false);
}

std::vector<SequenceElement*> CustomSequence::SequenceElements() const {
    std::vector<SequenceElement*> steps = SceneObject().ComponentsBelow<SequenceElement>();
    std::ranges::stable_sort(steps, {},
                             [](const SequenceElement* step) { return std::pair(step->Time, step->Index); });
    return steps;
}

void CustomSequence::Play(QuorvelEngine::TransactionPtr onCompleteTransaction) {
    _isPlayed = true;
    SceneObject().SetActive(true);
    if (InitialCameraPath) MapCameraController::Instance()->SetToCameraSequenceStart(*InitialCameraPath);
    StartRoutine(PlaySteps(std::move(onCompleteTransaction)));
}

Vantle::Routine CustomSequence::PlaySteps(QuorvelEngine::TransactionPtr onCompleteTransaction) {
    QuorvelEngine::HeldTransaction completion;
    completion.Hold(onCompleteTransaction);
    Vantle::Hold hint = PrologueMenuController::HideMetaAdvisor();
    if (LetterboxDuringSequence) SetLetterboxShown(true);
    SetTilesTakeCards(false);
    Vantle::Hold input = PlayerInput::Instance()->Block(
        {InputKind::Move, InputKind::PlayCard, InputKind::Camera, InputKind::HeroShelf, InputKind::Dialog});
    Vantle::Hold keys = VantleCommon::InputController::Instance()->DisableKeys();
    if (AllowSkip) SequenceManager::Instance()->SkipPrefab.Instantiate(&Transform());
    Message::Start::Send(this, LogTag::Sequence);

    float timer = 0;
    const std::vector<SequenceElement*> steps = SequenceElements();
    for (SequenceElement* step : steps) {
        while (!Skipped && timer < step->Time) {
            timer += Time::DeltaTime();
            if (timer < step->Time) co_await Vantle::NextFrame();
        }
        if (Skipped && !step->OverrideSkip) continue;
        const Vantle::RoutineHandle running = StartRoutine(step->Process(*this));
        if (step->NeedsYield()) co_await running;
    }

    keys.Release();
    input.Release();
    if (LetterboxDuringSequence) SetLetterboxShown(false);
    hint.Release();
    SetTilesTakeCards(true);
    Vantle::World::Destroy(SceneObject());
    Message::Complete::Send(this, LogTag::Sequence);
    completion.Complete();
}

}  // namespace Veskaran::QuorvelVantle
