#include "client/match/MatchJournal.h"

#include <ctime>
#include <filesystem>
#include <vector>

#include "common/logging/Log.h"
#include "common/saving/JsonText.h"
#include "common/text/Text.h"
#include "engine/events/NetworkGameEventManager.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelVantle {
namespace {

std::string JournalEntry(const QuorvelEngine::NetworkGameEvent& event) {
    static const Common::MemberNames names(
        "Event, Id, SyncId, SyncRandom, LocalTimestamp, FromPlayer, IsSyncParams, IsSyncRecover");
    Common::MemberList members;
    members.Add(names, {event.Class().Name(), event.Id, event.SyncId, event.SyncRandom, event.LocalTimestamp,
                        event.FromPlayer, event.IsSyncParams, event.IsSyncRecover});
    std::vector<std::string> parameterNames(event.Params.size());
    for (size_t i = 0; i < event.Params.size(); ++i) {
        parameterNames[i] = Common::Format("Param{0}", i + 1);
        members.Add(parameterNames[i], {event.Params[i].Value.get(), *event.Params[i].Type});
    }
    return "\n" + Common::ToJson(members, Common::JsonLayout::Indented);
}

std::string JournalFileName() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    char name[64];
    std::strftime(name, sizeof name, "journal_%Y-%m-%d_%I-%M-%S-%p.txt", localtime_r(&now, &local));
    return name;
}

}  // namespace

void WriteJournal(const QuorvelEngine::NetworkGameEventManager& events, const std::string& folder) {
    if (!events.EnableJournal()) return;
    std::string entries;
    for (const QuorvelEngine::NetworkGameEventPtr& event : events.Journal())
        entries += (entries.empty() ? "" : ",") + Common::Replace(JournalEntry(*event), "\n", "\n  ");
    try {
        std::filesystem::create_directories(folder);
        Vantle::ReplaceFile(folder + "/" + JournalFileName(), "[" + entries + "\n]\n");
    } catch (const std::filesystem::filesystem_error& error) {
        Log::Error("{0}", error.what());
    }
}

}  // namespace Veskaran::QuorvelVantle
