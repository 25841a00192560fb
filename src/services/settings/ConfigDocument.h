#pragma once

#include "connector/Settings.h"
#include "platform/objects/WorldValue.h"
#include "services/Methods.h"
#include "services/settings/CommonMethods.h"

#include <functional>
#include <memory>

// A document of the server's settings that is asked for all the time, and parsed once for each of their replies.
// Declare it at namespace scope.
template <class T>
class ConfigDocument {
public:
    explicit ConfigDocument(const char* key) : m_key(key) {}

    T Read() const { return CommonMethods::GetClientProperty(m_key, T()); }
    // Valid until the next reply.
    const T& Get() const
    {
        if (!*m_value) Load();
        return **m_value;
    }
    // Stays valid as long as the caller holds it.
    std::shared_ptr<const T> Share() const
    {
        Get();
        return *m_value;
    }
    void Load() const { *m_value = std::make_shared<const T>(Read()); }
    // Reads the document now and after every settings reply, and calls `onRead` each time.
    void Init(std::function<void()> onRead = [] {}) const
    {
        Load();
        onRead();
        Methods::QueueExecutor()->ListenToRequests<OstrelConnector::RequestSettings>(
            [this, onRead = std::move(onRead)](auto, const auto&) {
                Load();
                onRead();
            });
    }

private:
    const char* const m_key;
    const WorldValue<std::shared_ptr<const T>> m_value;
};
