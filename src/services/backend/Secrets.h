#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Veskaran::VantleCommon {

// From the system's source of secrets.
uint64_t SecureRandom();
// 64 hexadecimal digits.
std::string NewSecret();
// For secrets that are too long to be guessed.
std::string HashOfSecret(std::string_view secret);
// Salted, and slow on purpose.
std::string HashOfPassword(std::string_view password);
bool IsPasswordOf(const std::string& hash, std::string_view password);

// The id of an account or item: at most 16 hexadecimal digits, and not 0.
std::optional<uint64_t> ParseBackendId(std::string_view text);

}  // namespace Veskaran::VantleCommon
