#include "social/accounts/UploadProfileImage.h"

#include "connector/UserRequests.h"
#include "platform/device/Device.h"
#include "platform/drawing/Texture.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "platform/objects/WorldValue.h"
#include "platform/tasks/ExpectAnswer.h"
#include "platform/tasks/TaskPool.h"
#include "platform/touch/ClickableItem.h"
#include "profile/ProfileImage.h"
#include "profile/RemoteImageCache.h"
#include "services/KestrinHost.h"
#include "services/challenges/DailyChallengeController.h"
#include "services/player/UserMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/alerts/Alert.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(UploadProfileImage)

namespace {

constexpr std::string_view Permission = "android.permission.WRITE_EXTERNAL_STORAGE";
constexpr int PictureSize = 256; // width and height of the uploaded picture, in pixels

// What it takes to set a photo upright: first it is mirrored, then width and height are swapped.
struct Correction {
    bool mirrorsX = false, mirrorsY = false, swapsAxes = false;
};
// The index is `PickedPicture::orientation`. A photo with orientation 0 is upright.
constexpr Correction CorrectionsByOrientation[] = {{},
                                                   {.mirrorsX = true, .mirrorsY = true},
                                                   {.mirrorsX = true, .swapsAxes = true},
                                                   {.mirrorsY = true, .swapsAxes = true},
                                                   {.mirrorsX = true},
                                                   {.mirrorsY = true},
                                                   {.swapsAxes = true},
                                                   {.mirrorsX = true, .mirrorsY = true, .swapsAxes = true}};

const WorldValue<Event<>> s_onPlayerChangedProfilePicture;

Pixel Blend(Pixel a, Pixel b, float part)
{
    const auto mix = [part](uint8_t from, uint8_t to) {
        return static_cast<uint8_t>(std::lround(Lerp(static_cast<float>(from), static_cast<float>(to), part)));
    };
    return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
}

// Returns the colour at a position between four pixels.
Pixel Sample(const Texture& source, float x, float y)
{
    const int left = static_cast<int>(x), low = static_cast<int>(y);
    const int right = static_cast<int>(std::ceil(x)), high = static_cast<int>(std::ceil(y));
    const float up = y - static_cast<float>(low);
    return Blend(Blend(source.GetPixel(left, low), source.GetPixel(left, high), up),
                 Blend(source.GetPixel(right, low), source.GetPixel(right, high), up), x - static_cast<float>(left));
}

} // namespace

Event<>& UploadProfileImage::OnPlayerChangedProfilePicture() { return *s_onPlayerChangedProfilePicture; }

void UploadProfileImage::OnStart() { m_changeProfileImage->OnClick.Add(this, &UploadProfileImage::ChangeProfileImage); }

void UploadProfileImage::OnEnable() { m_profileImage->SetProfileImage(UserMethods::Player()); }

// ---- choosing a photo ----

void UploadProfileImage::ChangeProfileImage()
{
    if (!m_buttonDisplay->IsInteractable()) return;
    if (!Device::Current().HasPermission(Permission))
        return Device::Current().RequestPermission(
            Permission, WhileAlive(this, [this](bool granted) { AndroidWritePermissionResult(granted); }));
    SetBusy(true);
    Device::Current().PickPicture(WhileAlive(this, [this](const PickedPicture& picked) { OnPicked(picked); }));
}

void UploadProfileImage::AndroidWritePermissionResult(bool granted)
{
    if (!granted || !Device::Current().HasPermission(Permission)) return;
    Debug::Log("Got read/write permission");
    ChangeProfileImage();
}

void UploadProfileImage::OnPicked(const PickedPicture& picked)
{
    if (picked.outcome == PickedPicture::Outcome::Chosen) return ImagePickerChoseImage(picked.file, picked.orientation);
    Debug::Log(picked.outcome == PickedPicture::Outcome::Cancelled ? "User cancelled picking image"
                                                                   : "Problem selecting image: " + picked.error);
    SetBusy(false);
    if (!picked.missingProgram.empty())
        Alert::Instance()->ShowSimpleError(Text("alert.no_picture_dialog.title"),
                                           Text("alert.no_picture_dialog.description", picked.missingProgram));
}

// Reads the photo in the background, since that takes a while for large ones.
void UploadProfileImage::ImagePickerChoseImage(const std::string& imagePath, int orientation)
{
    Debug::Log("Selected image: " + imagePath);
    // Called by the background task, but runs on the main thread.
    const auto show =
        ExpectAnswer<std::shared_ptr<Texture>>(WhileAlive(this, [this](const std::shared_ptr<Texture>& picture) {
            if (picture)
                TextureLoaded(*picture);
            else
                TextureLoadFailed("Image could not be found");
        }));
    TaskPool::Current().Run([imagePath, orientation, show] {
        const auto photo = Texture::Read(imagePath);
        show(photo ? ResampleAndCrop(*photo, orientation, PictureSize, PictureSize) : nullptr);
    });
}

std::shared_ptr<Texture> UploadProfileImage::ResampleAndCrop(const Texture& source, int orientation, int targetWidth,
                                                             int targetHeight)
{
    const auto width = static_cast<float>(source.GetWidth()), height = static_cast<float>(source.GetHeight());
    const float ratio = static_cast<float>(targetWidth) / static_cast<float>(targetHeight);
    const bool isWider = width / height > ratio;
    // The part of the photo that is kept begins at (left, low). `scale`: the target's pixels for one of the photo's.
    const float scale = isWider ? static_cast<float>(targetHeight) / height : static_cast<float>(targetWidth) / width;
    const float left = isWider ? std::floor((width - ratio * height) / 2) : 0;
    const float low = isWider ? 0 : std::floor((height - width / ratio) / 2);

    const Correction correction = orientation > 0 && orientation < std::ssize(CorrectionsByOrientation)
                                      ? CorrectionsByOrientation[orientation]
                                      : Correction();
    auto picture = correction.swapsAxes ? std::make_shared<Texture>(targetHeight, targetWidth)
                                        : std::make_shared<Texture>(targetWidth, targetHeight);
    for (int y = 0; y < targetHeight; ++y)
        for (int x = 0; x < targetWidth; ++x) {
            const Pixel pixel = Sample(source, std::min(left + static_cast<float>(x) / scale, width - 1),
                                       std::min(low + static_cast<float>(y) / scale, height - 1));
            const int column = correction.mirrorsX ? targetWidth - 1 - x : x,
                      row = correction.mirrorsY ? targetHeight - 1 - y : y;
            picture->SetPixel(correction.swapsAxes ? row : column, correction.swapsAxes ? column : row, pixel);
        }
    picture->Apply();
    return picture;
}

// ---- uploading the photo ----

// Uploads the picture, and shows it once the backend has stored it. The upload goes on if the player leaves the menus.
void UploadProfileImage::TextureLoaded(const Texture& texture)
{
    // Called with the backend's last answer, or its first error.
    const auto end = [popup = Ref<UploadProfileImage>(this)](const auto&, const auto& error) {
        if (!error) OnUploaded();
        if (!popup) return;
        if (error) return popup->TextureLoadFailed(error->Message);
        popup->SetBusy(false);
        popup->m_profileImage->SetProfileImage(UserMethods::Player());
    };
    const int64_t owner = UserMethods::Player()->userId;
    KestrinHost::Instance()->UploadImage(texture, [end, owner](const auto& upload, const auto& error) {
        if (error) return end(upload, error);
        const auto player = UserMethods::Player();
        if (!player || player->userId != owner) return; // another player has logged in
        player->avatarId2 = 1;                          // shows the uploaded picture
        UserMethods::UpdateUser(player, end);
    });
}

// Removes the old picture from the cache, since the new one may have the same address.
void UploadProfileImage::OnUploaded()
{
    if (auto* cache = RemoteImageCache::Instance())
        cache->RemoveImage(UserMethods::Player()->applicationAvatarUrl.value_or(""));
    OnPlayerChangedProfilePicture()();
    if (auto* challenges = DailyChallengeController::Instance()) challenges->OnPlayerChangedProfilePicture();
}

// Also called if the upload has failed.
void UploadProfileImage::TextureLoadFailed(std::string_view error)
{
    Debug::LogWarning("The profile picture wasn't changed: " + std::string(error));
    SetBusy(false);
    Alert::Instance()->ShowSimpleError(Text("ui.alert.error_loading_texture"), Text("alert.server_error_description"));
}

void UploadProfileImage::SetBusy(bool busy)
{
    m_buttonDisplay->SetInteractable(!busy);
    SceneObjectExtensions::CustomActivate(*m_spinner, busy);
}
