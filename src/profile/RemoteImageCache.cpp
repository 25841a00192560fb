#include "profile/RemoteImageCache.h"

#include "connector/ImageUploadUtils.h"
#include "platform/crypto/Crypto.h"
#include "platform/crypto/Encoding.h"
#include "platform/drawing/PictureSize.h"
#include "platform/drawing/Texture.h"
#include "platform/files/DataFolder.h"
#include "platform/log/Debug.h"
#include "platform/objects/Time.h"
#include "platform/objects/WhileAlive.h"
#include "platform/objects/World.h"
#include "services/KestrinHost.h"

#include <algorithm>
#include <span>

REGISTER_COMPONENT(RemoteImageCache)

namespace {

constexpr std::string_view KeyPrefix = "cachedKey_";
constexpr std::string_view Ending = ".png"; // also for pictures in other formats

DataFolder Files() { return DataFolder(World::Current().DataFolder() / "ImgCache"); }

// Returns null if the bytes are no picture, or one that is too large.
std::shared_ptr<const Texture> Decode(std::string_view bytes)
{
    constexpr int64_t LongestSide = 1024; // pixels; other players may upload pictures of any size

    const auto picture = std::as_bytes(std::span(bytes));
    const auto size = ReadPictureSize(picture);
    return size && std::max(size->width, size->height) <= LongestSide ? Texture::Decode(picture) : nullptr;
}

} // namespace

// Returns the name of a picture's file: the URL, then `cachedKey`, the backend's mark for this version of the picture.
// `cachedKey` may hold any characters, so it is written in hex. A long URL is replaced by its hash, since the names of
// files are limited. With an empty `cachedKey` the result is the picture's key in memory.
std::string RemoteImageCache::EncodeURL(std::string_view url, std::string_view cachedKey)
{
    constexpr size_t LongestUrl = 120, LongestKey = 40;

    std::string name(url);
    std::erase(name, ' ');
    std::ranges::replace(name, '/', '_');
    if (name.size() > LongestUrl) name = ToHex(Crypto::Sha1(name));
    name += KeyPrefix;
    // Leaves out a `cachedKey` that is too long. The picture is then downloaded again each time.
    return cachedKey.size() > LongestKey ? name : name + ToHex(cachedKey);
}

std::string RemoteImageCache::GetPath(std::string_view name) const
{
    return (Files().Path() / (std::string(name) + std::string(Ending))).string();
}

void RemoteImageCache::OnWake()
{
    Singleton::OnWake();
    Files(); // creates the folder
}

RemoteImageCache::Picture RemoteImageCache::GetImage(const std::string& url, Callback onDownloadCallback,
                                                     bool checkForUpdatedPicture)
{
    const std::string key = EncodeURL(url, /*cachedKey=*/"");
    const CachedTexture* cached = FindInMemoryOrFile(key);
    const Picture picture = cached ? cached->m_texture : nullptr;
    if (checkForUpdatedPicture) DownLoadImage(url, std::move(onDownloadCallback), key);
    return picture;
}

RemoteImageCache::Picture RemoteImageCache::GetImageCheckUpdatesIfNoCache(const std::string& url,
                                                                          Callback onDownloadCallback)
{
    const std::string key = EncodeURL(url, /*cachedKey=*/"");
    if (const CachedTexture* cached = FindInMemoryOrFile(key)) return cached->m_texture;
    DownLoadImage(url, std::move(onDownloadCallback), key);
    return nullptr;
}

// A face of the village stands for a player without a picture.
RemoteImageCache::Picture RemoteImageCache::GetVillageImage(int64_t userId)
{
    if (m_villageImages.empty()) return m_defaultProfileImage;
    const std::string& name = m_villageImages[static_cast<uint64_t>(userId) % m_villageImages.size()];
    Picture& picture = m_loadedVillageImages[name];
    if (!picture) picture = Texture::Load(name);
    return picture;
}

void RemoteImageCache::RemoveImage(const std::string& url)
{
    const std::string key = EncodeURL(url, /*cachedKey=*/"");
    m_memCache.erase(key);
    std::erase(m_cacheQueue, key);
    DeleteImageFromFile(key);
}

// ---- memory and files ----

const CachedTexture* RemoteImageCache::FindInMemoryOrFile(const std::string& key)
{
    const auto found = m_memCache.find(key);
    return found != m_memCache.end() ? &found->second : LoadImageFromFile(key);
}

const CachedTexture* RemoteImageCache::LoadImageFromFile(const std::string& key)
{
    const DataFolder files = Files();
    const auto names = files.List();
    const auto name = std::ranges::find_if(names, [&](const std::string& file) { return file.starts_with(key); });
    if (name == names.end()) return nullptr;
    const std::optional<std::string> bytes = files.Read(*name);
    const Picture picture = bytes && !bytes->empty() ? Decode(*bytes) : nullptr;
    if (!picture) return nullptr;
    Debug::Log("Loaded file from: " + (files.Path() / *name).string());
    const std::string version = name->substr(key.size(), name->size() - key.size() - Ending.size());
    AddToMemCache(key, {picture, FromHex(version).value_or("")});
    return &m_memCache.at(key);
}

void RemoteImageCache::AddToMemCache(const std::string& key, CachedTexture picture)
{
    if (m_memCache.insert_or_assign(key, std::move(picture)).second) m_cacheQueue.push_back(key);
    while (std::ssize(m_cacheQueue) > std::max(1, MemoryCacheSize)) {
        Debug::Log("Memory cache full. Removing " + m_cacheQueue.front());
        m_memCache.erase(m_cacheQueue.front());
        m_cacheQueue.pop_front();
    }
}

// ---- downloads ----

void RemoteImageCache::DownLoadImage(const std::string& url, Callback callback, const std::string& key)
{
    constexpr float DownloadTimeout = 30; // seconds; for callers that wait for a download by another caller

    KestrinHost* host = KestrinHost::Instance();
    if (!host) return;
    if (!m_requestedKeys.insert(key).second) {
        StartSequence(WaitForDownloadingImage(key, std::move(callback), DownloadTimeout));
        return;
    }
    // The backend gets the version of the cached picture, and sends only a newer one.
    const auto cached = m_memCache.find(key);
    const auto receive = [this, url, key,
                          callback = std::move(callback)](const OstrelConnector::UserImageGetResult& result) {
        using enum OstrelConnector::UserImageGetResult::ResultStatus;
        m_requestedKeys.erase(key);
        if (result.Status != FOUND) return;
        StorePicture(url, key, result.ProfileImage, result.CacheKey);
        const auto found = m_memCache.find(key);
        if (found != m_memCache.end() && callback) callback(found->second.m_texture);
    };
    host->DownloadImage(url, cached != m_memCache.end() ? cached->second.m_cacheKey : "", WhileAlive(this, receive));
}

void RemoteImageCache::StorePicture(const std::string& url, const std::string& key, const std::string& bytes,
                                    const std::string& version)
{
    const Picture picture = Decode(bytes);
    if (!picture) return;
    DeleteImageFromFile(key);
    AddToMemCache(key, {picture, version});
    SaveImageToFile(bytes, EncodeURL(url, version));
}

// Waits for a download that another caller has started. If there is no newer picture, the callback gets the old one.
Sequence RemoteImageCache::WaitForDownloadingImage(std::string key, Callback callback, float timeout)
{
    const double end = Time::Now() + timeout;
    while (m_requestedKeys.contains(key) && Time::Now() <= end)
        co_await NextFrame();
    const auto found = m_memCache.find(key);
    if (found != m_memCache.end() && callback) callback(found->second.m_texture);
}

void RemoteImageCache::SaveImageToFile(const std::string& bytes, const std::string& name)
{
    const DataFolder files = Files();
    Debug::Log("Saved file to : " + GetPath(name));
    if (!files.Write(name + std::string(Ending), bytes, DataFolder::Flush::Later))
        return Debug::LogWarning("can't write the picture to " + GetPath(name));
    const auto names = files.List();
    if (std::ssize(names) <= FileCacheSize) return;
    // Too many files: deletes all of them, the new one included.
    for (const std::string& file : names)
        files.Delete(file);
}

void RemoteImageCache::DeleteImageFromFile(const std::string& key)
{
    const DataFolder files = Files();
    for (const std::string& file : files.List())
        if (file.starts_with(key)) files.Delete(file);
}
