/*
 * Splits each log line into rows, keeps them in a short history and draws the latest that match.
 * Errors also go into a history of their own, so a flood of ordinary lines can't push them out
 * there. Drawing and copying share one walk, so the clipboard follows the same switch and filter
 * as the picture, but up to the storage limit instead of the screen's.
 */
#include "common/logging/LoggerScreen.h"

#include <algorithm>

#include "common/core/Platform.h"
#include "common/text/LetterCase.h"
#include "common/text/Text.h"
#include "vantle/core/Device.h"

namespace Veskaran::Common {
namespace {

// In pixels.
constexpr int LineHeight = 22;
constexpr int YPadding = 15;
constexpr int ButtonsHeight = 40;
constexpr int LineStep = 17;

std::vector<std::string> SplitLines(std::string_view text) {
    std::vector<std::string> lines;
    for (std::string_view line : Split(text, '\n')) {
        if (line.ends_with('\r')) line.remove_suffix(1);
        lines.emplace_back(line);
    }
    return lines;
}

}  // namespace

// A height of 1080 gives (1080 - 15 - 40) / 24 = 42 lines; a negative result, from a tiny height,
// counts as none in the walk.
LoggerScreen::LoggerScreen(int screenHeight)
    : _maxScreenLines((screenHeight - YPadding - ButtonsHeight) / (LineHeight + 2)) {}

Vantle::Color LoggerScreen::LogEntry::Color() const {
    constexpr Vantle::Color Red{1, .3f, .25f}, Yellow{1, .9f, .3f};
    if (IsError(Type)) return Red;
    return Type == LogType::Warning ? Yellow : Vantle::Color::White;
}

// One matching line keeps the whole entry, so a message stays with its stack trace.
bool LoggerScreen::LogEntry::CheckFilter(const std::string& filter) const {
    return std::any_of(Lines.begin(), Lines.end(), [lower = ToLower(filter)](const std::string& line) {
        return ToLower(line).find(lower) != std::string::npos;
    });
}

void LoggerScreen::LogCollection::Add(const LogEntry& entry) {
    Entries.push_back(entry);
    LineCount += int(entry.Lines.size());
    // Whole entries go, the oldest first: 145 stored lines and 10 new ones make 155, and dropping
    // a first entry of 8 leaves 147.
    while (LineCount > MaxStoredLines) {
        LineCount -= int(Entries.front().Lines.size());
        Entries.pop_front();
    }
}

void LoggerScreen::WriteLine(LogType logType, std::string_view line) {
    const LogEntry entry{logType, SplitLines(line)};
    _allEntries.Add(entry);
    if (IsError(logType)) _defaultEntries.Add(entry);
}

void LoggerScreen::WalkOnEntries(
    int count, const std::function<void(const std::string&, const Vantle::Color&)>& action) const {
    // These point into the history, so the action must not add entries to it.
    std::vector<std::pair<const std::string*, Vantle::Color>> lines;
    for (const LogEntry& entry : (_showAll ? _allEntries : _defaultEntries).Entries)
        if (entry.CheckFilter(_logFilter))
            for (const std::string& line : entry.Lines) lines.emplace_back(&line, entry.Color());
    // With 100 lines and a count of 42 it starts at 58; with a count of 150 it starts at 0.
    for (size_t i = lines.size() - std::min(lines.size(), size_t(std::max(count, 0))); i < lines.size(); ++i)
        action(*lines[i].first, lines[i].second);
}

void LoggerScreen::Draw(Vantle::ImmediateGui& gui) {
    float y = YPadding;
    if (Platform::IsMobilePlatform()) {
        DrawControls(gui);
        y += ButtonsHeight + 10;
    }
    const float width = float(Vantle::Device::Current().ScreenWidth - 2 * YPadding);
    WalkOnEntries(_maxScreenLines, [&](const std::string& line, const Vantle::Color& color) {
        // The black copy, one pixel lower and to the right, is a shadow and has to be drawn first.
        gui.Label({YPadding, y, width, LineHeight}, line, Vantle::Color::Black);
        gui.Label({YPadding - 1, y - 1, width, LineHeight}, line, color);
        y += LineStep;
    });
}

void LoggerScreen::DrawControls(Vantle::ImmediateGui& gui) {
    const auto place = [](float x, float width) {
        return Vantle::GuiRect{x, YPadding, width, ButtonsHeight};
    };
    if (gui.Button(place(15, 150), _showAll ? "Errors" : "All")) _showAll = !_showAll;
    if (gui.Button(place(165, 200), "Copy to clipboard and hide")) {
        // Comes before the switch is reset, since the walk reads it to choose the history.
        CopyToClipboard(gui);
        _showAll = false;
    }
    _logFilter = gui.TextField(place(365, 300), _logFilter);
    if (gui.Button(place(665, 150), "Reset")) _logFilter.clear();
}

void LoggerScreen::CopyToClipboard(Vantle::ImmediateGui& gui) const {
    std::string text;
    WalkOnEntries(MaxStoredLines,
                  [&](const std::string& line, const Vantle::Color&) { text += line + '\n'; });
    gui.CopyToClipboard(text);
}

}  // namespace Veskaran::Common
