#pragma once

#include "connector/OstrelCache.h"
#include "platform/crypto/Crypto.h"
#include "platform/crypto/Encoding.h"

#include <string>
#include <utility>

// "CACHE_OK" in place of a reply that the client holds already. The key names the content.
template <class TReply>
TReply CacheOkReply()
{
    TReply current;
    current.status = "CACHE_OK";
    return current;
}

template <class TReply>
TReply AnswerCacheable(const OstrelConnector::CacheableRequest<TReply>& request, TReply reply)
{
    reply.status = "OK";
    const std::string key = ToHex(Crypto::Sha1(WriteJson(reply)));
    if (request.cacheKey == key) return CacheOkReply<TReply>();
    reply.cacheKey = key;
    return reply;
}
