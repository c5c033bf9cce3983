#pragma once

#include <deque>
#include <filesystem>
#include <map>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace Bake {

std::vector<std::string> WordsOf(std::string_view text);
std::vector<float> NumbersOf(pugi::xml_attribute attribute);
std::string TextOf(pugi::xml_node node);

// A parsed file that knows the lines of its elements.
class SvgFile {
public:
    // Throws with file and line where it isn't XML.
    explicit SvgFile(const std::filesystem::path& path);

    void Reload() { *this = SvgFile(_path); }
    pugi::xml_node Root() const { return _document.document_element(); }
    std::string PlaceOf(pugi::xml_node node) const { return PlaceAt(node.offset_debug()); }

private:
    std::string PlaceAt(ptrdiff_t offset) const;

    std::string _path;
    std::string _text;
    pugi::xml_document _document;
};

// What all pictures may use: the parts in a folder's SVG files, by their ids, and the rules in its CSS files.
class PartLibrary {
public:
    explicit PartLibrary(const std::filesystem::path& folder);

    // The text of a picture of that file, with the parts that it uses, those that they use, and the rules
    // that can apply to any of them. Its own ids hide the library's. Throws where it names a part that nobody
    // has.
    std::string Complete(pugi::xml_node picture, const SvgFile& file) const;
    // Throws when there is no such part.
    pugi::xml_node NodeOf(const std::string& id, const std::string& asker) const {
        return Find(id, asker).Node;
    }

private:
    struct Part {
        pugi::xml_node Node;
        const SvgFile* File;
    };
    struct Rule {
        std::string Text;
        // For each of its selectors, the classes that must all occur.
        std::vector<std::vector<std::string>> Selectors;
    };
    struct Needs;

    const Part& Find(const std::string& id, const std::string& asker) const;
    void AddRules(std::string css);
    void Gather(pugi::xml_node node, const SvgFile& file, Needs& needs) const;
    void Require(const std::string& id, const std::string& place, Needs& needs) const;

    std::deque<SvgFile> _files;
    std::map<std::string, Part> _parts;
    std::vector<Rule> _rules;
};

}  // namespace Bake
