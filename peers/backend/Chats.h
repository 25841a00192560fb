#pragma once

#include "connector/ChatRequests.h"

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

class Database;

// The chats between players. The same members always share the same thread.
class Chats {
public:
    explicit Chats(Database& database);

    int64_t FindOrStart(std::vector<int64_t> members);
    // Returns an empty list for an unknown thread.
    std::vector<int64_t> GetMembers(int64_t thread);
    // The game writes some messages on the author's behalf, such as the result of a match.
    enum class WrittenBy { Player, Game };
    void Write(int64_t thread, int64_t author, const std::string& message, WrittenBy writtenBy, int64_t now);
    // Marks the messages that the last `Read` has returned to the user. Later messages stay unread.
    void MarkAsRead(int64_t thread, int64_t userId);

    // Returns the thread's messages, and which of them are new to the user.
    OstrelConnector::CacheableChatThread Read(int64_t thread, int64_t userId);
    // Returns a text that changes whenever `Read` would return something else.
    std::string GetVersion(int64_t thread, int64_t userId);
    std::vector<OstrelConnector::ChatThreadStripped> List(int64_t userId);

private:
    int64_t LastWritten(int64_t thread);
    int64_t LastRead(int64_t thread, int64_t userId);

    Database& m_database;
    // By thread and member: the id of the last message that `Read` has returned to them.
    std::map<std::pair<int64_t, int64_t>, int64_t> m_lastDelivered;
};
