/*
 * Sends a picture through the game's upload and download, with a small HTTP server in the test as
 * the place where it is stored. The backend peer only names the server's address and a form field,
 * and is told afterwards that the upload is complete. The picture itself goes to the server, which
 * later hands the same bytes back. The test steps the world until a callback sets its flag, and
 * only then looks at the results.
 */
#include "connector/ImageUploadUtils.h"
#include "peers/LocalPeers.h"
#include "platform/device/RecordingDevice.h"
#include "platform/drawing/Texture.h"
#include "platform/net/HttpServer.h"
#include "platform/objects/SceneObject.h"
#include "services/KestrinHost.h"
#include "services/player/UserMethods.h"

#include <gtest/gtest.h>

#include <thread>

using namespace OstrelConnector;

namespace {

// Stores one uploaded picture, and serves it. The picture's version is always "v1".
class PictureServer {
public:
    // The upload's form field "key", and the type of its file.
    const std::string& GetUploadInfo() const { return m_uploadInfo; }
    std::string GetUrl() const { return "http://127.0.0.1:" + std::to_string(m_server.GetPort()); }

private:
    HttpReply Answer(const HttpRequest& request)
    {
        if (request.url == "/upload") {
            const HttpRequest::Part& file = request.GetPart("file");
            m_picture = file.content;
            m_uploadInfo = request.GetPart("key").content + " " + file.contentType;
            return {.status = 200};
        }
        if (request.url != "/picture") return {.status = 404};
        // A client that sends back the ETag it got with the picture is told that nothing has
        // changed, and gets no body.
        if (request.Header("If-None-Match") == "v1") return {.status = 304};
        return {.status = 200, .body = m_picture, .headers = {{"ETag", "v1"}}};
    }

    std::string m_picture;
    std::string m_uploadInfo;
    // Declared last, so the strings exist before a request can reach Answer, and outlive the
    // server. With port 0 the system picks a free port, which is why GetUrl has to ask for it.
    HttpServer m_server{"127.0.0.1", /*port=*/0, [this](const auto& request, const auto&) { return Answer(request); }};
};

} // namespace

TEST(Pictures, AreUploadedWhereTheBackendSaysAndDownloadedOnlyIfChanged)
{
    PictureServer server;
    World world;
    Backend& backend = *LocalPeers::Current().GetBackend();
    int completed = 0; // how often the game has reported that a picture is uploaded
    backend.Answer<RequestUserImageUpload>([&](const RequestUserImageUpload&, BackendCall&) {
        UserImageUpload upload;
        upload.url = server.GetUrl() + "/upload";
        upload.postParameters = {{"key", "anna"}};
        return upload;
    });
    backend.Answer<RequestUserImageUploadComplete>([&](const RequestUserImageUploadComplete&, BackendCall&) {
        ++completed;
        return Response();
    });
    backend.GetPlayers().Create(RecordingDevice::Current().id);
    KestrinHost& host = SceneObject::Create("services").AddComponent<KestrinHost>();
    // Takes the flag by reference, as a callback changes it while the loop runs.
    const auto waitUntil = [&](const bool& isDone) {
        while (!isDone) {
            world.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    };

    bool isUploaded = false;
    host.UploadImage(Texture(8, 6, {200, 100, 50, 255}),
                     [&](const auto& upload, const auto&) { isUploaded = upload != nullptr; });
    waitUntil(isUploaded);
    // No step follows the one that set isUploaded, so the backend must have heard of the
    // completion by then.
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(server.GetUploadInfo(), "anna image/jpeg");

    UserImageGetResult result;
    const auto download = [&](const std::string& path, const std::string& cacheKey) {
        bool isDownloaded = false;
        host.DownloadImage(server.GetUrl() + path, cacheKey, [&](const UserImageGetResult& got) {
            result = got;
            isDownloaded = true;
        });
        waitUntil(isDownloaded);
        return result.Status;
    };
    using enum UserImageGetResult::ResultStatus;
    EXPECT_EQ(download("/picture", ""), FOUND);
    // JPEG doesn't keep colours exactly, so the width is compared and not the pixels.
    EXPECT_EQ(Texture::Decode(std::as_bytes(std::span(result.ProfileImage)))->GetWidth(), 8);
    EXPECT_EQ(download("/picture", result.CacheKey), NOT_MODIFIED);
    EXPECT_EQ(download("/nothing", ""), NOT_FOUND);
    EXPECT_EQ(result.ErrorMessage, "status code 404 returned");
}
