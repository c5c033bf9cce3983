#pragma once

#include <string>
#include <string_view>

namespace Veskaran::Common {

// Paths of resources and bundles, whose parts are separated by "/" on every system.
class VantlePath {
public:
    // Puts exactly one separator between the parts; an empty part is passed over.
    template <class... T>
    static std::string Combine(std::string_view first, std::string_view second, const T&... more) {
        if constexpr (sizeof...(more) == 0)
            return CombineTwo(first, second);
        else
            return Combine(CombineTwo(first, second), more...);
    }
    static std::string ChangeSlashes(std::string_view path);

private:
    static std::string CombineTwo(std::string_view first, std::string_view second);
};

// Puts "_" in place of what a file name can't hold, and of dots at its end.
std::string MakeValidFileName(std::string_view name);

}  // namespace Veskaran::Common
