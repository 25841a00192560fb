#pragma once

#include <string>
#include <string_view>

// Any text as a part of a web address or of a mail that an address begins.
std::string EscapeForAddress(std::string_view text);
