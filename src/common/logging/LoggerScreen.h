#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "common/logging/LoggerAbstract.h"
#include "vantle/ui/ImmediateGui.h"

namespace Veskaran::Common {

// Shows the latest lines over the picture: the errors, or all lines, that hold the filter text.
class LoggerScreen : public LoggerAbstract {
public:
    static constexpr int MaxStoredLines = 150;

    explicit LoggerScreen(int screenHeight);

    void WriteLine(LogType logType, std::string_view line) override;
    void Draw(Vantle::ImmediateGui& gui);

private:
    struct LogEntry {
        LogType Type;
        std::vector<std::string> Lines;

        Vantle::Color Color() const;
        bool CheckFilter(const std::string& filter) const;
    };
    struct LogCollection {
        std::deque<LogEntry> Entries;
        int LineCount = 0;

        void Add(const LogEntry& entry);
    };

    void DrawControls(Vantle::ImmediateGui& gui);
    void CopyToClipboard(Vantle::ImmediateGui& gui) const;
    // Hands over the last lines of what is shown now.
    void WalkOnEntries(int count,
                       const std::function<void(const std::string&, const Vantle::Color&)>& action) const;

    int _maxScreenLines;
    LogCollection _allEntries;
    LogCollection _defaultEntries;
    bool _showAll = false;
    std::string _logFilter;
};

}  // namespace Veskaran::Common
