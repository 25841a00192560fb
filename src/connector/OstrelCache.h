#pragma once

#include "connector/IPersistence.h"
#include "connector/Request.h"

#include <map>
#include <memory>
#include <string>
#include <typeindex>

namespace OstrelConnector {

class OstrelCache;

// A reply that the client may keep, until the backend says that its copy is out of date.
struct CachedResponse : Response {
    CachedResponse() { status = ""; } // "" and "OK": new content; "CACHE_OK": the client's copy is current

    OptionalText cacheKey;
    OptionalText cacheTimestamp;

    bool IsCacheOk() const { return status == "CACHE_OK"; }
    // Tells apart the cached replies of one class.
    virtual std::string CacheIdentifier() const = 0;
    // Called when this reply is cached. May put other records into the cache, too.
    virtual void ExtraCache(OstrelCache& cache) {}

    VIRTUAL_FIELDS(CachedResponse, Response, cacheKey, cacheTimestamp)
};

template <std::derived_from<CachedResponse> TResponse>
struct CacheableRequest : Request<TResponse> {
    OptionalText status; // the game never sets it
    OptionalText cacheKey;
    OptionalText cacheTimestamp;

    // Tells the backend which copy the client holds.
    CacheableRequest& CopyCacheKeys(const CachedResponse* cached)
    {
        if (!cached) return *this;
        cacheKey = cached->cacheKey;
        cacheTimestamp = cached->cacheTimestamp;
        return *this;
    }

    VIRTUAL_FIELDS(CacheableRequest, Request<TResponse>, status, cacheKey, cacheTimestamp)
};

// Converts the replies of one class to a map, which is stored in their place, and back.
class CacheSerializer {
public:
    using Map = std::map<std::string, JsonValue>;

    virtual ~CacheSerializer() = default;
    virtual Map Serialize(const CachedResponse& reply, OstrelCache& cache) = 0;
    virtual std::shared_ptr<CachedResponse> DeSerialize(const Map& map, OstrelCache& cache) = 0;
};

// The replies that the client keeps, in the same store as the client's other data.
class OstrelCache {
public:
    explicit OstrelCache(std::shared_ptr<IPersistence> persistence) : m_persistence(std::move(persistence)) {}

    // If the backend says that the client's copy is current, returns the copy, or null if there is none. Otherwise
    // returns the reply, and caches it if it was successful.
    template <std::derived_from<CachedResponse> T>
    std::shared_ptr<T> DoCache(std::shared_ptr<T> reply)
    {
        if (reply->IsCacheOk()) return GetCacheEntry<T>(reply->CacheIdentifier());
        if (reply->status == "OK" || reply->status == "") {
            reply->ExtraCache(*this);
            PutCacheEntry(reply);
        }
        return reply;
    }

    template <std::derived_from<CachedResponse> T>
    std::shared_ptr<T> GetCacheEntry(const std::string& id)
    {
        const std::string key = GenerateCacheKey(T::RecordName, id);
        const auto serializer = m_serializers.find(typeid(T));
        if (serializer == m_serializers.end()) return m_persistence->Get<T>(key);
        const auto map = m_persistence->Get<CacheSerializer::Map>(key);
        return map ? std::dynamic_pointer_cast<T>(serializer->second->DeSerialize(*map, *this)) : nullptr;
    }
    template <std::derived_from<CachedResponse> T>
    void PutCacheEntry(const std::shared_ptr<T>& reply)
    {
        const std::string key = GenerateCacheKey(*reply);
        const auto serializer = m_serializers.find(typeid(*reply));
        if (serializer == m_serializers.end())
            m_persistence->Put(key, reply);
        else
            m_persistence->Put(key,
                               std::make_shared<CacheSerializer::Map>(serializer->second->Serialize(*reply, *this)));
    }
    template <std::derived_from<CachedResponse> T>
    void ClearCacheEntry(const std::string& id)
    {
        m_persistence->Remove(GenerateCacheKey(T::RecordName, id));
    }

    static std::string GenerateCacheKey(std::string_view type, const std::string& id)
    {
        return "cache_" + std::string(type) + "_" + id;
    }
    static std::string GenerateCacheKey(const CachedResponse& reply)
    {
        return GenerateCacheKey(reply.GetRecordName(), reply.CacheIdentifier());
    }

    template <std::derived_from<CachedResponse> T>
    void RegisterCacheSerializer(std::shared_ptr<CacheSerializer> serializer)
    {
        m_serializers[typeid(T)] = std::move(serializer);
    }

    // Empties the whole store, not only the cached replies.
    void Clear()
    {
        for (const std::string& key : m_persistence->Keys())
            m_persistence->Remove(key);
    }

private:
    const std::shared_ptr<IPersistence> m_persistence;
    std::map<std::type_index, std::shared_ptr<CacheSerializer>> m_serializers;
};

} // namespace OstrelConnector
