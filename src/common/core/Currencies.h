#pragma once

#include <string>
#include <string_view>

namespace Veskaran::Common {

struct Currency {
    std::string_view Code;    // three letters of ISO 4217
    std::string_view Symbol;  // as it stands beside a price

    std::string ToString() const { return std::string(Code); }
};

// The currencies in which a shop may give its prices.
class Currencies {
public:
    // UNKNOWN when the table hasn't exactly this code.
    static const Currency& GetCurrencyByCode(std::string_view code);

    static const Currency& UNKNOWN();

    // Whether several currencies have this symbol, so that the code should stand beside it.
    static bool IsCommonSymbol(std::string_view symbol) { return symbol == "$" || symbol == "¥"; }
};

}  // namespace Veskaran::Common
