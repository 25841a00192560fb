#pragma once

class Backend;

// Accounts, logins and the players' documents.
void AddUserEndpoints(Backend& backend);

// The number of the terms of service that the player has accepted. The first ones were stored as "true".
inline constexpr const char* AcceptedTermsDocument = "accepted_terms";
