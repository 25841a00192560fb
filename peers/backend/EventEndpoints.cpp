#include "peers/backend/EventEndpoints.h"

#include "connector/UserRequests.h"
#include "peers/backend/Backend.h"

using namespace OstrelConnector;

void AddEventEndpoints(Backend& backend)
{
    Database& database = backend.GetPlayers().GetDatabase();
    database.Run("CREATE TABLE IF NOT EXISTS events (id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER NOT NULL, "
                 "time INTEGER NOT NULL, name TEXT NOT NULL, tracks TEXT NOT NULL)");
    backend.Answer<RequestRegisterCustomEvent>(
        [&database](const RequestRegisterCustomEvent& request, BackendCall& call) {
            database.Run("INSERT INTO events (player, time, name, tracks) VALUES (?, ?, ?, ?)",
                         {call.userId, call.now, request.eventName.value_or(""),
                          WriteJson(request.tracks.value_or(std::vector<KeyValue>()))});
            return Response();
        });
}
