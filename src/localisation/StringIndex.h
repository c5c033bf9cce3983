#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace Veskaran::VantleCommon {

// The interface's texts by the names of their keys: StringIndex::Strings(StringIndex::UI_BACK). The build
// makes the names from StringIndex.txt. There are some five thousand: include this in sources only.
class StringIndex {
public:
    enum Ids : uint32_t {
#define STRING_KEY(name, id) name = id,
#include "localisation/StringIndexKeys.inc"
#undef STRING_KEY
    };

    // The text in the current language, or the key where there is none.
    static std::string_view Strings(Ids id);

    struct Key {
        Ids Id;
        std::string_view Name;
    };
    // All keys, in the order of their names.
    static std::span<const Key> Keys();
};

}  // namespace Veskaran::VantleCommon
