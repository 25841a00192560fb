#include "peers/backend/HelpDesk.h"

#include "helpcentre/HelpDeskAnswers.h"
#include "platform/files/AuthoredRecord.h"

#include <algorithm>
#include <stdexcept>

using namespace ZelCenterTool;

namespace HelpDesk {

namespace {

struct Article {
    std::string title;
    std::string body;
    FIELDS(Article, title, body)
};
struct Section {
    std::string name;
    std::vector<Article> articles;
    FIELDS(Section, name, articles)
};
struct Category {
    std::string name;
    std::vector<Section> sections;
    FIELDS(Category, name, sections)
};
// A part of the terms, with its heading.
struct Part {
    std::string title;
    std::string text;
    FIELDS(Part, title, text)
};
struct Terms {
    int32_t number = 0; // raise it with each change that players must accept; only the English file's number counts
    std::string title;
    std::vector<Part> parts;
    FIELDS(Terms, number, title, parts)
};
// All texts of one language.
struct HelpDeskTexts {
    CopyEmail letter; // named as in the file
    Terms terms;
    std::vector<Category> categories;
    FIELDS(HelpDeskTexts, letter, terms, categories)
};

// Ids follow from the order in the file: category 2 has the sections 201, 202 …, and section 201 the articles 20101,
// 20102 …
constexpr int64_t IdsPerParent = 100;

std::shared_ptr<const HelpDeskTexts> LoadTexts(Language language)
{
    auto texts = LoadAuthored<HelpDeskTexts>("helpdesk/" + std::string(NameOf(language)) + ".json");
    if (!texts)
        throw std::runtime_error("the help desk's texts can't be read: " + std::string(NameOf(language)) + ".json");
    return texts;
}

// Reads a culture such as "en-us" or "en". Returns English if the help desk doesn't have the language.
Language LanguageOf(std::string_view culture)
{
    const auto found = std::ranges::find(LanguageNames, culture.substr(0, 2));
    return found == LanguageNames.end() ? Language::en : static_cast<Language>(found - LanguageNames.begin());
}

template <class T>
const T* FindById(const std::vector<T>& list, int64_t id)
{
    const int64_t index = id % IdsPerParent - 1; // the last two digits count from 1
    return index < 0 || index >= static_cast<int64_t>(list.size()) ? nullptr : &list[index];
}

template <class T>
HttpReply JsonReply(const T& answer)
{
    return {.status = 200, .body = WriteJson(answer), .headers = {{"Content-Type", "application/json; charset=utf-8"}}};
}

// Returns the id in the path between `before` and `behind`, or 0 if the path has another form.
int64_t IdIn(std::string_view path, std::string_view before, std::string_view behind)
{
    if (path.size() <= before.size() + behind.size() || !path.starts_with(before) || !path.ends_with(behind)) return 0;
    path.remove_prefix(before.size());
    path.remove_suffix(behind.size());
    return std::max<int64_t>(ReadJson<int64_t>(path).value_or(0), 0);
}

// Answers the requests for all categories, for the sections of one category, and for the articles of one section.
HttpReply GetHelpCentre(const HelpDeskTexts& texts, std::string_view path)
{
    if (path == "categories.json") {
        GetCategoriesResponse answer{.categories{std::in_place}}; // here and below, its `count` also gives the ids
        for (const Category& category : texts.categories)
            answer.categories->push_back({.id = ++answer.count, .name = category.name});
        return JsonReply(answer);
    }
    if (const int64_t id = IdIn(path, "categories/", "/sections.json")) {
        // Larger ids belong to sections and articles.
        const Category* category = id < IdsPerParent ? FindById(texts.categories, id) : nullptr;
        if (!category) return {.status = 404};
        GetSectionsResponse answer{.sections{std::in_place}};
        for (const Section& section : category->sections)
            answer.sections->push_back(
                {{.id = id * IdsPerParent + ++answer.count, .name = section.name}, /*category_id=*/id});
        return JsonReply(answer);
    }
    const int64_t id = IdIn(path, "sections/", "/articles.json");
    const Category* category =
        id < IdsPerParent * IdsPerParent ? FindById(texts.categories, id / IdsPerParent) : nullptr;
    const Section* section = category ? FindById(category->sections, id) : nullptr;
    if (!section) return {.status = 404};
    GetArticlesResponse answer{.articles{std::in_place}};
    for (const Article& article : section->articles)
        answer.articles->push_back({{.id = id * IdsPerParent + ++answer.count, .name = article.title},
                                    /*section_id=*/id,
                                    article.title,
                                    article.body});
    return JsonReply(answer);
}

HttpReply GetTerms(const Terms& terms, Language language, int64_t daysUntilDeleted)
{
    std::string page = "<!doctype html><html lang=\"" + std::string(NameOf(language)) +
                       "\"><meta charset=\"utf-8\"><meta name=\"viewport\" content=\"width=device-width\"><title>" +
                       terms.title +
                       "</title><style>body{background:#0B2A35;color:#fff;font:18px/1.6 Dosis,sans-serif;margin:auto;"
                       "max-width:40em;padding:1em 1.2em 3em}h1{line-height:1.2}h2{color:#6EC2D2;margin-bottom:0}"
                       "p{margin-top:.3em}</style><h1>" +
                       terms.title + "</h1>";
    for (const Part& part : terms.parts)
        page += "<h2>" + part.title + "</h2><p>" + part.text + "</p>";
    constexpr std::string_view placeholder = "{days}";
    if (const size_t at = page.find(placeholder); at != page.npos)
        page.replace(at, placeholder.size(), std::to_string(daysUntilDeleted));
    return {.status = 200, .body = std::move(page), .headers = {{"Content-Type", "text/html; charset=utf-8"}}};
}

} // namespace

HttpReply Get(std::string_view path, int64_t daysUntilDeleted)
{
    if (path.starts_with(TermsPath)) {
        const Language language = LanguageOf(path.substr(TermsPath.size()));
        return GetTerms(LoadTexts(language)->terms, language, daysUntilDeleted);
    }
    if (!path.starts_with(ArticlesPath)) return {.status = 404};
    path.remove_prefix(ArticlesPath.size());
    const size_t end = std::min(path.find('/'), path.size());
    return GetHelpCentre(*LoadTexts(LanguageOf(path.substr(0, end))), path.substr(std::min(end + 1, path.size())));
}

CopyEmail GetCopyEmail(Language language) { return LoadTexts(language)->letter; }

int32_t GetTermsNumber() { return LoadTexts(Language::en)->terms.number; }

} // namespace HelpDesk
