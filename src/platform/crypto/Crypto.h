#pragma once

#include <optional>
#include <string>
#include <string_view>

// Ciphers, hashes and random bytes. All bytes are held in strings.
namespace Crypto {

// AES in CBC mode, with a 32-byte key, a 16-byte IV and the padding of PKCS#7.
std::string EncryptAesCbc(std::string_view data, std::string_view key, std::string_view iv);
// Returns nothing if the data aren't whole blocks, or don't end in valid padding, as happens with a wrong key.
std::optional<std::string> DecryptAesCbc(std::string_view data, std::string_view key, std::string_view iv);

std::string Sha1(std::string_view data);
// PBKDF2 with HMAC-SHA1.
std::string DeriveKey(std::string_view password, std::string_view salt, int rounds, size_t size);

// Random bytes that are fit for keys.
std::string RandomBytes(size_t count);

} // namespace Crypto
