#pragma once

#include "platform/net/HttpClient.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class Backend;
class Database;

// The pictures that players upload, and that everybody can download. An upload has three steps: `CreateUpload`, then
// the client posts the picture as a web form (`StoreUpload`), then `PublishAvatar` or `PublishImage`. These two return
// the picture's address without a host, so that it stays right when the backend moves. The portraits of the bots, which
// come with the game, can be downloaded in the same way.
class Pictures {
public:
    static constexpr std::string_view Path = "/pictures/";

    explicit Pictures(Database& database);

    // Returns the id of a new upload, which is a secret. With it, the player may post one picture.
    std::string CreateUpload(int64_t userId);

    // Whether a picture may still be posted for this upload.
    bool IsUploadOpen(const std::string& uploadId);
    // Whether the text is the file of a picture, and not too large. Takes time, and needs no lock.
    static bool IsUsable(const std::string& picture);
    // Returns false if the upload isn't open.
    bool StoreUpload(const std::string& uploadId, const std::string& picture);

    // Makes the posted picture the player's avatar, in place of an earlier one. Returns its address, or an empty text
    // if no picture was posted.
    std::string PublishAvatar(int64_t userId);
    // The same for any other picture of the player. All of these pictures are kept, named after their upload.
    std::string PublishImage(int64_t userId, const std::string& uploadId);
    std::vector<std::string> ListImages(int64_t userId);

    // `knownTag` is the ETag of the copy that the client already has, or empty.
    HttpReply Get(std::string_view path, std::string_view knownTag);

private:
    Database& m_database;
};

void AddPictureEndpoints(Backend& backend);
