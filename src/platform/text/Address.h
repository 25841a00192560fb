#pragma once

#include <string>
#include <string_view>

// Escapes a text so that it can be a part of a web address or of a "mailto:" address.
std::string EscapeForAddress(std::string_view text);
