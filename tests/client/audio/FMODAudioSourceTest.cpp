/*
 * Follows sources from the play of an event to their end: callbacks, fades, pauses, parameters,
 * meters and the components that start sounds. Tests mostly start an event, let frames pass and
 * then look at the source, at Sounding and at _calls, which the handlers from Count raise. Source
 * is a weak reference, so it turns false once its source is gone and doesn't keep it alive.
 */
#include "client/audio/SoundComponents.h"
#include "client/spare/SoundPlayers.h"
#include "common/core/Time.h"
#include "stage/audio/AudioSource.h"
#include "stage/particles/ParticleSystem.h"
#include "tests/client/audio/AudioFixture.h"

namespace Veskaran::QuorvelVantle {
namespace {

using Vantle::World;
using Source = Vantle::WeakReference<FMODAudioSource>;

class FMODAudioSourceTest : public AudioFixture {
protected:
    static Vantle::Transform& Place() { return World::NewObject("Place").Transform(); }
    auto Count() {
        return [this] { ++_calls; };
    }

    const FMODAudioEvent _short = "event:/UI/Confirm";
    const FMODAudioEvent _loop = "event:/Music/Menu";
    int _calls = 0;
};

TEST_F(FMODAudioSourceTest, AnEventThatIsNotValidGivesNoSourceAndNeverCallsBack) {
    for (const FMODAudioEvent event : {"", "event:/", "event:/UI/Nothing"}) {
        EXPECT_EQ(event.Play(Place(), 1, Count()), nullptr);
        EXPECT_EQ(event.Play(), nullptr);
        EXPECT_EQ(event.Length(), 0);
    }
    // A callback that came late would show within these fifty frames.
    Pass(1);
    EXPECT_EQ(_calls, 0);
}

TEST_F(FMODAudioSourceTest, HoweverAPlayEndsItCallsBackOnceAndItsSourceGoes) {
    // In order: the event runs out, its object is switched off, it is stopped twice, it fades out,
    // its object is destroyed. The waits reach two or three frames past the expected end.
    const std::function<void(FMODAudioSource&)> endings[] = {
        [&](FMODAudioSource&) { Pass(_short.Length() + 0.06f); },
        [&](FMODAudioSource& source) {
            source.SceneObject().SetActive(false), Pass(_short.Length() + 0.06f);
        },
        [](FMODAudioSource& source) { source.Stop(), source.Stop(); },
        [](FMODAudioSource& source) { source.FadeOut(0.1f), Pass(0.14f); },
        [](FMODAudioSource& source) { World::Destroy(source.SceneObject()); }};
    for (const auto& end : endings) {
        _calls = 0;
        const Source source = _short.Play(Place(), 1, Count());
        EXPECT_TRUE(source->IsPlaying());
        end(*source);
        Pass(0.02f);
        EXPECT_EQ(_calls, 1);
        EXPECT_FALSE(source);
        EXPECT_EQ(Sounding("UI"), "");
    }
}

TEST_F(FMODAudioSourceTest, AHandlerMayReplayOrDestroyItsSourceAndEndsWithItsOwner) {
    Source again, gone;
    // The handlers capture by reference because again and gone are assigned only after Play has
    // returned.
    again = _short.Play(Place(), 1, [&] { again->Play(1, {}, 0, Count()); });
    gone = _short.Play(Place(), 1, [&] { World::Destroy(gone->SceneObject()); });
    Vantle::SceneObject& owner = Place().SceneObject();
    // The owner is destroyed before the event can end, so this handler must never run.
    _short.Play(Place(), 1, [] { ADD_FAILURE(); })->HandlersEndWith(owner);
    World::Destroy(owner);

    // After 1.5 lengths the replay is about halfway. After 2.5 it has ended too, and only its own
    // handler has counted.
    Pass(_short.Length() * 1.5f);
    EXPECT_TRUE(again->IsPlaying());
    EXPECT_FALSE(gone);
    Pass(_short.Length());
    EXPECT_EQ(_calls, 1);
    EXPECT_FALSE(again);
}

TEST_F(FMODAudioSourceTest, AFadeRunsInGameTimeAndLeavesANewPlayAlone) {
    FMODAudioSource& source = *_loop.CreateSource(Place());
    source.Play(0.8f);
    source.FadeOut(2, Count());
    Pass(1);
    // Halfway through the fade, 0.8 has fallen to 0.4. The three paused seconds leave it there,
    // and another 1.1 s carry it past the end.
    EXPECT_NEAR(source.Volume(), 0.4f, 0.02f);
    Time::SetPaused(true);
    Pass(3);
    Time::SetPaused(false);
    EXPECT_NEAR(source.Volume(), 0.4f, 0.02f);
    Pass(1.1f);
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_EQ(_calls, 1);

    // The new play drops the fade with its handler: the volume is back at 1 and _calls stays at 1.
    source.Play();
    source.FadeOut(0.5f, Count());
    source.Play();
    Pass(1);
    EXPECT_EQ(source.Volume(), 1);
    EXPECT_EQ(_calls, 1);
}

TEST_F(FMODAudioSourceTest, ASourceFollowsItsObjectAndTheGlobalParameters) {
    Vantle::Transform& place = Place();
    FMODAudioEvent("event:/Ambience/Tile").Play(place);
    _short.PlayOneShot();
    // Set after both events have started, so it has to reach a running instance. Only the first
    // one, Tile, takes it up; the last still reads 0.
    FMODAudioSource::SetGlobalParameter("Tree", 1);
    place.SetLocalPosition({3, 0, 4});
    Pass(0.02f);
    const auto& instances = Vantle::Mixer::Current()->Instances();
    EXPECT_EQ(instances.front()->Position(), place.Position());
    EXPECT_EQ(instances.front()->Parameter("Tree"), 1);
    EXPECT_EQ(instances.back()->Parameter("Tree"), 0);
    // The parameter belongs to no single source, so it is put back for the tests that follow.
    FMODAudioSource::SetGlobalParameter("Tree", 0);
}

TEST_F(FMODAudioSourceTest, TheMetersOfASpokenLineRiseAndFall) {
    const Source source = FMODAudioEvent("event:/Voice/KingGameStart").Play(Place(), "line", 1);
    source->EnableMetering = true;
    float loudest = 0;
    int pauses = 0;
    // Each round runs one frame before it looks at the source, and the loop ends when the source
    // goes.
    for (bool wasLoud = false; Pass(0.02f), source;) {
        loudest = std::max(loudest, source->AveragePeakLevel);
        if (source->AverageRMSLevel > 0.06f) wasLoud = true;
        // Two thresholds keep a level that wavers from counting twice: after a level above 0.06,
        // the first one below 0.02 counts as a pause, and 0.03 changes nothing. The exchange
        // clears wasLoud, so a long silence counts once.
        if (source->AverageRMSLevel < 0.02f && std::exchange(wasLoud, false)) ++pauses;
    }
    EXPECT_GT(loudest, 0.2f);
    EXPECT_GE(pauses, 3);
}

TEST_F(FMODAudioSourceTest, ARequestIsPassedOverOrReplacesThePlay) {
    auto& player = Place().SceneObject().AddComponent<PlayFMODAudioEvent>();
    player.audioEvent = _loop;
    player.fadeOutTime = 0.5f;
    player.PlayAudio();
    // Without stopPreviousAndReplay, a request during a play is passed over.
    player.PlayAudio();
    EXPECT_EQ(Sounding("Music"), "Menu");
    player.stopPreviousAndReplay = true;
    player.PlayAudio();
    // The old play is still fading over its 0.5 s while the new one sounds, hence two names.
    EXPECT_EQ(Sounding("Music"), "Menu Menu");
    Pass(0.6f);
    EXPECT_EQ(Sounding("Music"), "Menu");
}

TEST_F(FMODAudioSourceTest, APlainSourceFadesAndKeepsPlaying) {
    using VantleCommon::AudioSourceExtensions;
    auto& source = Place().SceneObject().AddComponent<Vantle::AudioSource>();
    source.Clip = _loop.EventPath();
    source.Play();
    source.StartRoutine(AudioSourceExtensions::FadeOut(&source, 0.5f, Count()));
    Pass(0.6f);
    EXPECT_EQ(source.Volume(), 0);
    source.StartRoutine(AudioSourceExtensions::FadeIn(&source, 0.5f, 3, Count()));
    Pass(0.6f);
    // Play was called only once, so hearing the event again shows that the fade to 0 didn't stop
    // it.
    EXPECT_EQ(Sounding("Music"), "Menu");
    EXPECT_EQ(_calls, 2);
}

TEST_F(FMODAudioSourceTest, ParticlesSoundOnceAFrameAsTheyComeAndGo) {
    Vantle::SceneObject& object = World::NewObject("Sparks");
    auto& sparks = object.AddComponent<Vantle::ParticleSystem>();
    auto& sounds = object.AddComponent<VantleCommon::ParticlePlayFMODAudioEvent>();
    sounds.OnParticleEmitAudio = "event:/UI/Sparkle";
    sounds.OnParticleDieAudio = "event:/UI/Thud";
    sparks.Stop();
    sparks.Emit(12);
    Pass(0.06f);
    // Sounding gives a name for each instance, so twelve particles in one frame must have started
    // a single sound.
    EXPECT_EQ(Sounding("UI"), "Sparkle");
    sparks.Clear();
    Pass(0.06f);
    EXPECT_EQ(Sounding("UI"), "Sparkle Thud");
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
