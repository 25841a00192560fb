/*
 * Turns notifications about an observable path into backend requests and hands the replies to a
 * callback. The constructor subscribes SendRequest to the handler's listeners; a notification then
 * builds a request through GenerateRequest, queues it, and later passes the reply on through
 * ReceiveResponse. The cached variant overrides just these two steps: it adds the cache keys of
 * the client's copy on the way out, and on the way back it drops replies which say that this copy
 * is still good. The count of pending requests links both ways, as IsBusy reads it.
 */
#pragma once

#include "connector/ObservableHandler.h"
#include "connector/OstrelCache.h"
#include "connector/QueueExecutor.h"

#include <functional>
#include <memory>
#include <utility>

namespace OstrelConnector {

// Requests certain data from the backend again whenever the data may have changed.
template <std::derived_from<AnyRequest> TRequest>
class RequestObservableHandler : public ObservableHandler {
public:
    using TResponse = typename TRequest::ResponseType;
    using Generator = std::function<TRequest(const ObservablePath& path)>;
    // `reply` is null if the request failed.
    using Receiver = std::function<void(const ObservablePath& path, const std::shared_ptr<TResponse>& reply)>;

    // In spite of its name, the interval is the longest time without a request.
    RequestObservableHandler(QueueExecutor& queue, ClientPushHandler& pushHandler, ObservablePath prefix,
                             Generator requestGenerator, Receiver responseReceiver,
                             std::optional<float> minimumNotifyIntervalInSec = {})
        : ObservableHandler(pushHandler, std::move(prefix), minimumNotifyIntervalInSec),
          RequestGenerator(std::move(requestGenerator)),
          ResponseReceiver(std::move(responseReceiver)),
          m_queue(queue)
    {
        // SendRequest calls the virtual GenerateRequest, so notifications that come after
        // construction use the derived class's version.
        NotfiyListeners.Add(this, [this](const ObservablePath& path) { SendRequest(path); });
    }

    // Either may be empty: without a generator no request goes out, and without a receiver the
    // reply is only counted off.
    Generator RequestGenerator;
    Receiver ResponseReceiver;

protected:
    virtual TRequest GenerateRequest(const Generator& generator, const ObservablePath& path) { return generator(path); }
    virtual void ReceiveResponse(const Receiver& receiver, const ObservablePath& path,
                                 const std::shared_ptr<TResponse>& reply)
    {
        receiver(path, reply);
    }
    // Requests can overlap. With two on their way the count is 2, and the handler stays busy until
    // both have ended.
    bool IsBusy() const override { return m_pendingRequests > 0; }

private:
    void SendRequest(const ObservablePath& path)
    {
        // Leaves before the count is raised, since no reply would ever lower it again.
        if (!RequestGenerator) return;
        ++m_pendingRequests;
        m_queue.QueueRequest(
            GenerateRequest(RequestGenerator, path),
            [handler = Ref<RequestObservableHandler>(this), path](const std::shared_ptr<TResponse>& reply,
                                                                  const auto&) {
                // The reply can come after the handler has gone. The error in the second argument
                // is ignored; the receiver sees a failure as a null reply.
                if (!handler) return;
                // Lowered for failed requests too, and before the receiver runs, so that a
                // receiver which asks IsBusy no longer finds this request counted.
                --handler->m_pendingRequests;
                if (handler->ResponseReceiver) handler->ReceiveResponse(handler->ResponseReceiver, path, reply);
            },
            /*limitedRetries=*/true, /*retryLimit=*/1);
    }

    QueueExecutor& m_queue;
    int m_pendingRequests = 0;
};

// Requests cached data again whenever they may have changed, and tells the backend which copy the client holds. If the
// backend has newer data, caches them and calls the receiver.
template <std::derived_from<AnyRequest> TRequest>
class CachedRequestObservableHandler : public RequestObservableHandler<TRequest> {
    using Base = RequestObservableHandler<TRequest>;

public:
    using typename Base::Generator;
    using typename Base::Receiver;
    using typename Base::TResponse;
    using CacheReceiver = std::function<std::shared_ptr<TResponse>()>; // returns the client's copy, or null

    CachedRequestObservableHandler(QueueExecutor& queue, OstrelCache& cache, ClientPushHandler& pushHandler,
                                   ObservablePath prefix, Generator requestGenerator, Receiver responseReceiver,
                                   CacheReceiver cacheReceiver, std::optional<float> minimumNotifyIntervalInSec = {})
        : Base(queue, pushHandler, std::move(prefix), std::move(requestGenerator), std::move(responseReceiver),
               minimumNotifyIntervalInSec),
          m_cache(cache),
          m_cacheReceiver(std::move(cacheReceiver))
    {
    }

    CachedRequestObservableHandler& SetCacheRecivier(CacheReceiver receiver)
    {
        m_cacheReceiver = std::move(receiver);
        return *this;
    }
    // Returns the client's copy, or null.
    std::shared_ptr<TResponse> GetCachedEntry() const { return m_cacheReceiver ? m_cacheReceiver() : nullptr; }

protected:
    // Without a copy on the client, CopyCacheKeys gets null.
    TRequest GenerateRequest(const Generator& generator, const ObservablePath& path) override
    {
        TRequest request = generator(path);
        request.CopyCacheKeys(GetCachedEntry().get());
        return request;
    }
    void ReceiveResponse(const Receiver& receiver, const ObservablePath& path,
                         const std::shared_ptr<TResponse>& reply) override
    {
        // A failed request ends here too, so unlike in the base class the receiver is never called
        // with a null reply from the backend. It gets what DoCache returns, not the reply itself.
        if (reply && !reply->IsCacheOk()) receiver(path, m_cache.DoCache(reply));
    }

private:
    // Held by reference, like the queue in the base class, so it must outlive the handler.
    OstrelCache& m_cache;
    CacheReceiver m_cacheReceiver;
};

} // namespace OstrelConnector
