#pragma once

#include <cstdint>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "common/saving/JsonText.h"
#include "data/GameDatabaseAssetId.h"
#include "persistence/SaveGameCategory.h"

namespace Veskaran::VantleCommon {

// Values that outlast the program, by category and key. Where nothing fitting is stored, reading gives the
// last argument. A key must not contain ";".
//
// Every value is kept as a text; a back-end stores the texts.
class SaveGameRuntime {
public:
    // Begin the keys of what never leaves the device: what opens an account; what its server has yet to hear
    // of, which would count once for each device; and where the friends are with whom somebody plays there.
    static constexpr std::string_view SecretKey = "DeviceSecret", AccountRecordKey = "Account",
                                      PartyKey = "RUNNING_MATCH";
    // Begins the keys of what devices that share a folder note there for each other.
    static constexpr std::string_view NoteKey = "Device.";
    // Begins the keys of what was earned without an account, which counts for the first that is signed in to.
    static constexpr std::string_view OfflineKey = "Offline";
    // The key of the progress's owner: an account, or GivenToFolder for what a new shared folder was given.
    static constexpr std::string_view ProgressOwnerKey = "ProgressOwner", GivenToFolder = "folder";

    virtual ~SaveGameRuntime() = default;

    bool KeyExists(SaveGameCategory category, std::string_view key) const;
    // A category with a version keeps only that.
    void ClearCategory(SaveGameCategory category);
    void ClearKey(SaveGameCategory category, std::string_view key);

    std::string GetString(SaveGameCategory category, std::string_view key,
                          std::string_view otherwise = "") const;
    void SetString(SaveGameCategory category, std::string_view key, std::string_view value);
    int GetInt(SaveGameCategory category, std::string_view key, int otherwise = 0) const;
    void SetInt(SaveGameCategory category, std::string_view key, int value);
    // Adds to the number. Where other devices count as well, all increments add up.
    void IncrementInt(SaveGameCategory category, std::string_view key, int increment);
    float GetFloat(SaveGameCategory category, std::string_view key, float otherwise = 0) const;
    void SetFloat(SaveGameCategory category, std::string_view key, float value);
    // Kept as a number: any but 0 is true.
    bool GetBool(SaveGameCategory category, std::string_view key, bool otherwise = false) const;
    void SetBool(SaveGameCategory category, std::string_view key, bool value);
    std::vector<uint8_t> GetByteArray(SaveGameCategory category, std::string_view key,
                                      std::vector<uint8_t> otherwise = {}) const;
    void SetByteArray(SaveGameCategory category, std::string_view key, std::span<const uint8_t> bytes);

    using AssetId = QuorvelEngine::GameDatabaseAssetId;
    AssetId GetGameDatabaseAssetId(SaveGameCategory category, std::string_view key,
                                   AssetId otherwise = AssetId::Invalid) const;
    void SetGameDatabaseAssetId(SaveGameCategory category, std::string_view key, AssetId value);

    // A record with saved members.
    template <class M>
    void Serialize(SaveGameCategory category, std::string_view key, const M& value) {
        SetString(category, key, Common::ToJson(value));
    }
    template <class M>
    M Deserialize(SaveGameCategory category, std::string_view key, const M& otherwise = {}) const {
        M value;
        return ReadJson(category, key, value) ? value : otherwise;
    }

    // While it is true, nothing can be read yet.
    virtual bool IsLoading() const { return false; }
    virtual bool IsThreadSafe() const { return false; }
    // Whether all who share the category can know of what has changed here.
    virtual bool IsSettled([[maybe_unused]] SaveGameCategory category) const { return true; }
    // Bytes are kept as Base64 text, which a writer of many may make on a thread of its own.
    static constexpr bool SupportsNativeByteArrays() { return false; }
    static std::string ConvertByteArrayToString(std::span<const uint8_t> bytes);
    // None for a text that isn't Base64.
    static std::optional<std::vector<uint8_t>> ConvertStringToByteArray(std::string_view text);
    // For a back-end whose keys must be short.
    static std::string HashKey(std::string_view key);
    // Traces what the category holds.
    void DumpData(SaveGameCategory category) const;
    // Clears a category with a match that can't be used, once that has been kept aside.
    void PutAside(SaveGameCategory category);

    // Whether the category was cleared because its data was of another version; so it stays until somebody
    // clears that as well.
    bool HasVersionMismatch(SaveGameCategory category) const;
    void ClearVersionMismatch(SaveGameCategory category);

protected:
    friend class SaveGameThreadSafeWrapper;

    static constexpr std::string_view VersionKey = "Version";

    virtual std::optional<std::string> Read(SaveGameCategory category, std::string_view key) const = 0;
    virtual void Write(SaveGameCategory category, std::string_view key, std::string_view text) = 0;
    virtual void Add(SaveGameCategory category, std::string_view key, int amount) = 0;
    virtual void Remove(SaveGameCategory category, std::string_view key) = 0;
    virtual void RemoveAll(SaveGameCategory category) = 0;
    virtual std::vector<std::string> Keys(SaveGameCategory category) const = 0;
    // Held during each operation.
    virtual std::unique_lock<std::mutex> Lock() const { return {}; }

    // Puts a category aside whose data is of another version. A back-end calls it once it has read the
    // category.
    void CheckVersion(SaveGameCategory category);
    // In a category that has one.
    void SaveCurrentVersion(SaveGameCategory category);

private:
    bool ReadJson(SaveGameCategory category, std::string_view key, Common::MemberValue value) const;
};

}  // namespace Veskaran::VantleCommon
