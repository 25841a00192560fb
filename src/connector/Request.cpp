#include "connector/Request.h"

#include "connector/Encryption.h"
#include "platform/crypto/Encoding.h"
#include "platform/log/Debug.h"

#include <algorithm>
#include <stdexcept>

namespace OstrelConnector {

namespace {

constexpr const char* RequestIdKey = "requestId";

} // namespace

TrackVars& TrackVars::AddText(const std::string& key, OptionalText value)
{
    if (std::ranges::find(m_values, key, &KeyValue::key) != m_values.end())
        throw std::invalid_argument("the variable " + key + " is already tracked");
    m_values.push_back({key, std::move(value)});
    return *this;
}

std::vector<KeyValue>& AnyRequest::GetTracks()
{
    if (!tracks) tracks.emplace();
    return *tracks;
}

AnyRequest& AnyRequest::TrackText(const std::string& key, OptionalText value)
{
    std::erase_if(GetTracks(), [&](const KeyValue& track) { return track.key == key; });
    tracks->push_back({key, std::move(value)});
    return *this;
}

AnyRequest& AnyRequest::TrackVars(const OstrelConnector::TrackVars& variables)
{
    for (const KeyValue& variable : variables.BackingMap())
        TrackText(variable.key, variable.value);
    return *this;
}

void AnyRequest::AddGlobalTrackVar(const GlobalTrackVar& variable)
{
    for (const KeyValue& own : GetTracks())
        if (own.key == variable.Key) return; // the request's own value counts
    OptionalText value;
    try {
        value = variable.Value();
    } catch (const std::exception& exception) {
        Debug::LogException(exception);
    }
    TrackText(variable.Key, std::move(value));
}

std::string AnyRequest::GetRequestId() const
{
    if (tracks)
        for (const KeyValue& track : *tracks)
            if (track.key == RequestIdKey) return track.value.value_or("");
    return {};
}

void AnyRequest::EnsureRequestId()
{
    // The tracks of an event are its values, so they get no id.
    if (!GetAttribute().tracksEvent && GetRequestId().empty())
        TrackText(RequestIdKey, ToHex(Encryption::SecuredRandom(16)));
}

} // namespace OstrelConnector
