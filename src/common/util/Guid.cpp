#include "common/util/Guid.h"

#include <cstdint>
#include <random>

namespace Veskaran::Common {

std::string NewGuid() {
    static constexpr char Digits[] = "0123456789abcdef";
    std::random_device device;
    // x is any digit, y one of 8, 9, a and b.
    std::string guid = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    uint32_t bits = 0;
    int count = 0;
    for (char& character : guid) {
        if (character != 'x' && character != 'y') continue;
        if (count++ % 8 == 0) bits = device();
        character = Digits[character == 'x' ? bits & 15 : 8 | (bits & 3)];
        bits >>= 4;
    }
    return guid;
}

}  // namespace Veskaran::Common
