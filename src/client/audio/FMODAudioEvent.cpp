/*
 * Resolves a reference to a sound into its description from the banks and starts plays of it. The
 * description is looked up anew for each question, so the answers are false or 0 while the audio
 * system can't be had. The Play overloads that return a source end in the one that takes a source,
 * which also marks it to go once the play is over.
 */
#include "client/audio/FMODAudioEvent.h"

#include "client/audio/FMODAudioSource.h"
#include "client/audio/FMOD_Listener.h"
#include "client/audio/FMOD_StudioSystem.h"
#include "stage/audio/SoundBank.h"

namespace Veskaran::VantleCommon {
namespace {

Vantle::Transform& ListenerPlace() {
    if (FMOD_Listener* listener = FMOD_Listener::Registered()) return listener->Transform();
    static Vantle::WeakReference<Vantle::SceneObject> standIn;
    if (!standIn) standIn = &Vantle::World::NewObject("Sounds");
    return standIn->Transform();
}

}  // namespace

SAVED_MEMBERS(FMODAsset, path, id)
SAVED_MEMBERS(FMODAudioEvent, Asset, CustomPath)

std::shared_ptr<const Vantle::SoundEvent> FMODAudioEvent::EventDescription() const {
    if (EventPath() == kEmptyEventPath) return nullptr;
    FMOD_StudioSystem* system = FMOD_StudioSystem::InstanceUnlessQuitting();
    return system ? system->GetEventDescription(EventPath()) : nullptr;
}

// "event:/UI/Click" gives "Click". Without a slash, rfind's npos plus 1 wraps to 0 and the whole
// text is returned. An asset gives its path here, while EventPath gives its id.
std::string FMODAudioEvent::Name() const {
    const std::string& path = Asset ? Asset->path : CustomPath;
    return path.substr(path.rfind('/') + 1);
}

bool FMODAudioEvent::IsOneShot() const {
    const auto description = EventDescription();
    return description && !description->Loop;
}

bool FMODAudioEvent::Is3D() const {
    const auto description = EventDescription();
    return description && description->Is3D;
}

float FMODAudioEvent::Length() const {
    const auto description = EventDescription();
    return description ? description->Length() : 0;
}

void FMODAudioEvent::PlayOneShot(float volume, std::string_view parameterName, float parameterValue) const {
    FMODAudioSource::PlayOneShot(*this, volume, parameterName, parameterValue);
}

FMODAudioSource* FMODAudioEvent::CreateSource(Vantle::Transform& transform) const {
    if (!IsValid()) return nullptr;
    auto& source = transform.SceneObject().AddComponent<FMODAudioSource>();
    source.SetAudio(*this);
    return &source;
}

FMODAudioSource* FMODAudioEvent::Play(Vantle::Transform& transform, float volume, Callback onComplete) const {
    return Play(transform, {}, 0, volume, std::move(onComplete));
}

// An invalid event gets no source, and the overload below returns at once on null, so onComplete
// is dropped uncalled.
FMODAudioSource* FMODAudioEvent::Play(Vantle::Transform& transform, std::string_view parameterName,
                                      float parameterValue, float volume, Callback onComplete) const {
    FMODAudioSource* source = CreateSource(transform);
    Play(source, volume, parameterName, parameterValue, std::move(onComplete));
    return source;
}

void FMODAudioEvent::Play(FMODAudioSource* audioSource, float volume, std::string_view parameterName,
                          float parameterValue, Callback onComplete) const {
    if (!audioSource) return;
    // The play before this one must not take the source with it.
    if (IsValid()) audioSource->_endsWithPlay = false;
    audioSource->SetAudio(*this);
    audioSource->Play(volume, parameterName, parameterValue, std::move(onComplete));
    // Set only after the start, because a Stop within the two calls above would act on the mark.
    // If nothing came to play, the source stays.
    audioSource->_endsWithPlay = audioSource->IsPlaying();
}

FMODAudioSource* FMODAudioEvent::Play(float volume) const {
    return IsValid() ? Play(ListenerPlace(), volume) : nullptr;
}

}  // namespace Veskaran::VantleCommon
