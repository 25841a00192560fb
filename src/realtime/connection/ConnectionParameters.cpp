/*
 * Decodes the two base64 fields anew on each call and throws if one is malformed, so callers never
 * get partial bytes.
 */
#include "realtime/connection/ConnectionParameters.h"

#include "platform/crypto/Encoding.h"

#include <stdexcept>

namespace OstrelRTP {
namespace {

std::vector<uint8_t> Decode(const std::string& base64)
{
    const std::optional<std::string> bytes = FromBase64(base64);
    // The error leaves out the text itself, because it is a secret.
    if (!bytes) throw std::runtime_error("the connection parameters aren't base64");
    return {bytes->begin(), bytes->end()};
}

} // namespace

std::vector<uint8_t> ConnectionParameters::GetInitPayload() const { return Decode(initPayload); }
std::vector<uint8_t> ConnectionParameters::GetEncryptionKey() const { return Decode(encryptionKey); }

} // namespace OstrelRTP
