#pragma once

class Backend;

// Accounts, logins and the players' documents.
void AddUserEndpoints(Backend& backend);

// The type of the document with the number of the terms of service that the player has accepted. Earlier versions
// stored "true" for the first terms.
inline constexpr const char* AcceptedTermsDocument = "accepted_terms";
