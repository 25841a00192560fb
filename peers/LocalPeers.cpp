#include "peers/LocalPeers.h"

#include "peers/backend/BackendExecutor.h"
#include "platform/objects/Time.h"
#include "platform/objects/WorldValue.h"

namespace {

const WorldValue<std::unique_ptr<LocalPeers>> s_peers;

std::shared_ptr<Backend> MakeBackend()
{
    const World& world = World::Current();
    Backend::Options options;
    options.settings = OstrelConnector::ConnectorSettings::Current();
    options.database = world.DataFolder() / "backend.sqlite";
    if (!world.Options().inRealTime) options.clock = &Time::UtcNow;
    return std::make_shared<Backend>(std::move(options));
}

} // namespace

LocalPeers& LocalPeers::Current()
{
    if (!*s_peers) Join(MakeBackend());
    return **s_peers;
}

void LocalPeers::Join(std::shared_ptr<Backend> backend) { *s_peers = std::make_unique<LocalPeers>(std::move(backend)); }

std::string LocalPeers::Connect(std::shared_ptr<OstrelConnector::HttpExecutor>& executor)
{
    if (!World::Current().Options().inRealTime) {
        executor = std::make_shared<BackendExecutor>(m_backend);
        return "http://localhost";
    }
    if (!m_server) m_server = std::make_unique<BackendServer>(m_backend, "127.0.0.1", 0);
    executor = OstrelConnector::HttpExecutorFactory::Create();
    return "http://127.0.0.1:" + std::to_string(m_server->GetPort());
}
