/*
 * Samples the texts on the screen every few frames, and writes them with their seconds only on
 * destruction, sorted by text.
 */
#include "piloting/Transcript.h"

#include <set>

#include "common/text/Format.h"
#include "piloting/Pilot.h"
#include "piloting/Sight.h"
#include "piloting/Step.h"

namespace Piloting {
namespace {

constexpr int FramesBetweenCopies = 6;

}  // namespace

Transcript::Transcript(const std::string& file) : _file(file) {
    if (!_file) throw StepFailure("\"" + file + "\" can't be written");
}

Transcript::~Transcript() {
    // Each look stands for six frames: 10 looks at 30 frames a second would be written as 2.0.
    for (const auto& [text, looks] : _looksByText)
        _file << Veskaran::Common::Format("{0:0.0}\t{1}\n",
                                          float(looks * FramesBetweenCopies) / Pilot::FramesPerSecond, text);
}

void Transcript::Look() {
    if (++_frames % FramesBetweenCopies != 0) return;
    std::set<std::string> texts;
    // The set counts a text once a look, however many objects show it.
    for (const Sighting& seen : Sight::Texts()) texts.insert(seen.Text);
    for (const std::string& text : texts) ++_looksByText[text];
}

}  // namespace Piloting
