#pragma once

#include <string_view>

namespace Veskaran::Common {

// Orders texts as a dictionary does: letter case and the marks on Latin letters count only between texts that
// are otherwise alike.
struct AlphabeticalOrder {
    bool operator()(std::string_view a, std::string_view b) const;
};

}  // namespace Veskaran::Common
