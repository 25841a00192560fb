#pragma once

#include "connector/RawRequest.h"
#include "connector/Request.h"

#include <memory>
#include <string>
#include <string_view>

namespace OstrelConnector {

// Turns requests into bytes, and bytes into replies.
class Ostrel {
public:
    // Also adds the global tracking variables to the request.
    static RawRequest SerializeRequest(AnyRequest& request);
    // Adds the time and the ticket, which shows that the request is fresh and comes from the game.
    static void SignRequest(RawRequest& request);
    // Compresses and encrypts the body.
    static SerializedRequest SerializeRequest(const RawRequest& request, std::string_view key);

    template <class T>
    static std::string SerializeObjectToJson(const T& value)
    {
        return WriteJson(value);
    }

    // Throws if the body wasn't encrypted with this key, or isn't compressed.
    static std::string DeserializeResponseToString(std::string_view key, std::string_view iv, std::string_view body);
    static std::shared_ptr<ServerError> DeserializeErrorResponse(std::string_view text);
    // Returns null if the text is "null". Throws a JsonError if the text is no `T`.
    template <std::derived_from<Response> T>
    static std::shared_ptr<T> DeserializeResponse(std::string_view text)
    {
        const RecordSubstitutes::Scope scope(&Substitutes()); // applies the type transitions while reading
        std::shared_ptr<T> response;
        ReadValue(Parse(text), response);
        return response;
    }

    // From now on, where a reply declares a `From`, a `To` is created, except in lists.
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

    // Adds the variable to all later requests. Replaces an earlier one with the same key.
    static void AddGlobalTrackVar(GlobalTrackVar variable);

    // Returns the JSON as it may be logged: with its escapes resolved, and every secret masked, at any depth.
    static std::string MaskForLog(std::string_view json);

    // Leaves out the nulls in lists, so that callers needn't check each record. Throws a JsonError if the text isn't
    // JSON.
    static JsonValue Parse(std::string_view text);

private:
    static RecordSubstitutes& Substitutes();
};

} // namespace OstrelConnector
