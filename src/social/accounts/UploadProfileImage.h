#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"

#include <memory>
#include <string>
#include <string_view>

class ButtonStateDisplay;
class ClickableItem;
class ProfileImage;
class SceneObject;
class Texture;
struct PickedPicture;

// Lets players choose a photo as their profile picture, and uploads it.
class UploadProfileImage : public Component {
public:
    static Event<>& OnPlayerChangedProfilePicture();

    void ChangeProfileImage();

    // Returns the middle of the picture in the target's size, and upright. `orientation` comes from `PickedPicture`. If
    // the camera was held on its side, the target's width and height are swapped.
    static std::shared_ptr<Texture> ResampleAndCrop(const Texture& source, int orientation, int targetWidth,
                                                    int targetHeight);

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void AndroidWritePermissionResult(bool granted);
    void OnPicked(const PickedPicture& picked);
    void ImagePickerChoseImage(const std::string& imagePath, int orientation);
    void TextureLoaded(const Texture& texture); // uploads the picture
    static void OnUploaded();
    void TextureLoadFailed(std::string_view error); // also if the upload has failed
    void SetBusy(bool busy);

    Ref<ClickableItem> m_changeProfileImage;
    Ref<ProfileImage> m_profileImage;
    Ref<ButtonStateDisplay> m_buttonDisplay;
    Ref<SceneObject> m_spinner;
    PUBLISH(UploadProfileImage, Component, m_changeProfileImage, m_profileImage, m_buttonDisplay, m_spinner)
};
