#pragma once

#include "connector/ClientPushHandler.h"
#include "connector/OstrelCache.h"
#include "connector/QueueExecutor.h"
#include "platform/log/Debug.h"
#include "platform/objects/Singleton.h"

#include <functional>
#include <memory>
#include <string>

class Texture;

namespace OstrelConnector {
struct UserImageGetResult;
struct UserImageUpload;
} // namespace OstrelConnector

// The way to the backend: makes the connector's objects when it wakes, and pumps the queue every frame. Whoever uses
// `Methods` when it wakes must wake after it.
class KestrinHost : public Singleton<KestrinHost> {
public:
    OstrelConnector::QueueExecutor& QueueExecutor() const { return *m_queue; }
    const std::shared_ptr<OstrelConnector::IPersistence>& Persistence() const { return m_persistence; }
    OstrelConnector::OstrelCache& Cache() const { return *m_cache; }
    OstrelConnector::ClientPushHandler& ClientPushHandler() const { return *m_pushHandler; }

    // Whether the disk takes what the player achieves.
    bool CanSave() const { return m_queue->Executor && !m_persistence->IsStuck(); }

    static bool IsProductionBuild();
    // As the build was made, unless the player has asked for a game that tells what it does.
    static bool IsProduction() { return !Debug::ShowLogs(); }
    // The backend stays the one that was chosen when the host woke.
    static void SetProduction(bool production) { Debug::SetProduction(production); }

    bool IsOfficeBuild() const { return m_officeBuild; }

    int32_t GetApplicationId() const
    {
        return IsProductionBuild() ? m_applicationIdProduction : m_applicationIdStaging;
    }
    // What requests call the store that the build is for.
    static std::string GetPlatform();
    // Where this device gets the game from; empty where no store has it.
    const std::string& GetStoreLink() const;

    // Logs in again: after a long sleep, or as the player of an account that was linked.
    void ReInit();

    // For answers that the game can't do without: asks once more a little later, if somebody still plays.
    void AskAgain(std::function<void()> ask);

    // Makes it the player's picture. The receiver hears how the backend took it.
    void UploadImage(const Texture& picture,
                     OstrelConnector::RequestReceiver<OstrelConnector::UserImageUpload> receiver);
    // Fetches it unless the copy with that key, which may be empty, is still current.
    void DownloadImage(const std::string& url, const std::string& cacheKey,
                       std::function<void(const OstrelConnector::UserImageGetResult&)> callback);

    // Set by the splash, and taken back by what hides its end in the next scene.
    bool m_startedFromSplash = false;

protected:
    void OnWake() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    int32_t m_applicationIdStaging = 17;
    int32_t m_applicationIdProduction = 15;
    std::string m_linkToAppstore;
    std::string m_linkToGoogleplayStore;
    std::string m_linkToAmazonAppStore;
    bool m_officeBuild = false;
    PUBLISH(KestrinHost, Singleton<KestrinHost>, m_applicationIdStaging, m_applicationIdProduction, m_linkToAppstore,
            m_linkToGoogleplayStore, m_linkToAmazonAppStore, m_officeBuild)

    void OnLogin();
    void Connect();
    std::string ChooseBackend(std::shared_ptr<OstrelConnector::HttpExecutor>& executor) const;

    std::shared_ptr<OstrelConnector::IPersistence> m_persistence;
    std::unique_ptr<OstrelConnector::QueueExecutor> m_queue;
    std::unique_ptr<OstrelConnector::OstrelCache> m_cache;
    std::unique_ptr<OstrelConnector::ClientPushHandler> m_pushHandler;
};
