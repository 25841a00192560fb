#include "helpcentre/HelpCenterWrapper.h"

#include "helpcentre/ArticleToggleElement.h"
#include "helpcentre/CategoryButtonElement.h"
#include "helpcentre/FooterBarElement.h"
#include "helpcentre/Localisation.h"
#include "helpcentre/ZelCenter.h"
#include "helpcentre/ZelCenterSettings.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Mask.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/TextMesh.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Touch.h"
#include "ui/scrolling/ScrollRectWithBounce.h"

REGISTER_COMPONENT(ZelCenterTool::HelpCenterWrapper)

namespace ZelCenterTool {

namespace {

constexpr float Gap = 12; // between rows

} // namespace

void HelpCenterWrapper::OnWake()
{
    _backButton->OnClick.Add(this, &HelpCenterWrapper::Pop);
    _doneButton->OnClick.Add(this, &HelpCenterWrapper::Close);
    Screen::OnResized().Add(this, &HelpCenterWrapper::FitList);
}

void HelpCenterWrapper::OnUpdate()
{
    if (Touch::WasBackPressed()) Pop();
}

void HelpCenterWrapper::Open()
{
    _pages.clear();
    AbstractViewWrapper::Open();
    _footerBar->SetActive(FooterBarElement::IsNeeded());
    FitList();
    Push(PageKind::Topics, {.name = "Help Center"});
}

void HelpCenterWrapper::Push(PageKind kind, const CategoryModel& model)
{
    _pages.push_back({kind, model});
    Show();
}

void HelpCenterWrapper::Pop()
{
    if (_pages.size() <= 1) return Close();
    _pages.pop_back();
    Show();
}

void HelpCenterWrapper::Show()
{
    const Page& page = _pages.back();
    ZelCenter::TriggerEvent("View_" + page.model.name);
    _backButton->GetObject().SetActive(_pages.size() > 1);
    for (const Ref<TextElement>& row : _rows)
        row->GetObject().Destroy();
    _rows.clear();
    _list->StopScrolling();
    _list->ScrollToTop();

    RequestManager& requests = RequestManager::Instance();
    switch (page.kind) {
    case PageKind::Topics:
        return Ask(requests.GetCategories(), &HelpCenterWrapper::ShowTopics);
    case PageKind::Sections:
        return Ask(requests.GetSections(page.model.id), &HelpCenterWrapper::ShowSections);
    case PageKind::Articles:
        return Ask(requests.GetArticles(page.model.id), &HelpCenterWrapper::ShowArticles);
    }
}

template <class T>
void HelpCenterWrapper::Ask(const RequestManager::Answer<T>& answer, void (HelpCenterWrapper::*show)(const T&))
{
    const int asked = ++_asked;
    _preloader->GetObject().SetActive(true);
    _preloader->SetText(Localisation::GetString("loading"));
    _preloader->SetColor(ZelCenterSettings::Instance().theme.PreloaderLoadingForegroundColor);
    answer->OnComplete(this, [this, asked, show](const Future<T>& done) {
        if (asked != _asked) return;
        if (done.State() == FutureState::Error) {
            Debug::LogWarning("Help centre: " + done.Error());
            _preloader->SetText(Localisation::GetString("loading_error"));
            _preloader->SetColor(ZelCenterSettings::Instance().theme.PreloaderErrorForegroundColor);
            return;
        }
        _preloader->GetObject().SetActive(false);
        (this->*show)(done.Value());
    });
}

void HelpCenterWrapper::ShowTopics(const GetCategoriesResponse& answer)
{
    if (answer.categories->size() == 1) { // nothing to choose
        const CategoryModel only = answer.categories->front();
        _pages.clear();
        return Push(PageKind::Sections, only);
    }
    AddRow(*_titleElement, ToUpperCase(Localisation::GetString("topics")));
    for (const CategoryModel& category : *answer.categories) {
        const bool hasIcon = category.id >= 1 && category.id <= static_cast<int64_t>(_topicIcons.size());
        AddButton(category, PageKind::Sections, hasIcon ? _topicIcons[category.id - 1] : "");
    }
    PlaceRows();
}

void HelpCenterWrapper::ShowSections(const GetSectionsResponse& answer)
{
    AddRow(*_titleElement, ToUpperCase(_pages.back().model.name));
    for (const SectionModel& section : *answer.sections)
        AddButton(section, PageKind::Articles);
    PlaceRows();
}

void HelpCenterWrapper::ShowArticles(const GetArticlesResponse& answer)
{
    AddRow(*_titleElement, ToUpperCase(_pages.back().model.name));
    for (const ArticleModel& article : *answer.articles) {
        ArticleToggleElement& row = AddRow(*_articleToggleElement, article.title);
        row.SetBodyText(article.body);
        row.OnToggle.Add(this, &HelpCenterWrapper::PlaceRows);
    }
    PlaceRows();
}

template <class T>
T& HelpCenterWrapper::AddRow(const T& element, const std::string& text)
{
    T& row = SceneObject::Instantiate(element, _content.Get());
    row.SetText(text);
    _rows.emplace_back(&row);
    return row;
}

void HelpCenterWrapper::AddButton(const CategoryModel& model, PageKind next, std::string_view icon)
{
    CategoryButtonElement& row = AddRow(*_categoryButtonElement, model.name);
    row.SetIcon(icon);
    row.OnClick().Add(this, [this, model, next] { Push(next, model); });
}

void HelpCenterWrapper::PlaceRows()
{
    float y = -Gap;
    for (const Ref<TextElement>& row : _rows) {
        row->GetTransform().SetLocalPosition({0, y, 0});
        y -= row->GetHeight() + Gap;
    }
    _list->SetContentLength(std::max(-y, _list->GetVisibleAreaLength()));
    _list->SetScrollYPosition(_content->GetTransform().GetLocalPosition().y); // not past the new end
}

void HelpCenterWrapper::FitList()
{
    const Camera* camera = Camera::ForLayer(GetObject().GetLayer());
    if (!camera) return;
    const Rect view = camera->GetExtents();
    const float foot = _footerBar->IsActiveSelf() ? _footHeight : 0, top = view.top - _headHeight;
    const float height = top - view.bottom - foot;
    Transform& place = _list->GetTransform();
    place.SetPosition({place.GetPosition().x, top, place.GetPosition().z});
    _listMask->SetDimensions({_listMask->GetDimensions().x, height});
    _listArea->SetSize({_listMask->GetDimensions().x, height, 0});
    _listArea->SetCenter({0, -height / 2, 0});
    _list->SetVisibleAreaLength(height);
    PlaceRows();
}

} // namespace ZelCenterTool
