#include "connector/QueueExecutor.h"

#include "connector/UserRequests.h"
#include "connector/Utils.h"
#include "platform/crypto/Encoding.h"
#include "platform/objects/Time.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <ranges>
#include <utility>

namespace OstrelConnector {

namespace {

constexpr double FirstWait = 5; // seconds
constexpr double LongestWait = 120;

// For `GiveUpExhausted`: a failed connection counts as a retry, a missing network doesn't.
constexpr int32_t OneRetry = 1;
constexpr int32_t NoRetry = 0;

bool HasNoRetriesLeft(const RawRequest& request)
{
    return request.LimitedRetries && request.Retries >= request.RetryLimit;
}

// Puts all stored requests for the service of `refused` at the end of the queue, since the gateway may still reach
// other services. They keep their order, since one may depend on another: a coin must be won before it is spent.
void PostponeService(const RawRequest& refused, std::deque<QueueJob>& jobs)
{
    const auto service = [](const RawRequest& request) { return request.URI.substr(0, request.URI.find('/')); };
    std::deque<QueueJob> sameService;
    for (QueueJob& job : std::exchange(jobs, {})) {
        const bool isSameService = job.Request && job.Request->Persisted && service(*job.Request) == service(refused);
        (isSameService ? sameService : jobs).push_back(std::move(job));
    }
    std::ranges::move(sameService, std::back_inserter(jobs));
}

// Gives up the queued requests that have no retries left: they would otherwise wait for as long as the request before
// them is tried. Adds `failedRetries` to the retries of the others.
void GiveUpExhausted(std::deque<QueueJob>& jobs, int32_t failedRetries)
{
    std::deque<QueueJob> exhausted;
    for (QueueJob& job : std::exchange(jobs, {})) {
        const bool isExhausted = job.Request && HasNoRetriesLeft(*job.Request);
        if (job.Request && job.Request->LimitedRetries) job.Request->Retries += failedRetries;
        (isExhausted ? exhausted : jobs).push_back(std::move(job));
    }
    for (const QueueJob& job : exhausted)
        job.GiveUpMethod();
}

} // namespace

QueueExecutor::QueueExecutor(std::string apiUrl, std::string applicationKey, std::shared_ptr<IPersistence> persistence,
                             std::shared_ptr<HttpExecutor> executor, std::string sharedKey)
    : ApiUrl(std::move(apiUrl)),
      ApplicationKey(std::move(applicationKey)),
      Executor(std::move(executor)),
      Persistence(std::move(persistence)),
      m_sharedKey(std::move(sharedKey))
{
    SetupOnLoginProcessor();
}

QueueExecutor::~QueueExecutor() { WriteStoredRequests(); }

void QueueExecutor::Queue(AnyRequest& request, TextReceiver receiver, bool limitedRetries, int32_t retryLimit,
                          Position position)
{
    request.platform = Platform;
    request.deviceModel = DeviceModel;
    request.osVersion = OSVersion;
    request.version = Version;
    request.locale = Locale;
    request.premium = Premium;
    request.applicationId = ApplicationID;
    request.applicationKey = ApplicationKey;
    request.applicationActivityStatus = m_activity;
    request.EnsureRequestId();

    const auto raw = std::make_shared<RawRequest>(Ostrel::SerializeRequest(request));
    raw->LimitedRetries = limitedRetries;
    raw->RetryLimit = retryLimit;
    raw->Memo = request.memo.text;
    raw->RetryUntilAnswered = request.memo.retryUntilAnswered;
    AssignToPlayer(*raw);
    if (raw->Persisted) PersistRequest(raw);
    const bool doesPlayerWait = limitedRetries || position == Position::Front;
    if (doesPlayerWait) QueueWaitReset();
    QueueRaw(raw, BindToQueue(std::move(receiver)), position);
}

QueueExecutor::InternalRequestReceiver QueueExecutor::BindToQueue(TextReceiver receiver)
{
    return [this, receiver = std::move(receiver)](const OptionalText& reply, const std::shared_ptr<Error>& error) {
        receiver(*this, reply, error);
    };
}

void QueueExecutor::QueueRaw(std::shared_ptr<RawRequest> request, InternalRequestReceiver receiver, Position position)
{
    if (IsLoggedOut() && request->RequiresLogin) {
        m_waitingForLogin.push_back({std::move(request), std::move(receiver)});
        return;
    }
    QueueJob job;
    job.Request = request;
    job.StartMethod = [this, request, receiver] { return ExecuteRequest(request, receiver); };
    job.GiveUpMethod = [this, request, receiver] { GiveUp(request, receiver); };
    Queue(std::move(job), position == Position::Front);
}

void QueueExecutor::Queue(QueueJob job, bool addFirstInQueue)
{
    if (addFirstInQueue)
        m_jobs.push_front(std::move(job));
    else
        m_jobs.push_back(std::move(job));
}

void QueueExecutor::Pump()
{
    // The current job ends first: its end often writes the stored requests, so those just added need no second write.
    if (!Stop && m_currentJob && m_currentJob->DoneMethod()) EndCurrentJob();
    WriteStoredRequests();
    if (Stop || m_currentJob) return;
    if (m_wait > 0) {
        m_wait -= Time::Delta();
        return;
    }
    if (m_jobs.empty()) return;
    if (!IsNetworkReachable()) return GiveUpExhausted(m_jobs, NoRetry);
    if (!IsBeingStored(m_jobs.front())) StartNextJob();
}

// Requests that must not get lost are sent only once they are on the disk. Others don't wait for that.
bool QueueExecutor::IsBeingStored(const QueueJob& job) const
{
    return job.Request && job.Request->Persisted && Persistence && Persistence->IsBusy();
}

void QueueExecutor::StartNextJob()
{
    const QueueJob job = std::move(m_jobs.front());
    m_jobs.pop_front();
    try {
        m_currentJob = job.StartMethod();
        if (m_currentJob) m_currentRequest = job.Request;
    } catch (const std::exception& exception) {
        Debug::LogException(exception);
    }
}

void QueueExecutor::EndCurrentJob()
{
    try {
        m_currentJob->EndMethod();
    } catch (const std::exception& exception) {
        Debug::LogException(exception);
    }
    m_currentJob.reset();
    m_currentRequest.reset();
}

std::optional<QueueJob::QueueJobStartMethodReturn>
QueueExecutor::ExecuteRequest(const std::shared_ptr<RawRequest>& request, const InternalRequestReceiver& receiver)
{
    // The user may have changed since the request was queued.
    if (request->RequiresLogin && IsLoggedOut()) {
        m_waitingForLogin.push_back({request, receiver});
        return {};
    }
    if (BelongsToOtherPlayer(*request)) {
        RefuseOtherPlayersRequest(receiver);
        return {};
    }

    request->SetUserId(UserId);
    request->SetText("session", Session);
    request->SetText("localTimestamp", std::to_string(Utils::GetLocalEpochTimestamp()));
    Ostrel::SignRequest(*request);
    auto sent = std::make_shared<SerializedRequest>(Ostrel::SerializeRequest(*request, m_sharedKey));

    const std::string url = ApiUrl + request->URI;
    if (Debug::ShowLogs()) Debug::Log("Request(" + url + "):" + Ostrel::MaskForLog(sent->Body));
    const std::shared_ptr<HttpResponse> response = Executor->Request(
        url, std::move(sent->EncryptedBody),
        {{"Content-Type", "application/json"},
         {"User-Agent", UserAgent},
         {"payload-session", ToHex(sent->EncryptionSalt, HexCase::Upper)}, // the initialisation vector
         {"X-Ostrel-GZIP-Compression", "True"}});
    return QueueJob::QueueJobStartMethodReturn{
        [response] { return response->Done(); },
        [this, request, receiver, sent, response] { EndRequest(request, receiver, *sent, *response); }};
}

void QueueExecutor::EndRequest(const std::shared_ptr<RawRequest>& request, const InternalRequestReceiver& receiver,
                               const SerializedRequest& sent, const HttpResponse& response)
{
    const Ending ending = ClassifyResponse(*request, sent, response);
    switch (ending.Kind) {
    case Outcome::Answered:
        m_hasAnswered = true;
        QueueWaitReset();
        RemovePersistedRequest(request);
        break;
    case Outcome::Unreadable:
        QueueWaitReset();
        break;
    case Outcome::UpgradeNeeded:
        QueueWaitReset();
        Stop = true;
        ForceUpgradeReceivedEvent();
        break;
    case Outcome::InvalidStatus:
        RemovePersistedRequest(request);
        break;
    case Outcome::SessionForgotten:
        QueueWaitReset();
        ++request->Retries;
        // If the player has logged in again since, the new session can be used at once.
        if (request->GetText("session") != Session) return QueueRaw(request, receiver, Position::Front);
        m_waitingForLogin.push_back({request, receiver});
        return SessionForgottenEvent();
    case Outcome::LoggedOut:
        request->RetryUntilAnswered = true; // here and below: the backend may have carried the request out
        return QueueRaw(request, receiver, Position::Front); // waits for the next login
    case Outcome::ConnectionFailed:
        request->RetryUntilAnswered = true;
        GiveUpExhausted(m_jobs, OneRetry);
        return RetryLater(request, receiver, response);
    case Outcome::GatewayPage:
        // Counts as a retry only if the backend has answered since the last such page: then the fault may lie in this
        // request, not in the connection.
        if (std::exchange(m_hasAnswered, false)) ++request->Retries;
        [[fallthrough]];
    case Outcome::GatewayError:
        request->RetryUntilAnswered = true;
        RetryLater(request, receiver, response);
        return PostponeService(*request, m_jobs); // the other requests lose no retry, since the connection works
    case Outcome::BackendUnavailable:
        ++request->Retries;
        GiveUpExhausted(m_jobs, OneRetry);
        return RetryLater(request, receiver, response);
    }
    if (receiver) receiver(ending.Reply, ending.Fault);
}

QueueExecutor::Ending QueueExecutor::ClassifyResponse(const RawRequest& request, const SerializedRequest& sent,
                                                      const HttpResponse& response) const
{
    const bool maySendAgain = request.Retries < request.RetryLimit;
    if (request.Persisted && request.RequiresLogin && IsLoggedOut()) return {Outcome::LoggedOut};
    if (response.Error()) return {Outcome::ConnectionFailed};

    const int status = response.Status();
    // These come from the gateway. Only 503 means for certain that the backend hasn't got the request.
    if (request.Persisted && status >= 502 && status <= 504) {
        if (status != 503 || request.RetryUntilAnswered) return {Outcome::GatewayError};
        if (maySendAgain) return {Outcome::BackendUnavailable}; // otherwise `ReadAnswer` ends the request
    }

    Ending answer = ReadAnswer(sent, response);
    if (answer.Kind == Outcome::Unreadable && request.Persisted && (maySendAgain || request.LimitedRetries))
        return {Outcome::GatewayPage}; // if its retries are limited, `RetryLater` ends the request after the last one
    const bool isSessionUnknown = request.RequiresLogin && Utils::IsServerError(answer.Fault, ServerError::WRONG_USER);
    if (isSessionUnknown && maySendAgain && SessionForgottenEvent.HasSubscribers())
        answer.Kind = Outcome::SessionForgotten;
    if (Utils::IsServerError(answer.Fault, ServerError::FORCE_UPGRADE)) answer.Kind = Outcome::UpgradeNeeded;
    return answer;
}

void QueueExecutor::RetryLater(const std::shared_ptr<RawRequest>& request, const InternalRequestReceiver& receiver,
                               const HttpResponse& response)
{
    if (HasNoRetriesLeft(*request)) return GiveUp(request, receiver);
    const std::string url = ApiUrl + request->URI;
    const std::string wait = InvariantText(QueueWait()); // starts the pause
    if (request->LimitedRetries) {
        Debug::Log("Request(" + url + "): Failed to connect, retry attempts: " + std::to_string(request->Retries) +
                   " - Next retry in " + wait + " seconds");
        ++request->Retries;
    } else {
        Debug::Log("Request(" + url + "): Failed to connect, retrying in " + wait +
                   " sec, reason=" + response.ErrorMessage());
    }
    QueueRaw(request, receiver, Position::Front);
}

void QueueExecutor::GiveUp(const std::shared_ptr<RawRequest>& request, const InternalRequestReceiver& receiver)
{
    QueueWaitReset();
    RemovePersistedRequest(request);
    const std::string message = "max (" + std::to_string(request->RetryLimit) + ") retries reached for " + ApiUrl +
                                request->URI + ", aborting!!";
    Debug::Log(message);
    if (receiver) receiver({}, std::make_shared<ConnectorError>(message, ConnectorErrorReason::ConnectionLost));
}

QueueExecutor::Ending QueueExecutor::ReadAnswer(const SerializedRequest& sent, const HttpResponse& response) const
{
    if (response.Status() != 200 && response.Status() != 500) {
        const std::string status = std::to_string(response.Status());
        Debug::LogWarning("server returned an invalid status code (" + status + ")");
        // The text ends without a closing parenthesis on purpose.
        return {Outcome::InvalidStatus,
                {},
                std::make_shared<ConnectorError>("invalid status code (" + status,
                                                 ConnectorErrorReason::InvalidHTTPStatusCode)};
    }
    try {
        std::string text =
            Ostrel::DeserializeResponseToString(sent.EncryptionKey, sent.EncryptionSalt, response.Body());
        const bool isError = response.Status() == 500;
        if (Debug::ShowLogs()) {
            const std::string line = "Received Response(" + ApiUrl + sent.URI + "): " + Ostrel::MaskForLog(text);
            if (isError)
                Debug::LogWarning(line);
            else
                Debug::Log(line);
        }
        if (isError) return {Outcome::Answered, {}, Ostrel::DeserializeErrorResponse(text)};
        Ostrel::Parse(text); // throws for what isn't JSON
        return {Outcome::Answered, std::move(text)};
    } catch (const std::exception& exception) {
        const std::string fault = "the reply to " + sent.URI + " can't be read: " + exception.what();
        Debug::LogError(fault);
        return {Outcome::Unreadable,
                {},
                std::make_shared<ConnectorError>(fault, ConnectorErrorReason::DeserializationError)};
    }
}

bool QueueExecutor::IsRefusal(const std::shared_ptr<Error>& error)
{
    const auto connectorError = std::dynamic_pointer_cast<ConnectorError>(error);
    return error && (!connectorError || connectorError->Reason == ConnectorErrorReason::InvalidHTTPStatusCode);
}

double QueueExecutor::QueueWait()
{
    m_wait = std::min(FirstWait * std::exp2(m_waitExponent), LongestWait);
    ++m_waitExponent;
    return m_wait;
}

void QueueExecutor::UpdateApplicationActivity(ApplicationActivityStatus status, bool sendRequestChange)
{
    m_activity = status;
    if (!IsLoggedOut() && sendRequestChange) QueueRequest(RequestUpdateOnlinePresence());
}

void QueueExecutor::TellListeners(std::type_index requestType, const std::shared_ptr<Response>& response)
{
    // By index, since a listener may register others.
    for (size_t index = 0; index < m_listeners[requestType].size(); ++index) {
        const ResponseListener listener = m_listeners[requestType][index];
        try {
            listener(requestType, response);
        } catch (const std::exception& exception) {
            Debug::LogError("An error occured when executing a request listener (" +
                            std::string(response->GetRecordName()) + ")");
            Debug::LogException(exception);
        }
    }
}

void QueueExecutor::SetupOnLoginProcessor()
{
    ListenToRequests<RequestLogin, RequestFacebookLogin, RequestRegister>(
        [this](std::type_index, const std::shared_ptr<Response>& reply) {
            const auto user = std::dynamic_pointer_cast<SessionUser>(reply);
            UserId = user->userId;
            Session = user->session;
            QueuePersistedRequests();
            QueueWaitingForLogin();
        });
}

void QueueExecutor::QueuePersistedRequests()
{
    if (!Persistence || IsLoggedOut()) return;
    const auto stored = GetStoredRequests(UserId);
    // Each request is put at the front of the queue, so the oldest one must come last here.
    for (const std::shared_ptr<RawRequest>& request : stored->Requests | std::views::reverse) {
        // A request that has been waiting since before a log-out must not be sent twice.
        if (request->GetUserId() != UserId || IsQueued(request)) continue;
        request->RetryUntilAnswered = true;
        const auto makeReceiver = m_storedListeners.find(request->URI);
        QueueRaw(request, makeReceiver == m_storedListeners.end() ? nullptr : makeReceiver->second(*request),
                 Position::Front);
    }
}

void QueueExecutor::QueueWaitingForLogin()
{
    if (IsLoggedOut()) return;
    for (WaitingForLoginRequest& waiting : std::exchange(m_waitingForLogin, {})) {
        AssignToPlayer(*waiting.Request);
        if (BelongsToOtherPlayer(*waiting.Request)) {
            RefuseOtherPlayersRequest(waiting.ReceiveDelegate);
            continue;
        }
        if (waiting.Request->Persisted) PersistRequest(waiting.Request);
        QueueRaw(std::move(waiting.Request), std::move(waiting.ReceiveDelegate), Position::Back);
    }
}

// A request belongs to the player who is logged in when it is queued or, if there is none, to the next one.
void QueueExecutor::AssignToPlayer(RawRequest& request) const
{
    if (BelongsToPlayer(request) && !IsLoggedOut() && request.GetUserId() == 0) request.SetUserId(UserId);
}

// Ends the request of a player who is no longer logged in. It is never sent in another player's name, since it may
// contain documents. If it is stored, it is sent when its own player logs in again.
void QueueExecutor::RefuseOtherPlayersRequest(const InternalRequestReceiver& receiver)
{
    if (receiver)
        receiver(
            {}, std::make_shared<ConnectorError>("another player has logged in", ConnectorErrorReason::ConnectionLost));
}

bool QueueExecutor::BelongsToOtherPlayer(const RawRequest& request) const
{
    return BelongsToPlayer(request) && request.GetUserId() != 0 && request.GetUserId() != UserId;
}

bool QueueExecutor::IsQueued(const std::shared_ptr<RawRequest>& request) const
{
    return request == m_currentRequest || std::ranges::find(m_jobs, request, &QueueJob::Request) != m_jobs.end() ||
           std::ranges::find(m_waitingForLogin, request, &WaitingForLoginRequest::Request) != m_waitingForLogin.end();
}

std::vector<std::string> QueueExecutor::ListWaitingBodies(std::string_view uri) const
{
    std::vector<std::string> bodies;
    const auto add = [&](const std::shared_ptr<RawRequest>& request) {
        if (request && request->URI == uri) bodies.push_back(request->GetJson());
    };
    if (m_currentJob && !m_currentJob->DoneMethod()) add(m_currentRequest); // else its answer has arrived
    for (const QueueJob& job : m_jobs)
        add(job.Request);
    for (const WaitingForLoginRequest& waiting : m_waitingForLogin)
        add(waiting.Request);
    return bodies;
}

std::shared_ptr<QueueExecutor::PersistedRequests> QueueExecutor::GetStoredRequests(int64_t userId)
{
    if (const auto found = m_unwritten.find(userId); found != m_unwritten.end()) return found->second;
    return Persistence->Get(StorageKey(userId), std::make_shared<PersistedRequests>());
}

void QueueExecutor::PersistRequest(const std::shared_ptr<RawRequest>& request)
{
    if (!Persistence || IsLoggedOut()) return;
    request->SetUserId(UserId);
    const auto stored = GetStoredRequests(UserId);
    if (std::ranges::find(stored->Requests, request) != stored->Requests.end()) return;
    stored->Requests.push_back(request);
    m_unwritten[UserId] = stored; // written by the next `Pump`, before anything is sent
}

void QueueExecutor::RemovePersistedRequest(const std::shared_ptr<RawRequest>& request)
{
    if (!Persistence || !request->Persisted || request->GetUserId() == 0) return;
    const auto stored = GetStoredRequests(request->GetUserId());
    if (std::erase(stored->Requests, request) == 0) return;
    m_unwritten[request->GetUserId()] = stored;
    WriteStoredRequests();
}

void QueueExecutor::WriteStoredRequests()
{
    for (const auto& [userId, stored] : std::exchange(m_unwritten, {}))
        if (Persistence) Persistence->Put(StorageKey(userId), stored);
}

} // namespace OstrelConnector
