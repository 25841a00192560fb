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

// The players' pictures from the backend: a few in memory, more as files, and fetched again only when they have
// changed. A picture that is shown somewhere stays valid when the cache drops it.
class RemoteImageCache : public Singleton<RemoteImageCache> {
public:
    using Picture = std::shared_ptr<const Texture>;
    using Callback = std::function<void(const Picture&)>;

    // Returns the cached picture, or null. After a check, the callback gets a newer one if there is any.
    Picture GetImage(const std::string& url, Callback onDownloadCallback, bool checkForUpdatedPicture);
    // Asks the backend only if no picture is cached.
    Picture GetImageCheckUpdatesIfNoCache(const std::string& url, Callback onDownloadCallback);
    // The default picture, which belongs to no player.
    const Picture& GetDefaultImage() const { return m_defaultProfileImage; }
    // For players without a picture of their own: a face of the village, always the same one for a player.
    Picture GetVillageImage(int64_t userId);
    // The next request for it goes to the backend.
    void RemoveImage(const std::string& url);

    // The name of a picture's file. Without `cachedKey`, the name that it has in memory.
    static std::string EncodeURL(std::string_view url, std::string_view cachedKey);
    std::string GetPath(std::string_view name) const;

protected:
    void OnWake() override;

private:
    const CachedTexture* Find(const std::string& key);
    const CachedTexture* LoadImageFromFile(const std::string& key);
    void DownLoadImage(const std::string& url, Callback callback, const std::string& key);
    void TakeIn(const std::string& url, const std::string& key, const std::string& bytes, const std::string& cacheKey);
    void AddToMemCache(const std::string& key, CachedTexture picture);
    void SaveImageToFile(const std::string& bytes, const std::string& name);
    void DeleteImageFromFile(const std::string& key);
    Sequence WaitForDownloadingImage(std::string key, Callback callback, float timeout);

    int MemoryCacheSize = 10;
    int FileCacheSize = 50;
    Picture m_defaultProfileImage;
    std::vector<std::string> m_villageImages; // names
    std::map<std::string, Picture> m_loadedVillageImages;
    std::map<std::string, CachedTexture> m_memCache;
    std::deque<std::string> m_cacheQueue;  // the oldest first
    std::set<std::string> m_requestedKeys; // on their way
    PUBLISH(RemoteImageCache, Singleton<RemoteImageCache>, MemoryCacheSize, FileCacheSize, m_defaultProfileImage,
            m_villageImages)
};
