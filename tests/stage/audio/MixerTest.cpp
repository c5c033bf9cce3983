/*
 * Drives a Mixer by hand in steps of 10 milliseconds and checks what it reports or what it would
 * have played. The first tests ask instances for their state and need no output; the others let
 * Heard record a whole performance to a file, read it back and measure peaks in stretches of time.
 * The times given to Peak therefore have to match the sums of the Pass calls made while recording.
 */
#include "stage/audio/Mixer.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "stage/audio/SoundReader.h"
#include "vantle/core/DataFolder.h"

namespace Vantle {
namespace {

constexpr int Rate = 44100;
// The second take of Line claims 2 seconds for the same short tone, Hum turns silent as Night goes
// from 0 to 1, and Duck has no layers and so adds no sound of its own to a recording.
constexpr std::string_view Bank = R"({"Version": 1, "Events": [
    {"Path": "event:/Ping", "Id": "{1}", "Is3D": true, "MaxInstances": 2, "Controls": ["vca:/SFX", "vca:/3D"],
     "Layers": [{"Takes": [{"File": "tone", "Length": 0.2}]}]},
    {"Path": "event:/Hum", "Loop": true, "FadeOut": 0.5, "Controls": ["vca:/Music"],
     "Layers": [{"Takes": [{"File": "tone", "Length": 0.2}],
     "Gain": {"SerializedKeyValueList": [{"Key": "Night", "Value": [[0, 1], [1, 0]]}]}}]},
    {"Path": "event:/Line", "Layers": [{"PickedBy": "line", "FirstPick": 1,
     "Takes": [{"File": "tone", "Length": 0.2}, {"File": "tone", "Length": 2}]}]},
    {"Path": "event:/Duck", "Loop": true, "FadeOut": 0.1,
     "Duck": {"SerializedKeyValueList": [{"Key": "vca:/Music", "Value": 0.25}]}}]})";

// A fifth of a second that loops without a seam, at half of full scale.
std::optional<std::string> ReadTone(std::string_view) {
    std::string wav = SoundReader::WavHead(1, Rate, Rate / 5);
    // At 220 waves a second, a fifth of a second holds 44 whole ones, so the end meets the
    // beginning.
    for (int i = 0; i < Rate / 5; ++i) {
        const long sample = std::lround(std::sin(2 * std::numbers::pi * 220 * i / Rate) * 16384);
        wav += char(sample), wav += char(sample >> 8);
    }
    return wav;
}

void Pass(Mixer& mixer, float seconds) {
    for (long frames = std::lround(seconds * 100); frames > 0; --frames) mixer.Update(0.01f);
}

std::shared_ptr<SoundInstance> Start(Mixer& mixer, std::string_view path, std::string_view parameter = {},
                                     float value = 0) {
    auto instance = mixer.CreateInstance(mixer.FindEvent(path));
    // Set ahead of Start because an event such as Line picks its take by the parameter.
    instance->SetParameter(parameter, value);
    instance->Start();
    return instance;
}

std::filesystem::path RecordingFile() {
    return std::filesystem::path(testing::TempDir()) / ("mixer-" + std::to_string(getpid()) + ".wav");
}

// What a device would have played.
class Heard {
public:
    explicit Heard(const std::function<void(Mixer&)>& play) {
        const std::filesystem::path file = RecordingFile();
        {
            // Lives in a block of its own so that it is gone before the recording is read.
            Mixer mixer(SoundOutput::OpenRecording(file));
            mixer.LoadBank(Bank, &ReadTone);
            play(mixer);
        }
        const auto wav = std::make_shared<const std::string>(ReadFile(file).value());
        std::filesystem::remove(file);
        _samples.resize(wav->size() / 2);
        _samples.resize(SoundReader::Open(wav)->Read(_samples));
    }

    // Side 0 is the left one. With a lag, the largest change over so many samples.
    float Peak(float from, float to, size_t side = 0, size_t lag = 0) const {
        int peak = 0;
        // Left and right alternate, so a side is every second value and a lag counts double. With
        // a lag, the stretch must begin at least that far into the recording, as the index has no
        // sign and would wrap round.
        for (size_t i = size_t(from * Rate) * 2 + side; i < size_t(to * Rate) * 2; i += 2)
            peak = std::max(peak, std::abs(_samples.at(i) - (lag ? _samples.at(i - lag * 2) : 0)));
        return float(peak) / 32768;
    }

private:
    std::vector<int16_t> _samples;
};

TEST(Mixer, LoadsOnlySoundBanks) {
    Mixer mixer;
    EXPECT_EQ(mixer.LoadBank("{\"Events\": [", &ReadTone), BankResult::Damaged);
    EXPECT_EQ(mixer.LoadBank("{\"Version\": 2}", &ReadTone), BankResult::WrongVersion);
    EXPECT_EQ(mixer.LoadBank(Bank, &ReadTone), BankResult::Loaded);
    EXPECT_EQ(mixer.LoadBank(Bank, &ReadTone), BankResult::AlreadyLoaded);
    EXPECT_EQ(mixer.FindEvent("{1}"), mixer.FindEvent("event:/Ping"));
    for (const std::string& damaged :
         {std::string("OggS"), std::string(60, '\0'), ReadTone("")->substr(0, 100)})
        EXPECT_FALSE(SoundReader::Open(std::make_shared<const std::string>(damaged)));
}

TEST(Mixer, SoundsLastTheirLengthWithoutAnOutput) {
    Mixer mixer;
    // Reading a sound fails the test: without an output, the lengths must come from the bank.
    mixer.LoadBank(Bank, [](std::string_view) { return ADD_FAILURE(), std::nullopt; });
    const auto first = Start(mixer, "event:/Line", "line", 1);
    // 99 is beyond the two takes and gets the last one, of 2 seconds; 1 is the first pick and gets
    // .2 seconds.
    const auto last = Start(mixer, "event:/Line", "line", 99);
    const auto loop = Start(mixer, "event:/Hum");
    Pass(mixer, 0.19f);
    mixer.SetSuspended(true);
    // Time spent suspended does not count: the short sound has played for .19 seconds so far and
    // ends within the .04 that follow.
    Pass(mixer, 5);
    mixer.SetSuspended(false);
    EXPECT_EQ(first->State(), SoundState::Playing);
    Pass(mixer, 0.04f);
    EXPECT_EQ(first->State(), SoundState::Stopped);
    EXPECT_EQ(last->State(), SoundState::Playing);

    Pass(mixer, 2);
    loop->Stop();
    Pass(mixer, 0.45f);
    EXPECT_EQ(loop->State(), SoundState::Stopping);
    Pass(mixer, 0.1f);
    EXPECT_TRUE(mixer.Instances().empty());
}

TEST(Mixer, OneInstanceTooManyEndsTheOldestAndInstancesMayOutliveIt) {
    auto mixer = std::make_unique<Mixer>();
    mixer->LoadBank(Bank, &ReadTone);
    const auto oldest = Start(*mixer, "event:/Ping");
    const auto second = Start(*mixer, "event:/Ping");
    Start(*mixer, "event:/Ping");
    EXPECT_EQ(oldest->State(), SoundState::Stopping);
    EXPECT_EQ(second->State(), SoundState::Playing);
    // The tone peaks at half of full scale, and the root mean square of a sine is its peak over
    // the square root of 2: .5 / 1.414 = .354.
    EXPECT_NEAR(second->Levels().TotalPeak, 0.5f, 0.01f);
    EXPECT_NEAR(second->Levels().TotalRms, 0.354f, 0.01f);

    mixer.reset();
    second->Start();
    EXPECT_EQ(second->State(), SoundState::Stopped);
    PlaySound("event:/Ping");
}

TEST(Mixer, A3DSoundComesFromItsSideUnderBothOfItsControls) {
    const Heard heard([](Mixer& mixer) {
        mixer.PlayOneShot("event:/Ping", 1, {5, 0, 1});
        Pass(mixer, 0.5f);
        mixer.SetControlVolume("vca:/SFX", 0.5f);
        mixer.SetControlVolume("vca:/3D", 0.5f);
        mixer.SetControlVolume("vca:/Music", 0);
        // Heard from x 10, the same place lies to the left, so the second ping is measured on side
        // 0. Two controls at a half make a quarter; Music is not among Ping's controls and must
        // not silence it.
        mixer.SetListener({.Position = {10, 0, 0}});
        mixer.PlayOneShot("event:/Ping", 1, {5, 0, 1});
        Pass(mixer, 0.5f);
    });
    EXPECT_GT(heard.Peak(0, 0.2f, 1), 3 * heard.Peak(0, 0.2f, 0));
    EXPECT_LT(heard.Peak(0.25f, 0.49f, 1), 0.001f);
    EXPECT_NEAR(heard.Peak(0.55f, 0.65f, 0), heard.Peak(0.05f, 0.15f, 1) / 4, 0.01f);
}

TEST(Mixer, ALoopHasNoSeamAndFollowsDuckAndParameter) {
    const Heard heard([](Mixer& mixer) {
        const auto hum = Start(mixer, "event:/Hum");
        Pass(mixer, 10);
        const auto duck = Start(mixer, "event:/Duck");
        Pass(mixer, 1);
        duck->Stop();
        hum->SetParameter("Night", 1);
        Pass(mixer, 2);
        hum->SetParameter("Night", 0);
        Pass(mixer, 2);
    });
    const float full = heard.Peak(0.1f, 0.2f);
    ASSERT_GT(full, 0.1f);
    // Compares each sample with the one a loop earlier, 8820 back; a gap or click at the seam
    // would show as a difference.
    EXPECT_LT(heard.Peak(0.3f, 10, 0, Rate / 5), 0.002f);
    EXPECT_NEAR(heard.Peak(10.2f, 11), full / 4, 0.005f);
    EXPECT_LT(heard.Peak(12.5f, 12.9f), 0.001f);
    EXPECT_NEAR(heard.Peak(14.5f, 14.9f), full, 0.005f);
}

TEST(Mixer, WhatPlaysGoesOnOverAnotherOutput) {
    const Heard heard([](Mixer& mixer) {
        Start(mixer, "event:/Hum");
        Pass(mixer, 0.3f);
        // The first recording is let go before the same path is opened again. Heard then reads the
        // second one, in which the hum must still be going.
        mixer.SetOutput(nullptr);
        Pass(mixer, 1);
        mixer.SetOutput(SoundOutput::OpenRecording(RecordingFile()));
        Pass(mixer, 0.5f);
    });
    EXPECT_GT(heard.Peak(0.1f, 0.4f), 0.1f);
}

}  // namespace
}  // namespace Vantle
