#pragma once

#include <string>
#include <string_view>

// Texts of the help desk, of links and of reports.
namespace ZelCenterTool::StringExtension {

// Converts an article from HTML for a text mesh. Unknown tags stay.
std::string ConvertHtmlTags(std::string_view source);

// For a part of a link: "a b+c@" becomes "a%20b%2bc%40".
std::string Escape(std::string_view source);

bool IsValidEmail(std::string_view source);
// A whole address of a web page.
bool IsValidUri(std::string_view source);

// "Help & Support" becomes "help_and_support".
std::string ApplyEventFormatting(std::string_view source);

} // namespace ZelCenterTool::StringExtension
