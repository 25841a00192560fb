#pragma once

class Backend;

// Accounts, logins and the players' documents.
void AddUserEndpoints(Backend& backend);

// There, once the player has accepted the terms of service.
inline constexpr const char* AcceptedTermsDocument = "accepted_terms";
