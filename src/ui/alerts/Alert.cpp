/*
 * Fills one reusable message box and puts it on the navigation stack. The convenience functions
 * build a list of actions and hand it to `Show`, which replaces the buttons and texts, resizes the
 * frame and then queues the push. A click comes back through `OnClickButton`, which for a closing
 * action pops the view first, and then hands over the answer. There is one slot for the callback,
 * shared by all alerts.
 */
#include "ui/alerts/Alert.h"

#include "platform/device/Device.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/log/Debug.h"
#include "platform/text/Text.h"
#include "ui/alerts/GenericButton.h"
#include "ui/layout/FixedLayout.h"
#include "ui/navigation/NavigationManager.h"

#include <utility>

REGISTER_COMPONENT(Alert)

namespace {

constexpr float PairedButtonWidth = 250;
constexpr float ButtonWidth = 300;
constexpr float HeightWithoutButtons = 400;

} // namespace

void Alert::OnStart()
{
    Singleton::OnStart();
    m_viewController->OnShown.Add(this, &Alert::OnShown);
}

void Alert::Show(std::string_view message, std::string_view title, const std::vector<AlertAction>& actions,
                 bool shadeDismissal)
{
    // Returns before anything is touched, so an alert that is on screen keeps its contents and its
    // callback.
    if (actions.empty()) return Debug::LogWarning("Will not display modal alert with missing action");
    SceneObject& buttons = m_buttonWrapperTransform->GetObject();
    // Relies on `Destroy` taking the child out of the count at once; otherwise the loop wouldn't
    // end.
    while (buttons.GetChildCount() > 0)
        buttons.GetChild(0).Destroy();

    m_titleText->SetText(ToUpperCase(title));
    m_contentText->SetText(message);
    m_viewController->m_shadeDismissal = shadeDismissal;
    // Two actions stand side by side with a width of 250 each. One action, or three and more, go
    // into a single column with a width of 300.
    const bool isPair = actions.size() == 2;
    for (const AlertAction& action : actions) {
        GenericButton& button = SceneObject::Instantiate(*m_genericButton, &buttons);
        button.SetUp(action, isPair ? PairedButtonWidth : ButtonWidth);
        button.OnClickButton.Add(this, &Alert::OnClickButton);
    }
    m_fixedLayout->SetNumberOfColumns(isPair ? 2 : 1);
    // Has to come after the buttons and the number of columns are set, as the height depends on
    // the rows they form.
    Resize();
    PushWhenIdle();
    OnCloseCallback = {}; // belongs to the previous alert
}

// Waits until no view is being shown or hidden. An answer may lead to the next question while the alert is still being
// hidden, and `NavigationManager::Push` ignores a view that is being hidden.
void Alert::PushWhenIdle()
{
    NavigationManager* navigation = NavigationManager::Instance();
    // A push that still waits serves this call, too: there is just one view, and it opens with the
    // texts and buttons that were set last.
    if (!navigation || m_waitingPush.IsRunning()) return;
    m_waitingPush = navigation->WhenIdle([navigation, view = m_viewController] {
        if (view) navigation->Push(*view);
    });
}

void Alert::ShowSimpleError(std::string_view title, std::string_view content, bool shadeDismissal)
{
    Show(content, title, {{.buttonTitle = "alert.ok"}}, shadeDismissal);
}

void Alert::ShowYesNoAlert(std::string_view title, std::string_view content, bool shadeDismissal,
                           std::function<void(AlertButtonType)> callback)
{
    Show(content, title,
         {{.buttonType = AlertButtonType::Primary, .buttonTitle = "alert.yes"},
          {.buttonType = AlertButtonType::Secondary, .buttonTitle = "alert.no"}},
         shadeDismissal);
    // Must follow `Show`, which empties the slot; a callback stored earlier would be lost.
    OnCloseCallback = std::move(callback);
}

void Alert::ShowAlertOneLinkButton(std::string_view title, std::string_view content, std::string_view buttonTitleKey,
                                   std::string_view link)
{
    Show(content, title,
         {{.actionType = AlertButtonActionType::ExternalLink,
           .buttonTitle = std::string(buttonTitleKey),
           .externalLink = std::string(link)}},
         /*shadeDismissal=*/false);
}

void Alert::OnClickButton(const AlertAction& action)
{
    switch (action.actionType) {
    case AlertButtonActionType::ExternalLink: // the alert stays open
        Device::Current().OpenAddress(action.externalLink);
        break;
    case AlertButtonActionType::SystemAction:
        Debug::Log("not implemented");
        break;
    case AlertButtonActionType::Close:
        // A tap doesn't count while the alert is still opening or already closing.
        NavigationManager& navigation = *NavigationManager::Instance();
        // Returns without using up the callback, so that a later tap can still give the answer.
        if (navigation.IsRunningViewAction() || !navigation.IsActiveView(m_viewController.Get())) return;
        navigation.Pop();
    }
    // Empties the slot before the call, because the callback may ask the next question and store a
    // new callback, which clearing afterwards would wipe out. It also means that a callback gets
    // no more than one answer.
    if (const auto callback = std::exchange(OnCloseCallback, {})) callback(action.buttonType);
}

void Alert::Resize()
{
    const float rows = static_cast<float>(m_fixedLayout->GetNumberOfRows());
    // With cells 100 high and a padding of 20, one row gives 100 + 400 + 60 = 560, and three rows
    // give 760. The width stays as it is.
    const float height = m_fixedLayout->GetCellDimensions().y * rows + HeightWithoutButtons;
    m_frameSprite->SetDimensions({m_frameSprite->GetDimensions().x, height + 3 * m_padding});
}

void Alert::OnShown() { m_fixedLayout->RepositionChildren(); }
