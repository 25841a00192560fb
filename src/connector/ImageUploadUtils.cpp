#include "connector/ImageUploadUtils.h"

namespace OstrelConnector {

HttpRequest ImageUploadUtils::CreateProfileImageUpload(const std::string& url,
                                                       const std::vector<KeyValue>& postParameters, std::string jpeg)
{
    std::vector<HttpRequest::Part> parts;
    for (const KeyValue& parameter : postParameters)
        parts.push_back({.name = parameter.key, .content = parameter.value.value_or("")});
    // Setting `fileName`, even to "", sends the part as a file.
    parts.push_back({.name = "file", .content = std::move(jpeg), .fileName = "", .contentType = "image/jpeg"});
    return HttpRequest::PostForm(url, std::move(parts));
}

HttpRequest ImageUploadUtils::CreateImageGet(const std::string& url, const std::string& cacheKey)
{
    return cacheKey.empty() ? HttpRequest::Get(url) : HttpRequest::GetIfChanged(url, cacheKey);
}

UserImageGetResult ImageUploadUtils::ParseDoneImageGet(const HttpReply& reply)
{
    using enum UserImageGetResult::ResultStatus;
    if (!reply.error.empty()) return {.Status = ERROR, .ErrorMessage = "request object had an error: " + reply.error};
    const std::string tag(reply.Header("ETag"));
    if (reply.status == 200) return {.Status = FOUND, .CacheKey = tag, .ProfileImage = reply.body};
    if (reply.status == 304) return {.Status = NOT_MODIFIED, .CacheKey = tag};
    return {.Status = reply.status == 404 ? NOT_FOUND : ERROR,
            .ErrorMessage = "status code " + std::to_string(reply.status) + " returned"};
}

} // namespace OstrelConnector
