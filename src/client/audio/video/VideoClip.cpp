/*
 * Gives a clip its back-end and material when it wakes, lets the back-end update that material
 * each frame, and puts the default texture back when the clip is destroyed. The widget variant
 * extends the same steps to show the material in its texture widget.
 */
#include "client/audio/video/VideoClip.h"

#include "client/audio/video/VideoManager.h"
#include "stage/render/Material.h"
#include "stage/ui/UITexture.h"

namespace Veskaran::VantleCommon {

SAVED_MEMBERS(VideoClip, FilePath, PlayOnAwake, CancelOnInput, _loop)

void VideoClip::SetLoop(bool loop) {
    // Before the clip wakes only the flag is kept, and a back-end can read it when it is
    // initialised.
    if (_runtime) _runtime->SetLooping(loop);
    _loop = loop;
}

Vantle::Routine VideoClip::LoopOnceCoroutine(VideoRuntime::SkipAction skipAction) const {
    return _runtime->LoopOnceCoroutine(std::move(skipAction));
}

void VideoClip::OnWake() {
    _runtime = &VideoManager::Instance()->CreateVideoRuntime(*this);
    // A back-end that names no shader leaves the clip without a material, and OnLateUpdate then
    // skips UpdateMaterial.
    if (const std::string_view shader = _runtime->FindShader(); !shader.empty()) {
        _material = Vantle::Material::Create(shader);
        _material->SetMainTexture(VideoManager::DefaultTexture());
    }
    _runtime->InitRuntime();
    // This comes last because a back-end may create its player only in InitRuntime.
    if (PlayOnAwake) Play(CancelOnInput);
}

void VideoClip::OnLateUpdate() {
    _runtime->UpdateRuntime();
    if (_material) UpdateMaterial(*_material);
}

void VideoClip::OnDestroy() {
    if (_material) _material->SetMainTexture(VideoManager::DefaultTexture());
    if (_runtime) _runtime->DestroyRuntime();
}

void UITextureVideoClip::OnWake() {
    _uiTexture = SceneObject().Component<Vantle::UITexture>();
    VideoClip::OnWake();
}

void UITextureVideoClip::OnDestroy() {
    VideoClip::OnDestroy();
    if (_uiTexture) _uiTexture->SetMainTexture(VideoManager::DefaultTexture());
}

// The widget draws with the clip's own material, so that whatever is set on it shows.
void UITextureVideoClip::UpdateMaterial(Vantle::Material& material) {
    VideoClip::UpdateMaterial(material);
    if (!_uiTexture) return;
    _uiTexture->SetEnabled(true);
    _uiTexture->SetMaterial(Material());
    _uiTexture->SetMainTexture(material.GetTexture("_MainTex"));
}

}  // namespace Veskaran::VantleCommon
