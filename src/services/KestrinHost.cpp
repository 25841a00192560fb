#include "services/KestrinHost.h"

#include "connector/ConnectorSettings.h"
#include "connector/Encryption.h"
#include "connector/FilePersistence.h"
#include "helpcentre/ZelCenter.h"
#include "platform/device/Device.h"
#include "platform/log/Debug.h"
#include "services/Methods.h"
#include "services/commerce/CommerceMethods.h"
#include "services/commerce/EnergyConfigMethods.h"
#include "services/commerce/ProductConfigMethods.h"
#include "services/commerce/ShopConfigMethods.h"
#include "services/player/UserMethods.h"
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

bool KestrinHost::IsProductionBuild()
{
    const KestrinHost* host = Instance();
    return host && host->IsProduction();
}

void KestrinHost::SetProduction(bool production)
{
    m_production = production;
    Debug::SetProduction(production);
}

void KestrinHost::OnWake()
{
    SetProduction(m_production);
    Debug::Log("Kestrin initiating...");
    const ConnectorSettings& settings = ConnectorSettings::Current();
    const std::string key = Encryption::StringToByteArray(settings.sharedKey);
    std::shared_ptr<HttpExecutor> executor;
    const std::string apiUrl = ChooseBackend(executor) + "/api/";
    m_persistence = PersistenceFactory::Create((World::Current().DataFolder() / "kestrin").string(), key);
    m_queue =
        std::make_unique<OstrelConnector::QueueExecutor>(apiUrl, settings.applicationKey, m_persistence, executor, key);
    m_queue->Version = AppVersion;
    m_queue->Locale = Device::Current().GetLocale();
    m_queue->Platform = "android";
    m_queue->UserAgent = std::string("Tarnwick/Android/") + AppVersion;
    m_queue->IsNetworkReachable = [] { return Device::Current().IsNetworkReachable(); };
    m_cache = std::make_unique<OstrelCache>(m_persistence);
    m_pushHandler = std::make_unique<OstrelConnector::ClientPushHandler>();
    Singleton::OnWake();
}

void KestrinHost::OnStart()
{
    Singleton::OnStart();
    // After the login's own receiver, and after the queue has taken the session.
    m_queue->ListenToRequests<RequestLogin>([this](std::type_index, const auto&) { OnLogin(); });
    Ostrel::AddTypeTransition<User, TarnwickUser>();
    Ostrel::AddTypeTransition<SessionUser, TarnwickUser>();
    ZelCenterTool::ZelCenter::Init(*m_queue);
    UserMethods::Init();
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

void KestrinHost::ReInit() { UserMethods::Init(); }

void KestrinHost::OnLogin()
{
    CommonMethods::InitOnLogin();
    CommerceMethods::InitOnLogin();
}

void KestrinHost::OnUpdate() { m_queue->Pump(); }

std::string KestrinHost::ChooseBackend(std::shared_ptr<HttpExecutor>& executor) const
{
    const ConnectorSettings& settings = ConnectorSettings::Current();
    std::string url = World::Current().Options().serverAddress;
    if (url.empty()) url = m_production ? settings.productionUrl : settings.stagingUrl;
    if (url.empty() && HttpExecutorFactory::Local) return HttpExecutorFactory::Local(executor);
    if (url.ends_with('/')) url.pop_back();
    executor = HttpExecutorFactory::Create();
    return url;
}
