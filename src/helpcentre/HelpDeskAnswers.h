#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <string>
#include <vector>

namespace ZelCenterTool {

// What the help desk answers. It may say more than the game reads.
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

// An answer without its list is an error.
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
