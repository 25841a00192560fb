#include "peers/LocalPeers.h"

#include "connector/PrivacyRequests.h"
#include "peers/KnownPlayer.h"
#include "peers/ServerScope.h"
#include "peers/backend/BackendExecutor.h"
#include "peers/realtime/InProcessConnection.h"
#include "peers/realtime/RealtimeServers.h"
#include "platform/files/Preferences.h"
#include "platform/log/Debug.h"
#include "platform/objects/Time.h"
#include "platform/objects/WorldValue.h"
#include "realtime/states/StateContext.h"
#include "services/OwnBackend.h"

#include <random>

namespace {

const WorldValue<std::unique_ptr<LocalPeers>> s_peers;

// Makes the menus tell the player that data was lost.
void RememberDamage()
{
    Preferences::Current().Set(OwnBackend::WasDamagedKey, 1);
    Preferences::Current().Save();
}

std::shared_ptr<Backend> MakeBackend()
{
    const World& world = World::Current();
    Backend::Options options;
    options.settings = OstrelConnector::ConnectorSettings::Current();
    options.database = world.DataFolder() / "backend.sqlite";
    options.botAfter = 2'000; // milliseconds; not longer, as no other player can connect to this backend
    // The folder for e-mails that bring players a copy of their data.
    options.privacy.outbox = world.DataFolder() / OstrelConnector::DataDumpRequestStatus::Outbox;
    // The id that this device's player already has, if there is one.
    options.firstPlayerId = Preferences::Current().Get(OwnBackend::PlayerIdKey, Players::RandomFirstId());
    if (!world.Options().inRealTime) { // a test, which has to run the same each time
        options.firstPlayerId = Preferences::Current().Get(OwnBackend::PlayerIdKey, 1);
        options.clock = &ServerScope::UtcNow;
        options.random = [source = std::make_shared<std::mt19937>(world.Options().randomSeed)] { return (*source)(); };
    }
    try {
        return std::make_shared<Backend>(options);
    } catch (const DatabaseDamage& damage) { // begin with an empty database, or the game could never start again
        Debug::LogException(damage);
        Database::RenameDamagedFile(options.database);
        RememberDamage();
        return std::make_shared<Backend>(options);
    }
}

// The backend that this world has made. It is empty if the world has joined another's.
const WorldValue<std::shared_ptr<Backend>> s_ownBackend;

constexpr int RankAfterTime = 1; // the world's time moves first

// The world that has made the backend also drives the matches of the worlds that have joined it.
const bool s_updateHooked = World::AddStepHook(
    StepPhase::Clock,
    [](World& world, double) {
        if (!*s_ownBackend || world.Options().inRealTime) return; // in real time, `RealtimeListener` does this
        RealtimeServers& servers = (*s_ownBackend)->GetRealtimeServers();
        const int64_t now = Time::Milliseconds();
        const ServerScope scope;
        servers.Update(now);
    },
    RankAfterTime);

// Replaces a database that was damaged while the game runs. The player can go on at once, since the new database gets
// the player's data from the game's own files.
void ReplaceDatabase(Backend& backend)
{
    try {
        { // unlocks at its end, since `RestoreIn` locks the backend itself
            const std::lock_guard guard(backend.Lock());
            backend.GetPlayers().GetDatabase().Recreate();
        }
        KnownPlayer::RestoreIn(backend);
        RememberDamage();
    } catch (const std::exception& exception) { // such as a full disk; the step hook below tries again
        Debug::LogException(exception);
    }
}

// Checks once a second whether the database is damaged, and then replaces it.
const bool s_repairHooked = World::AddStepHook(StepPhase::Clock, [](World&, double) {
    const bool isDue = Time::FrameCount() % 60 == 0;
    if (isDue && *s_ownBackend && (*s_ownBackend)->GetPlayers().GetDatabase().IsDamaged())
        ReplaceDatabase(**s_ownBackend);
});

// The connector calls this if no server address is set.
const bool s_localBackendOffered = [] {
    OstrelConnector::HttpExecutorFactory::Local = [](std::shared_ptr<OstrelConnector::HttpExecutor>& executor) {
        return LocalPeers::Current().Connect(executor);
    };
    return true;
}();

} // namespace

LocalPeers& LocalPeers::Current()
{
    if (!*s_peers) Join(s_ownBackend.Get() = MakeBackend()); // also notes that this world has made the backend
    return **s_peers;
}

void LocalPeers::Join(std::shared_ptr<Backend> backend) { *s_peers = std::make_unique<LocalPeers>(std::move(backend)); }

std::string LocalPeers::Connect(std::shared_ptr<OstrelConnector::HttpExecutor>& executor)
{
    if (m_backend == *s_ownBackend) KnownPlayer::RestoreIn(*m_backend); // does nothing unless the database is new
    if (!World::Current().Options().inRealTime) {
        executor = std::make_shared<BackendExecutor>(m_backend);
        // Points to the servers, but keeps the whole backend alive, which owns them.
        const std::shared_ptr<RealtimeServers> servers(m_backend, &m_backend->GetRealtimeServers());
        OstrelRTP::StateContext::ConnectionMaker = [servers](const OstrelRTP::ConnectionParameters& parameters) {
            return std::make_shared<InProcessConnection>(servers, parameters);
        };
        return std::string(BackendExecutor::Address);
    }
    if (!m_server) {
        constexpr int AnyFreePort = 0;
        m_server = std::make_unique<BackendServer>(m_backend, "127.0.0.1", AnyFreePort);
        m_listener = std::make_unique<RealtimeListener>(m_backend->GetRealtimeServers());
    }
    executor = OstrelConnector::HttpExecutorFactory::Create();
    return "http://127.0.0.1:" + std::to_string(m_server->GetPort());
}
