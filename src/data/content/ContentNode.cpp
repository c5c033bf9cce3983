/*
 * Turns the text of an authored file into a tree of nodes, in one pass and by recursive descent.
 * ParseValue chooses by the next character between ParseMembers, ParseText and ParseWord, and
 * ParseMembers calls ParseValue again for what is nested. They share one position, line and depth.
 * A false from any of them ends the whole parse, so the line reached by then is the one given with
 * the error.
 */
#include "data/content/ContentNode.h"

#include <algorithm>
#include <cctype>
#include <charconv>

#include "common/text/Utf.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Each level of nesting takes further calls on the stack, so depth is bounded: 60 nested lists or
// objects are read, the 61st fails.
constexpr int MaxDepth = 60;

class ContentParser {
public:
    explicit ContentParser(std::string_view text) : _text(text) {}

    bool ParseRoot(ContentNode& root) {
        if (!ParseValue(root)) return false;
        SkipBlanks();
        return AtEnd() || Fail("something stands behind the end");
    }
    int Line() const { return _line; }
    const std::string& Error() const { return _error; }

private:
    using Kind = ContentNode::Kind;

    // Keeps the first reason, which is the most exact. When ParseText fails within a name, its "a
    // text has no end" stays, though ParseMembers then calls Fail too.
    bool Fail(std::string reason) {
        if (_error.empty()) _error = std::move(reason);
        return false;
    }
    // The position may lie beyond the end, since Next moves on even there; hence >= and not ==.
    bool AtEnd() const { return _at >= _text.size(); }
    char Peek(size_t ahead = 0) const { return _at + ahead < _text.size() ? _text[_at + ahead] : '\0'; }
    char Next() {
        const char letter = Peek();
        if (letter == '\n') ++_line;
        ++_at;
        return letter;
    }

    void SkipBlanks() {
        while (!AtEnd()) {
            if (std::isspace(static_cast<unsigned char>(Peek()))) {
                Next();
            } else if (Peek() == '/' && Peek(1) == '/') {
                while (!AtEnd() && Peek() != '\n') Next();
            } else if (Peek() == '/' && Peek(1) == '*') {
                while (!AtEnd() && !(Peek() == '*' && Peek(1) == '/')) Next();
                _at += 2;
            } else {
                return;
            }
        }
    }
    bool TakeIf(char wanted) {
        SkipBlanks();
        if (Peek() != wanted) return false;
        Next();
        return true;
    }

    bool ParseValue(ContentNode& node) {
        SkipBlanks();
        // Taken after the blanks, so that a value below a comment gets its own line and not that
        // of the comment.
        node.Line = _line;
        if (Peek() == '{') return ParseMembers(node, Kind::Object, '}');
        if (Peek() == '[') return ParseMembers(node, Kind::List, ']');
        if (Peek() == '"') {
            node.Type = Kind::Text;
            return ParseText(node.Text);
        }
        return ParseWord(node);
    }

    bool ParseMembers(ContentNode& node, Kind kind, char end) {
        if (++_depth > MaxDepth) return Fail("too many levels");
        node.Type = kind;
        Next();
        while (!TakeIf(end)) {
            // TakeIf has skipped the blanks even when it returned false, so AtEnd and Peek look at
            // the next sign that counts.
            if (AtEnd()) return Fail(std::string("'") + end + "' is missing");
            if (kind == Kind::Object) {
                std::string name;
                if (Peek() != '"' || !ParseText(name)) return Fail("a name in quotes is missing");
                if (node.Find(name)) return Fail(name + " stands twice");
                if (!TakeIf(':')) return Fail("':' is missing behind " + name);
                // Names and Values grow in step, because Find uses the index of a name to get its
                // value.
                node.Names.push_back(std::move(name));
            }
            if (!ParseValue(node.Values.emplace_back())) return false;
            // The comma may be left out only before the closing sign, which the loop then takes.
            // So [1, 2] and [1, 2,] give the same list.
            if (!TakeIf(',') && Peek() != end) return Fail("',' is missing");
        }
        --_depth;
        return true;
    }

    bool ParseText(std::string& text) {
        Next();
        while (Peek() != '"') {
            // Stops in front of the line break without taking it, so the error names the line
            // whose quote is missing.
            if (AtEnd() || Peek() == '\n') return Fail("a text has no end");
            const char letter = Next();
            if (letter != '\\') {
                text += letter;
            } else if (!ParseEscape(text)) {
                return false;
            }
        }
        Next();
        return true;
    }

    bool ParseEscape(std::string& text) {
        const char letter = Next();
        switch (letter) {
            case 'n': text += '\n'; return true;
            case 't': text += '\t'; return true;
            case '"':
            case '\\':
            case '/': text += letter; return true;
            case 'u': {
                const std::string_view digits = _text.substr(std::min(_at, _text.size()), 4);
                unsigned unit = 0;
                if (std::from_chars(digits.data(), digits.data() + digits.size(), unit, 16).ptr !=
                    digits.data() + 4)
                    return Fail("\\u needs four digits");
                _at += 4;
                text += Common::ToUtf8(std::u16string(1, char16_t(unit)));
                return true;
            }
            default: return Fail(std::string("unknown escape \\") + letter);
        }
    }

    bool ParseWord(ContentNode& node) {
        while (std::isalnum(static_cast<unsigned char>(Peek())) || Peek() == '-' || Peek() == '+' ||
               Peek() == '.')
            node.Text += Next();
        // The node's type is Null from the start and stays so.
        if (node.Text == "null") return true;
        const bool isBoolean = node.Text == "true" || node.Text == "false";
        double number = 0;
        const char* end = node.Text.data() + node.Text.size();
        // The number must take up the whole word: "1.5" passes, "1.5x" and "+1" don't.
        const bool isNumber = !node.Text.empty() && std::from_chars(node.Text.data(), end, number).ptr == end;
        node.Type = isBoolean ? Kind::Boolean : Kind::Number;
        return isBoolean || isNumber ||
               Fail("a value is missing" + (node.Text.empty() ? "" : ", not " + node.Text));
    }

    std::string_view _text;
    size_t _at = 0;
    int _line = 1;
    int _depth = 0;
    std::string _error;
};

}  // namespace

const ContentNode* ContentNode::Find(std::string_view name) const {
    const auto found = std::find(Names.begin(), Names.end(), name);
    return found == Names.end() ? nullptr : &Values[size_t(found - Names.begin())];
}

// On success errorLine and error are left untouched. On failure root may hold the part that was
// read before the mistake.
bool ParseContent(std::string_view text, ContentNode& root, int& errorLine, std::string& error) {
    ContentParser parser(text);
    if (parser.ParseRoot(root)) return true;
    errorLine = parser.Line();
    error = parser.Error();
    return false;
}

}  // namespace Veskaran::QuorvelEngine
