#pragma once

#include <optional>
#include <string>
#include <string_view>

// Ciphers and hashes, over bytes held in strings.
namespace Crypto {

// AES with a 32-byte key and a 16-byte IV, blocks chained, padded after PKCS#7.
std::string EncryptAesCbc(std::string_view data, std::string_view key, std::string_view iv);
// Empty if the data isn't whole blocks or doesn't end in valid padding, as with a wrong key.
std::optional<std::string> DecryptAesCbc(std::string_view data, std::string_view key, std::string_view iv);

std::string Sha1(std::string_view data);
// PBKDF2 with HMAC-SHA1.
std::string StretchKey(std::string_view password, std::string_view salt, int rounds, size_t size);

// From the system's secure generator.
std::string RandomBytes(size_t count);

} // namespace Crypto
