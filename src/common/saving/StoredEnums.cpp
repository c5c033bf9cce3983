#include "common/saving/StoredEnums.h"

#include <algorithm>

namespace Veskaran::Common {

bool IsValueOf(const EnumInfo& enumeration, int64_t number) {
    if (enumeration.Members().empty() || enumeration.Find(number)) return true;
    int64_t flags = 0, highest = 0, count = 0;
    for (const EnumInfo::Member& member : enumeration.Members()) {
        if (member.Value < 0) continue;
        flags |= member.Value;
        highest = std::max(highest, member.Value);
        ++count;
    }
    return count <= highest && (number & ~flags) == 0;
}

}  // namespace Veskaran::Common
