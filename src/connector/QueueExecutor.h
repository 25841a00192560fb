#pragma once

#include "connector/HttpExecutor.h"
#include "connector/IPersistence.h"
#include "connector/Ostrel.h"
#include "connector/RawRequest.h"
#include "platform/log/Debug.h"
#include "platform/objects/Event.h"

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

namespace OstrelConnector {

using FuncVoid = std::function<void()>;
// Is called for every reply to the request classes that it was registered for, after the request's own receiver.
using ResponseListener = std::function<void(std::type_index requestType, const std::shared_ptr<Response>& reply)>;

// One piece of the queue's work: begun in one frame, ended in a later one.
struct QueueJob {
    struct QueueJobStartMethodReturn {
        std::function<bool()> DoneMethod;
        FuncVoid EndMethod;
    };

    // Returns nothing if no work has begun, for example because the request has to wait for a login.
    std::function<std::optional<QueueJobStartMethodReturn>()> StartMethod;
    std::shared_ptr<RawRequest> Request; // null for other work, which is never given up
    FuncVoid GiveUpMethod;               // tells the receiver that there will be no answer
};

// Sends all requests of the game to the backend, one at a time: signs, compresses, encrypts and posts a request, tries
// again after growing pauses if there is no answer, and delivers the reply. Requests that must not get lost are written
// to disk before they are sent, and stay there until they are answered. For the main thread only.
class QueueExecutor {
public:
    static constexpr const char* PersistedRequestPrefixKey = "persisted_requests_";
    static constexpr int32_t DefaultRetryLimit = 3;

    QueueExecutor(std::string apiUrl, std::string applicationKey, std::shared_ptr<IPersistence> persistence,
                  std::shared_ptr<HttpExecutor> executor, std::string sharedKey);
    ~QueueExecutor();
    QueueExecutor(const QueueExecutor&) = delete;
    QueueExecutor& operator=(const QueueExecutor&) = delete;

    // Puts a typed request at the end of the queue, or keeps it until a user has logged in. Without limited retries, it
    // is tried until the backend answers. Limited retries are for requests that a player waits for: such a request ends
    // the current pause, and a failed connection of any other request counts as a retry of this one, too.
    template <std::derived_from<AnyRequest> T>
    void QueueRequest(T request, RequestReceiver<typename T::ResponseType> receiver = nullptr,
                      bool limitedRetries = false, int32_t retryLimit = DefaultRetryLimit)
    {
        Queue(request, MakeTextReceiver<T>(std::move(receiver)), limitedRetries, retryLimit, Position::Back);
    }
    // Puts a typed request at the front of the queue, and ends the current pause.
    template <std::derived_from<AnyRequest> T>
    void QueueRequestFirst(T request, RequestReceiver<typename T::ResponseType> receiver)
    {
        Queue(request, MakeTextReceiver<T>(std::move(receiver)), /*limitedRetries=*/false, DefaultRetryLimit,
              Position::Front);
    }
    void Queue(QueueJob job, bool addFirstInQueue);

    // Listeners are never removed.
    template <std::derived_from<AnyRequest>... Requests>
    void ListenToRequests(const ResponseListener& listener)
    {
        (m_listeners[typeid(Requests)].push_back(listener), ...);
    }

    // Requests of an earlier run of the game are sent again from the disk, and their receivers no longer exist. This
    // listener gets the replies and refusals instead. Each request class can have only one.
    template <std::derived_from<AnyRequest> T>
    void
    ListenToStoredRequests(std::function<void(const T& request, const std::shared_ptr<typename T::ResponseType>& reply,
                                              const std::shared_ptr<Error>& refusal)>
                               listener)
    {
        m_storedListeners[std::string(T::Api.uri)] = [this, listener = std::move(listener)](const RawRequest& stored) {
            T request;
            request.ReadRecord(*JsonValue::Parse(stored.GetJson()));
            request.memo.text = stored.Memo;
            return BindToQueue(MakeTextReceiver<T>([request, listener](const auto& reply, const auto& error) {
                if (reply || IsRefusal(error)) listener(request, reply, error);
            }));
        };
    }
    // The requests of this class that still wait for their answer, including those of an earlier run of the game.
    template <std::derived_from<AnyRequest> T>
    std::vector<T> ListWaiting() const
    {
        std::vector<T> requests;
        for (const std::string& body : ListWaitingBodies(T::Api.uri))
            requests.emplace_back().ReadRecord(*JsonValue::Parse(body));
        return requests;
    }
    // Whether a stored request has ended with this error. Otherwise it is still stored, and may yet be carried out.
    static bool IsRefusal(const std::shared_ptr<Error>& error);

    // Later requests contain the status. With `sendRequestChange`, such a request is sent at once.
    void UpdateApplicationActivity(ApplicationActivityStatus status, bool sendRequestChange);

    // Called once a frame. Only here are requests started, and replies delivered.
    void Pump();

    bool IsLoggedOut() const { return UserId == 0 || Session.value_or("").empty(); }
    // Returns how many requests are queued, without the request that is being sent and those that wait for a login.
    int GetRequestsOut() const { return static_cast<int>(m_jobs.size()); }

    // Starts a pause before the next job, twice as long as the last one, from 5 seconds to two minutes. Returns its
    // length.
    double QueueWait();
    // Ends the current pause, and lets the next one last 5 seconds again.
    void QueueWaitReset() { m_wait = m_waitExponent = 0; }

    std::string ApiUrl; // ends in "/api/"
    int64_t UserId = 0; // 0: nobody is logged in
    OptionalText Session;
    OptionalText Platform;
    OptionalText OSVersion;
    OptionalText DeviceModel;
    OptionalText Version;
    OptionalText Locale;
    bool Premium = false;
    int32_t ApplicationID = 0;
    OptionalText ApplicationKey;
    std::shared_ptr<HttpExecutor> Executor;
    std::string UserAgent;
    std::shared_ptr<IPersistence> Persistence; // null: requests aren't stored
    bool Stop = false;                         // true: `Pump` neither sends requests nor delivers replies
    Event<> ForceUpgradeReceivedEvent;
    // Raised when the backend no longer knows the session. If there is a listener, the refused request waits for the
    // next login.
    Event<> SessionForgottenEvent;
    std::function<bool()> IsNetworkReachable = [] { return true; };

private:
    enum class Position { Front, Back }; // in the queue
    using InternalRequestReceiver = std::function<void(const OptionalText& reply, const std::shared_ptr<Error>& error)>;
    // Gets the queue as a parameter. `BindToQueue` turns it into an `InternalRequestReceiver`.
    using TextReceiver =
        std::function<void(QueueExecutor&, const OptionalText& reply, const std::shared_ptr<Error>& error)>;

    // What has become of a request that was sent. The first four end it, the others let it wait for another try.
    enum class Outcome {
        Answered,         // by the backend, with a reply or a refusal
        Unreadable,       // stays stored, since the backend may or may not have carried it out
        UpgradeNeeded,    // stays stored, for a newer version of the game
        InvalidStatus,    // of a gateway; counts as a refusal
        SessionForgotten, // sent again in the player's next session
        LoggedOut,        // sent again after the next login, since the answer may change the player's documents
        // After a failed connection, a gateway's page or a gateway's error, the backend may have carried the request
        // out. If so, it repeats its answer at the next try.
        ConnectionFailed,
        GatewayPage,        // no readable answer; it seems to come from a gateway, not from the backend
        GatewayError,       // status 502 or 504, or 503 for a request that is to be retried until it is answered
        BackendUnavailable, // status 503: the gateway couldn't reach the backend
    };
    struct Ending {
        Outcome Kind;
        // If the request has ended, exactly one of these is set.
        OptionalText Reply = {};
        std::shared_ptr<Error> Fault = {};
    };
    struct WaitingForLoginRequest {
        std::shared_ptr<RawRequest> Request;
        InternalRequestReceiver ReceiveDelegate;
    };
    struct PersistedRequests {
        std::vector<std::shared_ptr<RawRequest>> Requests;
        FIELDS(PersistedRequests, Requests)
    };

    // Returns a receiver that reads the reply from its text, and passes it to `receiver` and to the listeners.
    template <class T>
    static TextReceiver MakeTextReceiver(RequestReceiver<typename T::ResponseType> receiver);
    void TellListeners(std::type_index requestType, const std::shared_ptr<Response>& response);

    InternalRequestReceiver BindToQueue(TextReceiver receiver);
    void Queue(AnyRequest& request, TextReceiver receiver, bool limitedRetries, int32_t retryLimit, Position position);
    void QueueRaw(std::shared_ptr<RawRequest> request, InternalRequestReceiver receiver, Position position);

    bool IsBeingStored(const QueueJob& job) const;
    void StartNextJob();
    void EndCurrentJob();
    std::optional<QueueJob::QueueJobStartMethodReturn> ExecuteRequest(const std::shared_ptr<RawRequest>& request,
                                                                      const InternalRequestReceiver& receiver);
    void EndRequest(const std::shared_ptr<RawRequest>& request, const InternalRequestReceiver& receiver,
                    const SerializedRequest& sent, const HttpResponse& response);
    Ending ClassifyResponse(const RawRequest& request, const SerializedRequest& sent,
                            const HttpResponse& response) const;
    void RetryLater(const std::shared_ptr<RawRequest>& request, const InternalRequestReceiver& receiver,
                    const HttpResponse& response);
    void GiveUp(const std::shared_ptr<RawRequest>& request, const InternalRequestReceiver& receiver);
    Ending ReadAnswer(const SerializedRequest& sent, const HttpResponse& response) const;

    void SetupOnLoginProcessor();
    void QueuePersistedRequests();
    void QueueWaitingForLogin();
    static bool BelongsToPlayer(const RawRequest& request) { return request.Persisted || request.RequiresLogin; }
    void AssignToPlayer(RawRequest& request) const;
    bool BelongsToOtherPlayer(const RawRequest& request) const;
    static void RefuseOtherPlayersRequest(const InternalRequestReceiver& receiver);
    bool IsQueued(const std::shared_ptr<RawRequest>& request) const;
    std::vector<std::string> ListWaitingBodies(std::string_view uri) const;

    static std::string StorageKey(int64_t userId) { return PersistedRequestPrefixKey + std::to_string(userId); }
    std::shared_ptr<PersistedRequests> GetStoredRequests(int64_t userId);
    void PersistRequest(const std::shared_ptr<RawRequest>& request);
    void RemovePersistedRequest(const std::shared_ptr<RawRequest>& request);
    void WriteStoredRequests();

    const std::string m_sharedKey;
    std::deque<QueueJob> m_jobs;
    std::vector<WaitingForLoginRequest> m_waitingForLogin;
    std::shared_ptr<RawRequest> m_currentRequest;
    std::optional<QueueJob::QueueJobStartMethodReturn> m_currentJob;
    bool m_hasAnswered = false; // whether the backend has answered since the last `GatewayPage`
    double m_wait = 0;          // seconds
    int m_waitExponent = 0;     // how often the next pause is doubled
    std::optional<ApplicationActivityStatus> m_activity;
    std::map<std::type_index, std::vector<ResponseListener>> m_listeners;
    // For `ListenToStoredRequests`, by URI: each function makes the receiver for a stored request.
    std::map<std::string, std::function<InternalRequestReceiver(const RawRequest& stored)>> m_storedListeners;
    std::map<int64_t, std::shared_ptr<PersistedRequests>> m_unwritten; // changed lists of stored requests, by user
};

template <class T>
QueueExecutor::TextReceiver QueueExecutor::MakeTextReceiver(RequestReceiver<typename T::ResponseType> receiver)
{
    using Reply = typename T::ResponseType;
    return [receiver = std::move(receiver)](QueueExecutor& queue, const OptionalText& text,
                                            const std::shared_ptr<Error>& error) {
        std::shared_ptr<Reply> reply;
        std::shared_ptr<Error> fault = error;
        try {
            if (!fault) reply = Ostrel::DeserializeResponse<Reply>(*text);
        } catch (const JsonError& exception) {
            Debug::LogException(exception);
            fault = std::make_shared<ConnectorError>("the reply to " + std::string(T::RecordName) + " can't be read",
                                                     ConnectorErrorReason::DeserializationError);
        }
        try {
            if (receiver) receiver(reply, fault);
        } catch (const std::exception& exception) {
            Debug::LogError("An error occured when executing a request receiver (" + std::string(T::RecordName) + ")");
            Debug::LogException(exception);
        }
        if (reply) queue.TellListeners(typeid(T), reply);
    };
}

} // namespace OstrelConnector
