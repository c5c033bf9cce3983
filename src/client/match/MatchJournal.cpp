#include "client/match/MatchJournal.h"

#include <ctime>
#include <filesystem>
#include <vector>

#include "common/saving/JsonText.h"
#include "engine/events/NetworkGameEventManager.h"

namespace Veskaran::QuorvelVantle {
namespace {

struct JournalEntry {
    std::string Event;
    int Id = 0, SyncId = 0, SyncRandom = 0;
    float LocalTimestamp = 0;
    QuorvelEngine::PlayerId FromPlayer = QuorvelEngine::PlayerId::Invalid;
    std::string WithParams;

    SAVED_RECORD(JournalEntry)
};

SAVED_MEMBERS(JournalEntry, Event, Id, SyncId, SyncRandom, LocalTimestamp, FromPlayer, WithParams)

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
    std::vector<JournalEntry> entries;
    for (const QuorvelEngine::NetworkGameEventPtr& event : events.Journal())
        entries.push_back({event->Class().Name(), event->Id, event->SyncId, event->SyncRandom,
                           event->LocalTimestamp, event->FromPlayer, event->ToStringWithParams()});
    std::error_code toldWhenWriting;
    std::filesystem::create_directories(folder, toldWhenWriting);
    Common::SerializeFile(folder + "/" + JournalFileName(), entries, Common::JsonLayout::Indented);
}

}  // namespace Veskaran::QuorvelVantle
