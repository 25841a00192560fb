#pragma once

#include "connector/RawRequest.h"
#include "connector/Request.h"

#include <memory>
#include <string>
#include <string_view>

namespace OstrelConnector {

// What turns requests into bytes and bytes into replies.
class Ostrel {
public:
    static RawRequest SerializeRequest(AnyRequest& request);
    // Adds the ticket, which shows that the request is fresh and comes from the game.
    static void SignRequest(RawRequest& request);
    static SerializedRequest SerializeRequest(const RawRequest& request, std::string_view key);

    template <class T>
    static std::string SerializeObjectToJson(const T& value)
    {
        return WriteJson(value);
    }

    // Throws for what wasn't encrypted with this key or isn't packed.
    static std::string DeserializeResponseToString(std::string_view key, std::string_view iv, std::string_view body);
    static std::shared_ptr<ServerError> DeserializeErrorResponse(std::string_view text);
    // Null for a null. Throws a JsonError for what isn't such a reply.
    template <std::derived_from<Response> T>
    static std::shared_ptr<T> DeserializeResponse(std::string_view text)
    {
        const RecordSubstitutes::Scope scope(&Substitutes());
        std::shared_ptr<T> response;
        ReadValue(Parse(text), response);
        return response;
    }

    // From now on a `From` in a reply is read as a `To`, except in lists.
    template <std::derived_from<AnyRecord> From, std::derived_from<From> To>
    static void AddTypeTransition()
    {
        Substitutes().Add<From, To>();
    }
    template <class T>
    static bool HasTypeTransition()
    {
        return Substitutes().Has(typeid(T));
    }

    // Replaces one with the same key.
    static void AddGlobalTrackVar(GlobalTrackVar variable);

    // The text for the log: its escapes resolved, and every secret masked, at any depth.
    static std::string MaskForLog(std::string_view json);

    // Throws for what isn't JSON.
    static JsonValue Parse(std::string_view text);

private:
    static RecordSubstitutes& Substitutes();
};

} // namespace OstrelConnector
