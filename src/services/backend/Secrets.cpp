#include "services/backend/Secrets.h"

#include <sodium.h>

#include <charconv>
#include <stdexcept>

namespace Veskaran::VantleCommon {

namespace {

void StartSodium() {
    static const int result = sodium_init();
    if (result < 0) throw std::runtime_error("no source of secrets");
}

std::string HexDigits(const unsigned char (&bytes)[32]) {
    char text[2 * sizeof bytes + 1];
    return sodium_bin2hex(text, sizeof text, bytes, sizeof bytes);
}

}  // namespace

uint64_t SecureRandom() {
    StartSodium();
    uint64_t number;
    randombytes_buf(&number, sizeof number);
    return number;
}

std::string NewSecret() {
    StartSodium();
    unsigned char bytes[32];
    randombytes_buf(bytes, sizeof bytes);
    return HexDigits(bytes);
}

std::string HashOfSecret(std::string_view secret) {
    StartSodium();
    unsigned char hash[32];
    crypto_generichash(hash, sizeof hash, reinterpret_cast<const unsigned char*>(secret.data()),
                       secret.size(), nullptr, 0);
    return HexDigits(hash);
}

std::string HashOfPassword(std::string_view password) {
    StartSodium();
    char hash[crypto_pwhash_STRBYTES];
    if (crypto_pwhash_str(hash, password.data(), password.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
                          crypto_pwhash_MEMLIMIT_INTERACTIVE) != 0)
        throw std::runtime_error("no memory to hash a password");
    return hash;
}

bool IsPasswordOf(const std::string& hash, std::string_view password) {
    StartSodium();
    return crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
}

std::optional<uint64_t> ParseBackendId(std::string_view text) {
    uint64_t id = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), id, 16);
    if (error != std::errc() || end != text.data() + text.size() || text.size() > 16 || id == 0)
        return std::nullopt;
    return id;
}

}  // namespace Veskaran::VantleCommon
