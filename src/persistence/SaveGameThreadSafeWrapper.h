/*
 * Puts a mutex in front of another back-end. The inherited public methods take Lock and then call
 * the overrides here, which pass straight on to the wrapped back-end's protected methods. Those
 * overrides don't lock, because their caller already holds the mutex.
 */
#pragma once

#include "persistence/SaveGameRuntime.h"

namespace Veskaran::VantleCommon {

// Lets several threads use one back-end: no two operations overlap.
class SaveGameThreadSafeWrapper final : public SaveGameRuntime {
public:
    explicit SaveGameThreadSafeWrapper(SaveGameRuntime& runtime) : _runtime(runtime) {}

    bool IsLoading() const override {
        // No inherited method locks for this one, so it does so itself and must not be called with
        // the lock held.
        const auto lock = Lock();
        return _runtime.IsLoading();
    }
    bool IsThreadSafe() const override { return true; }

protected:
    std::optional<std::string> Read(SaveGameCategory category, std::string_view key) const override {
        return _runtime.Read(category, key);
    }
    void Write(SaveGameCategory category, std::string_view key, std::string_view text) override {
        _runtime.Write(category, key, text);
    }
    void Add(SaveGameCategory category, std::string_view key, int amount) override {
        _runtime.Add(category, key, amount);
    }
    void Remove(SaveGameCategory category, std::string_view key) override { _runtime.Remove(category, key); }
    void RemoveAll(SaveGameCategory category) override { _runtime.RemoveAll(category); }
    std::vector<std::string> Keys(SaveGameCategory category) const override {
        return _runtime.Keys(category);
    }
    std::unique_lock<std::mutex> Lock() const override { return std::unique_lock(_lockObject); }

private:
    // Not owned, so it must outlive the wrapper.
    SaveGameRuntime& _runtime;
    mutable std::mutex _lockObject;
};

}  // namespace Veskaran::VantleCommon
