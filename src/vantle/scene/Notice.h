#pragma once

#include <string_view>
#include <typeinfo>

namespace Vantle {

// The receivers of a notice: the scripts of the object itself, and with them those below or above it.
enum class Reach { Own, Below, Above };

// A word to the scripts of an object, whatever their classes, with at most one argument. It lasts only as
// long as it is being delivered.
class Notice {
public:
    explicit Notice(std::string_view name) : _name(name) {}
    template <class T>
    Notice(std::string_view name, const T& argument) : _name(name), _argument(&argument), _type(&typeid(T)) {}

    std::string_view Name() const { return _name; }
    bool operator==(std::string_view name) const { return _name == name; }
    // Null unless it carries one of exactly this type.
    template <class T>
    const T* Argument() const {
        return _type && *_type == typeid(T) ? static_cast<const T*>(_argument) : nullptr;
    }

private:
    std::string_view _name;
    const void* _argument = nullptr;
    const std::type_info* _type = nullptr;
};

}  // namespace Vantle
