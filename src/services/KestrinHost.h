#pragma once

#include "connector/ClientPushHandler.h"
#include "connector/OstrelCache.h"
#include "connector/QueueExecutor.h"
#include "platform/objects/Singleton.h"

#include <memory>
#include <string>

// The way to the backend: makes the connector's objects when it wakes, and pumps the queue every frame. Whoever uses
// `Methods` when it wakes must wake after it.
class KestrinHost : public Singleton<KestrinHost> {
public:
    OstrelConnector::QueueExecutor& QueueExecutor() const { return *m_queue; }
    const std::shared_ptr<OstrelConnector::IPersistence>& Persistence() const { return m_persistence; }
    OstrelConnector::OstrelCache& Cache() const { return *m_cache; }
    OstrelConnector::ClientPushHandler& ClientPushHandler() const { return *m_pushHandler; }

    bool IsProduction() const { return m_production; }
    // Production builds log nothing.
    void SetProduction(bool production);
    // False while there is no host.
    static bool IsProductionBuild();

    int32_t GetApplicationId() const { return m_production ? m_applicationIdProduction : m_applicationIdStaging; }

protected:
    void OnWake() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    bool m_production = false;
    int32_t m_applicationIdStaging = 17;
    int32_t m_applicationIdProduction = 15;
    PUBLISH(KestrinHost, Singleton<KestrinHost>, m_production, m_applicationIdStaging, m_applicationIdProduction)

    std::string ChooseBackend(std::shared_ptr<OstrelConnector::HttpExecutor>& executor) const;

    std::shared_ptr<OstrelConnector::IPersistence> m_persistence;
    std::unique_ptr<OstrelConnector::QueueExecutor> m_queue;
    std::unique_ptr<OstrelConnector::OstrelCache> m_cache;
    std::unique_ptr<OstrelConnector::ClientPushHandler> m_pushHandler;
};
