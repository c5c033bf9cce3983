#include "client/match/MatchJournal.h"

#include <ctime>
#include <filesystem>
#include <vector>

#include "common/logging/Log.h"
#include "common/saving/JsonText.h"
#include "common/saving/StoredNames.h"
#include "common/text/Text.h"
#include "engine/events/NetworkGameEventManager.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelVantle {
namespace {

std::string Indented(const std::string& text) { return Common::Replace(text, "\n", "\n  "); }

// A JSON array, or with other brackets an object.
std::string Enclosed(char opening, const std::vector<std::string>& entries, char closing) {
    std::string lines;
    for (const std::string& entry : entries) lines += (lines.empty() ? "\n  " : ",\n  ") + Indented(entry);
    return opening + lines + (lines.empty() ? "" : "\n") + closing;
}

// An event is written like the objects of a saved match: tagged with its class.
std::string JournalEntry(const QuorvelEngine::NetworkGameEvent& event) {
    const auto member = [](std::string_view name, const std::string& value) {
        return Common::Format("\"{0}\": {1}", name, value);
    };
    std::vector<std::string> parameters;
    for (const QuorvelEngine::EventParameter& parameter : event.Params)
        parameters.push_back(
            Common::ToJson({parameter.Value.get(), *parameter.Type}, Common::JsonLayout::Indented));
    return Enclosed('{',
                    {member(Common::StoredNames::Type, Common::ToJson(event.Class().Name())),
                     member("Id", Common::ToJson(event.Id)), member("SyncId", Common::ToJson(event.SyncId)),
                     member("SyncRandom", Common::ToJson(event.SyncRandom)),
                     member("FromPlayer", Common::ToJson(event.FromPlayer)),
                     member("Params", Enclosed('[', parameters, ']'))},
                    '}');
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
    std::vector<std::string> entries;
    for (const QuorvelEngine::NetworkGameEventPtr& event : events.Journal())
        entries.push_back(JournalEntry(*event));
    try {
        std::filesystem::create_directories(folder);
        Vantle::ReplaceFile(folder + "/" + JournalFileName(), Enclosed('[', entries, ']') + "\n");
    } catch (const std::filesystem::filesystem_error& error) {
        Log::Error("{0}", error.what());
    }
}

}  // namespace Veskaran::QuorvelVantle
