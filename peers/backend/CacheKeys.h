#pragma once

#include "connector/OstrelCache.h"
#include "platform/crypto/Crypto.h"
#include "platform/crypto/Encoding.h"

#include <string>
#include <utility>

// Tells the client that the reply in its cache is still right.
template <class TReply>
TReply CacheOkReply()
{
    TReply reply;
    reply.status = "CACHE_OK";
    return reply;
}

// Gives the reply a cache key, which is a hash of its content. If the client has sent the same key, it already has this
// reply, and gets `CacheOkReply` instead.
template <class TReply>
TReply AnswerCacheable(const OstrelConnector::CacheableRequest<TReply>& request, TReply reply)
{
    reply.status = "OK";
    const std::string key = ToHex(Crypto::Sha1(WriteJson(reply)));
    if (request.cacheKey == key) return CacheOkReply<TReply>();
    reply.cacheKey = key;
    return reply;
}
