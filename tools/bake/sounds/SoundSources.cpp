/*
 * Turns an authored text file of sound events into EventSource records. Each top-level name but
 * Defaults becomes one event, bound from the defaults first and from its own node after. Mistakes
 * found while binding gather in one report and are thrown together at the end, whereas text that
 * can't be parsed throws at once.
 */
#include "bake/sounds/SoundSources.h"

#include <algorithm>
#include <stdexcept>

#include "bake/Baker.h"
#include "data/content/ContentBinder.h"

namespace Bake {
namespace {

using namespace Veskaran;
using QuorvelEngine::ContentNode;

// An event of one layer has that layer's members among its own; a list alone is its parts.
EventSource ReadEvent(QuorvelEngine::ContentBinder& binder, const ContentNode* defaults,
                      const ContentNode& node) {
    EventSource source;
    LayerSource only;
    // One flat node fills two objects through this list: the single layer and the event. "Layers"
    // is led to the list of the source instead of the event's own, because only a LayerSource can
    // hold how takes are made.
    Common::MemberList members = Common::MembersOf(only);
    for (const Common::MemberList::Member& member : Common::MembersOf(source.Event))
        members.Add(*member.Name, *member.Name == "Layers"
                                      ? Common::MemberValue(source.Layers)
                                      : Common::MemberValue(member.Address, *member.Type));
    if (defaults) binder.ReadMembers(*defaults, members);
    if (node.IsList())
        binder.Read(node, only.Parts);
    else
        binder.ReadMembers(node, members);
    // The layer written flat goes before those listed under Layers. If it makes no take, it is
    // dropped.
    if (only.TakeCount() > 0) source.Layers.insert(source.Layers.begin(), only);
    return source;
}

}  // namespace

SAVED_MEMBERS_OF(LayerSource, Vantle::SoundLayer, Parts, Tunes, Says, Semitones, Seconds, Stereo, Room, Level)

size_t LayerSource::TakeCount() const {
    // Three tunes and two texts make three takes. Semitones count only for parts alone: none make
    // one take, four make four.
    if (!Tunes.empty() || !Says.empty()) return std::max(Tunes.size(), Says.size());
    return Parts.empty() ? 0 : std::max<size_t>(1, Semitones.size());
}

std::vector<EventSource> ReadSoundSources(const std::filesystem::path& file) {
    ContentNode root;
    int line = 0;
    std::string error;
    if (!ParseContent(Read(file), root, line, error))
        throw std::runtime_error(Common::Format("{0}:{1}: {2}", file.string(), line, error));

    QuorvelEngine::ContentReport report;
    QuorvelEngine::ContentBinder binder(file.string(), report);
    std::vector<EventSource> sources;
    for (size_t i = 0; i < root.Names.size(); ++i) {
        if (root.Names[i] == "Defaults") continue;
        sources.push_back(ReadEvent(binder, root.Find("Defaults"), root.Values[i]));
        sources.back().Event.Path = "event:/" + file.stem().string() + "/" + root.Names[i];
    }
    for (const std::string& mistake : report.Mistakes()) error += mistake + "\n";
    if (!error.empty()) throw std::runtime_error(error);
    return sources;
}

}  // namespace Bake
