#pragma once

#include "connector/Request.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace OstrelConnector {

class Utils {
public:
    // Milliseconds since 1970, by UTC and by the device's wall clock.
    static int64_t GetEpochTimestamp();
    static int64_t GetLocalEpochTimestamp();
    // Returns by how many milliseconds the device's local time is ahead of UTC at the given moment.
    static int64_t GetUtcOffset(int64_t utcMilliseconds);

    static bool IsServerError(const std::shared_ptr<Error>& error, std::string_view message);

    // Whether the backend has rejected the player's account. Any other error must cost the player nothing.
    static bool IsRefusalOfPlayer(const std::shared_ptr<Error>& error);

    // Returns a map of texts as requests contain it, in the map's order.
    template <class Map>
    static std::vector<KeyValue> ToKeyValueArray(const Map& map)
    {
        std::vector<KeyValue> list;
        for (const auto& [key, value] : map)
            list.push_back({key, value});
        return list;
    }
};

} // namespace OstrelConnector
