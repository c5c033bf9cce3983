/*
 * Appends event lines to one file and reads news files by a checked path. The lines of a batch are
 * tested without the lock; the rate limit, the disk and the append then share it. The first test
 * that fails sets the status.
 */
#include "server/ReportsDesk.h"

#include <fstream>
#include <nlohmann/json.hpp>
#include <regex>

#include "common/text/Text.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::VantleCommon {

namespace {

bool IsEventLine(std::string_view line) {
    return line.starts_with(R"({"event":)") && nlohmann::json::accept(line);
}

}  // namespace

int ReportsDesk::AppendEvents(const std::string& peer, const std::string& lines) {
    const std::string_view events = Common::TrimEnd(lines, "\n");
    // JSON counts \r as white space, so accept alone would let it into the file.
    const bool hasStrayBytes = events.find_first_of(std::string_view("\r\0", 2)) != events.npos;
    if (hasStrayBytes || !std::ranges::all_of(Common::Split(events, '\n'), &IsEventLine)) return 400;

    const std::lock_guard lock(_lock);
    if (!_batches.Allows(peer, UtcTime::Now())) return 429;
    const std::filesystem::path path = _folder / "analytics.jsonl";
    std::error_code isntThere;
    if (std::filesystem::space(_folder, isntThere).available < _spaceLeft) return 507;
    if (std::filesystem::is_fifo(path, isntThere)) return 507;  // it would wait for a reader
    // Opened at its end, so tellp gives the size before this batch.
    std::ofstream file(path, std::ios::app | std::ios::ate);
    if (!file || uintmax_t(file.tellp()) > MaxAnalyticsSize) return 507;
    return file << events << std::endl ? 200 : 507;
}

std::optional<std::string> ReportsDesk::ReadNews(const std::string& path) const {
    static const std::regex form(R"((release|qa)/(android\.definition|pages/[\w-]+/\w+\.(txt|csv|jpg|pvr)))");
    // Neither name below "pages" may hold a dot before its ending, so ".." can't lead out of the
    // folder.
    if (path.size() > 200 || !std::regex_match(path, form)) return std::nullopt;
    return Vantle::ReadFile(_folder / "news" / path);
}

}  // namespace Veskaran::VantleCommon
