/*
 * Follows a player's picture from the backend to the portrait on the screen. Uploaded pictures are
 * fetched by address through RemoteImageCache, which keeps a few in memory and more as files,
 * while ProfileImageCache shares textures by name and counts their users. ProfileImage finally
 * chooses the frame and banner around the picture. Downloads finish while the world runs, so the
 * tests run or step it between a request and the check of its result.
 */
#include "connector/ImageUploadUtils.h"
#include "peers/backend/BackendServer.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/Texture.h"
#include "profile/GenerateDefaultProfileImage.h"
#include "profile/ProfileImage.h"
#include "profile/ProfileImageCache.h"
#include "profile/RemoteImageCache.h"
#include "services/bots/BotProfiles.h"
#include "tests/support/MenuOfTest.h"

#include <filesystem>

namespace {

int64_t CountPictures(const std::filesystem::path& folder)
{
    const std::filesystem::directory_iterator files(folder);
    return std::count_if(begin(files), end(files), [](const auto& file) { return file.path().extension() == ".png"; });
}

// Uploads a picture for the player with this id. The tests know a picture by its `red`.
void Upload(Backend& backend, int64_t player, uint8_t red)
{
    // All pixels have the same colour, so reading pixel (0, 0) is enough to tell which upload a
    // picture came from.
    const std::vector<std::byte> bytes = Texture(4, 4, {red, 0, 0, 255}).EncodePng();
    Pictures& pictures = backend.GetPictures();
    const std::string picture(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    // CreateUpload returns what StoreUpload needs to accept the bytes, and PublishAvatar returns
    // the address of the player's picture. The address depends on the player alone, so a second
    // upload changes the content behind an address that may already be cached.
    EXPECT_TRUE(pictures.StoreUpload(pictures.CreateUpload(player), picture));
    EXPECT_EQ(pictures.PublishAvatar(player), "/pictures/" + std::to_string(player));
}

// The members are initialised from top to bottom, and `folder` is computed from `menu`, so `menu`
// has to be declared before it.
struct PortraitTest : testing::Test {
    MenuOfTest menu;
    Backend& backend = *LocalPeers::Current().GetBackend();
    RemoteImageCache& cache = *RemoteImageCache::Instance();
    std::filesystem::path folder = menu.world.DataFolder() / "ImgCache";

    // Returns the address of the player's picture on the backend.
    static std::string Address(int player) { return "/pictures/" + std::to_string(player); }
};

} // namespace

TEST_F(PortraitTest, DownloadsAPictureAgainOnlyIfItHasChanged)
{
    Upload(backend, 100, 10);
    constexpr bool Check = true, DontCheck = false; // whether to ask the backend for a newer picture
    int first = 0, second = 0;                      // how often two callbacks were called
    const auto count = [](int& calls) { return [&calls](const RemoteImageCache::Picture&) { ++calls; }; };
    // Both requests are made before the world runs, so the second one comes while the first is
    // still waiting. Each returns null for now and must get its own callback, yet only one file
    // may result.
    EXPECT_EQ(cache.GetImage(Address(100), count(first), Check), nullptr);
    EXPECT_EQ(cache.GetImageCheckUpdatesIfNoCache(Address(100), count(second)), nullptr);
    menu.world.Run(0.1);
    EXPECT_EQ(first + second, 2) << "the callbacks of two requests for one picture weren't called once each";
    EXPECT_EQ(CountPictures(folder), 1);

    // A cached picture is returned at once, even if the backend is asked for a newer one. The
    // callback reports a download, so `first` stays at 1 until the upload with red 20 has replaced
    // the picture.
    EXPECT_NE(cache.GetImage(Address(100), count(first), Check), nullptr);
    menu.world.Run(0.1);
    EXPECT_EQ(first, 1) << "a picture that hasn't changed was downloaded again";
    Upload(backend, 100, 20);
    cache.GetImage(Address(100), count(first), Check);
    menu.world.Run(0.1);
    EXPECT_EQ(first, 2);
    EXPECT_EQ(CountPictures(folder), 1);
    EXPECT_EQ(cache.GetImage(Address(100), /*onDownloadCallback=*/nullptr, DontCheck)->GetPixel(0, 0).r, 20);
    cache.RemoveImage(Address(100));
    EXPECT_EQ(cache.GetImage(Address(100), /*onDownloadCallback=*/nullptr, DontCheck), nullptr);
}

TEST_F(PortraitTest, KeepsPicturesThatAreShownWhenTheCacheIsFull)
{
    constexpr bool Check = true, DontCheck = false; // whether to ask the backend for a newer picture
    RemoteImageCache::Picture shown;                // the first picture, kept as if a screen showed it
    for (int player = 100; player < 151; ++player) {
        Upload(backend, player, static_cast<uint8_t>(player));
        // Later callbacks assign `shown` to itself, so it keeps the picture of player 100, whose
        // red is also 100.
        cache.GetImage(Address(player), [&](const auto& picture) { shown = shown ? shown : picture; }, Check);
        menu.world.Run(0.05);
        // The eleventh picture has removed the first from memory, where now only `shown` holds it.
        if (player == 110) EXPECT_EQ(shown.use_count(), 1) << "the memory cache keeps more than ten pictures";
    }
    EXPECT_EQ(shown->GetPixel(0, 0).r, 100);
    // Players 100 to 150 make 51 pictures. The folder isn't trimmed by one file at the limit but
    // emptied as a whole.
    EXPECT_EQ(CountPictures(folder), 0) << "the 51st picture must empty the folder";
    // No file is left, so this picture has to come from memory, which must survive the emptying of
    // the folder.
    EXPECT_NE(cache.GetImage(Address(150), /*onDownloadCallback=*/nullptr, DontCheck), nullptr);
}

TEST_F(PortraitTest, KeysOfTheBackendCantWriteOutsideTheFolder)
{
    // The name has the address without slashes and spaces, and the backend's key in hexadecimal digits.
    const std::string name = RemoteImageCache::EncodeURL("http://a/b c", "\"../../x\"");
    EXPECT_EQ(name, "http:__a_bccachedKey_222e2e2f2e2e2f7822");
    // Together 1000 characters go in. Many file systems refuse names of more than 255 bytes, so
    // long input has to be shortened.
    EXPECT_LT(RemoteImageCache::EncodeURL(std::string(500, 'a'), std::string(500, 'b')).size(), 100u);
}

TEST_F(PortraitTest, TwoBotsInARowNeverHaveTheSamePicture)
{
    const auto profiles = BotProfiles::Load("players");
    std::string last;
    std::set<std::string> pictures;
    for (int i = 0; i < 500; ++i) {
        const std::string picture = profiles->GetRandomProfile().avatarUrl;
        ASSERT_NE(picture, last);
        // Remembers the picture for the comparison in the next round and adds it to the set in one
        // step.
        pictures.insert(last = picture);
    }
    EXPECT_EQ(pictures.size(), 12u) << "some of the bots' portraits are never chosen";
    for (const std::string& picture : pictures)
        EXPECT_EQ(backend.GetPictures().Get(picture, "").status, 200) << "the backend has no picture " << picture;
}

TEST_F(PortraitTest, PicturesAreServedOverHttp)
{
    // Port 0 lets the system pick a free port, which is why the address is built from GetPort.
    const BackendServer server(LocalPeers::Current().GetBackend(), "127.0.0.1", /*port=*/0);
    const std::string address = "http://127.0.0.1:" + std::to_string(server.GetPort());
    const auto ask = [&](HttpRequest request) {
        std::optional<HttpReply> answer;
        HttpClient::Current().Send(std::move(request), [&](const HttpReply& reply) { answer = reply; });
        // The callback writes to the local `answer`, so this lambda may not return before the
        // reply is there. Stepping the world lets it arrive.
        while (!answer)
            menu.world.Step();
        return *answer;
    };
    const HttpReply fox = ask(HttpRequest::Get(address + "/pictures/portrait_fox"));
    EXPECT_EQ(fox.status, 200);
    const std::string tag(fox.Header("ETag"));
    EXPECT_EQ(ask(HttpRequest::GetIfChanged(address + "/pictures/portrait_fox", tag)).status, 304);
    for (const char* path :
         {"/pictures/999", "/pictures/portrait_..%2f..%2fart%2fatlas", "/pictures/", "/pictures/upload"})
        EXPECT_EQ(ask(HttpRequest::Get(address + path)).status, 404) << path;
    const auto post = [&](const std::string& upload, const std::string& file) {
        return ask(HttpRequest::PostForm(address + "/pictures/upload",
                                         {{.name = "upload", .content = upload}, {.name = "file", .content = file}}))
            .status;
    };
    // The picture itself is valid here, so the 403 is due to the made-up upload. In the next line
    // the upload is valid and the content is not, which gives 400.
    EXPECT_EQ(post("guess", fox.body), 403);
    EXPECT_EQ(post(backend.GetPictures().CreateUpload(1), "no picture"), 400);
}

TEST_F(PortraitTest, CacheSharesPicturesAndDropsUnusedOnes)
{
    ProfileImageCache& shared = *ProfileImageCache::Instance();
    const auto texture = std::make_shared<Texture>(2, 2);
    const auto ann = shared.UpdateProfileImage("ann", texture); // stays in use, as it is never unregistered
    EXPECT_EQ(shared.UpdateProfileImage("ann", texture)->GetUserCount(), 2);
    // With "ann" these nine make ten pictures, and all still fit. "bob" is the eleventh, so the
    // first unused one, "0", has to go, while "ann" is older but still has users.
    for (int i = 0; i < 9; ++i) // fills the cache with unused pictures
        shared.UnregisterLoadedProfileImage(shared.UpdateProfileImage(std::to_string(i), texture));
    EXPECT_TRUE(shared.IsUserProfileAlreadyLoaded("0"));
    shared.UpdateProfileImage("bob", texture); // is one too many
    EXPECT_FALSE(shared.IsUserProfileAlreadyLoaded("0"));
    EXPECT_TRUE(shared.IsUserProfileAlreadyLoaded("ann"));
}

TEST_F(PortraitTest, DefaultPicturesShowTheFirstLetterOfTheName)
{
    const GenerateDefaultProfileImage& letters = *GenerateDefaultProfileImage::Instance();
    EXPECT_EQ(GenerateDefaultProfileImage::GenerateIndex("ab"), 97 + 2 * 98); // each letter's code times its position
    const auto picture = letters.Generate("Åsa");                             // 256 x 256 pixels
    int covered = 0;
    for (const Pixel& pixel : picture->Pixels())
        covered += pixel.a > 128;
    // Of the 65536 pixels, more than 3276 and fewer than 32768 must be mostly opaque.
    EXPECT_GT(covered, 256 * 256 / 20) << "the letter is missing or too small";
    EXPECT_LT(covered, 256 * 256 / 2) << "the letter fills the picture";
    EXPECT_EQ(letters.GenerateBytes("Åsa"), picture->EncodePng()) << "the same name got another picture";
    picture->WritePng("build/screens/letter.png");
}

TEST_F(PortraitTest, HaveTheFrameAndBannersOfTheLeague)
{
    auto user = std::make_shared<TarnwickUser>();
    user->userId = 77;
    ProfileImage& image = *MenuOfTest::Find("menu/pages/home/lantern/portrait").GetComponent<ProfileImage>();
    // Returns the name of the frame's sprite, followed by that of the banner if one is shown. With
    // 50 trophies, for example, the banner is inactive and the result is just "lantern_wood".
    const auto frameAndBanner = [&](int32_t trophies) {
        user->publicClientReadWriteState = WriteJson(TWPublicReadWriteUserState{.trophies = trophies});
        image.SetProfileImage(user, /*checkForUpdatedPicture=*/false);
        const SceneObject& banner = *image.GetObject().Find("banners/middle");
        return std::string(image.GetFrame()->GetSprite()) +
               (banner.IsActive() ? " " + std::string(banner.GetComponent<Sprite>()->GetSprite()) : "");
    };
    UserMethods::PublicPlayerState().trophies = 1500; // the player is in a league with golden frames
    EXPECT_EQ(frameAndBanner(50), "lantern_wood");
    EXPECT_EQ(frameAndBanner(120), "lantern_wood pennant_wood");
    EXPECT_EQ(frameAndBanner(5000), "lantern_gold pennant_gold");
    EXPECT_EQ(frameAndBanner(0), "lantern_gold") << "an opponent without trophies must appear in the player's league";
}
