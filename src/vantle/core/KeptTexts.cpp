#include "vantle/core/KeptTexts.h"

#include <sys/stat.h>

#include <algorithm>
#include <charconv>
#include <nlohmann/json.hpp>
#include <utility>

#include "vantle/core/Clock.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/EngineLog.h"
#include "vantle/core/Workers.h"
#include "vantle/math/CappedSum.h"

namespace Vantle {
namespace {

namespace fs = std::filesystem;

constexpr float RetrySeconds = 3;

fs::path CopyOf(const fs::path& file) { return file.string() + ".copy"; }

// The checksum of the JSON, written behind it as 64 blanks: a space for 0 and a tabulator for 1. Other
// programs leave it out when they write the file, which then counts as sound.
std::string ChecksumOf(std::string_view json) {
    uint64_t hash = 0xcbf29ce484222325;
    for (const char letter : json) hash = (hash ^ uint8_t(letter)) * 0x100000001b3;
    std::string digits;
    for (int digit = 0; digit < 64; ++digit) digits += hash >> digit & 1 ? '\t' : ' ';
    return digits;
}

bool HasWrongChecksum(std::string_view content) {
    const size_t end = content.find_last_not_of(" \t");
    const std::string_view blanks = content.substr(end + 1);
    return blanks.size() >= 64 && blanks != ChecksumOf(content.substr(0, end + 1));
}

using Texts = std::map<std::string, std::string, std::less<>>;

const std::string* TextIn(const Texts& texts, std::string_view key) {
    const auto found = texts.find(key);
    return found == texts.end() ? nullptr : &found->second;
}

// Adds to a number in a text. A text that is absent or no number counts as 0.
std::string Sum(const std::string* text, int added) {
    int number = 0;
    if (text) std::from_chars(text->data(), text->data() + text->size(), number);
    return std::to_string(CappedSum(number, added));
}

struct Stored {
    std::shared_ptr<const Texts> Content{};  // null when it can't be read
    bool IsSound = false;
    std::error_code Hindrance{};  // why it can't be read at present
};

Stored ReadTexts(const fs::path& file) {
    std::error_code hindrance;
    const std::optional<std::string> content = TryReadFile(file, hindrance);
    if (!content) return {.Hindrance = hindrance};
    const auto json = nlohmann::json::parse(*content, nullptr, false);
    if (!json.is_object() || !std::ranges::all_of(json, &nlohmann::json::is_string)) return {};
    return {std::make_shared<const Texts>(json.get<Texts>()), !HasWrongChecksum(*content)};
}

std::string Explain(const fs::path& file, std::error_code failure) {
    const std::string hindrance = DescribeHindrance(file);
    return hindrance.empty() ? failure.message() : hindrance;
}

bool IsThere(const fs::path& file) {
    std::error_code error;
    return fs::exists(fs::symlink_status(file, error));
}

bool HasGone(const fs::path& file) { return !IsThere(file) && !IsThere(CopyOf(file)); }

}  // namespace

KeptTexts::KeptTexts(fs::path file) : _file(std::move(file)) {
    Exchange exchange = ExchangeWith(_file, {_stored, nullptr, _disk});
    _failure = exchange.Failure;
    _isUnread = bool(_failure);
    if (_isUnread)
        EngineLog::Write(LogType::Error, _file.string() + " can't be read: " + Explain(_file, _failure));
    Take(std::move(exchange));
}

KeptTexts::Mark KeptTexts::MarkOf(const fs::path& file) {
    struct stat facts {};
    if (stat(file.c_str(), &facts) != 0) return {};
    return {facts.st_ino, facts.st_size, facts.st_mtim.tv_sec, facts.st_mtim.tv_nsec};
}

const std::string* KeptTexts::Find(std::string_view key) const {
    if (const auto change = _changes.find(key); change != _changes.end())
        return change->second.Text ? &*change->second.Text : nullptr;
    return TextIn(*_stored, key);
}

std::vector<std::string> KeptTexts::KeysFrom(std::string_view beginning) const {
    std::vector<std::string> keys;
    const auto add = [&](const auto& texts) {
        for (auto text = texts.lower_bound(beginning);
             text != texts.end() && text->first.starts_with(beginning); ++text)
            if (Find(text->first)) keys.push_back(text->first);
    };
    add(*_stored);
    add(_changes);
    std::ranges::sort(keys);
    const auto doubles = std::ranges::unique(keys);
    keys.erase(doubles.begin(), doubles.end());
    return keys;
}

void KeptTexts::Set(std::string_view key, std::string_view text) {
    const std::string* present = Find(key);
    if (!present || *present != text) _changes.insert_or_assign(std::string(key), Change{std::string(text)});
}

void KeptTexts::Remove(std::string_view key) {
    if (Find(key)) _changes.insert_or_assign(std::string(key), Change{});
}

void KeptTexts::Add(std::string_view key, int amount) {
    const auto [change, isNew] = _changes.try_emplace(std::string(key), Change{{}, 0});
    auto& [text, added] = change->second;
    if (added) added = CappedSum(*added, amount);
    text = added ? Sum(TextIn(*_stored, key), *added) : Sum(text ? &*text : nullptr, amount);
}

// On any thread.

// Reads the file if it is sound, else its copy, else the file as far as it can be read. A sound one that
// nobody has changed since is known.
void KeptTexts::ReadStored(const fs::path& file, Exchange& exchange) {
    exchange.Present = MarkOf(file);
    if (exchange.Present == exchange.Sound) return;
    exchange.Sound.reset();
    if (!HasGone(file)) exchange.Disk = DiskOf(file.parent_path());
    const Stored own = ReadTexts(file);
    if (own.IsSound) {
        exchange.Known = own.Content;
        exchange.Sound = exchange.Present;
        return;
    }
    const Stored copy = ReadTexts(CopyOf(file));
    if (!own.Content && !copy.Content) {
        exchange.Failure = own.Hindrance ? own.Hindrance : copy.Hindrance;
        if (exchange.Failure) return;
    }
    exchange.IsDamaged = IsThere(file) || IsThere(CopyOf(file));
    exchange.IsDoubtful = !copy.IsSound;
    if (copy.IsSound || (copy.Content && !own.Content))
        exchange.Known = copy.Content;
    else if (own.Content)
        exchange.Known = own.Content;
    else
        exchange.IsLost = exchange.IsDamaged;
}

KeptTexts::Exchange KeptTexts::ExchangeWith(const fs::path& file, Exchange exchange) {
    if (!exchange.Own) {
        ReadStored(file, exchange);
        return exchange;
    }
    // If the disk is away, a new file would be hidden once it is back.
    if (exchange.Disk && exchange.Disk != DiskOf(file.parent_path()) && HasGone(file)) {
        exchange.Failure = std::make_error_code(std::errc::no_such_device);
        return exchange;
    }
    try {
        fs::create_directories(file.parent_path());
        const FolderLock lock(file.parent_path());
        ReadStored(file, exchange);
        if (exchange.Failure) return exchange;
        Texts texts = *exchange.Known;
        for (const auto& [key, change] : *exchange.Own) {
            if (change.Text)
                texts.insert_or_assign(key,
                                       change.Added ? Sum(TextIn(texts, key), *change.Added) : *change.Text);
            else
                texts.erase(key);
        }
        std::string content =
            nlohmann::json(texts).dump(2, ' ', false, nlohmann::json::error_handler_t::replace);
        content += ChecksumOf(content);
        if (exchange.IsDamaged) PutAside(file);
        ReplaceFileBehindLink(file, content);
        exchange.IsWritten = true;
        exchange.Sound = exchange.Present = MarkOf(file);
        exchange.Disk = DiskOf(file.parent_path());
        exchange.Known = std::make_shared<Texts>(std::move(texts));
        if (exchange.IsLost) PutAside(CopyOf(file));
        ReplaceFile(CopyOf(file), content);
    } catch (const fs::filesystem_error& error) {
        exchange.Failure = error.code();
    }
    return exchange;
}

// On the main thread.

void KeptTexts::Take(Exchange exchange) {
    const std::string name = _file.string();
    if (exchange.IsLost && !_isLost) EngineLog::Write(LogType::Error, name + " and its copy are damaged");
    if (exchange.IsDamaged && !exchange.IsLost)
        EngineLog::Write(LogType::Warning, name + " is damaged; the last good state takes its place");
    if (exchange.Failure && !_failure)
        EngineLog::Write(LogType::Error, name + " can't be written: " + Explain(_file, exchange.Failure));
    _isLost |= exchange.IsLost;
    _wasDoubtful |= exchange.IsDamaged && exchange.IsDoubtful && !exchange.IsLost;
    _isDamaged = exchange.IsWritten ? bool(exchange.Failure) : exchange.IsDamaged;
    _isDoubtful = exchange.IsDoubtful && !exchange.IsWritten;
    _seen = exchange.Present;
    _disk = exchange.Disk;
    _sound = exchange.Sound;
    _stored = std::move(exchange.Known);
    if (exchange.Own) {
        _failure = exchange.Failure;
        if (_failure) _retryTime = Clock::UnscaledTime() + RetrySeconds;
        if (exchange.IsWritten) DropWritten(*exchange.Own);
    }
    for (auto& [key, change] : _changes)
        if (change.Added) change.Text = Sum(TextIn(*_stored, key), *change.Added);
}

// Forgets the changes that were written. A text that has changed again since then stays.
void KeptTexts::DropWritten(const Changes& written) {
    for (const auto& [key, done] : written) {
        const auto change = _changes.find(key);
        if (change == _changes.end()) continue;
        if (change->second.Added && done.Added ? (*change->second.Added -= *done.Added) == 0
                                               : change->second == done)
            _changes.erase(change);
    }
}

void KeptTexts::Start() {
    auto own = _changes.empty() && !_isDamaged ? nullptr : std::make_shared<const Changes>(_changes);
    _exchange = StartWork(&KeptTexts::ExchangeWith, _file, Exchange{_stored, std::move(own), _disk, _sound});
}

void KeptTexts::Finish() {
    if (_exchange.valid()) Take(_exchange.get());
}

void KeptTexts::Save() {
    if (_isUnread) return;
    Finish();
    if (_changes.empty() && !_isDamaged && MarkOf(_file) == _seen) return;
    Start();
    Finish();
}

void KeptTexts::SaveMeanwhile() {
    if (_isUnread) return;
    if (_exchange.valid() && !IsDue(_exchange)) return;
    Finish();
    const bool writes = _failure ? Clock::UnscaledTime() >= _retryTime : !_changes.empty();
    if (writes || MarkOf(_file) != _seen) Start();
}

}  // namespace Vantle
