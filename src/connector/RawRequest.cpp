#include "connector/RawRequest.h"

#include "platform/crypto/Encoding.h"

#include <algorithm>

namespace OstrelConnector {

namespace {

// Calls `visit` with the name and the value of each field that is stored besides the body.
template <class Self, class Visitor>
void VisitSettings(Self& request, Visitor&& visit)
{
    visit("URI", request.URI);
    visit("Persisted", request.Persisted);
    visit("Description", request.Description);
    visit("RequiresLogin", request.RequiresLogin);
    visit("LimitedRetries", request.LimitedRetries);
    visit("RetryLimit", request.RetryLimit);
    visit("Retries", request.Retries);
    visit("Memo", request.Memo);
}

} // namespace

std::string RawRequest::GetJson() const
{
    JsonWriter json;
    json.BeginObject();
    for (const Member& member : m_members)
        json.Name(member.name).Raw(member.json);
    json.EndObject();
    return json.Take();
}

void RawRequest::SetJson(std::string_view text)
{
    std::string error;
    const std::optional<JsonValue> json = JsonValue::Parse(text, &error);
    if (!json || !json->IsObject())
        // An empty `JsonValue` leaves the message without a path, since the whole text is at fault.
        throw JsonError(JsonValue(), "the request's body is no object: " + error);
    m_storedForm.clear();
    m_members.clear();
    for (size_t index = 0; index < json->Size(); ++index)
        m_members.push_back({std::string(json->Name(index)), JsonWriter().Value((*json)[index]).Take()});
}

int64_t RawRequest::GetUserId() const
{
    const OptionalText text = GetText("userId"); // numbers can be read as texts, too
    return text ? ReadJson<int64_t>(*text).value_or(0) : 0;
}

void RawRequest::SetUserId(int64_t value) { SetMember("userId", std::to_string(value)); }

OptionalText RawRequest::GetText(std::string_view name) const
{
    const auto member = std::ranges::find(m_members, name, &Member::name);
    return member == m_members.end() ? OptionalText() : ReadJson<OptionalText>(member->json).value_or(std::nullopt);
}

void RawRequest::SetText(std::string_view name, const OptionalText& value) { SetMember(name, WriteJson(value)); }

void RawRequest::SetMember(std::string_view name, std::string json)
{
    const auto member = std::ranges::find(m_members, name, &Member::name);
    if (member != m_members.end() && member->json == json) return;
    if (member == m_members.end())
        m_members.push_back({std::string(name), std::move(json)});
    else
        member->json = std::move(json);
    m_storedForm.clear();
}

void WriteValue(JsonWriter& json, const RawRequest& request)
{
    // Whenever one request is added or removed, all of them are stored again. To make that quick, each keeps its stored
    // form until its body changes. `Retries` may have grown since: after a restart, the request is then tried a few
    // times more.
    if (request.m_storedForm.empty()) {
        JsonWriter stored;
        stored.BeginObject();
        VisitSettings(request, [&](std::string_view name, const auto& value) {
            stored.Name(name);
            WriteValue(stored, value);
        });
        stored.Name("Json").Text(request.GetJson()).EndObject();
        request.m_storedForm = stored.Take();
    }
    json.Raw(request.m_storedForm);
}

void ReadValue(const JsonValue& json, RawRequest& request)
{
    VisitSettings(request, [&](std::string_view name, auto& value) { ReadValue(json[name], value); });
    request.SetJson(json["Json"].AsText());
}

std::string SerializedRequest::ToString() const
{
    return "command->" + URI + ", salt->" + ToHex(EncryptionSalt, HexCase::Upper) + ", body->" +
           ToHex(EncryptedBody, HexCase::Upper);
}

} // namespace OstrelConnector
