/*
 * Strips carriage returns and line feeds from a copy of the username; a missing name stays
 * missing.
 */
#include "connector/Users.h"

#include <algorithm>

namespace OstrelConnector {

OptionalText User::GetUsernameStripped() const
{
    OptionalText stripped = username;
    if (stripped) std::erase_if(*stripped, [](char character) { return character == '\r' || character == '\n'; });
    return stripped;
}

} // namespace OstrelConnector
