/*
 * Dresses a button for one action and reports clicks together with that action. `SetUp` stores
 * what `Click` sends later, so it has to run before a click can carry a meaning.
 */
#include "ui/alerts/GenericButton.h"

#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(GenericButton)

void GenericButton::SetUp(const Alert::AlertAction& action, float width)
{
    m_action = action;
    m_title->SetText(ToUpperCase(Text(action.buttonTitle)));
    // Both backgrounds get the same width, so that the button doesn't change its width while
    // pressed. Each keeps its own height.
    for (const Ref<SlicedSprite>& background : {m_background, m_backgroundDown})
        background->SetDimensions({width, background->GetDimensions().y});
    // `None` and `Primary` keep the look of the template.
    if (action.buttonType != Alert::AlertButtonType::Secondary) return;
    m_background->SetSprite("button_tool"); // the template has the green one, which stands for "yes"
    m_backgroundDown->SetSprite("button_tool_pressed");
    m_title->SetColor(Color()); // white
}

void GenericButton::OnStart() { m_uiItem->OnClick.Add(this, &GenericButton::Click); }

void GenericButton::Click()
{
    const Alert::AlertAction action = m_action; // the handler may destroy this button
    OnClickButton(action);
}
