/*
 * Answers requests on the caller's own thread. `Request` returns the finished response, while
 * `Send` hands the reply to the dispatcher; both get it from `Answer`.
 */
#include "peers/backend/BackendExecutor.h"

#include "connector/EngineRequestHttpExecutor.h"
#include "peers/ServerScope.h"
#include "platform/tasks/Dispatcher.h"

std::shared_ptr<OstrelConnector::HttpResponse> BackendExecutor::Request(const std::string& url, std::string body,
                                                                        Headers headers)
{
    auto response = std::make_shared<OstrelConnector::EngineRequestHttpResponse>();
    response->Finish(Answer(HttpRequest::Post(url, std::move(body), std::move(headers))));
    return response;
}

// As over a real network, the caller never gets the reply within this call, but in the next step.
void BackendExecutor::Send(HttpRequest request, HttpClient::Done done)
{
    if (!request.url.starts_with(Address)) return HttpExecutor::Send(std::move(request), std::move(done));

    // The backend does its work now; just the call of `done` waits.
    Dispatcher::Current()->InvokeAsync([reply = Answer(std::move(request)), done = std::move(done)] { done(reply); });
}

HttpReply BackendExecutor::Answer(HttpRequest request)
{
    const ServerScope scope;
    request.url.erase(0, Address.size());
    return m_backend->Serve(request);
}
