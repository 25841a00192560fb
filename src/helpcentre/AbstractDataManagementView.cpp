/*
 * Runs the common part of a view about a data request. Each time it is enabled, it resets itself
 * to the default, and then both the stored answer and the backend's go through
 * `OnDataRequestStatusResponse`. There a subclass can choose between a status line and a framed
 * progress text, which replace each other.
 */
#include "helpcentre/AbstractDataManagementView.h"

#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "ui/activators/SceneObjectExtensions.h"

REGISTER_COMPONENT(ZelCenterTool::AbstractDataManagementView)

namespace ZelCenterTool {

void AbstractDataManagementView::OnWake() { _closeViewButton->OnClick.Add(this, &AbstractDataManagementView::Close); }

void AbstractDataManagementView::Open() { SceneObjectExtensions::CustomActivate(GetObject(), true); }
void AbstractDataManagementView::Close() { SceneObjectExtensions::CustomActivate(GetObject(), false); }

void AbstractDataManagementView::OnEnable()
{
    ShowDefault();
    // First shows what is known already, then asks the backend.
    if (const PrivacyResponseModel* latest = _privacyManager->LatestDataRequestStatus())
        OnDataRequestStatusResponse(*latest);
    GetLatestDataRequestStatus();
}

void AbstractDataManagementView::GetLatestDataRequestStatus()
{
    // The answer may arrive when the view is gone or a newer query is under way, so the callback
    // checks both. After queries 1 and 2, `m_latestQuery` is 2, and the answer to query 1 is
    // dropped.
    _privacyManager->GetPrivacyRequestStatus(
        [view = Ref<AbstractDataManagementView>(this), query = ++m_latestQuery](const PrivacyResponseModel& answer) {
            if (view && query == view->m_latestQuery) view->OnDataRequestStatusResponse(answer);
        });
}

void AbstractDataManagementView::ShowStatus(const std::string& text, Color color)
{
    _progress->SetActive(false);
    _status->GetObject().SetActive(true);
    _status->SetText(text);
    _status->SetColor(color);
}

void AbstractDataManagementView::ShowProgress(const std::string& text, std::string_view icon, Color color)
{
    _status->GetObject().SetActive(false);
    _progress->SetActive(true);
    _progressText->SetText(text);
    _progressText->SetColor(color);
    _progressIcon->SetSprite(icon);
    _progressIcon->SetColor(color);

    constexpr float iconWidth = 34, padding = 26;
    constexpr float iconToText = 26; // from the icon's middle to the text's edge
    constexpr float inFront = -0.1f; // z, in front of the frame
    // Measured after `SetText`, since the layout follows the new text. For a width of 200, the
    // text's middle is at x 17 and its left edge at -83; the icon's middle is at -109, and the
    // frame is 286 wide.
    const float width = _progressText->GetEstimatedBounds().Width();
    _progressText->GetTransform().SetLocalPosition({iconWidth / 2, 0, inFront});
    _progressIcon->GetTransform().SetLocalPosition({-width / 2 + iconWidth / 2 - iconToText, 0, inFront});
    _progressGround->SetDimensions({width + iconWidth + 2 * padding, _progressGround->GetDimensions().y});
}

} // namespace ZelCenterTool
