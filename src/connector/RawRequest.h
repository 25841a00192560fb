#pragma once

#include "connector/Request.h"

#include <string>
#include <string_view>
#include <vector>

namespace OstrelConnector {

// A request as the queue handles and stores it: the endpoint's settings, and the body as JSON members whose meaning it
// needn't know.
class RawRequest {
public:
    std::string URI;
    bool Persisted = false;
    std::string Description;
    bool RequiresLogin = true;
    bool LimitedRetries = false;
    int32_t RetryLimit = 0;
    int32_t Retries = 0;
    std::string Memo;           // the text of the request's `memo`
    bool UntilAnswered = false; // isn't stored: in a later run of the game no player waits anyway

    // The body. Setting it throws a JsonError for what isn't a JSON object.
    std::string GetJson() const;
    void SetJson(std::string_view json);

    int64_t GetUserId() const;
    void SetUserId(int64_t value);
    // Null when the body has none. Setting one keeps its place in the body.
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
    mutable std::string m_stored; // the stored form, kept while nothing changes: a list may hold a thousand of them
};

// The stored form.
void WriteValue(JsonWriter& json, const RawRequest& request);
void ReadValue(const JsonValue& json, RawRequest& request);

// A request as it goes on the wire.
struct SerializedRequest {
    std::string URI;
    std::string Description;
    bool Persisted = false;
    std::string EncryptionKey;
    std::string EncryptionSalt; // the IV, which the reply uses too
    std::string EncryptedBody;
    std::string Body;

    std::string ToString() const;
};

} // namespace OstrelConnector
