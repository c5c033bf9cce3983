/*
 * Turns the text lines of a model's clip sets into ModelClips for one sculpture. ReadClips picks
 * the entries and the stance, and a ClipReader makes each clip: its constructor takes the heading,
 * then Read goes through the moments for events and root motion while it gathers the channel
 * words. Only then does it fill the curves, because each channel needs a key at moments that don't
 * name it as well.
 */
#include "bake/models/Clips.h"

#include <set>
#include <span>
#include <utility>

#include "common/text/ParseNumber.h"

namespace Bake::Models {

namespace {

using Vantle::ModelClip, Vantle::ModelCurve, Vantle::ModelTrack;

// A word of a key: "Head" turns a node, "Head.move" moves it, "Head.size" scales it. "Tower#" stands for
// Tower1, Tower2 and so on.
struct Channel {
    explicit Channel(const std::string& word) : Word(word), Node(word.substr(0, word.find('.'))) {}

    std::string Word, Node;

    ModelCurve& CurveIn(ModelTrack& track) const {
        return Word.ends_with(".move") ? track.Offset : Word.ends_with(".size") ? track.Scale : track.Angles;
    }
    Vector3 InGame(const Vector3& value) const {
        return Word.ends_with(".move")   ? PointInGame(value)
               : Word.ends_with(".size") ? value
                                         : AnglesInGame(value);
    }
    // Numbered nodes count from 1 up to the first gap: with Tower1, Tower2 and Tower4, "Tower#"
    // gives two nodes. A missing node gives an empty list, not an error.
    std::vector<int> NodesIn(const Sculpture& sculpture) const {
        if (!Node.ends_with('#'))
            return sculpture.FindNode(Node) < 0 ? std::vector<int>() : std::vector{sculpture.FindNode(Node)};
        std::vector<int> nodes;
        const std::string stem = Node.substr(0, Node.size() - 1);
        for (int node; (node = sculpture.FindNode(stem + std::to_string(nodes.size() + 1))) >= 0;)
            nodes.push_back(node);
        return nodes;
    }
};

// Reads one clip: a heading, and then a line for each moment.
class ClipReader {
public:
    // Keeps references to the entry and the stance, so both must outlive the reader. The entry
    // needs at least its heading line, which Library::AddEntry ensures.
    ClipReader(const Library::Entry& entry, const Sculpture& sculpture, const Line& stance)
        : _heading(entry.Lines.front()),
          _moments(entry.Lines.begin() + 1, entry.Lines.end()),
          _sculpture(sculpture),
          _stance(stance) {
        if (_heading.Number("seconds", 0) <= 0) _heading.Refuse("a clip begins with its \"seconds\"");
        _heading.ExpectOnly(" seconds loop over stagger repeat ", 0);
        _clip.Name = entry.Name;
        _clip.Length = _heading.Number("seconds", 1);
        _clip.Loops = _heading.Has("loop");
    }

    ModelClip Read() {
        // Starts with the words of the stance, so that nodes which no moment names still get keys
        // that hold them there. The first word is \"stance\" itself.
        std::set<std::string> words(_stance.Words.begin() + 1, _stance.Words.end());
        for (const Line& moment : _moments) {
            ReadEvents(moment);
            if (moment.Has("travel"))
                _clip.RootMotion.Keys.push_back({TimeOf(moment), PointInGame(moment.Vector("travel"))});
            words.insert(moment.Words.begin() + 1, moment.Words.end());
        }
        for (const std::string& word : words) ReadChannel(Channel(word));
        // Delays can put events out of order: moments at 0.2 and 0.3 with a stagger of 0.25 for
        // two nodes give 0.2, 0.45, 0.3, 0.55. Events of the same time keep the order of their
        // lines.
        std::ranges::stable_sort(_clip.Events, {}, &ModelClip::Event::Time);
        // Moves the clip out, so Read works once for each reader.
        return std::move(_clip);
    }

private:
    static float TimeOf(const Line& moment) {
        const auto time = Veskaran::Common::ParseNumber<float>(moment.Word(0));
        if (!time || *time < 0 || *time > 1) moment.Refuse("a moment begins with its time, from 0 to 1");
        return *time;
    }

    // Each of several numbered nodes begins so much later than the one before.
    float Delay(size_t index) const { return _heading.Number("stagger", 0) * float(index); }

    // An event happens once for each of the numbered nodes that its moment names.
    void ReadEvents(const Line& moment) {
        moment.ExpectOnly(" travel rest ", 1);
        const float time = TimeOf(moment);
        // Looks at the line before in memory, so the argument must be an element of _moments and
        // not a copy. Equal times are allowed.
        if (&moment != &_moments.front() && time < TimeOf((&moment)[-1]))
            moment.Refuse("the time runs backwards");
        // Only the first word after the time decides the count. At least 1, so that an event also
        // happens where that word finds no node.
        const size_t count = std::max<size_t>(Channel(moment.Word(1)).NodesIn(_sculpture).size(), 1);
        for (const std::string& name : moment.Events)
            for (size_t i = 0; i < count; ++i) _clip.Events.push_back({time + Delay(i), name});
    }

    // A model that lacks the node goes without, so that all can share a clip.
    void ReadChannel(const Channel& channel) {
        const std::vector<int> nodes = channel.NodesIn(_sculpture);
        for (size_t i = 0; i < nodes.size(); ++i) {
            std::vector<ModelCurve::Key>& keys = channel.CurveIn(TrackOf(nodes[i])).Keys;
            // The rest for a word that the stance lacks: a node's own scale for a size, and zero
            // for a move or a turn.
            const float unmoved = channel.Word.ends_with(".size") ? _sculpture.Nodes[nodes[i]].RestScale : 0;
            const Vector3 rest = _stance.Vector(channel.Word, unmoved);
            // In an "over" clip, moves and turns are added to the stance, while sizes still
            // replace it.
            const bool adds = _heading.Has("over") && !channel.Word.ends_with(".size");
            for (const Line& moment : _moments) {
                // A moment with nothing but its time sets no key, so it doesn't pull the curves
                // back to rest.
                if (moment.Words.size() == 1) continue;
                // A moment that names other channels but not this one returns it to rest. To hold
                // a pose, the word has to be repeated.
                Vector3 value = rest;
                if (moment.Has(channel.Word)) value = moment.Vector(channel.Word) + (adds ? rest : Vector3());
                keys.push_back({TimeOf(moment) + Delay(i), channel.InGame(value)});
            }
            if (_clip.Loops) CloseLoop(keys);
        }
    }

    // The moments may pass several times in one round, as steps do on the way across a tile.
    void CloseLoop(std::vector<ModelCurve::Key>& keys) const {
        // Squeezes the keys into each round: with a repeat of 2, keys at 0 and 0.5 become 0, 0.25,
        // 0.5 and 0.75. A last key at 1 then takes the first one's value, so that the end meets
        // the start.
        const std::vector<ModelCurve::Key> once = std::exchange(keys, {});
        const float rounds = _heading.Number("repeat", 1);
        for (float round = 0; round < rounds; ++round)
            for (const auto& [time, value] : once) keys.push_back({(round + time) / rounds, value});
        if (!keys.empty() && keys.back().Time < 1) keys.push_back({1, keys.front().Value});
    }

    // Use the reference before asking for another track, since adding one may move the others.
    ModelTrack& TrackOf(int node) {
        const auto found = std::ranges::find(_clip.Tracks, node, &ModelTrack::Node);
        return found != _clip.Tracks.end() ? *found : _clip.Tracks.emplace_back(ModelTrack{node, {}, {}, {}});
    }

    const Line& _heading;
    std::span<const Line> _moments;
    const Sculpture& _sculpture;
    const Line& _stance;
    ModelClip _clip;
};

}  // namespace

std::vector<ModelClip> ReadClips(const Library& library, const Library::Entry& model,
                                 const Sculpture& sculpture) {
    // Stands in for a model without a stance. It needs its one word because Read skips the first.
    Line stance("stance", "");
    // Ordered by name, and so are the resulting clips. An entry of the same name from a later set
    // takes the place of the earlier one.
    std::map<std::string, const Library::Entry*> entries;
    for (const Line& line : model.Lines) {
        if (line.Word(0) == "stance") stance = line;
        for (size_t i = 1; line.Word(0) == "clips" && i < line.Words.size(); ++i) {
            const auto set = library.Section(line.Words[i] + "Clips");
            if (set.empty()) line.Refuse("there is no section \"" + line.Words[i] + "Clips\"");
            for (const Library::Entry* entry : set) entries[entry->Name] = entry;
        }
    }
    std::vector<ModelClip> clips;
    for (const auto& [name, entry] : entries) clips.push_back(ClipReader(*entry, sculpture, stance).Read());
    return clips;
}

}  // namespace Bake::Models
