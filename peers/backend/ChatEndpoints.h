#pragma once

class Backend;

void AddChatEndpoints(Backend& backend);
