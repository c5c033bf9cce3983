#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Veskaran::QuorvelEngine {

// A value of an authored file, with the line on which it stands.
struct ContentNode {
    enum class Kind { Null, Boolean, Number, Text, List, Object };

    Kind Type = Kind::Null;
    int Line = 0;
    std::string Text;                // texts as they are, numbers and booleans as they are written
    std::vector<std::string> Names;  // of an object's values
    std::vector<ContentNode> Values;

    bool IsObject() const { return Type == Kind::Object; }
    bool IsList() const { return Type == Kind::List; }
    bool IsText() const { return Type == Kind::Text; }
    // Null when the object has no such value.
    const ContentNode* Find(std::string_view name) const;
};

// Reads JSON with comments and trailing commas. On failure the line and the reason are given.
bool ParseContent(std::string_view text, ContentNode& root, int& errorLine, std::string& error);

}  // namespace Veskaran::QuorvelEngine
