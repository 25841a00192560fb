#pragma once

#include "connector/ChatRequests.h"
#include "connector/RequestObservableHandler.h"
#include "realtime/schema/end_state_generated.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// The result of a match between friends, for their chat.
struct FriendGameStats {
    int64_t player1Id = 0;
    int64_t player2Id = 0;
    PlayerEndGameStatusProto player1Status = PlayerEndGameStatusProto::DoNotUse;
    PlayerEndGameStatusProto player2Status = PlayerEndGameStatusProto::DoNotUse;
    int32_t player1Score = 0;
    int32_t player2Score = 0;

    // Returns the message that the chat shows as a score board. "score_board,4711,186,171": the player 4711 has won by
    // 186 points to 171.
    std::string ToMessage() const;
};

// The chats with friends. A message of the player shows at once, below the cached thread, until the backend answers.
class ChatMethods {
public:
    using Overview = std::shared_ptr<OstrelConnector::CacheableChatThreadOverviewList>;
    using Thread = std::shared_ptr<OstrelConnector::CacheableChatThread>;
    using OverviewReceiver = OstrelConnector::RequestReceiver<OstrelConnector::CacheableChatThreadOverviewList>;
    using ThreadReceiver = OstrelConnector::RequestReceiver<OstrelConnector::CacheableChatThread>;
    using OverviewObserver =
        OstrelConnector::CachedRequestObservableHandler<OstrelConnector::ChatRequests::RequestAllMyChatThreads>;
    using ThreadObserver =
        OstrelConnector::CachedRequestObservableHandler<OstrelConnector::ChatRequests::RequestGetChatThread>;

    static Event<>& OnChatOverviewListUpdated();
    static Event<const Thread&>& OnSingleChatThreadUpdated();
    // Raised with the id of the thread that the player has read.
    static Event<int64_t>& OnUpdateTimestampChatView();

    // The cached objects themselves, not copies. Null if nothing is cached.
    static Overview GetCachedOverviewChatThreads();
    static Thread GetCachedChatThread(int64_t threadId);

    // Returns a copy of the friend's thread, with the messages that the backend hasn't confirmed yet.
    static Thread GetThreadToShow(int64_t friendUserId);

    // Each returns the cached copy, and asks the backend for a newer one. The receiver is only called if there is a
    // newer one.
    static Overview RequestAllMyChatThreads(OverviewReceiver receiver = nullptr);
    static Thread RequestGetChatThread(int64_t threadId, ThreadReceiver receiver = nullptr);

    // The caller keeps the returned observer and ticks it every frame.
    static std::unique_ptr<OverviewObserver>
    CreateObservableHandlerForChatOverviewList(OverviewReceiver receiver = nullptr,
                                               std::optional<float> intervalInSeconds = {});
    static std::unique_ptr<ThreadObserver>
    CreateObservableHandlerForChatThread(int64_t threadId, ThreadReceiver receiver, float intervalInSeconds);

    // Each sends a message, and returns the thread to show until the backend answers. The receiver is called with the
    // answer or an error. With `isSystem`, or the sender `ChatThreadMessage::System`, the game is the message's author.
    static Thread RequestStartNewChatThread(const std::string& message, bool isSystem, std::vector<int64_t> recipients,
                                            bool tryFindExisting, ThreadReceiver receiver = nullptr);
    static Thread RequestSendMessageToThread(int64_t threadId, const std::string& message, int64_t senderId,
                                             ThreadReceiver receiver = nullptr);
    static void RequestMarkChatAsRead(int64_t threadId);

    // Asks the friend to come online.
    static void RequestSendNudge(int64_t friendUserId);
    // Writes the result of a match between friends into their chat.
    static void RequestSendFriendGameStats(int64_t opponentId, const FriendGameStats& stats);
    // Begins the chat with a new friend. Sends no result, despite its name.
    static void RequestSendFriendGameStats(int64_t friendUserId);
};
