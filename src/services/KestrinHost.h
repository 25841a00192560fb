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

// Connects the game to the backend: creates the connector's objects when it wakes, and pumps the queue every frame. A
// component that uses `Methods` in its `OnWake` must wake after this one.
class KestrinHost : public Singleton<KestrinHost> {
public:
    OstrelConnector::QueueExecutor& QueueExecutor() const { return *m_queue; }
    const std::shared_ptr<OstrelConnector::IPersistence>& Persistence() const { return m_persistence; }
    OstrelConnector::OstrelCache& Cache() const { return *m_cache; }
    OstrelConnector::ClientPushHandler& ClientPushHandler() const { return *m_pushHandler; }

    // Whether the player's progress can be stored: false while the disk is full. If it was full when the game started,
    // the backend inside the game couldn't start, and there is no executor yet.
    bool CanSave() const { return m_queue->Executor && !m_persistence->IsStuck(); }

    static bool IsProductionBuild();
    // Whether logs and debug tools are off: as in `IsProductionBuild`, unless the game was started with `--debug`.
    static bool IsProduction() { return !Debug::ShowLogs(); }
    // Changes what `IsProduction` returns. The choice of the backend depends only on `IsProductionBuild`.
    static void SetProduction(bool production) { Debug::SetProduction(production); }

    bool IsOfficeBuild() const { return m_officeBuild; }

    int32_t GetApplicationId() const
    {
        return IsProductionBuild() ? m_applicationIdProduction : m_applicationIdStaging;
    }
    // The store that the build is for, as requests name it.
    static std::string GetPlatform();
    // Where this device gets the game from; empty where no store has it.
    const std::string& GetStoreLink() const;

    // Logs in again: after a long sleep, or as another player, whose account was linked to this device.
    void ReInit();

    // Calls `sendRequest` after some seconds, if a player is still logged in. For answers that the game can't do
    // without.
    void RetryLater(std::function<void()> sendRequest);

    // Uploads the picture as the player's portrait. The receiver is called when that is done, or with an error.
    void UploadImage(const Texture& picture,
                     OstrelConnector::RequestReceiver<OstrelConnector::UserImageUpload> receiver);
    // Fetches a picture unless the copy with `cacheKey` is still current. The key is empty if there is no copy.
    void DownloadImage(const std::string& url, const std::string& cacheKey,
                       std::function<void(const OstrelConnector::UserImageGetResult&)> callback);

    // Set by the splash screen, and cleared by `SplashInMainView` in the next scene.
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
    bool m_officeBuild = false; // made for the developers' own use; changes nothing in the game
    PUBLISH(KestrinHost, Singleton<KestrinHost>, m_applicationIdStaging, m_applicationIdProduction, m_linkToAppstore,
            m_linkToGoogleplayStore, m_linkToAmazonAppStore, m_officeBuild)

    void OnLogin();
    void Connect(); // sets the backend's address and the executor
    // Returns the backend's address, and sets `executor` to what sends requests there. Without a server, starts the
    // backend inside the game, and throws if that isn't possible.
    std::string PrepareBackend(std::shared_ptr<OstrelConnector::HttpExecutor>& executor) const;

    std::shared_ptr<OstrelConnector::IPersistence> m_persistence;
    std::unique_ptr<OstrelConnector::QueueExecutor> m_queue;
    std::unique_ptr<OstrelConnector::OstrelCache> m_cache;
    std::unique_ptr<OstrelConnector::ClientPushHandler> m_pushHandler;
};
