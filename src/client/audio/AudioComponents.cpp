/*
 * Reads audio event fields out of authored content and checks that the sounds named there exist.
 * Reading a field tests only how its path begins. Whether a bank has the sound is a separate pass,
 * which loads the banks into a mixer of its own and walks the parsed tree of each .jsonc file.
 */
#include "client/audio/FMOD_Listener.h"
#include "client/audio/FMOD_StudioSystem.h"
#include "client/audio/SoundComponents.h"
#include "client/audio/video/UIVideoPlayer.h"
#include "client/audio/video/VideoClip.h"
#include "client/audio/video/VideoManager.h"
#include "data/content/ContentBinder.h"
#include "stage/templates/ContentFiles.h"

namespace Veskaran::QuorvelVantle {
namespace {

using QuorvelEngine::ContentNode;

// False is returned only for a node that isn't text. A path with a wrong beginning is reported but
// still counts as read, and the field keeps the value it had.
bool ReadEventPath(QuorvelEngine::ContentBinder& binder, const ContentNode& node, void* value) {
    if (!node.IsText()) return false;
    if (node.Text.empty() || node.Text.starts_with(FMODAudioEvent::kEmptyEventPath))
        *static_cast<FMODAudioEvent*>(value) = node.Text;
    else
        binder.Report(node, "{0} doesn't begin with event:/", node.Text);
    return true;
}

void CheckEventPathsBelow(const ContentNode& node, const std::string& file, const Vantle::Mixer& mixer,
                          QuorvelEngine::ContentReport& report) {
    // The bare "event:/" means no event and is passed over. The prefix tested here has no slash,
    // so "event:UI/Click" is looked up as well.
    if (node.Text.starts_with("event:") && node.Text != FMODAudioEvent::kEmptyEventPath &&
        !mixer.FindEvent(node.Text))
        report.Add({"content/" + file, node.Line}, "there is no sound {0}", node.Text);
    for (const ContentNode& value : node.Values) CheckEventPathsBelow(value, file, mixer, report);
}

}  // namespace

void RegisterAudioComponents() {
    using namespace VantleCommon;
    QuorvelEngine::ContentBinder::RegisterForm(FMODAudioEvent::StaticSavedClass(), &ReadEventPath);
    Vantle::RegisterComponents<FMOD_StudioSystem, FMOD_Listener, FMODAudioSource, AttachAudioEvent,
                               VideoManager, VideoClip, UITextureVideoClip, UIVideoPlayer>();
}

void CheckEventPaths(QuorvelEngine::ContentReport& report) {
    Vantle::Mixer mixer;
    FMOD_Listener::LoadBanks(mixer);
    for (const std::string& file : Vantle::ListContentFiles("")) {
        if (!file.ends_with(".jsonc")) continue;
        // What the parser has to say is dropped with this report, so the caller's gets only the
        // missing sounds.
        QuorvelEngine::ContentReport reportedElsewhere;
        const std::string text = Vantle::ReadContentFile(file).value_or("");
        CheckEventPathsBelow(Vantle::ParseContentFile(file, text, reportedElsewhere), file, mixer, report);
    }
}

}  // namespace Veskaran::QuorvelVantle
