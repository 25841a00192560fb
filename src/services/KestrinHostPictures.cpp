/*
 * Moves pictures between the game and the backend. An upload takes three requests in turn: the
 * queue asks for a destination, the executor sends the form there, and the queue reports that it
 * has arrived. A failure at one step ends the chain and hands the receiver an error. A download is
 * a single request, sent straight to the executor, whose reply is parsed and passed on.
 */
#include "connector/ImageUploadUtils.h"
#include "platform/drawing/Texture.h"
#include "platform/log/Debug.h"
#include "platform/objects/WhileAlive.h"
#include "services/KestrinHost.h"

using namespace OstrelConnector;

namespace {

// Addresses on the backend itself come without a host.
std::string FullAddress(const QueueExecutor& queue, const std::string& url)
{
    // Everything from the last "/api/" on is replaced: with an `ApiUrl` of "host/api/v1", the url
    // "/img/7" becomes "host/img/7". Without "/api/" in it, the whole `ApiUrl` is kept.
    if (!url.starts_with('/')) return url;
    return queue.ApiUrl.substr(0, queue.ApiUrl.rfind("/api/")) + url;
}

} // namespace

// Asks the backend where to send the picture, sends it there, and then reports to the backend that it has arrived.
void KestrinHost::UploadImage(const Texture& picture, RequestReceiver<UserImageUpload> receiver)
{
    const std::vector<std::byte> jpeg = picture.EncodeJpeg();
    // The form is built only after the backend has answered, so the callback owns these bytes and
    // doesn't depend on `picture` any more.
    std::string bytes(reinterpret_cast<const char*>(jpeg.data()), jpeg.size());
    // `upload` says where to send the picture, and with which form fields.
    m_queue->QueueRequest(RequestUserImageUpload(), [this, bytes = std::move(bytes), receiver = std::move(receiver)](
                                                        const std::shared_ptr<UserImageUpload>& upload,
                                                        const std::shared_ptr<Error>& error) {
        if (!upload) return receiver(nullptr, error);
        const auto complete = [this, upload, receiver](const HttpReply& reply) {
            // The picture counts as delivered only without a transport error and with a status
            // below 400.
            if (!reply.error.empty() || reply.status >= 400)
                return receiver(nullptr,
                                std::make_shared<Error>(
                                    "The picture could not be uploaded: " +
                                    (reply.error.empty() ? "status " + std::to_string(reply.status) : reply.error)));
            // The receiver gets `upload` even if this last report fails, so it has to look at the
            // error to know the outcome.
            m_queue->QueueRequest(RequestUserImageUploadComplete(),
                                  [upload, receiver](const auto&, const auto& error) { receiver(upload, error); });
        };
        HttpRequest form = UserImageUtils::CreateProfileImageUploadWWW(*upload, bytes);
        form.url = FullAddress(*m_queue, form.url);
        m_queue->Executor->Send(std::move(form), WhileAlive(this, complete));
    });
}

void KestrinHost::DownloadImage(const std::string& url, const std::string& cacheKey,
                                std::function<void(const UserImageGetResult&)> callback)
{
    const auto receive = [url, callback = std::move(callback)](const HttpReply& reply) {
        using enum UserImageGetResult::ResultStatus;
        const UserImageGetResult result = UserImageUtils::ParseDoneProfileImageGet(reply);
        if (result.Status == FOUND)
            Debug::Log(" ---- loaded change in profileimage for reference " + url);
        else if (result.Status == ERROR)
            Debug::Log("----an error occured when getting the profile image (url " + url + "): " + result.ErrorMessage);
        else
            Debug::Log("---- NO change in profileimage for reference " + url);
        // The callback runs for all three outcomes, so it must check `Status` before it uses a
        // picture.
        callback(result);
    };
    m_queue->Executor->Send(UserImageUtils::CreateProfileImageGet(FullAddress(*m_queue, url), cacheKey),
                            WhileAlive(this, receive));
}
