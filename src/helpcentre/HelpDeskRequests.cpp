/*
 * Turns the help desk's JSON into typed answers. Each public function gives Download a path and a
 * reader, and gets a future back at once. The reply then either fails that future or starts the
 * reader in the background, whose result or exception completes it.
 */
#include "helpcentre/HelpDeskRequests.h"

#include "connector/QueueExecutor.h"
#include "helpcentre/StringExtension.h"
#include "helpcentre/ZelCenter.h"

using namespace OstrelConnector;

namespace ZelCenterTool::HelpDeskRequests {

namespace {

constexpr auto TimeOut = std::chrono::seconds(10);
// 4 << 20 is 4,194,304, or 4 MiB.
constexpr size_t LongestAnswer = 4 << 20; // bytes

// Requests what is at `path` of the help desk. The answer is parsed by `read`, in the background.
template <class T>
HelpDeskAnswer<T> Download(const std::string& path, T (*read)(const std::string& text))
{
    const auto answer = std::make_shared<Future<T>>();
    const std::shared_ptr<HttpExecutor> executor = ZelCenter::GetHttpExecutor();
    if (!executor) {
        // The caller gets a future that has already failed, not null, so its OnError callback runs
        // as for any other error.
        answer->Fail("can't request " + path + " from the help desk: ZelCenter::Init hasn't been called yet");
        return answer;
    }
    HttpRequest request = HttpRequest::Get(ZelCenter::GetHelpDeskAddress() + path);
    request.timeOut = TimeOut;
    request.replyLimit = LongestAnswer;
    // The handler shares ownership of the future, which therefore lives until the reply even if
    // the caller drops it. As a Future belongs to the main thread, the reply must be handled
    // there.
    executor->Send(std::move(request), [answer, path, read](const HttpReply& reply) {
        if (!reply.error.empty()) return answer->Fail("the request for " + path + " failed: " + reply.error);
        if (reply.status != 200)
            return answer->Fail("the help desk answered the request for " + path + " with HTTP status " +
                                std::to_string(reply.status));
        // The body is copied, since the reply is only a reference and the work may run after this
        // handler has returned.
        answer->Process([read, text = reply.body] { return read(text); });
    });
    return answer;
}

// Throws if the answer can't be read, or has no `list`.
template <class T, class List>
T Read(const std::string& text, std::optional<List> T::* list)
{
    // Exceptions from here are caught by Future::Process, and their text becomes the future's
    // error.
    std::string error;
    std::optional<T> answer = ReadJson<T>(text, &error);
    if (!answer) throw std::runtime_error("the help desk's answer can't be read: " + error);
    // An empty list passes this check, but a missing one doesn't. That is why the pages can
    // dereference the list without testing it.
    if (!((*answer).*list)) throw std::runtime_error("the help desk's answer has no list");
    return std::move(*answer);
}

GetCategoriesResponse ReadCategories(const std::string& text) { return Read(text, &GetCategoriesResponse::categories); }

GetSectionsResponse ReadSections(const std::string& text) { return Read(text, &GetSectionsResponse::sections); }

GetArticlesResponse ReadArticles(const std::string& text)
{
    // Converting here keeps the work on long texts off the main thread.
    GetArticlesResponse answer = Read(text, &GetArticlesResponse::articles);
    for (ArticleModel& article : *answer.articles)
        article.body = StringExtension::ConvertHtmlTags(article.body);
    return answer;
}

} // namespace

HelpDeskAnswer<GetCategoriesResponse> GetCategories() { return Download("categories.json", &ReadCategories); }

HelpDeskAnswer<GetSectionsResponse> GetSections(int64_t categoryId)
{
    return Download("categories/" + std::to_string(categoryId) + "/sections.json", &ReadSections);
}

HelpDeskAnswer<GetArticlesResponse> GetArticles(int64_t sectionId)
{
    return Download("sections/" + std::to_string(sectionId) + "/articles.json", &ReadArticles);
}

} // namespace ZelCenterTool::HelpDeskRequests
