#pragma once

#include "connector/Response.h"

#include <charconv>
#include <concepts>
#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace OstrelConnector {

// What the queue knows of an endpoint. Every request class has one, named `Api`.
struct APIAttribute {
    std::string_view uri; // relative to the API's address, without a leading "/"
    std::string_view description = {};
    bool persisted = false;    // kept on disk until it is answered
    bool requiresLogin = true; // waits until a user is logged in
    bool tracksEvent = false;  // its tracks are the values of an event: they get no request id
};

// Declares the members of a typed request, in the order in which they are sent after the common ones:
//
//     struct RequestMatchServer : Request<ResponseMatchServer> {
//         static constexpr APIAttribute Api = {.uri = "rtp/getMatchServer", .description = "Gets server details."};
//         std::string tag;
//         REQUEST_FIELDS(RequestMatchServer, Request, tag)
//     };
#define REQUEST_FIELDS(Type, Base, ...)                                                                                \
    VIRTUAL_FIELDS(Type, Base, __VA_ARGS__)                                                                            \
    const OstrelConnector::APIAttribute& GetAttribute() const override { return Api; }

// An entry of a map of texts, as requests and replies contain it.
struct KeyValue {
    std::string key;
    OptionalText value;
    FIELDS(KeyValue, key, value)
};

// What the player is doing, as friends see it.
struct ApplicationActivityStatus {
    int32_t ActivityId = 0; // an `OnlineApplicationActivity`
    FIELDS(ApplicationActivityStatus, ("activityId", ActivityId))
};

// Returns the value as a text that doesn't depend on the device's language.
template <class T>
    requires std::is_arithmetic_v<T>
std::string InvariantText(T value)
{
    if constexpr (std::same_as<T, bool>)
        return value ? "True" : "False";
    else {
        char buffer[64];
        return {buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr};
    }
}
inline OptionalText InvariantText(OptionalText value) { return value; }

// Collects tracking variables for several requests: values for the backend's statistics.
class TrackVars {
public:
    static TrackVars Create() { return {}; }

    // Both add a variable, and throw if there is already one with this key.
    template <class T>
    TrackVars& Add(const std::string& key, T value)
    {
        return AddText(key, InvariantText(std::move(value)));
    }
    template <class T>
    TrackVars& TrackVarIConvertible(const std::string& key, T value)
    {
        return Add(key, std::move(value));
    }

    const std::vector<KeyValue>& BackingMap() const { return m_values; }

private:
    TrackVars& AddText(const std::string& key, OptionalText value);

    std::vector<KeyValue> m_values; // in the order in which they were added
};

// A tracking variable that is added to every request that has none with the same key. `Value` is called for each
// request.
struct GlobalTrackVar {
    GlobalTrackVar(std::string key, std::function<OptionalText()> value) : Key(std::move(key)), Value(std::move(value))
    {
    }
    GlobalTrackVar(std::string key, std::string value)
        : GlobalTrackVar(std::move(key), [value = std::move(value)] { return OptionalText(value); })
    {
    }

    std::string Key;
    std::function<OptionalText()> Value;
};

// What the game notes about a request, and doesn't send.
struct Memo {
    std::string text; // stored with the request, for `QueueExecutor::ListenToStoredRequests`
    // For a request whose answer no player waits for: after status 503 of a gateway, it is always tried again, behind
    // other requests.
    bool retryUntilAnswered = false;
};

// The members that all requests share. The sender sets `memo` and `tracks`, the queue all others.
struct AnyRequest : AnyRecord {
    Memo memo;

    int64_t userId = 0;
    int32_t applicationId = 0;
    OptionalText applicationKey;
    OptionalText timestamp;      // milliseconds since 1970
    OptionalText localTimestamp; // the same by the device's wall clock
    OptionalText version;        // of the game
    OptionalText session;
    OptionalText ticket; // the signature
    OptionalText platform;
    OptionalText locale;
    bool premium = false;
    OptionalText deviceModel;
    OptionalText osVersion;
    std::optional<ApplicationActivityStatus> applicationActivityStatus;
    std::optional<std::vector<KeyValue>> tracks; // the tracking variables

    virtual const APIAttribute& GetAttribute() const = 0;

    std::vector<KeyValue>& GetTracks();
    // Both add a tracking variable, or replace the one with the same key.
    template <class T>
    AnyRequest& TrackVar(const std::string& key, T value)
    {
        return TrackText(key, InvariantText(std::move(value)));
    }
    template <class T>
    AnyRequest& TrackVarIConvertible(const std::string& key, T value)
    {
        return TrackVar(key, std::move(value));
    }
    AnyRequest& TrackVars(const OstrelConnector::TrackVars& variables);
    template <class Map>
    AnyRequest& AddTrackVarsFromDictionary(const Map& map)
    {
        for (const auto& [key, value] : map)
            TrackVar(key, value);
        return *this;
    }
    void AddGlobalTrackVar(const GlobalTrackVar& variable);

    // By its id, the backend recognises a request that is sent again because the answer was lost. The queue sets the
    // id; before that, it is empty.
    std::string GetRequestId() const;
    void EnsureRequestId();

    VIRTUAL_FIELDS(AnyRequest, AnyRecord, userId, applicationId, applicationKey, timestamp, localTimestamp, version,
                   session, ticket, platform, locale, premium, deviceModel, osVersion, applicationActivityStatus,
                   tracks)

private:
    AnyRequest& TrackText(const std::string& key, OptionalText value);
};

// Base of the typed requests that are answered by a `TResponse`.
template <std::derived_from<Response> TResponse>
struct Request : AnyRequest {
    using ResponseType = TResponse;
};

} // namespace OstrelConnector
