#include "client/hud/encounters/EncounterBackground.h"

#include "client/board/camera/CameraManager.h"
#include "client/match/PlayerInput.h"
#include "stage/ui/UIPanel.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(EncounterBackground, GenericBackgroundMaskTexture, KingBackgroundMaskTexture, BackgroundPanel,
              BackgroundEaseInType, BackgroundEaseOutType, BackgroundEaseDuration, BackgroundEaseScale)

void EncounterBackground::Open(bool switchToEncounter, bool snap, bool withKingsMask) {
    BackgroundPanel->SceneObject().SetActive(true);
    BackgroundPanel->ClipTexture = withKingsMask ? KingBackgroundMaskTexture : GenericBackgroundMaskTexture;
    BackgroundPanel->ClipSize = Vector2::One;
    Resize(BackgroundEaseScale, BackgroundEaseInType).OnComplete([this, switchToEncounter] {
        BackgroundPanel->Clipping = UIClipping::None;  // a mask that hides nothing still costs every pixel
        if (switchToEncounter) SwitchToEncounter();
    });
    if (snap) _resizing.Complete();
}

void EncounterBackground::Close(std::function<void()> onFinished) {
    if (CameraManager::HasInstance()) CameraManager::Instance()->SetWorldRenderingEnabled(true);
    Resize(1, BackgroundEaseOutType).OnComplete([this, onFinished] {
        FinishClosing();
        if (onFinished) onFinished();
    });
}

void EncounterBackground::CloseAtOnce() {
    Close(nullptr);
    _resizing.Complete();
}

Tween EncounterBackground::Resize(float size, EaseType ease) {
    _resizing.Stop();
    UIPanel* panel = BackgroundPanel;
    panel->Clipping = UIClipping::Texture;
    return _resizing = Tween::To(panel, BackgroundEaseDuration)
                           .Field(panel->ClipSize, Vector2::One * size)
                           .Ease(ease)
                           .OwnedBy(this);
}

void EncounterBackground::SwitchToEncounter() {
    if (CameraManager::HasInstance()) CameraManager::Instance()->SetWorldRenderingEnabled(false);
    if (PlayerInput::HasInstance())
        _cameraInputDisabled = PlayerInput::Instance()->Block({InputKind::Camera});
}

void EncounterBackground::FinishClosing() {
    _cameraInputDisabled.Release();
    if (CameraManager::HasInstance()) CameraManager::Instance()->SetEncounterRenderingEnabled(false);
    BackgroundPanel->SceneObject().SetActive(false);
}

}  // namespace Veskaran::QuorvelVantle
