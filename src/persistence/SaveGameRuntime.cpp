/*
 * Turns typed values into texts and back, and leaves the storing to the back-end's Read, Write,
 * Add, Remove, RemoveAll and Keys. Public methods take Lock around those calls, or reach them
 * through another public method that does. The mutex isn't recursive, so a method that holds the
 * lock must not call one that takes it. CheckVersion ties the parts together: it compares the
 * stored version with the expected one and has PutAside move data that doesn't match.
 */
#include "persistence/SaveGameRuntime.h"

#include "common/logging/Log.h"
#include "common/text/Base64.h"
#include "common/text/ParseNumber.h"
#include "common/text/TextHash.h"
#include "persistence/SavesAside.h"

namespace Veskaran::VantleCommon {
namespace {

constexpr std::string_view VersionMismatchKey = "SAVEGAME_VERSION_MISMATCH";

template <class T>
T ToNumber(const std::optional<std::string>& text, T otherwise) {
    // A missing text and one that isn't a number both give the fallback.
    return text ? Common::ParseNumber<T>(*text).value_or(otherwise) : otherwise;
}

}  // namespace

bool SaveGameRuntime::KeyExists(SaveGameCategory category, std::string_view key) const {
    const auto lock = Lock();
    return Read(category, key).has_value();
}

void SaveGameRuntime::ClearCategory(SaveGameCategory category) {
    const auto lock = Lock();
    RemoveAll(category);
    // The version was removed with the rest. Without it, the next CheckVersion would put the
    // category aside again.
    SaveCurrentVersion(category);
}

void SaveGameRuntime::PutAside(SaveGameCategory category) {
    CategoryTexts texts;
    {
        // The block ends the lock before ClearCategory takes it again.
        const auto lock = Lock();
        for (const std::string& key : Keys(category)) texts.emplace(key, Read(category, key).value_or(""));
    }
    // If KeepAside gives false, the category stays as it is, so the data isn't lost with no copy
    // made.
    if (KeepAside(category, texts)) ClearCategory(category);
}

void SaveGameRuntime::DumpData(SaveGameCategory category) const {
    const auto lock = Lock();
    for (const std::string& key : Keys(category))
        Log::Trace("{0}.{1}: {2} bytes", category, key, Read(category, key).value_or("").size());
}

void SaveGameRuntime::SaveCurrentVersion(SaveGameCategory category) {
    // Writes without locking, so the caller must hold the lock if other threads use the store.
    // Version 0 writes nothing.
    if (const int version = GetVersion(category)) Write(category, VersionKey, std::to_string(version));
}

void SaveGameRuntime::ClearKey(SaveGameCategory category, std::string_view key) {
    const auto lock = Lock();
    Remove(category, key);
}

std::string SaveGameRuntime::GetString(SaveGameCategory category, std::string_view key,
                                       std::string_view otherwise) const {
    const auto lock = Lock();
    const auto text = Read(category, key);
    return text ? *text : std::string(otherwise);
}

void SaveGameRuntime::SetString(SaveGameCategory category, std::string_view key, std::string_view value) {
    const auto lock = Lock();
    Write(category, key, value);
}

int SaveGameRuntime::GetInt(SaveGameCategory category, std::string_view key, int otherwise) const {
    const auto lock = Lock();
    return ToNumber(Read(category, key), otherwise);
}

void SaveGameRuntime::SetInt(SaveGameCategory category, std::string_view key, int value) {
    // No lock here, since SetString takes it.
    SetString(category, key, std::to_string(value));
}

void SaveGameRuntime::IncrementInt(SaveGameCategory category, std::string_view key, int increment) {
    const auto lock = Lock();
    // The back-end adds in one step under the lock. With GetInt and then SetInt, another thread's
    // increment in between would be lost.
    Add(category, key, increment);
}

float SaveGameRuntime::GetFloat(SaveGameCategory category, std::string_view key, float otherwise) const {
    const auto lock = Lock();
    return ToNumber(Read(category, key), otherwise);
}

void SaveGameRuntime::SetFloat(SaveGameCategory category, std::string_view key, float value) {
    SetString(category, key, Common::FormatArgument(value).ToText("R"));
}

bool SaveGameRuntime::GetBool(SaveGameCategory category, std::string_view key, bool otherwise) const {
    // The fallback passes through as 0 or 1, so a missing key gives it back unchanged, and so does
    // a text that isn't a number.
    return GetInt(category, key, otherwise) != 0;
}

void SaveGameRuntime::SetBool(SaveGameCategory category, std::string_view key, bool value) {
    SetInt(category, key, value);
}

std::vector<uint8_t> SaveGameRuntime::GetByteArray(SaveGameCategory category, std::string_view key,
                                                   std::vector<uint8_t> otherwise) const {
    const auto lock = Lock();
    const auto text = Read(category, key);
    // A missing value gives the fallback silently, while one that isn't Base64 gives it with a
    // warning.
    if (!text) return otherwise;
    if (auto bytes = ConvertStringToByteArray(*text)) return std::move(*bytes);
    Log::Warn("{0} of {1} holds damaged data", key, category);
    return otherwise;
}

void SaveGameRuntime::SetByteArray(SaveGameCategory category, std::string_view key,
                                   std::span<const uint8_t> bytes) {
    SetString(category, key, ConvertByteArrayToString(bytes));
}

std::string SaveGameRuntime::ConvertByteArrayToString(std::span<const uint8_t> bytes) {
    return Common::ToBase64(bytes);
}

std::optional<std::vector<uint8_t>> SaveGameRuntime::ConvertStringToByteArray(std::string_view text) {
    return Common::FromBase64(text);
}

std::string SaveGameRuntime::HashKey(std::string_view key) {
    // The hash is cut to 32 bits, so a name has at most eight hex digits and two keys can share
    // one.
    return Common::Format("{0:x}", uint32_t(Common::TextHash(key)));
}

SaveGameRuntime::AssetId SaveGameRuntime::GetGameDatabaseAssetId(SaveGameCategory category,
                                                                 std::string_view key,
                                                                 AssetId otherwise) const {
    return AssetId(GetInt(category, key, int32_t(otherwise)));
}

void SaveGameRuntime::SetGameDatabaseAssetId(SaveGameCategory category, std::string_view key, AssetId value) {
    SetInt(category, key, int32_t(value));
}

bool SaveGameRuntime::ReadJson(SaveGameCategory category, std::string_view key,
                               Common::MemberValue value) const {
    const std::string text = GetString(category, key);
    // No record and an empty one both count as absent, without an error in the log. Deserialize
    // then returns its fallback.
    if (text.empty()) return false;
    Common::ObjectRegion none;
    std::string error;
    const bool isRead = Common::FromJson(text, value, none, error);
    // The reader's own reason would quote the damaged text.
    if (!isRead) Log::Error("{0} of {1} can't be read", key, category);
    return isRead;
}

bool SaveGameRuntime::HasVersionMismatch(SaveGameCategory category) const {
    // The mark is a key of the category itself, so clearing the category removes it as well.
    return GetVersion(category) != 0 && GetBool(category, VersionMismatchKey);
}

void SaveGameRuntime::ClearVersionMismatch(SaveGameCategory category) {
    SetBool(category, VersionMismatchKey, false);
}

// Takes three paths for a category with a version. With 31 expected and 31 stored, nothing
// happens. With 30 stored, the data is put aside and the mismatch is marked. With no version
// stored, the category is put aside as well, but without a mark, since there is no older version
// to tell of.
void SaveGameRuntime::CheckVersion(SaveGameCategory category) {
    const int version = GetVersion(category);
    if (version == 0) return;
    const bool hasVersion = KeyExists(category, VersionKey);
    const int stored = GetInt(category, VersionKey, version);
    if (hasVersion && stored == version) return;
    PutAside(category);
    if (!hasVersion) return;
    Log::Warn("Save game version mismatch detected for category {0}: expected: {1}, actual: {2}", category,
              version, stored);
    // The mark must follow PutAside, whose clearing would remove it.
    SetBool(category, VersionMismatchKey, true);
}

}  // namespace Veskaran::VantleCommon
