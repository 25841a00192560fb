#pragma once

#include "connector/ChatRequests.h"

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

class Database;

// What players write to each other. Each group of members has one thread.
class Chats {
public:
    explicit Chats(Database& database);

    int64_t FindOrStart(std::vector<int64_t> members);
    // Empty for an unknown thread.
    std::vector<int64_t> GetMembers(int64_t thread);
    // `isSystem`: what the game writes on the author's behalf.
    void Write(int64_t thread, int64_t author, const std::string& message, bool isSystem, int64_t now);
    void MarkAsRead(int64_t thread, int64_t userId);

    OstrelConnector::CacheableChatThread Read(int64_t thread, int64_t userId);
    // Changes whenever `Read` would return something else.
    std::string GetVersion(int64_t thread, int64_t userId);
    std::vector<OstrelConnector::ChatThreadStripped> List(int64_t userId);

private:
    int64_t LastWritten(int64_t thread);
    int64_t LastRead(int64_t thread, int64_t userId);

    Database& m_database;
    std::map<std::pair<int64_t, int64_t>, int64_t> m_lastDelivered; // by thread and member: the last message that they have got
};
