#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace OstrelConnector {

// Names data of the backend that may change by itself, from the general to the special: "chats", "chatThread", 4711.
class ObservablePath {
public:
    struct Segment : std::string {
        Segment(std::string text) : std::string(std::move(text)) {}
        Segment(const char* text) : std::string(text) {}
        Segment(int64_t id) : std::string(std::to_string(id)) {}
    };

    ObservablePath(std::initializer_list<Segment> path) : Path(path) {}
    // Reads a path such as "chats/chatThread/4711". Empty segments are kept.
    static ObservablePath Parse(std::string_view text);

    bool BeginsWith(const ObservablePath& prefix) const;
    std::string ToString() const;

    std::vector<Segment> Path;
};

struct FriendListObservablePath : ObservablePath {
    FriendListObservablePath() : ObservablePath{"friends", "friendList"} {}
};

struct FriendOnlineStatusObservablePath : ObservablePath {
    FriendOnlineStatusObservablePath() : ObservablePath{"friends", "onlineStatus"} {}
    explicit FriendOnlineStatusObservablePath(int64_t friendId) : ObservablePath{"friends", "onlineStatus", friendId} {}
};

struct ChallengeObservablePath : ObservablePath {
    ChallengeObservablePath() : ObservablePath{"rtp", "challenges"} {}
    explicit ChallengeObservablePath(int64_t friendId) : ObservablePath{"rtp", "challenges", friendId} {}
};

struct ChatThreadObservablePath : ObservablePath {
    ChatThreadObservablePath() : ObservablePath{"chats"} {}
    explicit ChatThreadObservablePath(int64_t chatThreadId) : ObservablePath{"chats", "chatThread", chatThreadId} {}
};

} // namespace OstrelConnector
