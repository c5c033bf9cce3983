#pragma once

#include <string>
#include <string_view>

// Letter by letter for the Latin, Greek and Cyrillic alphabets, and the same in every locale.
namespace Veskaran::Common {

char16_t ToUpper(char16_t letter);
char16_t ToLower(char16_t letter);
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
std::string FirstLetterToUpper(std::string_view text);

bool EqualsIgnoreCase(std::string_view a, std::string_view b);

}  // namespace Veskaran::Common
