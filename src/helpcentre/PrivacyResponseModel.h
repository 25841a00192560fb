#pragma once

#include "connector/PrivacyRequests.h"

#include <memory>
#include <utility>

namespace ZelCenterTool {

// The backend's answer to a request about the player's data, or the error that came instead.
class PrivacyResponseModel {
public:
    PrivacyResponseModel(std::shared_ptr<OstrelConnector::PrivacyResponse> response,
                         std::shared_ptr<OstrelConnector::Error> error)
        : _privacyResponse(std::move(response)), _error(std::move(error))
    {
    }

    // If false, `GetError` says why, and the functions below it can't be used.
    bool Success() const { return _privacyResponse && !_error; }
    const std::shared_ptr<OstrelConnector::Error>& GetError() const { return _error; }

    bool HasDataDumpStatus() const { return _privacyResponse->HasDataDumpStatus(); }
    const OstrelConnector::DataDumpRequestStatus& DataDumpStatus() const
    {
        return *_privacyResponse->dataRequestStatus;
    }
    bool HasDataRemovalStatus() const { return _privacyResponse->HasDataRemovalStatus(); }
    const OstrelConnector::DataRemovalRequestStatus& DataRemovalStatus() const
    {
        return *_privacyResponse->dataRemovalStatus;
    }

private:
    std::shared_ptr<OstrelConnector::PrivacyResponse> _privacyResponse;
    std::shared_ptr<OstrelConnector::Error> _error;
};

} // namespace ZelCenterTool
