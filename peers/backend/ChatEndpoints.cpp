#include "peers/backend/ChatEndpoints.h"

#include "connector/ChatRequests.h"
#include "peers/backend/Backend.h"
#include "peers/backend/CacheKeys.h"

#include <algorithm>

using namespace OstrelConnector;

namespace {

using Members = std::vector<int64_t>;

// Throws unless the user is a member of the thread. Returns all members.
Members CheckMembership(Backend& backend, int64_t thread, int64_t userId)
{
    Members members = backend.GetChats().GetMembers(thread);
    if (std::ranges::find(members, userId) == members.end())
        throw BackendError(ServerError::ENTITY_NOT_FOUND, "there is no such chat");
    return members;
}

// Throws unless the user is a friend of all other members.
void CheckFriends(Backend& backend, int64_t userId, const Members& members)
{
    const bool areAllFriends = std::ranges::all_of(members, [&](int64_t member) {
        return member == userId || backend.GetFriendships().AreFriends(userId, member);
    });
    if (!areAllFriends) throw BackendError(ServerError::USER_NOT_FOUND, "a recipient isn't a friend");
}

// Writes the request's message. If the client repeats the request, because the answer was lost, nothing is written
// again.
template <class TRequest>
void Write(Backend& backend, const TRequest& request, int64_t thread, BackendCall& call)
{
    Books& books = call.players.GetBooks();
    const std::string id = request.GetRequestId(); // the same when the client repeats the request
    if (!id.empty() && !books.FindAnswer(call.userId, id).empty()) return;
    call.players.GetDatabase().RunInTransaction([&] {
        const auto writtenBy = request.SendAsSystemMessage ? Chats::WrittenBy::Game : Chats::WrittenBy::Player;
        backend.GetChats().Write(thread, call.userId, request.Message, writtenBy, call.now);
        if (!id.empty()) books.StoreAnswer(call.userId, id, "written", call.now); // any text marks the request as done
    });
}

// Returns the thread, or `CacheOkReply` if the client already has its latest version. In that case the messages aren't
// read from the database: clients ask again and again, and a thread may be long.
CacheableChatThread ReadThread(Backend& backend, const CacheableRequest<CacheableChatThread>& request, int64_t thread,
                               int64_t userId)
{
    const std::string version = backend.GetChats().GetVersion(thread, userId);
    if (request.cacheKey == version) return CacheOkReply<CacheableChatThread>();
    CacheableChatThread read = backend.GetChats().Read(thread, userId);
    read.status = "OK";
    read.cacheKey = version;
    return read;
}

} // namespace

void AddChatEndpoints(Backend& backend)
{
    Chats& chats = backend.GetChats();

    backend.Answer<ChatRequests::RequestAllMyChatThreads>([&](const auto& request, BackendCall& call) {
        CacheableChatThreadOverviewList list;
        list.ChatThreads = chats.List(call.userId);
        return AnswerCacheable(request, std::move(list));
    });
    backend.Answer<ChatRequests::RequestGetChatThread>([&](const auto& request, BackendCall& call) {
        CheckMembership(backend, request.ChatThreadId, call.userId);
        return ReadThread(backend, request, request.ChatThreadId, call.userId);
    });
    backend.Answer<ChatRequests::RequestStartNewChatThread>([&](const auto& request, BackendCall& call) {
        Members members = request.RecipientList;
        members.push_back(call.userId);
        CheckFriends(backend, call.userId, members);
        const int64_t thread = chats.FindOrStart(std::move(members));
        Write(backend, request, thread, call);
        return ReadThread(backend, request, thread, call.userId);
    });
    backend.Answer<ChatRequests::RequestSendMessageToThread>([&](const auto& request, BackendCall& call) {
        CheckFriends(backend, call.userId, CheckMembership(backend, request.ChatThreadId, call.userId));
        Write(backend, request, request.ChatThreadId, call);
        return ReadThread(backend, request, request.ChatThreadId, call.userId);
    });
    backend.Answer<ChatRequests::RequestMarkThreadAsRead>([&](const auto& request, BackendCall& call) {
        CheckMembership(backend, request.ChatThreadId, call.userId);
        chats.MarkAsRead(request.ChatThreadId, call.userId);
        return Response();
    });
}
