#pragma once

#include <map>
#include <string>

namespace Veskaran::QuorvelEngine {

// The English texts that stand inside authored records, by the keys under which the string tables have them.
class ContentTexts {
public:
    // Moves an authored text into the table and leaves its key in its place. An empty text stays empty.
    void Take(std::string& text, const std::string& key) {
        if (text.empty()) return;
        _texts[key] = std::move(text);
        text = key;
    }
    const std::map<std::string, std::string>& All() const { return _texts; }

private:
    std::map<std::string, std::string> _texts;
};

}  // namespace Veskaran::QuorvelEngine
