#include "helpcentre/StringExtension.h"

#include "platform/text/Address.h"

#include <algorithm>
#include <utility>

namespace ZelCenterTool::StringExtension {

namespace {

// Tags that lose their attributes.
constexpr std::string_view Tags[] = {"<div", "<span", "<p",  "<font", "<ol", "<li", "<em", "<img",
                                     "<h1",  "<h2",   "<h3", "<h4",   "<h5", "<h6", "<a"};

constexpr std::string_view Strong = "^CFFCB52FF", Plain = "^CFFFFFFFF"; // colour marks of a text mesh

// What replaces the tags without attributes, and character references. The entries are applied in this order, each to
// the whole text. (The backslash only keeps the compiler from reading a trigraph.)
constexpr std::pair<std::string_view, std::string_view> ToReplace[] = {
    {"<p>?\?</p>", ""},   {"<br />", "\r\n"},   {"<p>", ""},      {"</p>", "\r\n"}, {"<ol>", ""},
    {"</ol>", ""},        {"<li>", "• "},       {"</li>", ""},    {"<em>", Strong}, {"</em>", Plain},
    {"<strong>", Strong}, {"</strong>", Plain}, {"<b>", Strong},  {"</b>", Plain},  {"<div>", ""},
    {"</div>", ""},       {"<font>", ""},       {"</font>", ""},  {"<img>", ""},    {"<span>", ""},
    {"</span>", ""},      {"&nbsp;", ""},       {"&amp;", "&"},   {"&rsquo;", "'"}, {"&ldquo;", "\""},
    {"&rdquo;", "\""},    {"&ndash;", "-"},     {"&mdash;", "-"}, {"&gt;", ">"},
};

void Replace(std::string& text, std::string_view piece, std::string_view by)
{
    for (size_t at = text.find(piece); at != text.npos; at = text.find(piece, at + by.size()))
        text.replace(at, piece.size(), by);
}

constexpr bool IsLetterOrDigit(char c)
{
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9');
}

bool HasOnlyLettersDigitsOr(std::string_view text, std::string_view otherCharacters)
{
    return !text.empty() && std::ranges::all_of(text, [&](char c) {
        return IsLetterOrDigit(c) || otherCharacters.find(c) != otherCharacters.npos;
    });
}

} // namespace

std::string ConvertHtmlTags(std::string_view source)
{
    std::string text(source);
    for (const std::string_view tag : Tags)
        for (size_t at = text.find(tag); at != text.npos; at = text.find(tag, at)) {
            at += tag.size();
            if (const size_t end = text.find('>', at); end != text.npos) text.erase(at, end - at);
        }
    for (const auto& [piece, by] : ToReplace)
        Replace(text, piece, by);
    return text;
}

std::string Escape(std::string_view source) { return EscapeForAddress(source); }

bool IsValidEmail(std::string_view source)
{
    const size_t at = source.find('@');
    if (at == source.npos || !HasOnlyLettersDigitsOr(source.substr(0, at), "_'+*$%^&!.-")) return false;
    // The part after the last dot has at least two characters, and may contain colons. Every part before it has at
    // least one character, and may contain hyphens.
    std::string_view host = source.substr(at + 1);
    const size_t lastDot = host.rfind('.');
    if (lastDot == host.npos || lastDot + 2 >= host.size() || !HasOnlyLettersDigitsOr(host.substr(lastDot + 1), ":"))
        return false;
    for (host = host.substr(0, lastDot + 1); !host.empty(); host.remove_prefix(host.find('.') + 1))
        if (!HasOnlyLettersDigitsOr(host.substr(0, host.find('.')), "-")) return false;
    return true;
}

bool IsValidUri(std::string_view source)
{
    const size_t end = source.find("://");
    return end != source.npos && (source.substr(0, end) == "http" || source.substr(0, end) == "https") &&
           source.size() > end + 3 && std::ranges::all_of(source, [](char c) { return c > ' ' && c < 127; });
}

std::string ApplyEventFormatting(std::string_view source)
{
    std::string text(source);
    std::ranges::transform(text, text.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? c - 'A' + 'a' : c; });
    Replace(text, " ", "_");
    Replace(text, "&", "and");
    return text;
}

} // namespace ZelCenterTool::StringExtension
