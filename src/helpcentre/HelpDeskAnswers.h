#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <string>
#include <vector>

namespace ZelCenterTool {

// The answers of the help desk, with the fields that the game reads.
struct CategoryModel {
    int64_t id = 0;
    std::string name;
    std::string description;
    FIELDS(CategoryModel, id, name, description)
};
struct SectionModel : CategoryModel {
    int64_t category_id = 0;
    DERIVED_FIELDS(SectionModel, CategoryModel, category_id)
};
struct ArticleModel : CategoryModel {
    int64_t section_id = 0;
    std::string title;
    std::string body; // HTML from the help desk, then converted for text meshes
    DERIVED_FIELDS(ArticleModel, CategoryModel, section_id, title, body)
};

// The lists are optional only in order to recognise an answer without one, which is an error.
struct GetCategoriesResponse {
    std::optional<std::vector<CategoryModel>> categories;
    int32_t count = 0;
    FIELDS(GetCategoriesResponse, categories, count)
};
struct GetSectionsResponse {
    std::optional<std::vector<SectionModel>> sections;
    int32_t count = 0;
    FIELDS(GetSectionsResponse, sections, count)
};
struct GetArticlesResponse {
    std::optional<std::vector<ArticleModel>> articles;
    int32_t count = 0;
    FIELDS(GetArticlesResponse, articles, count)
};

} // namespace ZelCenterTool
