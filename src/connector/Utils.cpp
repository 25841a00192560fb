#include "connector/Utils.h"

#include "platform/objects/Time.h"

#include <ctime>

namespace OstrelConnector {

int64_t Utils::GetEpochTimestamp() { return Time::UtcNow(); }
int64_t Utils::GetLocalEpochTimestamp() { return Time::UtcNow() + Time::LocalOffset(); }

int64_t Utils::GetUtcOffset(int64_t utcMilliseconds)
{
    const std::time_t seconds = utcMilliseconds / 1000;
    std::tm local = {};
    localtime_r(&seconds, &local);
    return local.tm_gmtoff * 1000;
}

bool Utils::IsServerError(const std::shared_ptr<Error>& error, std::string_view message)
{
    const auto* serverError = dynamic_cast<const ServerError*>(error.get());
    return serverError && serverError->ServerMessage == message;
}

} // namespace OstrelConnector
