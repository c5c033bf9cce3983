/*
 * Synthesises sound effects from single lines of text. A line is parsed into a Part; its wave is a
 * sum of dying sines, or filtered noise where it has no overtones. Each strike is rendered into a
 * buffer of its own and mixed into the recording. The Chance of the Performance runs on through
 * all of this, so one number drawn more or less changes everything random that follows.
 */
#include "bake/sounds/Synth.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>
#include <numbers>
#include <sstream>
#include <stdexcept>

namespace Bake {
namespace {

constexpr float FullTurn = 2 * std::numbers::pi_v<float>;

struct Overtone {
    float Ratio;
    float Gain;
    float Haste;  // how many times sooner than the whole it dies
};

// "noise" and "bed" have no overtones.
const std::map<std::string, std::vector<Overtone>> Waves = {
    {"sine", {{1, 1, 1}}},
    {"bell", {{1, 1, 1}, {1.004f, .3f, 1}, {2, .3f, 1.6f}, {2.76f, .2f, 2.4f}, {5.4f, .07f, 4}}},
    {"metal",
     {{1, 1, 1},
      {1.47f, .7f, 1.3f},
      {2.09f, .6f, 1.6f},
      {2.56f, .45f, 2},
      {3.39f, .3f, 2.6f},
      {4.71f, .2f, 3}}},
    {"wood", {{1, 1, 1}, {1.63f, .4f, 1.8f}, {2.57f, .35f, 2.4f}, {4.1f, .15f, 3.5f}}},
    {"drum", {{1, 1, 1}, {1.59f, .45f, 1.8f}, {2.14f, .3f, 2.5f}, {2.92f, .2f, 3.5f}}},
    {"pluck", {{1, 1, 1}, {2, .55f, 1.5f}, {3, .3f, 2.1f}, {4, .16f, 2.8f}, {5, .1f, 3.6f}, {6, .05f, 4.5f}}},
    {"reed",
     {{1, 1, 1},
      {2, .8f, 1},
      {3, .7f, 1},
      {4, .55f, 1.1f},
      {5, .5f, 1.2f},
      {6, .35f, 1.3f},
      {7, .25f, 1.4f},
      {8, .18f, 1.5f},
      {9, .12f, 1.6f},
      {10, .08f, 1.8f}}},
    {"noise", {}},
    {"bed", {}}};

struct Part {
    std::string Wave;
    std::vector<float> Pitches;  // in hertz, one after the other
    float Glide = 1;             // the factor on the pitch at the end
    float At = 0, Attack = 0.002f, Hold = 0, Decay = 0.2f, Gain = 1, Q = 1.5f;
    // Times counts rounds through all the pitches, but Every is the gap in seconds between single
    // strikes. Step and Spread are in semitones: the one adds up from round to round, the other is
    // drawn for each strike.
    float Times = 1, Every = 0.1f, Scatter = 0, Spread = 0, Step = 0, Dying = 1;
    // Waver is in semitones to either side, Flutter the share of loudness lost at the deepest
    // point, Rate the wobbles in a second.
    float Waver = 0, Flutter = 0, Rate = 6;
};

// ParsePart writes through these pointers, so a new setting takes a field and an entry here. "to"
// is missing because a pitch follows it, not a plain number.
const std::map<std::string, float Part::*> Settings = {
    {"at", &Part::At},           {"attack", &Part::Attack},   {"hold", &Part::Hold},
    {"decay", &Part::Decay},     {"gain", &Part::Gain},       {"q", &Part::Q},
    {"times", &Part::Times},     {"every", &Part::Every},     {"step", &Part::Step},
    {"scatter", &Part::Scatter}, {"spread", &Part::Spread},   {"dying", &Part::Dying},
    {"waver", &Part::Waver},     {"flutter", &Part::Flutter}, {"rate", &Part::Rate}};

// The factor on a frequency: 12 semitones give 2, -12 give 0.5.
float Interval(float semitones) { return std::exp2(semitones / 12); }

float NumberOf(std::string_view word) {
    float number = 0;
    const char* end = word.data() + word.size();
    // The whole word has to be used up, so "2x" is refused. A word missing at the end of a line
    // arrives here empty and throws too.
    if (word.empty() || std::from_chars(word.data(), end, number).ptr != end)
        throw std::runtime_error("\"" + std::string(word) + "\" is no number, note or setting");
    return number;
}

// "440", "A4", "F#5" or "Bb2"
float PitchOf(std::string_view word) {
    // The place of a letter in this string is its distance from C in semitones: D is 2, F is 5, A
    // is 9. A4 comes to 9 - 9 + 0 = 0, hence 440 hertz; Bb2 to 11 - 1 - 9 - 24 = -23, hence about
    // 116.5.
    const size_t note = std::string_view("C D EF G A B").find(word.substr(0, 1));
    if (word.size() < 2 || note == std::string_view::npos) return NumberOf(word);
    const int accidental = (word[1] == '#') - (word[1] == 'b');
    const float octave = NumberOf(word.substr(accidental ? 2 : 1));
    return 440 * Interval(float(int(note) + accidental - 9) + (octave - 4) * 12);
}

Part ParsePart(std::string_view line) {
    std::istringstream words{std::string(line)};
    const auto next = [&words] {
        std::string word;
        return words >> word, word;
    };
    Part part;
    part.Wave = next();
    if (!Waves.contains(part.Wave)) throw std::runtime_error("\"" + part.Wave + "\" is no wave");
    part.Pitches = {PitchOf(next())};
    // Settings and further pitches may come in any order. The glide is kept as a ratio to the
    // first pitch, so "E5 to E4" gives 0.5, and each further pitch falls by an octave as well.
    for (std::string word = next(); !word.empty(); word = next())
        if (word == "to")
            part.Glide = PitchOf(next()) / part.Pitches.front();
        else if (Settings.contains(word))
            part.*Settings.at(word) = NumberOf(next());
        else
            part.Pitches.push_back(PitchOf(word));
    return part;
}

// How loud a part is at a time after its start. The sound falls by 60 decibels within the decay.
float Envelope(const Part& part, float time, float haste) {
    // With an attack of 0 no time lies below it, so nothing is divided by zero.
    if (time < part.Attack) return std::pow(time / part.Attack, 1.6f);
    // exp(-6.9) is about 0.001, which is 60 decibels down. A haste of 2 gets there in half the
    // decay.
    return std::exp(-6.9f * haste * std::max(0.0f, time - part.Attack - part.Hold) / part.Decay);
}

// Makes a band of noise about as loud as a tone, however narrow it is.
float NoiseGain(float hertz, float q) { return std::sqrt(SampleRate * q / (hertz * 4)); }

std::vector<float> Strike(const Part& part, float pitch, Chance& luck) {
    const std::vector<Overtone>& overtones = Waves.at(part.Wave);
    const float seconds = part.Attack + part.Hold + part.Decay;
    // The glide ends while the sound is still well heard.
    const float glideSeconds = part.Attack + part.Hold + part.Decay / 2;
    std::vector<float> samples(FramesOf(seconds));
    BandFilter filter, smoothing;
    double turns = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const float time = float(i) / SampleRate;
        const float wobble = std::sin(FullTurn * part.Rate * time + std::sin(part.Rate * time * 1.7f));
        const float hertz =
            pitch * std::pow(part.Glide, std::min(1.0f, time / glideSeconds)) * Interval(part.Waver * wobble);
        // The phase is added up frame by frame because the pitch moves; hertz times time would
        // make it jump with every change. It is a double so that it stays exact as it grows.
        turns += hertz / SampleRate;
        float sample = 0;
        if (overtones.empty())
            sample = smoothing.Pass(filter.Pass(luck.Next(), hertz, part.Q), hertz, 0.6f) *
                     NoiseGain(hertz, part.Q) * Envelope(part, time, 1);
        // Overtones from 16 kHz up are left out. Beyond half the sample rate, 22050 hertz, they
        // would fold back as false lower tones.
        for (const Overtone& overtone : overtones)
            if (hertz * overtone.Ratio < 16000)
                sample += float(std::sin(FullTurn * turns * overtone.Ratio)) * overtone.Gain *
                          Envelope(part, time, overtone.Haste);
        // A flutter of 0.4 lets the gain swing between 1 and 0.6.
        samples[i] = sample * (1 - part.Flutter * (wobble + 1) / 2);
    }
    return samples;
}

// Noise through a whole loop, in gusts. The same round is played twice, so that the second one begins as it
// ends.
std::vector<float> Bed(const Part& part, float pitch, size_t frames, Chance& luck) {
    const float phase = luck.Next() * 3;
    // Only a whole number of gusts lets the end of the loop meet its start: a rate of 0.25 over
    // ten seconds gives 2.5, rounded to 3.
    const float gusts = std::max(1.0f, std::round(part.Rate * float(frames) / SampleRate));
    const Chance start = luck;
    std::vector<float> samples(frames);
    BandFilter filter, smoothing;
    // Luck is rewound for the second round but the filters keep their state, which is all that the
    // first round is for; its samples are overwritten.
    for (int round = 0; round < 2; ++round) {
        luck = start;
        for (size_t i = 0; i < frames; ++i) {
            const float angle = FullTurn * float(i) / float(frames);
            // The inner sine goes round once in a loop, which makes the gusts uneven without
            // breaking the seam.
            const float gust = std::sin(angle * gusts + phase + std::sin(angle + phase) * 2);
            const float hertz = pitch * Interval(part.Waver * gust);
            samples[i] = smoothing.Pass(filter.Pass(luck.Next(), hertz, part.Q), hertz, 0.6f) *
                         NoiseGain(hertz, part.Q) * (1 - part.Flutter * (1 - gust) / 2);
        }
    }
    return samples;
}

}  // namespace

void PlayPart(std::string_view line, Performance& performance, Recording& recording) {
    const Part part = ParsePart(line);
    Chance& luck = performance.Luck;
    if (part.Wave == "bed") {
        if (performance.LoopFrames == 0) throw std::runtime_error("only a loop has a bed");
        // Luck runs on between the channels, so each side gets noise of its own. A bed uses only
        // its first pitch and isn't transposed by the take.
        for (size_t side = 0; side < recording.ChannelCount(); ++side)
            recording.Mix(Bed(part, part.Pitches.front(), performance.LoopFrames, luck), 0, part.Gain,
                          side ? 0.8f : -0.8f);
        return;
    }
    // Drawn once for the line, so that all its strikes come from one place.
    const float pan = luck.Next() * 0.8f;
    // "times 2" with two pitches makes four strikes, in rounds 0, 0, 1 and 1.
    for (size_t i = 0; i < size_t(part.Times) * part.Pitches.size(); ++i) {
        const float round = float(i / part.Pitches.size());
        const float semitones = performance.Semitones + part.Step * round + part.Spread * luck.Next();
        const float start = part.At + part.Every * float(i) + part.Scatter * std::abs(luck.Next());
        // Scattered strikes vary in force from 0.4 to 1. Without scatter no number is drawn here,
        // whereas those for spread and start are drawn even if they count for nothing.
        const float force = part.Scatter > 0 ? 0.7f + 0.3f * luck.Next() : 1;
        const float pitch = part.Pitches[i % part.Pitches.size()] * Interval(semitones);
        recording.Mix(Strike(part, pitch, luck), FramesOf(start),
                      part.Gain * force * std::pow(part.Dying, round), pan);
    }
}

}  // namespace Bake
