/*
 * Hums a text as a rasping voice without words. Each letter picks a mouth, which sets how long the
 * sound lasts, how open it is and which three bands ring, while the sentence around the letter
 * sets the pitch. The values glide from sample to sample and are kept from letter to letter, so
 * the letters run into each other.
 */
#include "bake/sounds/Murmur.h"

#include <array>
#include <cctype>
#include <cmath>

namespace Bake {
namespace {

constexpr float ThroatHertz = 88;

// What the mouth does for one kind of letter.
struct Mouth {
    std::string_view Letters;
    float Seconds;
    float Opening;
    std::array<float, 3> Formants{};  // none leave the mouth as it is
};

constexpr Mouth Mouths[] = {{"a", .13f, 1, {660, 1050, 2300}},
                            {"e", .10f, .9f, {480, 1600, 2300}},
                            {"iy", .09f, .8f, {320, 1850, 2500}},
                            {"o", .13f, 1, {460, 800, 2250}},
                            {"uw", .10f, .8f, {320, 760, 2150}},
                            {"mnlr", .06f, .45f, {270, 1050, 2100}},
                            {",", .28f, 0},
                            {".?!", .5f, 0}};
// For spaces and the letters not listed above: a short, almost silent gap.
constexpr Mouth ClosedMouth{"", .04f, .1f};

const Mouth& MouthOf(char letter) {
    for (const Mouth& mouth : Mouths)
        if (mouth.Letters.find(char(std::tolower(uint8_t(letter)))) != std::string_view::npos) return mouth;
    return ClosedMouth;
}

// In semitones: a sentence sinks towards its end, a question rises there, and a cry stays high.
float MelodyAt(std::string_view text, size_t index) {
    // Without an earlier mark, npos + 1 wraps to 0, the start of the text.
    const size_t begin = text.find_last_of(".?!", index) + 1;
    const size_t end = std::min(text.find_first_of(".?!", index), text.size() - 1);
    // A mark finds itself as the end and leaves here, so the division below never has a zero
    // length.
    if (index >= end) return 0;
    const float progress = float(index - begin) / float(end - begin);
    if (text[end] == '?') return 7 * progress * progress * progress;
    // A plain sentence goes from 3 down towards -3, a cry from 8 towards 2. In "No.", the "o" is
    // halfway: 3 - 6 * 0.25 = 1.5.
    return (text[end] == '!' ? 8 : 3) - 6 * progress * progress;
}

}  // namespace

void Murmur(std::string_view text, Performance& performance, Recording& recording) {
    // A reference, so the parts played afterwards go on from where the voice stopped drawing
    // numbers.
    Chance& luck = performance.Luck;
    std::vector<float> samples;
    std::array<BandFilter, 3> filters;
    std::array<float, 3> formants{400, 900, 2200};
    float opening = 0, semitones = 2, stress = 0, turns = 0, breath = 0;
    for (size_t index = 0; index < text.size(); ++index) {
        const Mouth& mouth = MouthOf(text[index]);
        // Drawn anew at a space and then held, which gives a whole word one stress.
        if (text[index] == ' ') stress = luck.Next() * 1.8f;
        const float melody = MelodyAt(text, index) + stress + performance.Semitones;
        for (size_t left = FramesOf(mouth.Seconds); left > 0; --left) {
            // Covers about two thirds of the way in 900 samples; larger divisors glide more
            // slowly.
            opening += (mouth.Opening - opening) / 900;
            semitones += (melody - semitones) / 3000;
            breath += (luck.Next() - breath) / 300;
            // Twelve semitones double the 88 hertz. Counting to 2 instead of 1 tells every second
            // pulse from the first.
            turns = std::fmod(turns + ThroatHertz * std::exp2(semitones / 12 + breath) / SampleRate, 2.0f);
            // Every second pulse is weaker, which makes it rasp.
            const float pulse =
                (std::fmod(turns, 1.0f) * 2 - 1) * (turns < 1 ? 1 : 0.7f) + luck.Next() * 0.08f;
            float sample = 0;
            for (size_t i = 0; i < formants.size(); ++i) {
                if (mouth.Formants[i] > 0) formants[i] += (mouth.Formants[i] - formants[i]) / 1200;
                // Higher bands are narrower and weaker: q is 5, 8 and 11, the share 1, 1/2 and
                // 1/3.
                sample += filters[i].Pass(pulse, formants[i], 5 + 3 * float(i)) / float(i + 1);
            }
            samples.push_back(sample * opening);
        }
    }
    recording.Mix(samples, 0, 1);
}

}  // namespace Bake
