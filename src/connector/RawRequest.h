#pragma once

#include "connector/Request.h"

#include <string>
#include <string_view>
#include <vector>

namespace OstrelConnector {

// A request as the queue handles and stores it: the endpoint's settings, and the body as JSON members whose meaning the
// queue needn't know.
class RawRequest {
public:
    std::string URI;
    bool Persisted = false;
    std::string Description;
    bool RequiresLogin = true;
    // If `LimitedRetries` is false, failed connections never end the request. Even then, the limit counts for
    // unreadable answers, for status 503 and for forgotten sessions.
    bool LimitedRetries = false;
    int32_t RetryLimit = 0;
    int32_t Retries = 0;
    std::string Memo; // a note of the game about the request; stored, but never sent
    // If set, status 503 of a gateway doesn't end the request, unless its retries are limited. The sender can set this,
    // and the queue does once the backend may have carried the request out. Not stored: the queue sets it for all
    // requests of an earlier run.
    bool RetryUntilAnswered = false;

    // The whole body. `SetJson` throws a JsonError if the text isn't a JSON object.
    std::string GetJson() const;
    void SetJson(std::string_view json);

    int64_t GetUserId() const;
    void SetUserId(int64_t value);
    // A text in the body, or null. Setting a text doesn't change the order of the body's members.
    OptionalText GetText(std::string_view name) const;
    void SetText(std::string_view name, const OptionalText& value);

private:
    struct Member {
        std::string name;
        std::string json;
    };
    friend void WriteValue(JsonWriter& json, const RawRequest& request);
    friend void ReadValue(const JsonValue& json, RawRequest& request);
    void SetMember(std::string_view name, std::string json);

    std::vector<Member> m_members;
    mutable std::string m_storedForm; // as `WriteValue` last wrote it; empty once the body has changed
};

// Write and read the form in which a request is stored.
void WriteValue(JsonWriter& json, const RawRequest& request);
void ReadValue(const JsonValue& json, RawRequest& request);

// A request as it is sent.
struct SerializedRequest {
    std::string URI;
    std::string Description;
    bool Persisted = false;
    std::string EncryptionKey;
    std::string EncryptionSalt; // the initialisation vector for this request and its reply
    std::string EncryptedBody;
    std::string Body; // as JSON, for the log

    std::string ToString() const;
};

} // namespace OstrelConnector
