#pragma once

#include "connector/ImageUploadRequests.h"
#include "connector/UserRequests.h"
#include "platform/net/HttpClient.h"

#include <string>
#include <utility>
#include <vector>

namespace OstrelConnector {

// The result of a request for a picture.
struct UserImageGetResult {
    enum class ResultStatus { FOUND = 0, NOT_FOUND = 1, NOT_MODIFIED = 2, ERROR = 3 };

    ResultStatus Status = ResultStatus::ERROR;
    std::string CacheKey;     // for the next `CreateImageGet` of this picture
    std::string ProfileImage; // the bytes of its file
    std::string ErrorMessage;
};

// Creates the HTTP requests for pictures, which don't go through the queue. A picture is posted as a form, to the
// address that the backend has given, and downloaded only if the client's copy is out of date.
class ImageUploadUtils {
public:
    static HttpRequest CreateProfileImageUpload(const std::string& url, const std::vector<KeyValue>& postParameters,
                                                std::string jpeg);
    static HttpRequest CreateImageUploadWWW(const ImageUpload& upload, std::string jpeg)
    {
        return CreateProfileImageUpload(upload.url.value_or(""), upload.postParameters, std::move(jpeg));
    }
    // `cacheKey` is that of the client's copy, or empty.
    static HttpRequest CreateImageGet(const std::string& url, const std::string& cacheKey);
    static UserImageGetResult ParseDoneImageGet(const HttpReply& reply);
};

// Creates the HTTP requests for the players' portraits, in the same way.
class UserImageUtils {
public:
    static HttpRequest CreateProfileImageUploadWWW(const UserImageUpload& upload, std::string jpeg)
    {
        return ImageUploadUtils::CreateProfileImageUpload(upload.url.value_or(""), upload.postParameters,
                                                          std::move(jpeg));
    }
    static HttpRequest CreateProfileImageGet(const std::string& url, const std::string& cacheKey)
    {
        return ImageUploadUtils::CreateImageGet(url, cacheKey);
    }
    static UserImageGetResult ParseDoneProfileImageGet(const HttpReply& reply)
    {
        return ImageUploadUtils::ParseDoneImageGet(reply);
    }
};

} // namespace OstrelConnector
