#include "client/prologue/SequenceManager.h"

#include "client/board/camera/CameraManager.h"
#include "client/fx/CameraFade.h"
#include "client/prologue/CustomSequence.h"
#include "common/logging/Log.h"
#include "engine/core/SimpleTransaction.h"
#include "stage/render/Camera.h"
#include "vantle/resources/Template.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {
namespace {

Vantle::Transform* ParentAt(SequenceAttachLocation location) {
    const Vantle::Camera* camera = nullptr;
    if (location == SequenceAttachLocation::OverlayUICamera) camera = CameraManager::OverlayUICamera();
    if (location == SequenceAttachLocation::MainUICamera) camera = CameraManager::MainUICamera();
    return camera ? &camera->Transform() : nullptr;
}

}  // namespace

SAVED_MEMBERS(SequenceManager, SkipPrefab, FadeInSeconds)

void SequenceManager::OnStart() {
    CameraFade::Instance()->StartFade(Vantle::Color::Black, Vantle::Color::Clear, FadeInSeconds);
}

bool SequenceManager::HasSequence(std::string_view sequenceKey) {
    return Vantle::Template::Load("Sequences/" + std::string(sequenceKey));
}

void SequenceManager::PlaySequence(std::string_view sequenceKey,
                                   QuorvelEngine::TransactionPtr onCompleteTransaction) {
    const Vantle::Template* original = Vantle::Template::Load("Sequences/" + std::string(sequenceKey));
    if (const auto* settings = original ? original->Original().Component<CustomSequence>() : nullptr)
        return original->Instantiate(ParentAt(settings->AttachLocation))
            .Component<CustomSequence>()
            ->Play(std::move(onCompleteTransaction));

    if (original)
        Log::Warn("SequenceManager: Couldn't instantiate  key: {0}", sequenceKey);
    else
        Log::Warn("SequenceManager: Couldn't find sequence to match key: {0}", sequenceKey);
    if (onCompleteTransaction) onCompleteTransaction->AcceptAndComplete();
}

void SequenceManager::SequenceComplete(CustomSequence& customSequence) {
    Vantle::World::Destroy(customSequence.SceneObject());
}

}  // namespace Veskaran::QuorvelVantle
