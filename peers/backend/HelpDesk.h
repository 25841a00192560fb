#pragma once

#include "platform/net/HttpClient.h"
#include "words/Language.h"

#include <cstdint>
#include <string>
#include <string_view>

// Texts that players read: the articles of the help centre, as JSON, and the terms of service, as a web page. They are
// written in assets/helpdesk, in a file for each language.
namespace HelpDesk {

inline constexpr std::string_view ArticlesPath = "/api/v2/help_center/", TermsPath = "/terms/";

// Answers paths such as "/api/v2/help_center/de/categories.json" and "/terms/de". The terms name `daysUntilDeleted`:
// the days from a player's request to be deleted until the deletion.
HttpReply Get(std::string_view path, int64_t daysUntilDeleted);

// The texts of the e-mail that brings players a copy of their data.
struct CopyEmail {
    std::string subject;
    std::string text;
    FIELDS(CopyEmail, subject, text)
};
CopyEmail GetCopyEmail(Language language);

// The number of the current terms of service. Players who have accepted a lower one are asked again.
int32_t GetTermsNumber();

} // namespace HelpDesk
