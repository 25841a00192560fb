#pragma once

#include "platform/objects/Singleton.h"

#include <map>
#include <memory>
#include <span>
#include <string>

class TextMesh;
class Texture;

// A picture that several callers share, with the number of callers that use it.
class LoadedProfileImage {
public:
    void LoadFromData(std::span<const std::byte> bytes);
    void LoadFromTexture(std::shared_ptr<const Texture> texture) { m_texture = std::move(texture); }
    void AddUser() { ++m_references; }
    void RemoveUser();
    int GetUserCount() const { return m_references; }
    const std::shared_ptr<const Texture>& GetTexture() const { return m_texture; }
    void DestroyTexture() { m_texture = nullptr; }

private:
    int m_references = 0;
    std::shared_ptr<const Texture> m_texture;
};

// Keeps pictures by the names of their players. Once there are `m_targetImagesLoaded`, those that no caller uses are
// dropped. No screen uses this cache today.
class ProfileImageCache : public Singleton<ProfileImageCache> {
public:
    using Entry = std::shared_ptr<LoadedProfileImage>;

    // Both return the picture of the player whose name is `uniqueReference`, and count the caller among those that use
    // it. Call `UnregisterLoadedProfileImage` when the picture is no longer needed.
    Entry TryRegisterForLoadedProfileImage(const std::string& uniqueReference, std::span<const std::byte> data);
    Entry UpdateProfileImage(const std::string& uniqueReference, std::shared_ptr<const Texture> texture);

    void UnregisterLoadedProfileImage(const Entry& entry) { entry->RemoveUser(); }
    bool IsUserProfileAlreadyLoaded(const std::string& uniqueReference) const;
    void RemoveProfileImage(const std::string& uniqueReference);

protected:
    void OnUpdate() override;

private:
    // Returns the player's entry, which is created if need be, and counts the caller. Also drops pictures that no
    // caller uses if there are too many.
    Entry AcquireEntry(const std::string& uniqueReference);

    int m_targetImagesLoaded = 10;
    bool m_debug = false;
    Ref<TextMesh> m_debugText; // lists all pictures if `m_debug` is set; may be missing
    std::map<std::string, Entry> m_loadedProfileImages;
    PUBLISH(ProfileImageCache, Singleton<ProfileImageCache>, m_targetImagesLoaded, m_debug, m_debugText)
};
