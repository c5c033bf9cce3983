/*
 * Plays films through the three layers that show them: a VideoClip and its wait, the back ends
 * beneath it, and the UIVideoPlayer panel with its music. Time is counted in frames from the
 * fixture, and lengths are measured against the film "SA". VideoManager::NullVideoPlayer is shared
 * by the tests and switches to running without video.
 */
#include "client/audio/video/UIVideoPlayer.h"
#include "client/audio/video/VideoClip.h"
#include "client/audio/video/VideoManager.h"
#include "stage/ui/UITexture.h"
#include "stage/video/Film.h"
#include "stage/video/FullScreenMovie.h"
#include "tests/client/audio/AudioFixture.h"

namespace Veskaran::QuorvelVantle {
namespace {

using VantleCommon::VideoClip;
using VantleCommon::VideoManager;

class VideoTest : public AudioFixture {
protected:
    // Some tests set this static flag or cause it to be set, and it would otherwise carry over
    // into the next test.
    ~VideoTest() override { VideoManager::NullVideoPlayer = false; }

    static UIVideoPlayer& NewPanel() { return *Vantle::Prefab("video/Panel").Create<UIVideoPlayer>(); }
    void Play(UIVideoPlayer& panel, const std::string& name) {
        // Adds 1 only if the panel still counts as playing during the callback, so _finishes
        // checks the order as well as the number of calls.
        panel.PlayVideo(name, "event:/Music/Tale", false, [this, &panel] { _finishes += panel.IsPlaying(); });
    }

    static float Seconds() { return Vantle::Film::Find("SA")->Seconds; }

    int _finishes = 0;
};

TEST_F(VideoTest, TheWaitForAClipAlwaysEnds) {
    const struct {
        std::string Name;
        bool IsSkipped, IsNull;
        float Seconds;
    } cases[] = {{"SA", false, false, Seconds()},
                 {"SA", true, false, 0},
                 {"Missing", false, false, 0},
                 {"SA", false, true, 0}};
    for (const auto& test : cases) {
        VideoManager::NullVideoPlayer = test.IsNull;
        auto& clip = Vantle::World::NewObject("Clip").AddComponent<VideoClip>();
        clip.FilePath = test.Name;
        // The second round shows that a clip can be played and waited for again.
        for (int play = 0; play < 2; ++play) {
            clip.Play(true);
            // Without video a clip still isn't done right after Play, although the wait for it
            // takes no time.
            EXPECT_FALSE(test.IsNull && clip.IsDone());
            const auto wait = clip.StartRoutine(clip.LoopOnceCoroutine([&] { return test.IsSkipped; }));
            float seconds = 0;
            // The limit of 9 s turns a wait that never ends into a failed comparison instead of a
            // test that hangs.
            for (; !wait->IsComplete() && seconds < 9; seconds += 0.02f) Pass(0.02f);
            EXPECT_NEAR(seconds, test.Seconds, 0.07f) << test.Name;
        }
    }
}

TEST_F(VideoTest, TheHandheldBackEndLeavesTheFilmToTheFullScreen) {
    auto& clip = Vantle::World::NewObject("Clip").AddComponent<VideoClip>();
    auto& runtime = clip.SceneObject().AddComponent<VantleCommon::VideoRuntimeHandheld>();
    runtime.InitCommon(clip);
    for (const std::string name : {"SA", "Missing"}) {
        clip.FilePath = name;
        runtime.Play(false);
        int asked = 0;
        // The routine must complete as it starts, after asking about a skip once. A second
        // question would be answered with yes and show up in asked.
        EXPECT_TRUE(clip.StartRoutine(runtime.LoopOnceCoroutine([&] { return ++asked > 1; }))->IsComplete());
        EXPECT_EQ(asked, 1);
        // Just before its end the film must still be on the full screen, and 0.2 s after it gone.
        // "Missing" never gets there.
        Pass(Seconds() - 0.1f);
        EXPECT_EQ(Vantle::World::Find<Vantle::FullScreenMovie>() != nullptr, name == "SA");
        Pass(0.3f);
        EXPECT_FALSE(Vantle::World::Find<Vantle::FullScreenMovie>());
    }
}

TEST_F(VideoTest, ABackEndThatCannotStartLeavesTheRunWithoutVideo) {
    struct Failing : VantleCommon::VideoManagerRuntime {
        void InitRuntime() override { throw std::runtime_error("no decoder"); }
    };
    // The failing back end is put in while the prefab is being instantiated, so that the manager
    // meets it when it starts. The exception must not get out: the manager drops the back end and
    // sets the flag.
    Vantle::Prefab("Singletons/VideoManager").Instantiate(nullptr, [](Vantle::SceneObject& object) {
        object.Component<VideoManager>()->Runtime = &object.AddComponent<Failing>();
    });
    EXPECT_FALSE(VideoManager::Instance()->Runtime);
    EXPECT_TRUE(VideoManager::NullVideoPlayer);
}

TEST_F(VideoTest, ThePanelPassesOverStopsInItsFirstSecond) {
    UIVideoPlayer& panel = NewPanel();
    Play(panel, "Trailer");
    Pass(0.9f);
    // At 0.9 s the stop has no effect: half a second later the picture is opaque and the music
    // plays. The next stop, at 1.4 s, counts.
    panel.StopVideo();
    Pass(0.5f);
    const auto* texture = Vantle::World::Find<Vantle::UITexture>();
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->Alpha(), 1);
    EXPECT_EQ(Sounding("Music"), "Tale");

    panel.StopVideo();
    Pass(0.2f);
    // Another stop during the closing must not finish the panel a second time. The music is silent
    // by now, while the panel goes on for up to 0.2 s more.
    panel.StopVideo();
    EXPECT_EQ(Sounding("Music"), "");
    EXPECT_TRUE(panel.IsPlaying());
    Pass(0.2f);
    EXPECT_FALSE(panel.IsPlaying());
    EXPECT_FALSE(texture->IsActiveAndEnabled());
    Pass(1);
    EXPECT_EQ(_finishes, 1);
}

TEST_F(VideoTest, ThePanelGoesWithItsClipHoweverShort) {
    for (const bool isNull : {false, true}) {
        VideoManager::NullVideoPlayer = isNull;
        UIVideoPlayer& panel = NewPanel();
        Play(panel, "SA");
        // The run without video has no film to wait for, so the panel is looked at after 0.1 s and
        // must be gone by 0.6 s.
        Pass(isNull ? 0.1f : Seconds() - 0.1f);
        EXPECT_TRUE(panel.IsPlaying());
        Pass(0.5f);
        EXPECT_FALSE(panel.IsPlaying());
    }
    EXPECT_EQ(_finishes, 2);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
