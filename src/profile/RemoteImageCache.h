#pragma once

#include "platform/objects/Singleton.h"
#include "ui/display/CachedTexture.h"

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

// Keeps the players' pictures from the backend: a few in memory, more as files. They are downloaded again only when
// they have changed. A picture that is shown somewhere stays valid when the cache drops it.
class RemoteImageCache : public Singleton<RemoteImageCache> {
public:
    using Picture = std::shared_ptr<const Texture>;
    using Callback = std::function<void(const Picture&)>;

    // Returns the cached picture, or null. With `checkForUpdatedPicture` also asks the backend, and calls the callback
    // if there is a newer picture.
    Picture GetImage(const std::string& url, Callback onDownloadCallback, bool checkForUpdatedPicture);
    // Returns the cached picture. If there is none, returns null and asks the backend; the callback gets the picture.
    Picture GetImageCheckUpdatesIfNoCache(const std::string& url, Callback onDownloadCallback);
    // Returns the default picture, which belongs to no player.
    const Picture& GetDefaultImage() const { return m_defaultProfileImage; }
    // Returns a face of the village, for players without a picture of their own. A player always gets the same one.
    Picture GetVillageImage(int64_t userId);
    // Removes the picture from memory and files. The next request for it goes to the backend.
    void RemoveImage(const std::string& url);

    // Without `cachedKey`, returns the picture's key in memory. With `cachedKey`, which is the backend's mark for a
    // version of the picture, returns the name of that version's file without ".png": the key in memory, then the mark.
    static std::string EncodeURL(std::string_view url, std::string_view cachedKey);
    // Returns the path of a file. `name` is what `EncodeURL` returns for it.
    std::string GetPath(std::string_view name) const;

protected:
    void OnWake() override;

private:
    // In the functions below, `key` is the picture's key in memory, and `version` the backend's mark for a version of
    // the picture.
    const CachedTexture* FindInMemoryOrFile(const std::string& key);
    const CachedTexture* LoadImageFromFile(const std::string& key);
    void DownLoadImage(const std::string& url, Callback callback, const std::string& key);
    void StorePicture(const std::string& url, const std::string& key, const std::string& bytes,
                      const std::string& version);
    void AddToMemCache(const std::string& key, CachedTexture picture);
    void SaveImageToFile(const std::string& bytes, const std::string& name);
    void DeleteImageFromFile(const std::string& key);
    Sequence WaitForDownloadingImage(std::string key, Callback callback, float timeout);

    int MemoryCacheSize = 10; // pictures
    int FileCacheSize = 50;   // pictures
    Picture m_defaultProfileImage;
    std::vector<std::string> m_villageImages; // names of textures
    std::map<std::string, Picture> m_loadedVillageImages;
    std::map<std::string, CachedTexture> m_memCache;
    std::deque<std::string> m_cacheQueue;  // keys of `m_memCache`, the oldest first
    std::set<std::string> m_requestedKeys; // keys of pictures that are being downloaded
    PUBLISH(RemoteImageCache, Singleton<RemoteImageCache>, MemoryCacheSize, FileCacheSize, m_defaultProfileImage,
            m_villageImages)
};
