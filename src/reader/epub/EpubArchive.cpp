#include "reader/epub/EpubArchive.h"

#include <pugixml.hpp>

#include <utility>

#include "common/text/LetterCase.h"
#include "common/text/Utf.h"
#include "common/util/Paths.h"

namespace Veskaran::QuorvelVantle {
namespace {

constexpr std::string_view ContainerXmlPath = "/META-INF/container.xml";
constexpr std::string_view ContainerSpace = "urn:oasis:names:tc:opendocument:xmlns:container",
                           PackageSpace = "http://www.idpf.org/2007/opf",
                           DublinCoreSpace = "http://purl.org/dc/elements/1.1/";

constexpr int MostAttributes = 64;

struct ElementName {
    std::string_view Space, Local;
};

// Whether a node has the name, whatever prefix the document has chosen for the namespace. A declaration
// counts among an element's first attributes only, since they are searched again for each node below.
bool HasName(pugi::xml_node node, ElementName wanted) {
    const std::string_view name = node.name();
    const size_t colon = name.find(':');
    if (node.type() != pugi::node_element || name.substr(colon + 1) != wanted.Local) return false;
    const std::string declaration =
        colon == name.npos ? "xmlns" : "xmlns:" + std::string(name.substr(0, colon));
    for (; node; node = node.parent()) {
        int left = MostAttributes;
        for (auto space = node.first_attribute(); space && left-- > 0; space = space.next_attribute())
            if (space.name() == declaration) return space.value() == wanted.Space;
    }
    return false;
}

std::vector<pugi::xml_node> SelectElements(pugi::xml_node root, std::initializer_list<ElementName> path) {
    std::vector<pugi::xml_node> found{root};
    for (const ElementName name : path)
        for (const pugi::xml_node parent : std::exchange(found, {}))
            for (const pugi::xml_node child : parent)
                if (HasName(child, name)) found.push_back(child);
    return found;
}

pugi::xml_document ExtractXmlDocument(const ZipArchive& zip, std::string_view path) {
    const std::optional<std::string> bytes = zip.Read(path);
    pugi::xml_document document;
    if (!bytes || !document.load_buffer(bytes->data(), bytes->size()))
        throw EpubError(std::string(path) + " is missing or can't be read");
    return document;
}

EpubContainerData ParseContainerData(const pugi::xml_document& document) {
    for (const pugi::xml_node file : SelectElements(
             document,
             {{ContainerSpace, "container"}, {ContainerSpace, "rootfiles"}, {ContainerSpace, "rootfile"}}))
        if (const pugi::xml_attribute path = file.attribute("full-path")) return {path.value()};
    throw EpubError("it names no package document");
}

EpubContentData ParseContentData(const pugi::xml_document& document, std::string_view folder) {
    const auto select = [&](std::string_view section, ElementName name) {
        return SelectElements(document, {{PackageSpace, "package"}, {PackageSpace, section}, name});
    };
    const auto metadata = [&](std::string_view name) {
        const std::vector<pugi::xml_node> found = select("metadata", {DublinCoreSpace, name});
        return found.empty() ? "" : found.front().child_value();
    };
    EpubContentData data{
        metadata("language"), metadata("creator"), metadata("title"), metadata("identifier"), {}, {}, {}};

    for (const pugi::xml_node node : select("manifest", {PackageSpace, "item"})) {
        const std::string id = node.attribute("id").value(), href = node.attribute("href").value();
        const std::string type = node.attribute("media-type").value();
        if (id.empty() || href.empty()) continue;
        const bool isNew =
            data.Manifest.try_emplace(id, EpubItemData{id, std::string(folder) + href, type}).second;
        if (isNew &&
            (Common::EqualsIgnoreCase(type, "image/png") || Common::EqualsIgnoreCase(type, "image/jpeg")))
            data.ImageList.push_back(id);
    }
    for (const pugi::xml_node node : select("spine", {PackageSpace, "itemref"}))
        if (const pugi::xml_attribute id = node.attribute("idref")) data.Spine.push_back(id.value());
    return data;
}

// Of code units that are so many bytes wide.
std::string DecodeUnits(std::string_view bytes, size_t width, bool isBigEndian) {
    std::u16string text;
    for (; bytes.size() >= width; bytes.remove_prefix(width)) {
        uint32_t unit = 0;
        for (size_t i = 0; i < width; ++i) unit = unit << 8 | uint8_t(bytes[isBigEndian ? i : width - 1 - i]);
        if (unit > 0xFFFF) text += char16_t(0xD7C0 + (unit >> 10));
        text += char16_t(unit > 0xFFFF ? 0xDC00 + (unit & 0x3FF) : unit);
    }
    return Common::ToUtf8(text);
}

}  // namespace

EpubArchive::EpubArchive(std::string bytes) : _zipFile(ZipArchive::Open(std::move(bytes))) {
    if (!_zipFile) throw EpubError("it is no zip archive");
    const std::string path = ParseContainerData(ExtractXmlDocument(*_zipFile, ContainerXmlPath)).OpfFilePath;
    const std::string folder = path.substr(0, path.find_last_of("/\\") + 1);
    _epubContentData = ParseContentData(ExtractXmlDocument(*_zipFile, path), folder);
}

const EpubItemData* EpubArchive::GetItem(const std::string& id) const {
    const auto found = _epubContentData.Manifest.find(id);
    return found == _epubContentData.Manifest.end() ? nullptr : &found->second;
}

std::string EpubArchive::GetPath(const std::string& id) const {
    const EpubItemData* item = GetItem(id);
    return item ? Common::VantlePath::ChangeSlashes(item->Path) : "";
}

std::optional<std::string> EpubArchive::ReadText(std::string_view path) const {
    using namespace std::string_view_literals;
    const std::optional<std::string> bytes = _zipFile->Read(path);
    if (!bytes) return std::nullopt;
    for (const std::string_view mark : {"\xFF\xFE\0\0"sv, "\0\0\xFE\xFF"sv, "\xFF\xFE"sv, "\xFE\xFF"sv})
        if (bytes->starts_with(mark))
            return DecodeUnits(std::string_view(*bytes).substr(mark.size()), mark.size(),
                               mark.back() == '\xFF');
    return bytes->starts_with("\xEF\xBB\xBF") ? bytes->substr(3) : bytes;
}

std::optional<std::string> EpubArchive::RetrieveEntryData(std::string_view path) const {
    std::optional<std::string> bytes = _zipFile->Read(path);
    return bytes && !bytes->empty() ? bytes : std::nullopt;
}

}  // namespace Veskaran::QuorvelVantle
