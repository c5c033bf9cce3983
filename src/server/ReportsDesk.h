#pragma once

#include <filesystem>
#include <mutex>
#include <optional>
#include <string>

#include "services/backend/Backend.h"

namespace Veskaran::VantleCommon {

// The server's end of analytics and news, in its data folder: events are appended to "analytics.jsonl", and
// the files below "news" are handed out. Any thread may call it.
class ReportsDesk {
public:
    static constexpr uintmax_t MaxAnalyticsSize = uintmax_t(1) << 30;  // then it waits to be taken away
    static constexpr int BatchesPerMinute = 240;                       // from one address

    // Anybody may send events, so they leave so much of the disk to the players' accounts.
    explicit ReportsDesk(std::filesystem::path folder, uintmax_t spaceLeft = 256 << 20)
        : _folder(std::move(folder)), _spaceLeft(spaceLeft) {}

    // Takes all lines or none, and gives the HTTP status.
    int AppendEvents(const std::string& peer, const std::string& lines);
    // None for a path that isn't of a feed's form, such as "release/pages/fair/text.csv".
    std::optional<std::string> ReadNews(const std::string& path) const;

private:
    std::filesystem::path _folder;
    uintmax_t _spaceLeft;
    std::mutex _lock;  // of the file and the limit
    AttemptLimit _batches{BatchesPerMinute, 60};
};

}  // namespace Veskaran::VantleCommon
