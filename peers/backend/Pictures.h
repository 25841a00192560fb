#pragma once

#include "platform/net/HttpClient.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class Backend;
class Database;

// The players' pictures: taken beside the requests, as a form, and handed out to everybody. Addresses have no host, so
// they stay right when the backend moves. The faces of the village, which bots wear, are served the same way.
class Pictures {
public:
    static constexpr std::string_view Path = "/pictures/";

    explicit Pictures(Database& database);

    // Returns a permission with which the player may post one picture.
    std::string CreateUpload(int64_t userId);
    // What was posted last becomes the player's picture. Returns its address; empty when nothing has come.
    std::string PublishAvatar(int64_t userId);

    // Other pictures of the player. Each is kept, under the name of its permission.
    std::string PublishImage(int64_t userId, const std::string& upload); // as `PublishAvatar`
    std::vector<std::string> ListImages(int64_t userId);

    // What was posted: the form's fields are "upload", with the permission, and "file". Reading a picture takes time,
    // so `IsUsable` needs no lock.
    bool IsUploadOpen(const std::string& upload);
    static bool IsUsable(const std::string& picture);
    bool StoreUpload(const std::string& upload, const std::string& picture);

    // `knownTag`: of the copy that the caller has.
    HttpReply Get(std::string_view path, std::string_view knownTag);

private:
    Database& m_database;
};

void AddPictureEndpoints(Backend& backend);
