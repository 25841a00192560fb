#pragma once

class Backend;

// Accounts, logins and the players' documents.
void AddUserEndpoints(Backend& backend);

// The number of the terms of service that the player has accepted; "true", from when they had none, is the first.
inline constexpr const char* AcceptedTermsDocument = "accepted_terms";
