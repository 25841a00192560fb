#pragma once

#include <string>
#include <string_view>

// Converts and checks texts for the help centre.
namespace ZelCenterTool::StringExtension {

// Converts an article from HTML to the text of a text mesh. Unknown tags stay in the text.
std::string ConvertHtmlTags(std::string_view source);

// Escapes a part of a link: "a b+c@" becomes "a%20b%2bc%40".
std::string Escape(std::string_view source);

bool IsValidEmail(std::string_view source);
// Accepts only complete addresses that begin with "http://" or "https://".
bool IsValidUri(std::string_view source);

// Makes the name of an interaction event: "Help & Support" becomes "help_and_support".
std::string ApplyEventFormatting(std::string_view source);

} // namespace ZelCenterTool::StringExtension
