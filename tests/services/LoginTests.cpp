#include "connector/Encryption.h"
#include "helpcentre/TermsWrapper.h"
#include "helpcentre/ZelCenter.h"
#include "peers/LocalPeers.h"
#include "platform/device/RecordingDevice.h"
#include "platform/log/Log.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinHost.h"
#include "services/Methods.h"
#include "services/UserMethods.h"

#include <gtest/gtest.h>

using namespace OstrelConnector;
using ZelCenterTool::ZelCenter;

namespace {

constexpr const char* PrivateType = "private_client_read_write_type";

// One device, whose game can be started again and again against a backend that stays.
class Phone : public Object {
public:
    explicit Phone(std::shared_ptr<Backend> backend, const std::string& id = "phone") : m_backend(std::move(backend))
    {
        const World::Scope scope(world);
        if (m_backend)
            LocalPeers::Join(m_backend);
        else
            m_backend = LocalPeers::Current().GetBackend();
        RecordingDevice::Current().id = id;
        SceneObject::Instantiate("game_system");
        UserMethods::OnLogin().Add(this, [this](TarnwickUser&) { ++logins; });
    }
    bool LogsIn()
    {
        const World::Scope scope(world);
        return world.RunUntil([&, before = logins] { return logins > before; }, 1);
    }
    void Run(double seconds)
    {
        const World::Scope scope(world);
        world.RunUntil([] { return false; }, seconds);
    }
    Players& Stored() { return m_backend->GetPlayers(); }

    World world;
    int logins = 0;
    std::shared_ptr<Backend> m_backend;
};

} // namespace

TEST(Login, ANewPlayerAcceptsTheTermsFirst)
{
    Phone phone(nullptr);
    phone.Run(1);
    ASSERT_TRUE(ZelCenter::IsOpen());
    EXPECT_EQ(phone.Stored().FindByDevice("phone"), 0) << "nobody is registered unasked";
    ZelCenter::TermsOfService()->GetObject().Find("accept")->GetComponent<ClickableItem>()->OnClick();
    ASSERT_TRUE(phone.LogsIn());
    EXPECT_FALSE(ZelCenter::IsOpen());
    EXPECT_TRUE(ZelCenterTool::TermsWrapper::HasBeenAccepted());
    EXPECT_EQ(UserMethods::PlayerState().Owner, UserMethods::Player()->userId);
    EXPECT_EQ(UserMethods::PlayerState().Version, 1);
    phone.Run(1);
    EXPECT_EQ(phone.logins, 1);
    const auto document = phone.Stored().ReadDocument(UserMethods::Player()->userId, PrivateType);
    EXPECT_EQ(ReadJson<TWUserState>(document.value_or("{}"))->Version, 1);
}
