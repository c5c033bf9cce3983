/*
 * Reads SVG files and CSS rules, and makes pictures complete in themselves. The constructor enters
 * each child of an SVG root by its id, and each rule with the classes that its selectors name.
 * Complete walks a picture with Gather, which notes classes and hands unknown ids to Require; that
 * copies the part and gathers from it in turn. Rules are picked after this walk, when the
 * picture's classes are known, and may require more parts. A Needs holds the state of one such
 * call, so the library itself stays unchanged.
 */
#include "bake/pictures/PartLibrary.h"

#include <algorithm>
#include <cstdlib>
#include <set>
#include <sstream>
#include <stdexcept>

#include "bake/Baker.h"

namespace Bake {
namespace {

// The names that follow a mark wherever it stands: "url(#" finds the id in "url(#glow)".
std::vector<std::string> NamesAfter(std::string_view mark, std::string_view text) {
    std::vector<std::string> names;
    for (size_t at = text.find(mark); at != text.npos; at = text.find(mark)) {
        text.remove_prefix(at + mark.size());
        // Without an end mark the name takes the rest of the text. With the mark ".", the selector
        // ".unit.gold:hover" gives "unit" and "gold".
        names.emplace_back(text.substr(0, text.find_first_of(" \n.,:>[)")));
    }
    return names;
}

void AddIds(pugi::xml_node node, std::set<std::string>& ids) {
    if (const auto id = node.attribute("id")) ids.insert(id.value());
    for (const pugi::xml_node child : node.children()) AddIds(child, ids);
}

}  // namespace

std::vector<std::string> WordsOf(std::string_view text) {
    std::istringstream stream{std::string(text)};
    return {std::istream_iterator<std::string>(stream), {}};
}

// Only whitespace separates numbers. A missing attribute gives an empty list, so callers have to
// check the size or fill it up.
std::vector<float> NumbersOf(pugi::xml_attribute attribute) {
    std::vector<float> numbers;
    for (const std::string& word : WordsOf(attribute.value()))
        numbers.push_back(std::strtof(word.c_str(), nullptr));
    return numbers;
}

std::string TextOf(pugi::xml_node node) {
    std::ostringstream text;
    node.print(text, "", pugi::format_raw);
    return text.str();
}

SvgFile::SvgFile(const std::filesystem::path& path) : _path(path.string()), _text(Read(path)) {
    if (const auto result = _document.load_buffer(_text.data(), _text.size()); !result)
        throw std::runtime_error(PlaceAt(result.offset) + ": " + result.description());
}

std::string SvgFile::PlaceAt(ptrdiff_t offset) const {
    const auto before = std::string_view(_text).substr(0, std::max<ptrdiff_t>(offset, 0));
    return _path + ':' + std::to_string(std::ranges::count(before, '\n') + 1);
}

struct PartLibrary::Needs {
    std::set<std::string> Ids;  // that are there already
    std::set<std::string> Classes;
    std::string Parts;
};

PartLibrary::PartLibrary(const std::filesystem::path& folder) {
    for (const auto& path : FilesBelow(folder, ".css")) AddRules(Read(path));
    for (const auto& path : FilesBelow(folder, ".svg")) {
        // A deque leaves its elements in place as it grows, and the parts hold pointers to these
        // files.
        const SvgFile& file = _files.emplace_back(path);
        for (const pugi::xml_node node : file.Root().children()) {
            const std::string id = node.attribute("id").value();
            // A child without an id is entered under the empty one, so a second such child throws
            // as well.
            const auto [part, isNew] = _parts.try_emplace(id, node, &file);
            if (!isNew)
                throw std::runtime_error(file.PlaceOf(node) + ": the part \"" + id + "\" is also in " +
                                         part->second.File->PlaceOf(part->second.Node));
        }
    }
}

void PartLibrary::AddRules(std::string css) {
    // A comment that isn't closed reaches to the end: min turns npos into the size, and erase
    // stops there.
    for (size_t start = css.find("/*"); start != css.npos; start = css.find("/*"))
        css.erase(start, std::min(css.find("*/", start), css.size()) + 2 - start);
    std::istringstream rules(css);
    // A rule ends at the first closing brace, so blocks can't be nested.
    for (std::string selectors, body;
         std::getline(rules >> std::ws, selectors, '{') && std::getline(rules, body, '}');) {
        Rule& rule = _rules.emplace_back(selectors + '{' + body + '}');
        std::istringstream list(selectors);
        for (std::string selector; std::getline(list, selector, ',');)
            rule.Selectors.push_back(NamesAfter(".", selector));
    }
}

std::string PartLibrary::Complete(pugi::xml_node picture, const SvgFile& file) const {
    Needs needs;
    // Must come before Gather, which fetches each id that isn't in this set.
    AddIds(picture, needs.Ids);
    Gather(picture, file, needs);

    const auto occurs = [&](const std::string& name) { return needs.Classes.contains(name); };
    // A selector without classes, such as "text", has an empty list and so matches whatever the
    // picture holds.
    const auto canMatch = [&](const auto& classes) { return std::ranges::all_of(classes, occurs); };
    std::string style;
    for (const Rule& rule : _rules) {
        if (std::ranges::none_of(rule.Selectors, canMatch)) continue;
        style += rule.Text;
        for (const std::string& id : NamesAfter("url(#", rule.Text)) Require(id, rule.Text, needs);
    }
    std::string text = TextOf(picture);
    // The first '>' ends the picture's own opening tag. Without children there is no inside to
    // insert into.
    if (picture.first_child())
        text.insert(text.find('>') + 1, "<style>" + style + "</style><defs>" + needs.Parts + "</defs>");
    return text;
}

void PartLibrary::Gather(pugi::xml_node node, const SvgFile& file, Needs& needs) const {
    for (std::string& name : WordsOf(node.attribute("class").value())) needs.Classes.insert(std::move(name));
    std::vector<std::string> ids = NamesAfter("#", node.attribute("href").value());
    for (const pugi::xml_attribute attribute : node.attributes())
        std::ranges::move(NamesAfter("url(#", attribute.value()), std::back_inserter(ids));
    for (const std::string& id : ids)
        if (!needs.Ids.contains(id)) Require(id, file.PlaceOf(node), needs);
    for (const pugi::xml_node child : node.children()) Gather(child, file, needs);
}

const PartLibrary::Part& PartLibrary::Find(const std::string& id, const std::string& asker) const {
    const auto found = _parts.find(id);
    if (found == _parts.end()) throw std::runtime_error(asker + ": there is no part \"" + id + '"');
    return found->second;
}

void PartLibrary::Require(const std::string& id, const std::string& place, Needs& needs) const {
    // Entering the id before gathering ends circles: when a part uses one that uses it in turn,
    // the second request returns here.
    if (!needs.Ids.insert(id).second) return;
    const auto& [node, file] = Find(id, place);
    // Ids within the part come along with its text, so they mustn't be fetched again.
    AddIds(node, needs.Ids);
    needs.Parts += TextOf(node);
    Gather(node, *file, needs);
}

}  // namespace Bake
