#include "connector/Users.h"

#include <algorithm>

namespace OstrelConnector {

OptionalText User::GetUsernameStripped() const
{
    OptionalText stripped = username;
    if (stripped) std::erase_if(*stripped, [](char letter) { return letter == '\r' || letter == '\n'; });
    return stripped;
}

} // namespace OstrelConnector
