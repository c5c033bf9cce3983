/*
 * Keeps, for each member of the compared state, its last digest and its values as last written,
 * and notes only what differs at the next event. Write passes the match's state and, if there is
 * one, the decks' to WriteChanges, which digests the members one by one. Only a member whose
 * digest has changed is written into a PathSink, whose map is then compared with the former one.
 */
#include "piloting/StateLog.h"

#include <algorithm>
#include <utility>

#include "common/saving/ValueWriter.h"
#include "engine/core/ComparedState.h"
#include "engine/core/Game.h"

namespace Piloting {
namespace {

using namespace Veskaran::QuorvelEngine;
using Veskaran::Common::ValueWriter;

// Flattens the writer's nested calls into one map. The path of the open documents and lists stands
// before each value's name, so a value "x" in "b" in "a" is kept as "a/b/x".
class PathSink : public Veskaran::Common::ValueSink {
public:
    std::map<std::string, std::string> Values;

    void BeginDocument(std::string_view name) override { _path.append(name) += '/'; }
    // Skips the closing slash and cuts after the one before it: "a/b/" becomes "a/". For "a/"
    // nothing is found, and npos + 1 is 0, which empties the path.
    void EndDocument() override { _path.erase(_path.rfind('/', _path.size() - 2) + 1); }
    void BeginList(std::string_view name) override { BeginDocument(name); }
    void EndList() override { EndDocument(); }
    void Null(std::string_view name) override { Text(name, "null"); }
    void Boolean(std::string_view name, bool value) override { Text(name, value ? "true" : "false"); }
    void Integer(std::string_view name, int64_t value, bool) override { Text(name, std::to_string(value)); }
    void Real(std::string_view name, double value) override { Text(name, std::to_string(value)); }
    void Text(std::string_view name, std::string_view value) override {
        Values.emplace(std::string(_path).append(name), value);
    }

private:
    std::string _path;
};

}  // namespace

// The folders come first, as opening a stream doesn't make them. A file that is already there is
// emptied.
StateLog::StateLog(const std::filesystem::path& file) {
    std::filesystem::create_directories(file.parent_path());
    _file.open(file);
    if (!_file) throw std::runtime_error(file.string() + " can't be written");
}

void StateLog::Write(const std::string& heading) {
    _file << heading << '\n';
    WriteChanges(ComparedState::OfMatch(*Game::Instance()));
    if (const auto decks = ComparedState::OfDecks(*Game::Instance())) WriteChanges(*decks);
    _file.flush();
}

void StateLog::WriteChanges(const ComparedState& state) {
    std::map<std::string, int> counts;
    for (const auto& member : state.Members) {
        // The players' members come one player after the other, under the same names.
        const int count = ++counts[*member.Name];
        const std::string name = *member.Name + (count > 1 ? "#" + std::to_string(count) : "");
        if (std::ranges::count(state.LeftOut, *member.Name) > 0) continue;
        // A state with a single member gives that member a digest of its own.
        ComparedState part{.Members = {}, .LeftOut = state.LeftOut};
        part.Members.Add(name, {member.Address, *member.Type});
        Member& known = _members[name];
        // The exchange stores the new digest and yields the old one, so an unchanged member is
        // done here without being written.
        if (const uint64_t digest = part.Digest(); std::exchange(known.Digest, digest) == digest) continue;

        PathSink sink;
        ValueWriter writer(sink, ValueWriter::Style::Readable);
        writer.LeaveOut(part.LeftOut);
        writer.WriteMembers(part.Members);
        WriteChanges(std::move(known.Written), sink.Values);
        known.Written = std::move(sink.Values);
    }
}

// Takes its own copy of the old values, as each path found in the new ones is extracted from it;
// what remains has gone. From a=1, b=2 to a=1, c=3 it writes "c = 3" and "b is gone".
void StateLog::WriteChanges(Values before, const Values& now) {
    for (const auto& [path, value] : now) {
        const auto old = before.extract(path);
        if (!old || old.mapped() != value) _file << "  " << path << " = " << value << '\n';
    }
    for (const auto& [path, value] : before) _file << "  " << path << " is gone\n";
}

}  // namespace Piloting
