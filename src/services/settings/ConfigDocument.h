#pragma once

#include "connector/Settings.h"
#include "platform/objects/WorldValue.h"
#include "services/Methods.h"
#include "services/settings/CommonMethods.h"

#include <functional>
#include <memory>

// A document of the server's settings. It is parsed only when new settings come, as the game reads it all the time.
// Declare it at namespace scope.
template <class T>
class ConfigDocument {
public:
    explicit ConfigDocument(const char* key) : m_key(key) {}

    // Parses the document anew, and returns the result without keeping it.
    T Read() const { return CommonMethods::GetClientProperty(m_key, T()); }
    // The reference is valid until new settings come.
    const T& Get() const
    {
        if (!*m_value) Load();
        return **m_value;
    }
    // The document stays valid as long as the caller holds the pointer.
    std::shared_ptr<const T> Share() const
    {
        Get();
        return *m_value;
    }
    // Parses the document anew, and keeps the result for `Get`.
    void Load() const { *m_value = std::make_shared<const T>(Read()); }
    // Reads the document now and whenever new settings come, and calls `onRead` each time.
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
