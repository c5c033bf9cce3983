/*
 * Finds ABC tunes in text files and has other programs turn them into samples. PlayTune writes a
 * tune into a temporary folder, gets MIDI and then raw floats from it, and mixes both channels
 * into the recording. The length comes from the MIDI file and not from the samples, which go on
 * while the last notes ring.
 */
#include "bake/sounds/Tunes.h"

#include <cstdlib>
#include <cstring>
#include <fstream>
#include <stdexcept>

#include "bake/Baker.h"
#include "bake/Pipe.h"

namespace Bake {
namespace {

const std::string SoundFont = QUORVEL_SOUND_FONT;

// A folder in which other programs work, and which goes afterwards.
class Workshop {
public:
    // mkdtemp replaces the X's in place, so the string holds the real path only after the call.
    Workshop() : _folder((std::filesystem::temp_directory_path() / "quorvel-sound-XXXXXX").string()) {
        if (!mkdtemp(_folder.data())) throw std::runtime_error("can't make " + _folder);
    }
    ~Workshop() {
        // With an error code a failure to remove the folder is ignored; an exception leaving a
        // destructor would end the program.
        std::error_code ignored;
        std::filesystem::remove_all(_folder, ignored);
    }

    std::string File(const std::string& name) const { return _folder + "/" + name; }

private:
    std::string _folder;
};

// Reads as much of a MIDI file with one tempo and one metre as tells its length.
class MidiLength {
public:
    explicit MidiLength(std::string_view midi) : _midi(midi) {
        // The file's header has its name, a length, the format and the number of tracks in the
        // first 12 bytes. The ticks of a quarter follow, then the tracks.
        _next = 12;
        _ticksPerQuarter = Number(2);
        while (_next < _midi.size()) ReadTrack();
    }

    // To the end of the bar in which the last note begins.
    double Seconds() const {
        // The lower number of the metre is a power of two: 6/8 at 480 ticks a quarter gives 480 *
        // 4 * 6 >> 3 = 1440 ticks a bar. A last note at tick 3000 lies in the third bar, so the
        // tune has 4320 ticks, or 4.5 seconds at half a second a quarter.
        const size_t ticksPerBar = _ticksPerQuarter * 4 * _beats >> _beatPower;
        const size_t bars = _lastNote / ticksPerBar + 1;
        return double(bars * ticksPerBar) / double(_ticksPerQuarter) * double(_quarterMicroseconds) / 1e6;
    }

private:
    size_t Number(size_t bytes) {
        // The highest byte comes first. Reading beyond the end throws, by way of at().
        size_t number = 0;
        while (bytes-- > 0) number = number << 8 | uint8_t(_midi.at(_next++));
        return number;
    }
    size_t VariableNumber() {
        // Seven bits to a byte, with the top bit set on all but the last: 0x81 0x48 is 200.
        size_t number = 0, byte = 0x80;
        while (byte & 0x80) byte = Number(1), number = number << 7 | (byte & 0x7F);
        return number;
    }

    void ReadTrack() {
        _next += 4;
        const size_t length = Number(4), end = _next + length;
        // Times in a track are distances from the event before, so they are added up, from 0 again
        // in each track.
        for (size_t tick = 0; _next < end;) {
            tick += VariableNumber();
            const size_t status = Number(1), kind = status >> 4;
            if (status == 0xFF) ReadSetting();
            if (kind == 0x9) _lastNote = std::max(_lastNote, tick);
            // Program changes and channel pressure have one byte of data, the other channel events
            // two. ReadSetting has already gone past its own.
            if (kind != 0xF) _next += kind == 0xC || kind == 0xD ? 1 : 2;
        }
    }
    void ReadSetting() {
        const size_t type = Number(1), length = VariableNumber(), end = _next + length;
        if (type == 0x51) _quarterMicroseconds = Number(3);
        if (type == 0x58) _beats = Number(1), _beatPower = Number(1);
        // Going by the length skips unknown settings and the bytes of a metre that aren't needed.
        _next = end;
    }

    std::string_view _midi;
    size_t _next = 0;
    size_t _ticksPerQuarter = 0, _quarterMicroseconds = 500000, _beats = 4, _beatPower = 2, _lastNote = 0;
};

// Some instruments of the font don't swing around zero, which would thump when their tune is stopped.
void RemoveOffset(std::vector<float>& samples) {
    float offset = 0;
    for (float& sample : samples) {
        // The offset follows the signal with a time constant of 300 samples, about 7 milliseconds,
        // so taking it away weakens only what lies near or below some 23 hertz.
        offset += (sample - offset) / 300;
        sample -= offset;
    }
}

}  // namespace

std::map<std::string, std::string> ReadTunes(const std::filesystem::path& folder) {
    std::map<std::string, std::string> tunes;
    for (const std::filesystem::path& file : FilesBelow(folder, ".abc")) {
        // The added line break lets a tune on the very first line be found like the others.
        const std::string text = "\n" + Read(file);
        for (size_t begin = text.find("\nX:"); begin != std::string::npos;
             begin = text.find("\nX:", begin + 1)) {
            // A tune ends at an empty line. Without one, substr takes the rest of the file.
            const std::string tune = text.substr(begin + 1, text.find("\n\n", begin + 1) - begin);
            const size_t title = tune.find("\nT:") + 3;
            if (!tunes.emplace(tune.substr(title, tune.find('\n', title) - title), tune).second)
                throw std::runtime_error(file.string() + ": a title is used twice");
        }
    }
    return tunes;
}

size_t PlayTune(const std::string& abc, float gain, Recording& recording) {
    // Neither program fails by itself on a wrong note or a missing font.
    if (!std::filesystem::exists(SoundFont))
        throw std::runtime_error(SoundFont + " is missing; run tools/setup");
    const Workshop workshop;
    const std::string notes = workshop.File("abc"), midi = workshop.File("mid"),
                      played = workshop.File("raw");
    std::ofstream(notes) << abc;
    const std::string remarks = Pipe({"abc2midi", notes, "-o", midi}, "");
    if (remarks.find("Error") != std::string::npos || remarks.find("Warning") != std::string::npos)
        throw std::runtime_error(remarks);
    Pipe({"fluidsynth", "-niq", "-osynth.dynamic-sample-loading=1", "-R0", "-C0", "-g0.8",
          "-r" + std::to_string(SampleRate), "-Traw", "-Ofloat", "-F" + played, SoundFont, midi},
         "");

    const std::string raw = Read(played);
    // The samples of left and right alternate, so a frame takes two floats.
    std::vector<float> samples(raw.size() / sizeof(float) / 2);
    for (const size_t side : {0u, 1u}) {
        for (size_t i = 0; i < samples.size(); ++i)
            std::memcpy(&samples[i], raw.data() + (i * 2 + side) * sizeof(float), sizeof(float));
        RemoveOffset(samples);
        recording.Mix(samples, 0, gain, side ? 1 : -1);
    }
    return size_t(MidiLength(Read(midi)).Seconds() * SampleRate);
}

std::string EncodeOgg(const std::string& wav) { return Pipe({"oggenc", "-Q", "-q3", "-s1", "-"}, wav); }

}  // namespace Bake
