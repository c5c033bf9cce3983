/*
 * Reads and writes bundles, and lets a plain folder be used like one. A packed bundle is a
 * signature, a description, a table of paths with offsets and lengths, and then the contents.
 * Write produces this and HeadReader takes the front part in again in the same order, so the two
 * must change together. Open fills _entries from the table or the folder and indexes them, and
 * Find and Read then work on both kinds.
 */
#include "data/bundles/BundleFile.h"

#include <algorithm>
#include <bit>

#include "common/text/LetterCase.h"
#include "data/bundles/BundleCompressor.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelEngine {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view Signature = "VANTLE3D";
static_assert(std::endian::native == std::endian::little, "numbers are written as they lie in memory");

// Reads the numbers and names at the head of a bundle and stops for good at the first that can't be right.
class HeadReader {
public:
    // The file's length is measured first, so that later sizes can be tested against what is left.
    // A stream that didn't open counts as empty and fails at the signature.
    explicit HeadReader(std::istream& stream) : _stream(stream) {
        _stream.seekg(0, std::ios::end);
        _fileSize = _left = _stream ? uint64_t(_stream.tellg()) : 0;
        _stream.seekg(0);
        std::string signature(Signature.size(), '\0');
        _isSound = Take(signature.data(), signature.size()) && signature == Signature;
    }

    bool IsSound() const { return _isSound; }
    uint64_t FileSize() const { return _fileSize; }

    // After a failure this gives zero without reading, so a caller can read several values and ask
    // IsSound once at the end.
    template <class T>
    T Number() {
        T number{};
        _isSound = _isSound && Take(&number, sizeof number);
        return _isSound ? number : T{};
    }
    std::string Text() {
        const uint32_t length = Number<uint32_t>();
        // Tested before the string is made, or a damaged length could ask for up to 4 GiB.
        if (length > _left) _isSound = false;
        std::string text(_isSound ? length : 0, '\0');
        _isSound = _isSound && Take(text.data(), text.size());
        return text;
    }
    BundleFile::Description Description() {
        BundleFile::Description description{Text(), {}};
        description.Availability.Types = Number<BuildType>();
        description.Availability.Platforms = Number<Common::ResourcePlatform>();
        return description;
    }

private:
    bool Take(void* target, uint64_t size) {
        if (size > _left) return false;
        _left -= size;
        return size == 0 || _stream.read(static_cast<char*>(target), std::streamsize(size));
    }

    std::istream& _stream;
    uint64_t _fileSize = 0;
    uint64_t _left = 0;
    bool _isSound = false;
};

// Copies the bytes as they lie in memory, so the type's width is part of the format and HeadReader
// must read the same one.
template <class T>
void Append(std::string& head, T number) {
    head.append(reinterpret_cast<const char*>(&number), sizeof number);
}

// The length goes first in 32 bits, so "a/b" takes 4 + 3 = 7 bytes.
void Append(std::string& head, const std::string& text) {
    Append(head, uint32_t(text.size()));
    head += text;
}

// The path without its extension, in capitals.
std::string IndexKey(std::string_view path) {
    // ui/Icon.png gives UI/ICON. In v1.2/readme the dot lies before the last slash, so it belongs
    // to a folder and nothing is cut off.
    const size_t dot = path.rfind('.');
    const size_t slash = path.rfind('/');
    const bool hasExtension = dot != path.npos && (slash == path.npos || dot > slash);
    return Common::ToUpper(path.substr(0, hasExtension ? dot : path.size()));
}

std::string_view FolderOf(std::string_view path) {
    const size_t slash = path.rfind('/');
    return slash == path.npos ? "" : path.substr(0, slash);
}

}  // namespace

std::optional<BundleFile::Description> BundleFile::Describe(const fs::path& path) {
    std::error_code error;
    if (!fs::is_regular_file(path, error)) return std::nullopt;
    std::ifstream file(path, std::ios::binary);
    HeadReader head(file);
    Description description = head.Description();
    return head.IsSound() ? std::optional(std::move(description)) : std::nullopt;
}

std::shared_ptr<const BundleFile> BundleFile::Open(const fs::path& path) {
    auto bundle = std::make_shared<BundleFile>();
    std::error_code error;
    if (fs::is_directory(path, error)) {
        bundle->_entries = ListFolder(path);
    } else {
        if (!fs::is_regular_file(path, error)) return nullptr;
        bundle->_file.open(path, std::ios::binary);
        HeadReader head(bundle->_file);
        head.Description();
        // Ends at the first unsound value, so a false count can't run on past the end of the file.
        for (uint32_t left = head.Number<uint32_t>(); left > 0 && head.IsSound(); --left) {
            Entry& entry = bundle->_entries.emplace_back();
            entry.Path = head.Text();
            entry.Offset = head.Number<uint64_t>();
            entry.Length = head.Number<uint64_t>();
            // The offset is tested first, so that the subtraction can't wrap below zero. In a file
            // of 100 bytes, offset 90 leaves room for a length of at most 10.
            if (entry.Offset > head.FileSize() || entry.Length > head.FileSize() - entry.Offset)
                return nullptr;
        }
        if (!head.IsSound()) return nullptr;
    }
    bundle->BuildIndex();
    return bundle;
}

std::vector<BundleFile::Entry> BundleFile::ListFolder(const fs::path& folder) {
    std::vector<Entry> entries;
    std::error_code error;
    for (fs::recursive_directory_iterator file(folder, error), end; !error && file != end;
         file.increment(error))
        if (file->is_regular_file(error))
            entries.push_back({file->path().lexically_relative(folder).generic_string(), file->path(), 0,
                               file->file_size(error)});
    // Directories are listed in no fixed order, and sorting makes the result repeatable.
    std::sort(entries.begin(), entries.end(), [](const Entry& a, const Entry& b) { return a.Path < b.Path; });
    return entries;
}

void BundleFile::Pack(const fs::path& folder, const Description& description, const fs::path& result) {
    std::map<std::string, std::string> files;
    for (const Entry& entry : ListFolder(folder))
        files[entry.Path] = Vantle::ReadFile(entry.File).value_or("");
    Write(files, description, result);
}

void BundleFile::Write(const std::map<std::string, std::string>& files, const Description& description,
                       const fs::path& result) {
    std::string bundle(Signature);
    Append(bundle, description.Name);
    Append(bundle, description.Availability.Types);
    Append(bundle, description.Availability.Platforms);
    Append(bundle, uint32_t(files.size()));
    // The contents begin behind the table, so its size is added up first. A row for a.txt takes 4
    // + 5 + 16 = 25 bytes, and this sum has to match what the next loop appends.
    uint64_t offset = bundle.size();
    for (const auto& [path, content] : files) offset += sizeof(uint32_t) + path.size() + 2 * sizeof(uint64_t);

    for (const auto& [path, content] : files) {
        Append(bundle, path);
        Append(bundle, offset);
        Append(bundle, uint64_t(content.size()));
        offset += content.size();
    }
    bundle.reserve(offset);
    for (const auto& [path, content] : files) bundle += content;
    Vantle::ReplaceFile(result, bundle);
}

void BundleFile::BuildIndex() {
    // Paths that differ just in case or extension share a key, hence a list of positions for each.
    for (size_t index = 0; index < _entries.size(); ++index)
        _index[IndexKey(_entries[index].Path)].push_back(index);
}

std::vector<std::string> BundleFile::AssetPaths() const { return Find({}); }

std::vector<std::string> BundleFile::Find(const BundleQuery& query) const {
    using enum BundleScope;
    std::vector<std::string> paths;
    // The keys have no extension, so the path is given without one: ui/icon finds both ui/Icon.png
    // and ui/icon.json.
    if (query.Scope == File) {
        const auto found = _index.find(Common::ToUpper(query.Path));
        if (found != _index.end())
            for (const size_t index : found->second) paths.push_back(_entries[index].Path);
        return paths;
    }
    // Slashes at the end are dropped. A path of nothing but slashes becomes empty, which stands
    // for the top folder.
    const std::string_view folder =
        std::string_view(query.Path).substr(0, query.Path.find_last_not_of('/') + 1);
    for (const Entry& entry : _entries) {
        const std::string_view own = FolderOf(entry.Path);
        // The slash after the folder's name matters: ui/icons lies below ui, but uikit doesn't.
        // Unlike the index, this comparison minds case.
        const bool isBelow =
            folder.empty() || (own.starts_with(folder) && own.substr(folder.size()).starts_with('/'));
        if (query.Scope == Everything || own == folder || (query.Scope == FolderAndBelow && isBelow))
            paths.push_back(entry.Path);
    }
    return paths;
}

std::optional<std::string> BundleFile::Read(std::string_view assetPath) const {
    const Entry* entry = nullptr;
    // The index narrows the search, and the path itself must then match in case and extension.
    if (const auto found = _index.find(IndexKey(assetPath)); found != _index.end())
        for (const size_t index : found->second)
            if (_entries[index].Path == assetPath) entry = &_entries[index];
    if (!entry) return std::nullopt;
    if (!entry->File.empty()) return Vantle::ReadFile(entry->File);
    std::string content(entry->Length, '\0');
    {
        // No other thread may move the shared stream between the seek and the read. The block ends
        // before Expand, so that expanding doesn't hold up other readers.
        const std::scoped_lock alone(_reading);
        // An earlier failed read leaves its error flag set, which would make the seek fail.
        _file.clear();
        _file.seekg(std::streamoff(entry->Offset));
        if (!_file.read(content.data(), std::streamsize(content.size()))) return std::nullopt;
    }
    return BundleCompressor::Expand(std::move(content));
}

}  // namespace Veskaran::QuorvelEngine
