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
// changed. Whoever shows a picture holds it, so it stays on the screen when the cache lets go of it.
class RemoteImageCache : public Singleton<RemoteImageCache> {
public:
    using Picture = std::shared_ptr<const Texture>;
    using Callback = std::function<void(const Picture&)>;

    // What is at hand, or null. With the check, the callback gets a newer one if there is any.
    Picture GetImage(const std::string& url, Callback onDownloadCallback, bool checkForUpdatedPicture);
    // Asks the backend only when nothing is at hand.
    Picture GetImageCheckUpdatesIfNoCache(const std::string& url, Callback onDownloadCallback);
    // Nobody's.
    const Picture& GetDefaultImage() const { return m_defaultProfileImage; }
    // Of players without a picture of their own: a face of the village, and always the same one for a player.
    Picture GetVillageImage(int64_t userId);
    // The next one asked for comes from the backend.
    void RemoveImage(const std::string& url);

    // Names of files, and of what is in memory, where the cache key is left out.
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
