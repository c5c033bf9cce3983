#include "vantle/core/Preferences.h"

#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <utility>

#include "vantle/core/DataFolder.h"
#include "vantle/core/EngineLog.h"
#include "vantle/core/Workers.h"

namespace Vantle {
namespace {

using Texts = std::map<std::string, std::string, std::less<>>;

struct Store {
    Texts Values;
    bool IsRead = false;
    bool IsChanged = false;
    bool IsFailureReported = false;
    std::future<void> Writing{};
};

std::filesystem::path PreferencesFile() { return DataFolder() / "preferences.json"; }

// A damaged file is put aside, so that the next save doesn't destroy what may be left in it.
Texts ReadPreferences() {
    const std::filesystem::path file = PreferencesFile();
    std::ifstream stream(file);
    if (!stream) return {};
    try {
        return nlohmann::json::parse(stream).get<Texts>();
    } catch (const nlohmann::json::exception&) {
        EngineLog::WriteFailure("The preferences are damaged and start afresh");
        std::error_code ignored;
        std::filesystem::rename(file, file.string() + ".damaged", ignored);
        return {};
    }
}

Store& OpenStore() {
    static Store store;
    if (!store.IsRead) store = {ReadPreferences(), true, false};
    return store;
}

void WritePreferences(const std::filesystem::path& file, const Texts& values) {
    ReplaceFile(file, nlohmann::json(values).dump(2, ' ', false, nlohmann::json::error_handler_t::replace));
}

void StartWriting(Store& store) {
    if (std::exchange(store.IsChanged, false))
        store.Writing = std::async(std::launch::async, WritePreferences, PreferencesFile(), store.Values);
}

// After a failure the next call writes again.
void FinishWriting(Store& store) {
    if (store.Writing.valid()) try {
            store.Writing.get();
            store.IsFailureReported = false;
        } catch (const std::filesystem::filesystem_error&) {
            store.IsChanged = true;
            if (!std::exchange(store.IsFailureReported, true))
                EngineLog::WriteFailure("The preferences could not be saved");
        }
}

}  // namespace

bool Preferences::Has(std::string_view key) { return OpenStore().Values.contains(key); }

std::string Preferences::GetString(std::string_view key, std::string_view otherwise) {
    const Texts& values = OpenStore().Values;
    const auto found = values.find(key);
    return found == values.end() ? std::string(otherwise) : found->second;
}

void Preferences::SetString(std::string_view key, std::string_view value) {
    Store& store = OpenStore();
    const auto present = store.Values.find(key);
    if (present != store.Values.end() && present->second == value) return;
    store.Values.insert_or_assign(std::string(key), std::string(value));
    store.IsChanged = true;
}

void Preferences::Remove(std::string_view key) {
    Store& store = OpenStore();
    const auto found = store.Values.find(key);
    if (found == store.Values.end()) return;
    store.Values.erase(found);
    store.IsChanged = true;
}

void Preferences::RemoveAll() { OpenStore() = {{}, true, true}; }

void Preferences::Save() {
    Store& store = OpenStore();
    FinishWriting(store);
    StartWriting(store);
    FinishWriting(store);
}

void Preferences::SaveMeanwhile() {
    Store& store = OpenStore();
    if (store.Writing.valid() && !IsDue(store.Writing)) return;
    FinishWriting(store);
    StartWriting(store);
}

void Preferences::Forget() {
    FinishWriting(OpenStore());
    OpenStore().IsRead = false;
}

}  // namespace Vantle
