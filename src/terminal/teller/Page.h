#pragma once

#include <iosfwd>
#include <string>
#include <string_view>

namespace Veskaran::QuorvelEngine {

// The colours of the terminal that stand out on dark and on light ground.
enum class Ink { Red = 31, Green = 32, Yellow = 33, Blue = 34, Magenta = 35, Cyan = 36, Grey = 90 };

// A text may hold coloured words. A page without colours leaves them out.
std::string Coloured(std::string_view text, Ink ink);
// With a capital at its beginning, whatever its colour.
std::string Capitalised(std::string_view text);

// The width and the colours of the place where a page is printed.
struct Paper {
    int Width = 100;
    bool HasColours = false;

    // Colours need a terminal, and nobody who has asked for none.
    static Paper OfStandardOutput();
};

// Lines of text, wrapped beside a margin that names whom they are about.
class Page {
public:
    Page(std::ostream& out, Paper paper) : _out(out), _paper(paper) {}

    void Write(std::string_view label, std::string_view text);
    // A line across the page with a title on the left and a note on the right.
    void Rule(std::string_view title, std::string_view note);
    void Gap();

private:
    void PrintLine(std::string_view line);

    std::ostream& _out;
    Paper _paper;
    bool _isAfterGap = true;
};

}  // namespace Veskaran::QuorvelEngine
