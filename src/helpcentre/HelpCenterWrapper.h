#pragma once

#include "helpcentre/AbstractViewWrapper.h"
#include "helpcentre/RequestManager.h"

#include <string>
#include <vector>

class BoxCollider;
class ClickableItem;
class Mask;
class ScrollRectWithBounce;
class TextMesh;

namespace ZelCenterTool {

class ArticleToggleElement;
class CategoryButtonElement;
class TextElement;

// The help centre proper: the topics of the help desk, the sections of one, and the articles of a section, each a page.
class HelpCenterWrapper : public AbstractViewWrapper {
public:
    void Open();

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    enum class PageKind { Topics, Sections, Articles };
    struct Page {
        PageKind kind = PageKind::Topics;
        CategoryModel model;
    };

    void Push(PageKind kind, const CategoryModel& model);
    void Pop(); // closes the panel on its first page
    void Show();
    template <class T>
    void Ask(const RequestManager::Answer<T>& answer, void (HelpCenterWrapper::*show)(const T&));

    void ShowTopics(const GetCategoriesResponse& answer);
    void ShowSections(const GetSectionsResponse& answer);
    void ShowArticles(const GetArticlesResponse& answer);
    template <class T>
    T& AddRow(const T& element, const std::string& text);
    void AddButton(const CategoryModel& model, PageKind next, std::string_view icon = {});
    void PlaceRows();
    void FitList();

    Ref<ClickableItem> _backButton;
    Ref<ClickableItem> _doneButton;
    Ref<SceneObject> _footerBar;
    Ref<TextMesh> _preloader;
    Ref<ScrollRectWithBounce> _list;
    Ref<Mask> _listMask;
    Ref<BoxCollider> _listArea;
    Ref<SceneObject> _content;
    Ref<TextElement> _titleElement;
    Ref<CategoryButtonElement> _categoryButtonElement;
    Ref<ArticleToggleElement> _articleToggleElement;
    std::vector<std::string> _topicIcons; // by the ids of the topics, from 1 on; others have none
    float _headHeight = 143;
    float _footHeight = 348;

    std::vector<Page> _pages; // the last one is shown
    std::vector<Ref<TextElement>> _rows;
    int _asked = 0; // answers to earlier questions come too late
    PUBLISH(HelpCenterWrapper, AbstractViewWrapper, _backButton, _doneButton, _footerBar, _preloader, _list, _listMask,
            _listArea, _content, _titleElement, _categoryButtonElement, _articleToggleElement, _topicIcons, _headHeight,
            _footHeight)
};

} // namespace ZelCenterTool
