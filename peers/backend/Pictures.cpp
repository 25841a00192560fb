/*
 * Takes pictures from players in steps, and serves them by name. `CreateUpload` opens a row in
 * `uploads`, `StoreUpload` fills it once, and `PublishAvatar` or `PublishImage` moves the picture
 * to a lasting table, where `Get` finds it. The row's `picture` column carries the state between
 * these steps: NULL while the upload is open, and set while it waits to be published. The
 * endpoints at the end let clients begin and complete uploads, and list their images.
 */
#include "peers/backend/Pictures.h"

#include "connector/ImageUploadRequests.h"
#include "connector/UserRequests.h"
#include "peers/backend/Backend.h"
#include "platform/crypto/Crypto.h"
#include "platform/crypto/Encoding.h"
#include "platform/drawing/PictureSize.h"
#include "platform/drawing/Texture.h"
#include "platform/files/Resources.h"

#include <algorithm>
#include <span>

using namespace OstrelConnector;

namespace {

constexpr size_t LargestPicture = 512 << 10; // bytes
constexpr int64_t LongestSide = 256;         // pixels; the game makes its pictures no larger

// Whether this is the portrait of a bot, which is a file of the game. Clients can ask for no other files.
bool IsBotPortrait(std::string_view name)
{
    // Without dots, slashes and digits, a name can't lead to another folder: "portrait_old_man"
    // passes, "portrait_2" and "portrait_/x" don't. Players' ids and upload ids lack the prefix,
    // so they are never taken for portraits.
    return name.starts_with("portrait_") &&
           std::ranges::all_of(name, [](char letter) { return letter == '_' || (letter >= 'a' && letter <= 'z'); });
}

// The first 16 hex digits stand for 8 bytes of the hash. The quotes belong to an ETag in HTTP, and
// are stored with it, so that `Get` can compare the whole text.
std::string TagOf(const std::string& picture) { return '"' + ToHex(Crypto::Sha1(picture)).substr(0, 16) + '"'; }

} // namespace

Pictures::Pictures(Database& database) : m_database(database)
{
    m_database.Run(
        "CREATE TABLE IF NOT EXISTS uploads (upload TEXT PRIMARY KEY, player INTEGER NOT NULL, picture TEXT)");
    // pictures: the players' avatars. images: all other pictures.
    m_database.Run("CREATE TABLE IF NOT EXISTS pictures (player INTEGER PRIMARY KEY, picture TEXT NOT NULL, "
                   "tag TEXT NOT NULL)");
    m_database.Run("CREATE TABLE IF NOT EXISTS images (name TEXT PRIMARY KEY, player INTEGER NOT NULL, "
                   "picture TEXT NOT NULL, tag TEXT NOT NULL)");
}

std::string Pictures::CreateUpload(int64_t userId)
{
    // Gives 32 hex digits. The id later becomes the public name of an image, so it must be unique
    // beyond the life of the upload.
    std::string uploadId = ToHex(Crypto::RandomBytes(16));
    // This also drops a picture that was stored but never published.
    m_database.Run("DELETE FROM uploads WHERE player = ?", {userId}); // each player has one upload at a time
    m_database.Run("INSERT INTO uploads (upload, player) VALUES (?, ?)", {uploadId, userId});
    return uploadId;
}

bool Pictures::IsUploadOpen(const std::string& uploadId)
{
    return !m_database.Run("SELECT 1 FROM uploads WHERE upload = ? AND picture IS NULL", {uploadId}).empty();
}

// The checks go from cheap to costly. A small file can claim enormous sides, so these are compared
// before the picture is decoded. A picture of 256 × 100 pixels passes this comparison, one of 257
// × 10 doesn't.
bool Pictures::IsUsable(const std::string& picture)
{
    if (picture.size() > LargestPicture) return false;
    const auto bytes = std::as_bytes(std::span(picture));
    const auto size = ReadPictureSize(bytes);
    return size && std::max(size->width, size->height) <= LongestSide && Texture::Decode(bytes);
}

bool Pictures::StoreUpload(const std::string& uploadId, const std::string& picture)
{
    // The condition is part of the update, so of two posts for one upload only the first is
    // stored. The second changes no row, returns none, and gives false, as an unknown id does.
    return !m_database
                .Run("UPDATE uploads SET picture = ? WHERE upload = ? AND picture IS NULL RETURNING player",
                     {picture, uploadId})
                .empty();
}

// Needs no upload id, because a player has at most one upload. Returns an empty text if no picture
// has been stored; an open upload then stays open.
std::string Pictures::PublishAvatar(int64_t userId)
{
    // Taking the picture deletes its upload, so it can be published only once. The deletion and
    // the insertion below are separate statements: callers run them in one transaction, or a
    // failure between them could lose the picture.
    const auto rows =
        m_database.Run("DELETE FROM uploads WHERE player = ? AND picture IS NOT NULL RETURNING picture", {userId});
    if (rows.empty()) return "";
    const std::string picture = rows[0].Text(0);
    // A new avatar replaces the old one under the same address. Only the tag tells clients that
    // hold the old picture that it has changed.
    m_database.Run("INSERT OR REPLACE INTO pictures (player, picture, tag) VALUES (?, ?, ?)",
                   {userId, picture, TagOf(picture)});
    return std::string(Path) + std::to_string(userId);
}

std::string Pictures::PublishImage(int64_t userId, const std::string& uploadId)
{
    // Both conditions matter: the id names the picture that the client means, and the player keeps
    // others from publishing it as theirs.
    const auto rows =
        m_database.Run("DELETE FROM uploads WHERE player = ? AND upload = ? AND picture IS NOT NULL RETURNING picture",
                       {userId, uploadId});
    if (rows.empty()) return "";
    const std::string picture = rows[0].Text(0);
    // Unlike avatars, images add up: each has its upload's id as its name, and replaces none.
    m_database.Run("INSERT INTO images (name, player, picture, tag) VALUES (?, ?, ?, ?)",
                   {uploadId, userId, picture, TagOf(picture)});
    return std::string(Path) + uploadId;
}

std::vector<std::string> Pictures::ListImages(int64_t userId)
{
    std::vector<std::string> names;
    // New rows get higher rowids, so the list runs from the oldest image to the newest.
    for (const Database::Row& row : m_database.Run("SELECT name FROM images WHERE player = ? ORDER BY rowid", {userId}))
        names.push_back(row.Text(0));
    return names;
}

HttpReply Pictures::Get(std::string_view path, std::string_view knownTag)
{
    // `substr` throws if it starts behind the end of the text. The minimum turns a path that is
    // too short into an empty name instead.
    const std::string name(path.substr(std::min(path.size(), Path.size())));
    std::string picture, tag;
    if (IsBotPortrait(name)) {
        const auto file = Resources::Load("pictures/" + name + ".png");
        if (!file) return {.status = 404};
        picture = file->Text();
        tag = "\"village\""; // any text will do, since these pictures never change
    } else {
        // An avatar is named after the player's id, any other picture after its upload.
        const auto rows = m_database.Run("SELECT picture, tag FROM pictures WHERE player = ? "
                                         "UNION ALL SELECT picture, tag FROM images WHERE name = ?",
                                         {ReadJson<int64_t>(name).value_or(0), name});
        if (rows.empty()) return {.status = 404};
        picture = rows[0].Text(0);
        tag = rows[0].Text(1);
    }
    // The client's copy is still current, so the answer goes without the picture.
    if (tag == knownTag) return {.status = 304, .headers = {{"ETag", tag}}};
    return {.status = 200, .body = std::move(picture), .headers = {{"ETag", tag}, {"Content-Type", "image/jpeg"}}};
}

void AddPictureEndpoints(Backend& backend)
{
    backend.Answer<RequestUserImageUpload>([&backend](const RequestUserImageUpload&, BackendCall& call) {
        UserImageUpload upload;
        upload.uploadId = backend.GetPictures().CreateUpload(call.userId);
        upload.url = std::string(Pictures::Path) + "upload"; // `Backend::Serve` takes the pictures posted there
        upload.postParameters = {{"upload", upload.uploadId}};
        return upload;
    });
    backend.Answer<RequestUserImageUploadComplete>(
        [&backend](const RequestUserImageUploadComplete&, BackendCall& call) {
            // The avatar and its address in the player's data change together. The exception
            // leaves before the player's data is read or written.
            call.players.GetDatabase().RunInTransaction([&] {
                const std::string address = backend.GetPictures().PublishAvatar(call.userId);
                if (address.empty()) throw BackendError(ServerError::INTERNAL_ERROR, "no picture was uploaded");
                const auto user = call.players.ReadFull(call.userId);
                user->applicationAvatarUrl = address;
                call.players.Update(call.userId, *user);
            });
            return Response();
        });

    // Begins just as for an avatar. What the picture becomes is decided only by which request
    // completes the upload.
    backend.Answer<ImageUploadRequests::BeginUpload>([&backend](const auto&, BackendCall& call) {
        ImageUpload upload;
        upload.imageId = backend.GetPictures().CreateUpload(call.userId);
        upload.url = std::string(Pictures::Path) + "upload";
        upload.postParameters = {{"upload", upload.imageId}};
        return upload;
    });
    backend.Answer<ImageUploadRequests::CompleteUpload>([&backend](const auto& request, BackendCall& call) {
        ImageLocation location;
        location.imageId = request.imageUpload.imageId.value_or("");
        call.players.GetDatabase().RunInTransaction(
            [&] { location.url = backend.GetPictures().PublishImage(call.userId, location.imageId); });
        // This can wait until after the transaction: an empty address means that `PublishImage`
        // found no row, and so has changed nothing.
        if (location.url.empty()) throw BackendError(ServerError::INTERNAL_ERROR, "no picture was uploaded");
        return location;
    });
    backend.Answer<ImageUploadRequests::ListUploadedImages>([&backend](const auto&, BackendCall& call) {
        ImageList list;
        for (const std::string& name : backend.GetPictures().ListImages(call.userId)) {
            ImageLocation& location = list.imageLocation.emplace_back();
            location.imageId = name;
            // Addresses aren't stored with the images. This must build them the same way as
            // `PublishImage` does.
            location.url = std::string(Pictures::Path) + name;
        }
        return list;
    });
}
