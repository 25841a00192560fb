/*
 * Measures how long it takes to create fifty portraits, give each its user and step the world
 * once. The pictures are uploaded and the list is opened once before the timed loop, so that
 * downloads don't count. Each round must close the list again, or portraits would pile up.
 */
#include "platform/drawing/Texture.h"
#include "profile/ProfileImage.h"
#include "services/player/TarnwickUser.h"
#include "tests/support/MenuOfTest.h"

#include <benchmark/benchmark.h>

// Opens a list of fifty friends whose pictures the device already has as files.
static void FiftyPortraits(benchmark::State& state)
{
    MenuOfTest menu;
    Backend& backend = *LocalPeers::Current().GetBackend();
    std::vector<std::shared_ptr<TarnwickUser>> friends;
    const std::vector<std::byte> bytes = Texture::Load("portrait_fox")->EncodeJpeg();
    const std::string picture(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    for (int id = 100; id < 150; ++id) {
        Pictures& pictures = backend.GetPictures();
        pictures.StoreUpload(pictures.CreateUpload(id), picture);
        auto user = std::make_shared<TarnwickUser>();
        user->userId = id;
        user->avatarId2 = 1; // shows the uploaded picture
        user->applicationAvatarUrl = pictures.PublishAvatar(id);
        friends.push_back(user);
    }
    std::vector<SceneObject*> portraits;
    const auto open = [&] {
        for (const auto& user : friends) {
            portraits.push_back(&SceneObject::Instantiate("portrait"));
            portraits.back()->GetComponent<ProfileImage>()->SetProfileImageDontUpdateIfCached(user);
        }
        menu.world.Step();
    };
    const auto close = [&] {
        for (SceneObject* portrait : portraits)
            portrait->Destroy();
        portraits.clear();
        menu.world.Run(1);
    };
    open(); // downloads the pictures
    // Gives the downloads time to finish before the portraits that asked for them are destroyed.
    menu.world.Run(5);
    close();
    for (auto _ : state) {
        open();
        // Destroying the portraits and running the world for a second afterwards is kept out of
        // the measured time.
        state.PauseTiming();
        close();
        state.ResumeTiming();
    }
}
BENCHMARK(FiftyPortraits)->Unit(benchmark::kMillisecond);
