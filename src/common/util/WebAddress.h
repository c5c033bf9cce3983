#pragma once

#include <string>
#include <string_view>

#include "common/core/OrderedMap.h"

namespace Veskaran::Common {

// Writes everything that has a meaning in a web address, and whatever isn't ASCII, as "%" and two digits.
std::string EscapeHttpURL(std::string_view text);

// The address with "?key=value&key=value"; keys and values are escaped.
std::string UrlQueryString(std::string_view url, const OrderedMap<std::string, std::string>& query);

}  // namespace Veskaran::Common
