/*
 * Lays out text in lines for a terminal. Coloured puts escape codes into a text, and Read takes
 * the text apart into letters and codes, so that widths count letters alone. Write and Rule build
 * whole lines measured in this way and pass them to PrintLine, which drops the codes on paper
 * without colours. Lines therefore break at the same places with or without colours.
 */
#include "terminal/teller/Page.h"

#include <sys/ioctl.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>

#include "common/text/Format.h"
#include "common/text/LetterCase.h"
#include "common/text/Text.h"

namespace Veskaran::QuorvelEngine {
namespace {

constexpr char Escape = '\x1b';
constexpr int NarrowestPage = 40;
constexpr int MarginWidth = 12;
constexpr int MarginIndent = 2;

// Calls back for every letter, and for colours as a whole.
template <class OnLetter, class OnColour>
void Read(std::string_view text, const OnLetter& onLetter, const OnColour& onColour) {
    while (!text.empty()) {
        // A letter may take several bytes: in UTF-8 those of the form 10xxxxxx continue the one
        // before, so the three bytes of "─" count as one letter.
        size_t length = 1;
        if (text.front() == Escape) {
            // A code reaches up to its 'm'. If there is none, the rest of the text is taken as one
            // code, so the loop still ends.
            length = std::min(text.find('m'), text.size() - 1) + 1;
            onColour(text.substr(0, length));
        } else {
            while (length < text.size() && (text[length] & 0xC0) == 0x80) ++length;
            onLetter(text.substr(0, length));
        }
        text.remove_prefix(length);
    }
}

int WidthOf(std::string_view text) {
    int width = 0;
    Read(
        text, [&](std::string_view) { ++width; }, [](std::string_view) {});
    return width;
}

std::string Blanks(int count) { return std::string(size_t(std::max(count, 0)), ' '); }

}  // namespace

std::string Coloured(std::string_view text, Ink ink) {
    // Code 39 goes back to the terminal's default colour and not to an earlier one, so colours
    // can't be nested.
    return Common::Format("{0}[{1}m{2}{0}[39m", std::string(1, Escape), int(ink), text);
}

std::string Capitalised(std::string_view text) {
    const size_t start = text.starts_with(Escape) ? text.find('m') + 1 : 0;
    return std::string(text.substr(0, start)) + Common::FirstLetterToUpper(text.substr(start));
}

Paper Paper::OfStandardOutput() {
    Paper paper;
    // Output to a file or a pipe keeps the defaults of 100 letters and no colours.
    if (!isatty(STDOUT_FILENO)) return paper;
    winsize window{};
    if (ioctl(STDOUT_FILENO, TIOCGWINSZ, &window) == 0 && window.ws_col > 0)
        paper.Width = std::clamp(int(window.ws_col), NarrowestPage, paper.Width);
    // An empty NO_COLOR counts as not set, while a missing TERM means no colours.
    const char* noColour = std::getenv("NO_COLOR");
    const char* terminal = std::getenv("TERM");
    paper.HasColours = !(noColour && *noColour) && terminal && std::string_view(terminal) != "dumb";
    return paper;
}

void Page::Write(std::string_view label, std::string_view text) {
    std::string line = Blanks(MarginIndent) + std::string(label);
    line += Blanks(MarginWidth - WidthOf(line));
    int width = WidthOf(line);
    bool isLineEmpty = true;
    for (const std::string_view word : Common::Split(text, ' ')) {
        const int wordWidth = WidthOf(word);
        // The 1 is the blank before the word: with 95 of 100 letters used, a word of 4 still fits
        // and one of 5 goes to the next line. A word too long for any line gets its own and runs
        // over, as an empty line is never broken.
        if (!isLineEmpty && width + 1 + wordWidth > _paper.Width) {
            PrintLine(line);
            line = Blanks(MarginWidth);
            width = MarginWidth;
            isLineEmpty = true;
        }
        if (!isLineEmpty) {
            line += ' ';
            ++width;
        }
        line += word;
        width += wordWidth;
        isLineEmpty = false;
    }
    PrintLine(line);
}

void Page::Rule(std::string_view title, std::string_view note) {
    std::string line = Common::Format("── {0} ", title);
    const std::string end = note.empty() ? "" : Common::Format(" {0} ──", note);
    for (int width = WidthOf(line) + WidthOf(end); width < _paper.Width; ++width) line += "─";
    PrintLine(line + end);
}

void Page::Gap() {
    // Gaps in a row print a single blank line, and a page never begins with one, since _isAfterGap
    // starts as true.
    if (!_isAfterGap) PrintLine("");
}

void Page::PrintLine(std::string_view line) {
    const auto print = [this](std::string_view part) { _out << part; };
    Read(line, print, [&](std::string_view colour) {
        if (_paper.HasColours) print(colour);
    });
    _out << '\n';
    _isAfterGap = line.empty();
}

}  // namespace Veskaran::QuorvelEngine
