#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "common/saving/Saved.h"

namespace Vantle {
class Transform;
struct SoundEvent;
}

namespace Veskaran::VantleCommon {

class FMODAudioSource;

// An event by both of its names.
struct FMODAsset {
    std::string path;
    std::string id;  // in braces

    SAVED_RECORD(FMODAsset)
};

// Refers to a sound. As a field it is written "event:/UI/Click", and it can be made from the path that an
// asset holds: FMODAudioEvent(clan->StingAudio).PlayOneShot(). An invalid event plays nothing, gives no
// source and never calls back.
class FMODAudioEvent {
public:
    using Callback = std::function<void()>;
    static constexpr std::string_view kEmptyEventPath = "event:/";

    std::optional<FMODAsset> Asset;
    std::string CustomPath{kEmptyEventPath};  // counts where there is no asset

    FMODAudioEvent() = default;
    // An empty text means no event.
    FMODAudioEvent(const std::string& path) : CustomPath(path.empty() ? kEmptyEventPath : path) {}
    FMODAudioEvent(const char* path) : FMODAudioEvent(std::string(path)) {}
    bool operator==(const FMODAudioEvent& other) const { return EventPath() == other.EventPath(); }

    const std::string& EventPath() const { return Asset ? Asset->id : CustomPath; }
    // Null when the banks don't have it.
    std::shared_ptr<const Vantle::SoundEvent> EventDescription() const;
    bool IsValid() const { return EventDescription() != nullptr; }
    // The last part of its path.
    std::string Name() const;
    bool IsOneShot() const;
    bool Is3D() const;
    // In seconds.
    float Length() const;

    // Nothing is kept, and nobody can stop it.
    void PlayOneShot(float volume = 1, std::string_view parameterName = {}, float parameterValue = 0) const;

    // Adds a source for this event to that object, without playing it.
    FMODAudioSource* CreateSource(Vantle::Transform& transform) const;
    // Play uses a source that destroys itself once the play is over: keep it in a WeakReference.
    FMODAudioSource* Play(Vantle::Transform& transform, float volume = 1,
                          Callback onComplete = nullptr) const;
    FMODAudioSource* Play(Vantle::Transform& transform, std::string_view parameterName, float parameterValue,
                          float volume = 1, Callback onComplete = nullptr) const;
    void Play(FMODAudioSource* audioSource, float volume = 1, std::string_view parameterName = {},
              float parameterValue = 0, Callback onComplete = nullptr) const;
    // On the listener, or in a scene without one on an object that ends with the scene.
    FMODAudioSource* Play(float volume = 1) const;

    SAVED_RECORD(FMODAudioEvent)
};

}  // namespace Veskaran::VantleCommon

namespace Veskaran::QuorvelVantle {
using VantleCommon::FMODAudioEvent;
using VantleCommon::FMODAudioSource;
}
