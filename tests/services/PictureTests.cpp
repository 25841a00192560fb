#include "connector/ImageUploadUtils.h"
#include "peers/LocalPeers.h"
#include "platform/device/RecordingDevice.h"
#include "platform/drawing/Texture.h"
#include "platform/objects/SceneObject.h"
#include "services/KestrinHost.h"
#include "services/player/UserMethods.h"

#include <gtest/gtest.h>
#include <httplib.h>

#include <thread>

using namespace OstrelConnector;

namespace {

// Keeps one picture, and hands it out again.
class PictureServer {
public:
    PictureServer()
    {
        m_server.Post("/upload", [this](const httplib::Request& request, httplib::Response&) {
            const auto file = request.get_file_value("file");
            m_picture = file.content;
            m_about = request.get_file_value("key").content + " " + file.content_type;
        });
        m_server.Get("/picture", [this](const httplib::Request& request, httplib::Response& response) {
            response.set_header("ETag", "v1");
            if (request.get_header_value("If-None-Match") == "v1")
                response.status = 304;
            else
                response.set_content(m_picture, "image/jpeg");
        });
        m_server.set_keep_alive_timeout(0);
        url = "http://127.0.0.1:" + std::to_string(m_server.bind_to_any_port("127.0.0.1"));
        m_thread = std::thread([this] { m_server.listen_after_bind(); });
        while (!m_server.is_running())
            std::this_thread::yield();
    }
    ~PictureServer()
    {
        m_server.stop();
        m_thread.join();
    }
    const std::string& GetAbout() const { return m_about; }

    std::string url;

private:
    httplib::Server m_server;
    std::thread m_thread;
    std::string m_picture;
    std::string m_about;
};

} // namespace

TEST(Pictures, GoWhereTheBackendSaysAndComeBackOnlyWhenTheyAreNew)
{
    PictureServer server;
    World world;
    Backend& backend = *LocalPeers::Current().GetBackend();
    int completed = 0;
    backend.Answer<RequestUserImageUpload>([&](const RequestUserImageUpload&, BackendCall&) {
        UserImageUpload place;
        place.url = server.url + "/upload";
        place.postParameters = {{"key", "anna"}};
        return place;
    });
    backend.Answer<RequestUserImageUploadComplete>([&](const RequestUserImageUploadComplete&, BackendCall&) {
        ++completed;
        return Response();
    });
    backend.GetPlayers().Create(RecordingDevice::Current().id);
    KestrinHost& host = SceneObject::Create("services").AddComponent<KestrinHost>();
    const auto wait = [&](const bool& isDone) {
        while (!isDone) {
            world.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    };

    bool isUp = false;
    host.UploadImage(Texture(8, 6, {200, 100, 50, 255}),
                     [&](const auto& place, const auto&) { isUp = place != nullptr; });
    wait(isUp);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(server.GetAbout(), "anna image/jpeg");

    UserImageGetResult result;
    const auto download = [&](const std::string& path, const std::string& cacheKey) {
        bool isDown = false;
        host.DownloadImage(server.url + path, cacheKey, [&](const UserImageGetResult& got) {
            result = got;
            isDown = true;
        });
        wait(isDown);
        return result.Status;
    };
    using enum UserImageGetResult::ResultStatus;
    EXPECT_EQ(download("/picture", ""), FOUND);
    EXPECT_EQ(Texture::Decode(std::as_bytes(std::span(result.ProfileImage)))->GetWidth(), 8);
    EXPECT_EQ(download("/picture", result.CacheKey), NOT_MODIFIED);
    EXPECT_EQ(download("/nothing", ""), NOT_FOUND);
    EXPECT_EQ(result.ErrorMessage, "status code 404 returned");
}
