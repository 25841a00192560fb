#pragma once

#include "platform/json/Record.h"

// A text of the server's settings in one language.
struct LocalizedMessage {
    OptionalText language;
    OptionalText message;
    OptionalText title;
    FIELDS(LocalizedMessage, language, message, title)
};
