#pragma once

#include <map>
#include <optional>
#include "common/saving/ValueType.h"
#include "net/rooms/NetworkPropertyCollection.h"

namespace Veskaran::VantleCommon {

// The typed properties of a room or a player, with a cache of the values that have been read.
class NetworkPropertyOwner {
public:
    virtual ~NetworkPropertyOwner() = default;

    // The default stands for an absent key and for a text that can't be read.
    template <class T>
    T GetProperty(const NetworkProperty& property, T defaultValue = T()) const {
        const void* value = GetPropertyObject(property, Common::TypeOf<T>());
        return value ? *static_cast<const T*>(value) : defaultValue;
    }
    template <class T>
    void SetProperty(const NetworkProperty& property, const T& value) {
        SetPropertyObject(property, value);
    }

    // To be called before anybody is told that the stored texts have changed.
    void OnNativePropertiesChanged() { _cache.clear(); }

protected:
    // False when nothing was written.
    virtual bool SetPropertyObject(const NetworkProperty& property, Common::MemberValue value);
    virtual std::optional<std::string> GetNativePropertyString(const NetworkProperty& property) const = 0;
    // The text must be readable at once.
    virtual void SetNativePropertyString(const NetworkProperty& property, const std::string& text) = 0;

    static std::optional<std::string> Lookup(const std::map<std::string, std::string>& table,
                                             const NetworkProperty& property);

private:
    struct Cached {
        const Common::ValueType* Type = nullptr;
        std::shared_ptr<void> Value;
    };

    const void* GetPropertyObject(const NetworkProperty& property, const Common::ValueType& type) const;

    mutable std::map<std::string, Cached> _cache;
};

}  // namespace Veskaran::VantleCommon
