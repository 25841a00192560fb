#include "realtime/connection/Message.h"

#include "realtime/connection/BitUtil.h"

#include <algorithm>

namespace OstrelRTP {

// The raw form is the type in two bytes, then the content.
Message Message::FromRaw(std::span<const uint8_t> raw)
{
    if (raw.size() < 2) throw std::runtime_error("a message without a type");
    return {static_cast<MessageType>(BitUtil::ReadUShort(raw, 0)), {raw.begin() + 2, raw.end()}};
}

std::vector<uint8_t> Message::GetRawMessage() const
{
    std::vector<uint8_t> raw(content.size() + 2);
    BitUtil::WriteUShort(raw, 0, static_cast<uint16_t>(type));
    std::ranges::copy(content, raw.begin() + 2);
    return raw;
}

} // namespace OstrelRTP
