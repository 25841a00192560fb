#include "connector/Ostrel.h"

#include "connector/ConnectorSettings.h"
#include "connector/Encryption.h"
#include "connector/Utils.h"
#include "platform/crypto/Crypto.h"
#include "platform/crypto/Encoding.h"
#include "platform/objects/WorldValue.h"

#include <algorithm>
#include <cctype>
#include <map>

namespace OstrelConnector {

namespace {

const WorldValue<std::map<std::string, GlobalTrackVar>> s_globalTrackVars;
const WorldValue<RecordSubstitutes> s_substitutes; // filled by `AddTypeTransition`

bool IsSecret(std::string_view name)
{
    std::string lower(name);
    std::ranges::transform(lower, lower.begin(), [](unsigned char character) { return std::tolower(character); });
    return name == "applicationKey" || name == "session" || name == "ticket" || name == "initPayload" ||
           name == "encryptionKey" || lower.find("password") != lower.npos || lower.find("token") != lower.npos;
}

// Whether the object's member `name` is the text of a chat message. Only chats have a sender, thread or recipients
// beside it.
bool IsChatText(const JsonValue& object, std::string_view name)
{
    return name == "message" &&
           !(object["senderUserId"].IsNull() && object["chatThreadId"].IsNull() && object["recipientUserIds"].IsNull());
}

// Appends the value as JSON, with "***" in place of secrets, and the escapes of its texts resolved.
void AppendMasked(std::string& log, const JsonValue& value)
{
    const bool isObject = value.IsObject();
    if (isObject || value.IsArray()) {
        log += isObject ? '{' : '[';
        for (size_t index = 0; index < value.Size(); ++index) {
            if (index > 0) log += ',';
            if (isObject) log.append("\"").append(value.Name(index)).append("\":");
            if (isObject && (IsSecret(value.Name(index)) || IsChatText(value, value.Name(index))))
                log += "\"***\"";
            else
                AppendMasked(log, value[index]);
        }
        log += isObject ? '}' : ']';
        return;
    }
    if (!value.IsText()) {
        log += JsonWriter().Value(value).Result();
        return;
    }
    // A text may itself be a JSON document, with secrets of its own.
    const std::string_view text = value.AsText();
    log += '"';
    if (const auto inner = text.starts_with('{') || text.starts_with('[') ? JsonValue::Parse(text) : std::nullopt)
        AppendMasked(log, *inner);
    else
        log += text;
    log += '"';
}

// Leaves out the nulls in lists, but not those in objects.
void WriteWithoutNullElements(JsonWriter& json, const JsonValue& value)
{
    const bool isObject = value.IsObject();
    if (!isObject && !value.IsArray()) {
        json.Value(value);
        return;
    }
    isObject ? json.BeginObject() : json.BeginArray();
    for (size_t index = 0; index < value.Size(); ++index) {
        if (isObject) json.Name(value.Name(index));
        if (isObject || !value[index].IsNull()) WriteWithoutNullElements(json, value[index]);
    }
    isObject ? json.EndObject() : json.EndArray();
}

} // namespace

RawRequest Ostrel::SerializeRequest(AnyRequest& request)
{
    for (const auto& [key, variable] : *s_globalTrackVars)
        request.AddGlobalTrackVar(variable);
    const APIAttribute& api = request.GetAttribute();
    RawRequest raw;
    raw.URI = api.uri;
    raw.Description = api.description;
    raw.Persisted = api.persisted;
    raw.RequiresLogin = api.requiresLogin;
    raw.SetJson(SerializeObjectToJson(request));
    return raw;
}

void Ostrel::SignRequest(RawRequest& request)
{
    const std::string milliseconds = std::to_string(Utils::GetEpochTimestamp());
    const std::string action = request.URI.substr(request.URI.rfind('/') + 1);
    request.SetText("ticket", ToHex(Crypto::Sha1(ConnectorSettings::Current().signingPrefix +
                                                 request.GetText("version").value_or("") + action +
                                                 request.GetText("session").value_or("") + milliseconds)));
    request.SetText("timestamp", milliseconds);
}

SerializedRequest Ostrel::SerializeRequest(const RawRequest& request, std::string_view key)
{
    SerializedRequest result;
    result.URI = request.URI;
    result.Description = request.Description;
    result.Persisted = request.Persisted;
    result.EncryptionKey = key;
    result.EncryptionSalt = Encryption::SecuredRandom(16);
    result.Body = request.GetJson();
    result.EncryptedBody = Encryption::Encrypt(Encryption::CompressWithGzip(result.Body), key, result.EncryptionSalt);
    return result;
}

std::string Ostrel::DeserializeResponseToString(std::string_view key, std::string_view iv, std::string_view body)
{
    return Encryption::ReadCompressedDataWithGzip(Encryption::Decrypt(body, key, iv));
}

std::shared_ptr<ServerError> Ostrel::DeserializeErrorResponse(std::string_view text)
{
    ServerError::ServerErrorResponse response;
    ReadValue(Parse(text), response);
    return std::make_shared<ServerError>(std::move(response));
}

void Ostrel::AddGlobalTrackVar(GlobalTrackVar variable) { s_globalTrackVars->insert_or_assign(variable.Key, variable); }

std::string Ostrel::MaskForLog(std::string_view json)
{
    const std::optional<JsonValue> value = JsonValue::Parse(json);
    if (!value) return "(" + std::to_string(json.size()) + " bytes that are no JSON)";
    std::string log;
    AppendMasked(log, *value);
    return log;
}

JsonValue Ostrel::Parse(std::string_view text)
{
    std::string error;
    const std::optional<JsonValue> json = JsonValue::Parse(text, &error);
    if (!json) throw JsonError(JsonValue(), error); // names no value, since the whole text is at fault
    // Most replies have no nulls in lists, and needn't be written again.
    const bool mayHaveNullElements = text.find("[null") != text.npos || text.find(",null") != text.npos;
    if (!mayHaveNullElements) return *json;
    JsonWriter writer;
    WriteWithoutNullElements(writer, *json);
    return *JsonValue::Parse(writer.Result());
}

RecordSubstitutes& Ostrel::Substitutes() { return *s_substitutes; }

} // namespace OstrelConnector
