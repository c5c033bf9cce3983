// Bakes each file of art/sounds into a bank of sound events, with the tunes of art/tunes.
#include <stdexcept>

#include "bake/Baker.h"
#include "bake/sounds/Murmur.h"
#include "bake/sounds/SoundSources.h"
#include "bake/sounds/Tunes.h"
#include "common/saving/JsonText.h"
#include "common/text/Format.h"

using namespace Bake;
using Veskaran::Common::Format;
using Veskaran::Common::ToJson;

namespace {

const std::string BankFolder = "Assets/FMOD/Mobile/";
// Shorter sounds stay as they are and start without decoding.
constexpr float LongestWavSeconds = 3;
// Puts the instruments of the sound font on a level with the synthesiser's parts.
constexpr float TuneGain = 8;

// One recording that a bank needs.
struct Order {
    // Both pointers lead into BakeBank's list of sources, which must not grow while there are
    // orders.
    const Vantle::SoundEvent* Event;
    LayerSource* Layer;
    // Which take of the layer this is; it picks the entry in Tunes, Semitones and Says.
    size_t Index;
    // The tune itself, not its title.
    std::string Tune{};
    std::string Content{};
};

// Gives its length in seconds, a line break and its file.
std::string Record(const Order& order) {
    const LayerSource& layer = *order.Layer;
    const bool isLoop = order.Event->Loop;
    Recording recording(layer.Stereo && !order.Event->Is3D ? 2 : 1);
    // The seed depends on the take alone, so baking again gives the same sound, and the takes of a
    // layer still differ.
    Performance performance{Chance(uint32_t(order.Index + 1)), 0, isLoop ? FramesOf(layer.Seconds) : 0};
    if (order.Index < layer.Semitones.size()) performance.Semitones = layer.Semitones[order.Index];

    if (!order.Tune.empty()) {
        const size_t end = PlayTune(order.Tune, TuneGain, recording);
        // A loop with a tune lasts as long as the tune, whatever Seconds says.
        if (isLoop) performance.LoopFrames = end;
    }
    // Wrap takes remainders by this length, so it can't be 0.
    if (isLoop && performance.LoopFrames == 0) throw std::runtime_error("a loop needs Seconds or a tune");
    if (order.Index < layer.Says.size()) Murmur(layer.Says[order.Index], performance, recording);
    for (const std::string& part : layer.Parts) PlayPart(part, performance, recording);

    // The room comes before Wrap, which folds its fading end into the loop's start, and before
    // Trim, which cuts what is too quiet. The level comes last, as it is measured on the finished
    // sound.
    recording.AddRoom(layer.Room);
    isLoop ? recording.Wrap(performance.LoopFrames) : recording.Trim();
    recording.Normalise(layer.Level, isLoop);
    const bool isShort = recording.Seconds() <= LongestWavSeconds;
    return std::to_string(recording.Seconds()) + "\n" +
           (isShort ? recording.ToWav() : EncodeOgg(recording.ToWav()));
}

void Fill(Order& order, const Job& job, const std::map<std::string, std::string>& tunes) try {
    // A take beyond the list has no tune, which is no mistake.
    if (order.Index < order.Layer->Tunes.size()) {
        const auto tune = tunes.find(order.Layer->Tunes[order.Index]);
        if (tune == tunes.end())
            throw std::runtime_error("no tune has the title " + order.Layer->Tunes[order.Index]);
        order.Tune = tune->second;
    }
    // The key of the cache has to name everything that Record reads from the order, or a changed
    // source would get an old sound. The tune goes in by its content, so an edit under the same
    // title counts.
    const std::string recipe = Format("{0} {1} {2} {3} {4} {5}", job.Code, ToJson(*order.Layer), order.Index,
                                      order.Event->Loop, order.Event->Is3D, order.Tune);
    order.Content = job.Baked.Fetch(recipe, [&] { return Record(order); });
} catch (const std::exception& failure) {
    throw std::runtime_error(order.Event->Path + ": " + failure.what());
}

void BakeBank(const std::filesystem::path& file, const Job& job,
              const std::map<std::string, std::string>& tunes, Files& files) {
    std::vector<EventSource> sources = ReadSoundSources(file);
    std::vector<Order> orders;
    for (EventSource& source : sources)
        for (LayerSource& layer : source.Layers)
            for (size_t i = 0; i < layer.TakeCount(); ++i) orders.push_back({&source.Event, &layer, i});
    // The takes are added to the layers only afterwards, so no recording sees a layer change, and
    // the recipes stay the same.
    ForEach(orders.size(), [&](size_t i) { Fill(orders[i], job, tunes); });

    for (size_t i = 0; i < orders.size(); ++i) {
        const Order& order = orders[i];
        std::string content = order.Content.substr(order.Content.find('\n') + 1);
        // The size of "event:" counts its closing zero and so covers the slash as well:
        // "event:/ui/click" as order 4 becomes "Takes/ui/click.4.wav". The number keeps the takes
        // of one event apart.
        const std::string name = Format("Takes/{0}.{1}.{2}", order.Event->Path.substr(sizeof "event:"), i,
                                        content.starts_with("OggS") ? "ogg" : "wav");
        // Reads the seconds from the first line and stops at the line break.
        order.Layer->Takes.push_back({name, std::stof(order.Content)});
        files[name] = std::move(content);
    }
    Vantle::SoundBank bank;
    for (EventSource& source : sources) {
        // Copies the layers, so it has to follow the loop that gives them their takes.
        source.Event.Layers.assign(source.Layers.begin(), source.Layers.end());
        bank.Events.push_back(source.Event);
    }
    const std::string name = file.stem().string() + ".bank";
    files[BankFolder + name] = ToJson(bank);
    // Adds to the list, since the banks share these files.
    files[BankFolder + "FMOD_bank_list.txt"] += name + "\n";
}

}  // namespace

int main(int argc, char** argv) {
    return Run(argc, argv, [](const Job& job) {
        const auto tunes = ReadTunes(job.Art / ".." / "tunes");
        Files files;
        for (const std::filesystem::path& file : FilesBelow(job.Art, ".jsonc"))
            BakeBank(file, job, tunes, files);
        return files;
    });
}
