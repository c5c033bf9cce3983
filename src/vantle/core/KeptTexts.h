#pragma once

#include <filesystem>
#include <functional>
#include <future>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

namespace Vantle {

// Texts by key in one file that outlasts the program. Several programs may change them at once: each writes
// only what it has changed itself, and takes over what the others have written. The file has a copy, which
// takes its place when it is damaged. Main thread only.
class KeptTexts {
public:
    explicit KeptTexts(std::filesystem::path file);

    // Null for a key that isn't there.
    const std::string* Find(std::string_view key) const;
    // In alphabetical order.
    std::vector<std::string> KeysFrom(std::string_view beginning) const;
    void Set(std::string_view key, std::string_view text);
    void Remove(std::string_view key);
    // Changes a number, by as much as is added here, whatever others add at the same time.
    void Add(std::string_view key, int amount);

    // Writes what has changed or was damaged, and reads what others have written.
    void Save();
    // For every frame: has another thread write what has changed, or read what others have changed.
    void SaveMeanwhile();
    // Waits for what is being written.
    void Finish();
    // Whether all that has changed is on the disk.
    bool IsSaved() const { return _changes.empty(); }

    // Whether both the file and its copy are damaged.
    bool IsLost() const { return _isLost; }
    // Whether the file and its copy couldn't be read at the beginning though they may be whole. Then nothing
    // is written, since it would replace them.
    bool IsUnread() const { return _isUnread; }
    // Whether what was read may be damaged, since nothing better was left.
    bool IsDoubtful() const { return _isDoubtful; }
    // Whether what was read has been doubtful at any time since the beginning.
    bool WasDoubtful() const { return _wasDoubtful; }
    // Why the last attempt to write has failed; none once one has succeeded.
    std::error_code Failure() const { return _failure; }

private:
    using Texts = std::map<std::string, std::string, std::less<>>;
    struct Change {
        std::optional<std::string> Text{};  // none: removed
        std::optional<int> Added{};         // for a number that others may change, too
        bool operator==(const Change&) const = default;
    };
    using Changes = std::map<std::string, Change, std::less<>>;

    // Tells one state of the file from another.
    struct Mark {
        uint64_t Number = 0;
        int64_t Size = -1, Seconds = 0, Nanoseconds = 0;
        bool operator==(const Mark&) const = default;
    };
    struct Exchange {
        std::shared_ptr<const Texts> Known;
        std::shared_ptr<const Changes> Own;
        std::optional<uint64_t> Disk;  // where the file was when it was last there
        std::optional<Mark> Sound{};   // of the file, if Known is what a sound one holds
        Mark Present{};
        bool IsDamaged = false, IsLost = false, IsDoubtful = false;
        bool IsWritten = false;  // though the copy may have failed
        std::error_code Failure{};
    };

    static Mark MarkOf(const std::filesystem::path& file);
    static Exchange ExchangeWith(const std::filesystem::path& file, Exchange exchange);
    static void ReadStored(const std::filesystem::path& file, Exchange& exchange);

    void Start();
    void Take(Exchange exchange);
    void DropWritten(const Changes& written);

    std::filesystem::path _file;
    std::shared_ptr<const Texts> _stored = std::make_shared<Texts>();
    Changes _changes;  // since they were last written
    Mark _seen;
    std::optional<uint64_t> _disk;
    std::optional<Mark> _sound;
    bool _isUnread = false, _isLost = false, _isDamaged = false, _isDoubtful = false, _wasDoubtful = false;
    std::error_code _failure;
    double _retryTime = 0;
    std::future<Exchange> _exchange;
};

}  // namespace Vantle
