#pragma once

#include "client/audio/video/VideoRuntime.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::VantleCommon {

// Plays a video into the main texture of its material. Its operations need it to have woken.
class VideoClip : public Vantle::SceneBehaviour {
public:
    std::string FilePath;  // the video's name, read by Play
    bool PlayOnAwake = false;
    bool CancelOnInput = false;

    void Play(bool cancelOnInput) { _runtime->Play(cancelOnInput); }
    void Stop() { _runtime->Stop(); }
    void Seek(float time) { _runtime->Seek(time); }
    bool SupportsSeeking() const { return _runtime->SupportsSeeking(); }
    bool IsPlaying() const { return _runtime && _runtime->IsPlaying(); }
    bool IsDone() const { return !_runtime || _runtime->IsDone(); }
    bool Loop() const { return _loop; }
    void SetLoop(bool loop);
    // After Play: waits until the clip is done, has failed, or skipAction answers true.
    Vantle::Routine LoopOnceCoroutine(VideoRuntime::SkipAction skipAction = nullptr) const;

    // Null with a back-end that shows nothing.
    const std::shared_ptr<Vantle::Material>& Material() const { return _material; }
    VideoRuntime* Runtime() const { return _runtime; }

protected:
    void OnWake() override;
    void OnLateUpdate() override;
    void OnDestroy() override;
    virtual void UpdateMaterial(Vantle::Material& material) { _runtime->UpdateMaterial(material); }

private:
    bool _loop = false;
    std::shared_ptr<Vantle::Material> _material;
    Vantle::WeakReference<VideoRuntime> _runtime;

    SAVED_RECORD(VideoClip)
};

// A clip that shows in the texture widget of its object.
class UITextureVideoClip : public VideoClip {
protected:
    void OnWake() override;
    void OnDestroy() override;
    void UpdateMaterial(Vantle::Material& material) override;

private:
    Vantle::WeakReference<Vantle::UITexture> _uiTexture;
};

}  // namespace Veskaran::VantleCommon
