#pragma once

#include "bake/models/Line.h"

namespace Bake::Models {

// The sources of all models. A file has sections, and a section has named entries of one line or many.
class Library {
public:
    struct Entry {
        std::string Section;
        std::string Name;
        Line Heading;  // for mistakes of the entry as a whole
        std::vector<Line> Lines;
        std::string File;
    };

    // Throws what is wrong with the file.
    void Add(const std::string& fileName, std::string_view text);

    // In the order in which they were added.
    std::vector<const Entry*> Section(std::string_view section) const;
    // Shape and Color refuse the line that asks for what isn't there.
    const Entry& Shape(const std::string& name, const Line& asker) const;
    const Line& Color(const std::string& name, const Line& asker) const;
    const Entry* Find(const std::string& section, const std::string& name) const;

private:
    void AddEntry(Entry entry);

    std::map<std::string, Entry> _entries;
    std::vector<const Entry*> _inOrder;
};

}  // namespace Bake::Models
