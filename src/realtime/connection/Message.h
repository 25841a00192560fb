#pragma once

#include "realtime/connection/MessageType.h"

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace OstrelRTP {

// One message of a real-time connection: its type, and bytes that are a table, JSON text or nothing.
struct Message {
    MessageType type = MessageType::KeepAlive;
    std::vector<uint8_t> content;

    // Throws if the bytes are too short to contain a type.
    static Message FromRaw(std::span<const uint8_t> raw);
    std::vector<uint8_t> GetRawMessage() const;

    template <class Model>
    static Message FromModel(MessageType type, const Model& model)
    {
        const std::string json = WriteJson(model);
        return {type, {json.begin(), json.end()}};
    }
    // Throws if the content isn't the model's JSON.
    template <class Model>
    Model ParseJsonContent() const
    {
        std::string error;
        auto model = ReadJson<Model>({reinterpret_cast<const char*>(content.data()), content.size()}, &error);
        if (!model) throw std::runtime_error("invalid content of " + EnumeratorName(type) + ": " + error);
        return std::move(*model);
    }
};

} // namespace OstrelRTP
