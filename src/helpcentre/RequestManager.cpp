#include "helpcentre/RequestManager.h"

#include "connector/QueueExecutor.h"
#include "helpcentre/StringExtension.h"
#include "helpcentre/ZelCenter.h"
#include "platform/objects/WorldValue.h"

using namespace OstrelConnector;

namespace ZelCenterTool {

namespace {

constexpr auto TimeOut = std::chrono::seconds(10);
constexpr size_t LongestAnswer = 4 << 20;

const WorldValue<RequestManager> s_instance;

template <class T>
T Read(const std::string& text)
{
    std::string error;
    std::optional<T> answer = ReadJson<T>(text, &error);
    if (!answer) throw std::runtime_error("the help desk's answer can't be read: " + error);
    return std::move(*answer);
}

template <class T>
T& Require(std::optional<T>& list)
{
    if (!list) throw std::runtime_error("the help desk's answer has no list");
    return *list;
}

GetCategoriesResponse ReadCategories(const std::string& text)
{
    auto answer = Read<GetCategoriesResponse>(text);
    Require(answer.categories);
    return answer;
}

GetSectionsResponse ReadSections(const std::string& text)
{
    auto answer = Read<GetSectionsResponse>(text);
    Require(answer.sections);
    return answer;
}

GetArticlesResponse ReadArticles(const std::string& text)
{
    auto answer = Read<GetArticlesResponse>(text);
    for (ArticleModel& article : Require(answer.articles))
        article.body = StringExtension::ConvertHtmlTags(article.body);
    return answer;
}

} // namespace

RequestManager& RequestManager::Instance() { return *s_instance; }

RequestManager::Answer<GetCategoriesResponse> RequestManager::GetCategories()
{
    return Get("categories.json", &ReadCategories);
}

RequestManager::Answer<GetSectionsResponse> RequestManager::GetSections(int64_t categoryId)
{
    return Get("categories/" + std::to_string(categoryId) + "/sections.json", &ReadSections);
}

RequestManager::Answer<GetArticlesResponse> RequestManager::GetArticles(int64_t sectionId)
{
    return Get("sections/" + std::to_string(sectionId) + "/articles.json", &ReadArticles);
}

template <class T>
RequestManager::Answer<T> RequestManager::Get(const std::string& path, T (*read)(const std::string& text))
{
    const auto future = std::make_shared<Future<T>>();
    const std::string address = ZelCenter::GetHelpDeskAddress() + path;
    if (const auto known = m_answers.find(address); known != m_answers.end()) {
        future->Assign(*static_cast<const T*>(known->second.get()));
        return future;
    }
    future->OnSuccess(&m_self, [this, address](const Future<T>& done) {
        m_answers[address] = std::make_shared<const T>(done.Value());
    });
    const std::shared_ptr<HttpExecutor> executor = ZelCenter::GetHttpExecutor();
    if (!executor) {
        future->Fail("there is no way to the help desk yet");
        return future;
    }
    HttpRequest request = HttpRequest::Get(address);
    request.timeOut = TimeOut;
    request.replyLimit = LongestAnswer;
    executor->Send(std::move(request), [future, read](const HttpReply& reply) {
        if (!reply.error.empty()) return future->Fail(reply.error);
        if (reply.status != 200) return future->Fail("the help desk answers " + std::to_string(reply.status));
        future->Process([read, text = reply.body] { return read(text); });
    });
    return future;
}

} // namespace ZelCenterTool
