/*
 * Shares decoded pictures between callers and counts the users of each. Both ways to register go
 * through `AcquireEntry`, which finds or creates the entry, counts the caller and makes room.
 * Unregistering only lowers the count, so an unused picture stays available until a later
 * registration finds the cache full.
 */
#include "profile/ProfileImageCache.h"

#include "platform/drawing/TextMesh.h"
#include "platform/drawing/Texture.h"
#include "platform/log/Debug.h"

REGISTER_COMPONENT(ProfileImageCache)

void LoadedProfileImage::LoadFromData(std::span<const std::byte> bytes) { m_texture = Texture::Decode(bytes); }

void LoadedProfileImage::RemoveUser()
{
    // Each registration allows one removal: a second one takes the count from 0 to -1 and logs the
    // error.
    if (--m_references < 0)
        Debug::LogError("[ProfileImageCache] registered users of a texture is negative- check reg/unreg are "
                        "symmetrical!");
}

ProfileImageCache::Entry ProfileImageCache::TryRegisterForLoadedProfileImage(const std::string& uniqueReference,
                                                                             std::span<const std::byte> data)
{
    // This must be asked before `AcquireEntry`, which adds the name to the map. For a known name,
    // `data` is ignored.
    const bool isNew = !IsUserProfileAlreadyLoaded(uniqueReference);
    const Entry entry = AcquireEntry(uniqueReference);
    if (isNew) entry->LoadFromData(data);
    return entry;
}

ProfileImageCache::Entry ProfileImageCache::UpdateProfileImage(const std::string& uniqueReference,
                                                               std::shared_ptr<const Texture> texture)
{
    const Entry entry = AcquireEntry(uniqueReference);
    // The entry is shared, so callers that already hold it get the new texture from `GetTexture`
    // too.
    entry->LoadFromTexture(std::move(texture));
    return entry;
}

ProfileImageCache::Entry ProfileImageCache::AcquireEntry(const std::string& uniqueReference)
{
    Entry entry = m_loadedProfileImages[uniqueReference];
    if (!entry) entry = std::make_shared<LoadedProfileImage>();
    entry->AddUser();
    // Clears unused pictures if there is no room for this one besides the others. It is out of the map meanwhile, since
    // `operator[]` has left a null there for a new picture, which `erase_if` couldn't handle.
    m_loadedProfileImages.erase(uniqueReference);
    // The limit is soft. With 10 others, 3 of them unused, all 3 go and 8 remain with this one; if
    // all 10 are in use, the map grows to 11.
    if (std::ssize(m_loadedProfileImages) >= m_targetImagesLoaded)
        std::erase_if(m_loadedProfileImages, [](const auto& item) { return item.second->GetUserCount() == 0; });
    return m_loadedProfileImages[uniqueReference] = entry;
}

bool ProfileImageCache::IsUserProfileAlreadyLoaded(const std::string& uniqueReference) const
{
    return m_loadedProfileImages.contains(uniqueReference);
}

void ProfileImageCache::RemoveProfileImage(const std::string& uniqueReference)
{
    // Callers that hold the entry keep it alive. Registering the name again starts a new entry
    // with its own count.
    m_loadedProfileImages.erase(uniqueReference);
}

void ProfileImageCache::OnUpdate()
{
    if (!m_debug || !m_debugText) return;
    std::string lines;
    for (const auto& [reference, entry] : m_loadedProfileImages)
        lines += reference + " " + std::to_string(entry->GetUserCount()) + "\n";
    m_debugText->SetText(lines);
}
