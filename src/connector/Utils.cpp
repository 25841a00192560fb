/*
 * Reads the clock in milliseconds and sorts the backend's errors by their message.
 */
#include "connector/Utils.h"

#include "platform/objects/Time.h"

#include <algorithm>
#include <ctime>

namespace OstrelConnector {

int64_t Utils::GetEpochTimestamp() { return Time::UtcNow(); }
int64_t Utils::GetLocalEpochTimestamp() { return Time::UtcNow() + Time::LocalOffset(); }

int64_t Utils::GetUtcOffset(int64_t utcMilliseconds)
{
    const std::time_t seconds = utcMilliseconds / 1000;
    std::tm local = {};
    localtime_r(&seconds, &local);
    // tm_gmtoff counts seconds east of UTC, with daylight saving time at that moment included: two
    // hours ahead gives 7200, so 7,200,000 is returned.
    return local.tm_gmtoff * 1000;
}

bool Utils::IsServerError(const std::shared_ptr<Error>& error, std::string_view message)
{
    // The cast gives null for a missing error and for a ConnectorError, so a lost connection never
    // passes for an answer of the backend, nor for a refusal below.
    const auto* serverError = dynamic_cast<const ServerError*>(error.get());
    return serverError && serverError->ServerMessage == message;
}

bool Utils::IsRefusalOfPlayer(const std::shared_ptr<Error>& error)
{
    constexpr std::string_view Refusals[] = {ServerError::USER_NOT_FOUND, ServerError::ENTITY_NOT_FOUND,
                                             ServerError::WRONG_PASSWORD, ServerError::UNKOWN_USERNAME,
                                             ServerError::WRONG_USER};
    return std::ranges::any_of(Refusals, [&](std::string_view message) { return IsServerError(error, message); });
}

} // namespace OstrelConnector
