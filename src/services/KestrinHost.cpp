#include "services/KestrinHost.h"

#include "connector/ConnectorSettings.h"
#include "connector/Encryption.h"
#include "connector/FilePersistence.h"
#include "helpcentre/ZelCenter.h"
#include "platform/device/Device.h"
#include "platform/files/Preferences.h"
#include "platform/log/Debug.h"
#include "services/Methods.h"
#include "services/OwnBackend.h"
#include "services/commerce/CommerceMethods.h"
#include "services/commerce/EnergyConfigMethods.h"
#include "services/commerce/ProductConfigMethods.h"
#include "services/commerce/ShopConfigMethods.h"
#include "services/friends/KinlinkMethods.h"
#include "services/player/UserMethods.h"
#include "services/settings/BuildEnvironment.h"
#include "services/settings/CommonMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "services/settings/InboxConfigMethods.h"
#include "services/settings/OneTileGiftConfigMethods.h"
#include "services/settings/RankingConfigMethods.h"
#include "services/tournaments/TournamentMethods.h"

REGISTER_COMPONENT(KestrinHost)

using namespace OstrelConnector;

namespace {

constexpr const char* AppVersion = "1.0.0";
constexpr float ConnectRetryDelay = 2; // seconds
constexpr float RequestRetryDelay = 5;

// `ShowLogs` tells the kind of build until `--debug` changes it, so it is asked while the program loads.
const bool s_isProductionBuild = !Debug::ShowLogs();

} // namespace

QueueExecutor* Methods::QueueExecutor()
{
    const KestrinHost* host = KestrinHost::Instance();
    return host ? &host->QueueExecutor() : nullptr;
}

std::shared_ptr<IPersistence> Methods::Persistence()
{
    const KestrinHost* host = KestrinHost::Instance();
    return host ? host->Persistence() : nullptr;
}

OstrelCache* Methods::Cache()
{
    const KestrinHost* host = KestrinHost::Instance();
    return host ? &host->Cache() : nullptr;
}

ClientPushHandler* Methods::ClientPushHandler()
{
    const KestrinHost* host = KestrinHost::Instance();
    return host ? &host->ClientPushHandler() : nullptr;
}

void KestrinHost::OnWake()
{
    Debug::Log("Kestrin initiating...");
    const ConnectorSettings& settings = ConnectorSettings::Current();
    const std::string key = Encryption::StringToByteArray(settings.sharedKey);
    m_persistence = PersistenceFactory::Create((World::Current().DataFolder() / "kestrin").string(), key);
    // Without an address and an executor: `Connect` sets them.
    m_queue =
        std::make_unique<OstrelConnector::QueueExecutor>("", settings.applicationKey, m_persistence, nullptr, key);
    m_queue->Version = AppVersion;
    m_queue->Locale = Device::Current().GetLocale();
    m_queue->Platform = GetPlatform();
    m_queue->UserAgent = std::string("Tarnwick/Android/") + AppVersion;
    m_queue->IsNetworkReachable = [this] { return m_queue->Executor && Device::Current().IsNetworkReachable(); };
    m_cache = std::make_unique<OstrelCache>(m_persistence);
    m_pushHandler = std::make_unique<OstrelConnector::ClientPushHandler>();
    Connect();
    Singleton::OnWake();
}

// Retries until a backend is there: the one inside the game can't start while the disk is full.
void KestrinHost::Connect()
{
    try {
        std::shared_ptr<HttpExecutor> executor;
        m_queue->ApiUrl = PrepareBackend(executor) + "/api/";
        m_queue->Executor = std::move(executor);
    } catch (const std::exception& exception) {
        Debug::LogException(exception);
        CallLater(ConnectRetryDelay, [this] { Connect(); });
    }
}

void KestrinHost::OnStart()
{
    Singleton::OnStart();
    // `OnLogin` runs after the receiver of the login request. By then, the queue has the new session.
    m_queue->ListenToRequests<RequestLogin>([this](std::type_index, const auto&) { OnLogin(); });
    // Users in the backend's replies are created as the game's own class.
    Ostrel::AddTypeTransition<User, TarnwickUser>();
    Ostrel::AddTypeTransition<SessionUser, TarnwickUser>();
    ZelCenterTool::ZelCenter::Init(*m_queue);
    UserMethods::Init(); // also starts the login
    GameConfigMethods::Init();
    CommerceMethods::Init();
    ShopConfigMethods::Init();
    RankingConfigMethods::Init();
    InboxConfigMethods::Init();
    ProductConfigMethods::Init();
    EnergyConfigMethods::Init();
    CommonMethods::Init();
    OneTileGiftConfigMethods::Init();
    TournamentMethods::Init();
}

const std::string& KestrinHost::GetStoreLink() const
{
    if (Device::Current().GetPlatform() != "android") return m_linkToAppstore;
    return BuildEnvironment::IsForAmazon() ? m_linkToAmazonAppStore : m_linkToGoogleplayStore;
}

bool KestrinHost::IsProductionBuild() { return s_isProductionBuild; }

// The store that the build is for, not the device's platform.
std::string KestrinHost::GetPlatform() { return BuildEnvironment::IsForAmazon() ? "amazon" : "android"; }

void KestrinHost::ReInit() { UserMethods::Init(); } // which logs in

void KestrinHost::RetryLater(std::function<void()> sendRequest)
{
    CallLater(RequestRetryDelay, [sendRequest = std::move(sendRequest)] {
        if (UserMethods::LoggedIn()) sendRequest();
    });
}

void KestrinHost::OnLogin()
{
    if (OwnBackend::GetConfiguredServer().empty()) { // the player is logged in to the backend inside the game
        Preferences::Current().Set(OwnBackend::PlayerIdKey, m_queue->UserId);
        Preferences::Current().Save();
    }
    // Goes to the front of the queue, before the stored requests of an earlier run of the game: their answers change
    // the documents, so the documents must be read first.
    UserMethods::ReadDocuments();
    // Reads the settings. Goes to the very front, since the documents depend on them: the settings hold the server's
    // time, and the document layouts that this version of the game knows.
    CommonMethods::InitOnLogin();
    KinlinkMethods::InitOnLogin();
    CommerceMethods::InitOnLogin();
}

void KestrinHost::OnUpdate() { m_queue->Pump(); }

std::string KestrinHost::PrepareBackend(std::shared_ptr<HttpExecutor>& executor) const
{
    const std::string server = OwnBackend::GetConfiguredServer();
    // `Local` starts the backend inside the game, and returns its address.
    if (server.empty() && HttpExecutorFactory::Local) return HttpExecutorFactory::Local(executor);
    executor = HttpExecutorFactory::Create();
    return server;
}
