/*
 * Makes the table `events` and adds a row to it for each event that a client reports, with the
 * player and the time taken from the call, not from the request.
 */
#include "peers/backend/EventEndpoints.h"

#include "connector/UserRequests.h"
#include "peers/backend/Backend.h"

using namespace OstrelConnector;

void AddEventEndpoints(Backend& backend)
{
    Database& database = backend.GetPlayers().GetDatabase();
    database.Run("CREATE TABLE IF NOT EXISTS events (id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER NOT NULL, "
                 "time INTEGER NOT NULL, name TEXT NOT NULL, tracks TEXT NOT NULL)");
    // The handlers copy this lambda and run after this function has returned. It refers to the
    // players' database, which must therefore outlive them.
    const auto store = [&database](BackendCall& call, const std::string& name, const std::vector<KeyValue>& tracks) {
        database.Run("INSERT INTO events (player, time, name, tracks) VALUES (?, ?, ?, ?)",
                     {call.userId, call.now, name, WriteJson(tracks)});
    };
    backend.Answer<RequestRegisterCustomEvent>([store](const RequestRegisterCustomEvent& request, BackendCall& call) {
        store(call, request.eventName.value_or(""), request.tracks.value_or(std::vector<KeyValue>()));
        return Response();
    });
    // A request with three events adds three rows, each with the header repeated.
    backend.Answer<RequestRegisterEvents>([store](const RequestRegisterEvents& request, BackendCall& call) {
        // Each event is a line of values, whose names are in the header. All are stored under the name "Gui".
        for (const std::string& event : request.events)
            store(call, "Gui", {{request.header, event}});
        return Response();
    });
}
