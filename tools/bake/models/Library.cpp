/*
 * Reads texts into named entries and finds them again. Add splits a text into sections, entries
 * and lines, and AddEntry stores each entry by its key and lists it in order of arrival. Section
 * goes through that list, while Find, Shape and Color look up the key. Errors go to the Refuse of
 * the line concerned, which knows its file and number; the code after such a call relies on its
 * not returning.
 */
#include "bake/models/Library.h"

#include "data/content/ContentNode.h"

namespace Bake::Models {

namespace {

// Colours and everything that a line can use share their names, since a swap applies to both.
std::string KeyInLibrary(const std::string& section, const std::string& name) {
    // "Roof" has the same key in Palette and in Props and so can't stand in both, while "Walk" in
    // "BirdClips" becomes "BirdClips/Walk".
    for (const char* shared : {"Palette", "Shapes", "Scenery", "Props", "Figures"})
        if (section == shared) return name;
    return section + '/' + name;
}

}  // namespace

void Library::Add(const std::string& fileName, std::string_view text) {
    using Veskaran::QuorvelEngine::ContentNode;
    const auto lineAt = [&](int number, const std::string& content = "") {
        return Line(content, fileName + ':' + std::to_string(number));
    };
    ContentNode root;
    int errorLine = 0;
    if (std::string error; !ParseContent(text, root, errorLine, error)) lineAt(errorLine).Refuse(error);

    for (size_t s = 0; s < root.Names.size(); ++s) {
        const ContentNode& section = root.Values[s];
        const Line heading = lineAt(section.Line, root.Names[s]);
        // With an empty name, the key is empty just for the shared sections, so this first test
        // lets them pass without a second list of them.
        if (KeyInLibrary(heading.Text, "") != "" && !heading.Has("Seasons") && !heading.Has("Skeleton") &&
            !heading.Text.ends_with("Clips"))
            heading.Refuse("there is no section \"" + heading.Text + '"');
        for (size_t e = 0; e < section.Names.size(); ++e) {
            const ContentNode& value = section.Values[e];
            Entry entry{root.Names[s], section.Names[e], lineAt(value.Line), {}, fileName};
            // An entry written as a single text counts as a list of one line.
            for (const ContentNode& line : value.IsList() ? value.Values : std::vector{value}) {
                entry.Lines.push_back(lineAt(line.Line, line.Text));
                // The line is added first, so that the refusal can name its own place.
                if (!line.IsText() || line.Text.empty()) entry.Lines.back().Refuse("expected a line of text");
            }
            AddEntry(std::move(entry));
        }
    }
}

void Library::AddEntry(Entry entry) {
    const std::string key = KeyInLibrary(entry.Section, entry.Name);
    if (entry.Lines.empty()) entry.Heading.Refuse('"' + entry.Name + "\" is empty");
    if (_entries.contains(key))
        entry.Heading.Refuse('"' + entry.Name + "\" stands in " + _entries.at(key).Section + " already");
    // _inOrder points into _entries, so stored entries must keep their addresses.
    _inOrder.push_back(&_entries.emplace(key, std::move(entry)).first->second);
}

// Gives an empty list for an unknown section, which ReadClips relies on to refuse it.
std::vector<const Library::Entry*> Library::Section(std::string_view section) const {
    std::vector<const Entry*> entries = _inOrder;
    std::erase_if(entries, [&](const Entry* entry) { return entry->Section != section; });
    return entries;
}

// For a shared section, the entry found may belong to another of them. Callers that care must
// check its Section, as Shape and Color do.
const Library::Entry* Library::Find(const std::string& section, const std::string& name) const {
    const auto found = _entries.find(KeyInLibrary(section, name));
    return found == _entries.end() ? nullptr : &found->second;
}

// Scenery, props and figures pass as shapes too; only a colour is refused.
const Library::Entry& Library::Shape(const std::string& name, const Line& asker) const {
    const Entry* entry = Find("Shapes", name);
    if (!entry || entry->Section == "Palette") asker.Refuse("there is no shape \"" + name + '"');
    return *entry;
}

const Line& Library::Color(const std::string& name, const Line& asker) const {
    const Entry* entry = Find("Palette", name);
    if (!entry || entry->Section != "Palette") asker.Refuse("there is no colour \"" + name + '"');
    // There is a first line, since AddEntry refuses empty entries.
    return entry->Lines.front();
}

}  // namespace Bake::Models
