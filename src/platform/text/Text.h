#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

// By the rules of all languages: "größe" becomes "GRÖSSE".
std::string ToUpperCase(std::string_view text);

// Fills {0}, {1}, … of the format; what has no argument stays as it is.
std::string FillText(std::string_view format, std::initializer_list<std::string_view> arguments);
