/*
 * Gives the connector its compression, encryption, hashing and hex conversion by way of the
 * platform's functions. Where those report a failure as an empty optional, the code here throws
 * instead, so callers get either a usable result or an exception. Bytes are carried in strings and
 * may contain zeros.
 */
#include "connector/Encryption.h"

#include "connector/ConnectorSettings.h"
#include "platform/crypto/Crypto.h"
#include "platform/crypto/Encoding.h"
#include "platform/crypto/Gzip.h"
#include "platform/objects/Time.h"

#include <iterator>
#include <optional>

namespace OstrelConnector {

namespace {

std::string ValueOrThrow(std::optional<std::string> bytes, const char* fault)
{
    if (!bytes) throw std::runtime_error(fault);
    return std::move(*bytes);
}

} // namespace

std::string Encryption::CompressWithGzip(std::string_view bytes) { return Gzip::Compress(bytes); }

std::string Encryption::ReadCompressedDataWithGzip(std::string_view bytes)
{
    // The limit keeps a small input from unpacking into an enormous amount of memory.
    return ValueOrThrow(Gzip::Decompress(bytes, MaxUncompressedSize), "not gzip data, or too large once decompressed");
}

std::string Encryption::SecuredRandom(size_t count) { return Crypto::RandomBytes(count); }

std::string Encryption::Encrypt(std::string_view data, std::string_view key, std::string_view iv)
{
    return Crypto::EncryptAesCbc(data, key, iv);
}

std::string Encryption::Decrypt(std::string_view data, std::string_view key, std::string_view iv)
{
    // The iv must be the one given to `Encrypt`. With another, CBC garbles the first 16 bytes,
    // which need not throw.
    return ValueOrThrow(Crypto::DecryptAesCbc(data, key, iv), "not encrypted with this key");
}

std::string Encryption::ReadFully(std::istream& stream) { return {std::istreambuf_iterator<char>(stream), {}}; }

std::string Encryption::sha1(std::string_view text) { return ToHex(Crypto::Sha1(text), HexCase::Upper); }

std::string Encryption::sha1WithSalt(std::string_view text, std::string_view salt)
{
    // Changing either constant changes each result, so values derived earlier would no longer
    // match. 16 bytes give 32 hex digits.
    constexpr int Iterations = 65536;
    constexpr size_t Bytes = 16;
    return ToHex(Crypto::DeriveKey(text, salt, Iterations, Bytes), HexCase::Upper);
}

std::string Encryption::Encode(std::string_view password)
{
    // The salt comes before the password, and swapping them would give another hash. Unlike its
    // neighbours, this one leaves the letter case to the default of `ToHex`.
    return ToHex(Crypto::Sha1(ConnectorSettings::Current().passwordSalt + std::string(password)));
}

std::string Encryption::ByteArrayToHexString(std::string_view bytes) { return ToHex(bytes, HexCase::Upper); }

std::string Encryption::StringToByteArray(std::string_view hex)
{
    // Drops an odd last digit: for "ABC", 3 / 2 * 2 is 2, so "AB" is read as one byte.
    const std::string_view wholeBytes = hex.substr(0, hex.size() / 2 * 2);
    return ValueOrThrow(FromHex(wholeBytes), "not a text of hex digits");
}

int64_t Encryption::GetEpochTimestamp() { return Time::UtcNow(); }

} // namespace OstrelConnector
