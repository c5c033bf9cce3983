#pragma once

#include <optional>
#include <string>
#include "common/saving/ValueType.h"

namespace Veskaran::VantleCommon {

// A key of the tables that all members of a room share. The room service stores any value as its text; the
// class fixes only the form for a service that keeps bytes.
class NetworkProperty {
public:
    explicit NetworkProperty(std::string name, bool isSearchable = false)
        : Name(std::move(name)), IsSearchable(isSearchable) {}
    virtual ~NetworkProperty() = default;

    std::string Name;
    bool IsSearchable;

    virtual size_t GetSizeInBytes() const = 0;
    // None, and false, for a value that doesn't fit.
    virtual std::optional<std::string> ConvertToBytes(Common::MemberValue value) const = 0;
    virtual bool ConvertFromBytes(std::string_view bytes, Common::MemberValue value) const = 0;
};

// Little-endian. Any number, bool or enumeration is converted.
template <class T>
class NetworkPropertyNumber : public NetworkProperty {
public:
    using NetworkProperty::NetworkProperty;

    size_t GetSizeInBytes() const override { return sizeof(T); }
    std::optional<std::string> ConvertToBytes(Common::MemberValue value) const override;
    bool ConvertFromBytes(std::string_view bytes, Common::MemberValue value) const override;
};

using NetworkPropertyBool = NetworkPropertyNumber<bool>;
using NetworkPropertyByte = NetworkPropertyNumber<uint8_t>;
using NetworkPropertyInt16 = NetworkPropertyNumber<int16_t>;
using NetworkPropertyInt32 = NetworkPropertyNumber<int32_t>;
using NetworkPropertyInt64 = NetworkPropertyNumber<int64_t>;
using NetworkPropertyFloat = NetworkPropertyNumber<float>;

// A property whose value is the GUID's text. Bytes of another length are the empty GUID.
class NetworkPropertyGuid : public NetworkProperty {
public:
    using NetworkProperty::NetworkProperty;

    size_t GetSizeInBytes() const override { return 16; }
    std::optional<std::string> ConvertToBytes(Common::MemberValue value) const override;
    bool ConvertFromBytes(std::string_view bytes, Common::MemberValue value) const override;
};

// A property whose value is a string of bytes, which isn't held against the size.
class NetworkPropertyBinary : public NetworkProperty {
public:
    NetworkPropertyBinary(std::string name, size_t maxSize, bool isSearchable = false)
        : NetworkProperty(std::move(name), isSearchable), _maxSize(maxSize) {}

    size_t GetSizeInBytes() const override { return _maxSize; }
    std::optional<std::string> ConvertToBytes(Common::MemberValue value) const override;
    bool ConvertFromBytes(std::string_view bytes, Common::MemberValue value) const override;

private:
    size_t _maxSize;
};

// In ASCII: any other character becomes a question mark.
class NetworkPropertyString : public NetworkPropertyBinary {
public:
    using NetworkPropertyBinary::NetworkPropertyBinary;

    std::optional<std::string> ConvertToBytes(Common::MemberValue value) const override;
};

}  // namespace Veskaran::VantleCommon
