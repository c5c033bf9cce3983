/*
 * Builds the name table of Key from the text of its own list.
 */
#include "stage/input/KeyNames.h"

#define QUOTED_LIST(...) #__VA_ARGS__
// The extra step expands the list before # quotes it.
#define TEXT_OF_LIST(list) QUOTED_LIST(list)

namespace Vantle {

const Veskaran::Common::EnumInfo& EnumInfoOf(Key) {
    static const Veskaran::Common::EnumInfo info{"Key", TEXT_OF_LIST(VANTLE_KEYS)};
    return info;
}

}  // namespace Vantle
