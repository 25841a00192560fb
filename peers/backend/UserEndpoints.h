#pragma once

class Backend;

// Accounts, logins and the players' documents.
void AddUserEndpoints(Backend& backend);
