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
    std::string CacheKey;     // to send next time
    std::string ProfileImage; // its file's bytes
    std::string ErrorMessage;
};

// Pictures travel beside the queue, as plain HTTP: posted as a form to where the backend says, and fetched only when
// the copy at hand is out of date.
class ImageUploadUtils {
public:
    static HttpRequest CreateProfileImageUpload(const std::string& url, const std::vector<KeyValue>& postParameters,
                                                std::string jpeg);
    static HttpRequest CreateImageUploadWWW(const ImageUpload& place, std::string jpeg)
    {
        return CreateProfileImageUpload(place.url.value_or(""), place.postParameters, std::move(jpeg));
    }
    static HttpRequest CreateImageGet(const std::string& url, const std::string& cacheKey);
    static UserImageGetResult ParseDoneImageGet(const HttpReply& reply);
};

// The same for the players' portraits.
class UserImageUtils {
public:
    static HttpRequest CreateProfileImageUploadWWW(const UserImageUpload& place, std::string jpeg)
    {
        return ImageUploadUtils::CreateProfileImageUpload(place.url.value_or(""), place.postParameters,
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
