#pragma once

#include "platform/net/HttpClient.h"
#include "words/Language.h"

#include <cstdint>
#include <string>
#include <string_view>

// What players can read: the articles of the help centre, as a help desk serves them, and the terms as a page for a
// browser. Written in assets/helpdesk, a file for each language.
namespace HelpDesk {

inline constexpr std::string_view ArticlesPath = "/api/v2/help_center/", TermsPath = "/terms/";

// "/api/v2/help_center/de/categories.json", "/terms/de". `forgetsAfter`: days that the terms name.
HttpReply Get(std::string_view path, int64_t forgetsAfter);

// The letter that brings players a copy of their data.
struct CopyEmail {
    std::string subject;
    std::string text;
    FIELDS(CopyEmail, subject, text)
};
CopyEmail GetCopyEmail(Language language);

// Players who have accepted terms with a lower number are asked again.
int32_t GetTermsNumber();

} // namespace HelpDesk
