#pragma once

class Backend;

// The chats between friends.
void AddChatEndpoints(Backend& backend);
