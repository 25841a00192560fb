#include "ui/tooltips/ToolTipBubble.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/log/Debug.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "platform/touch/Touch.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"

#include <cmath>

REGISTER_COMPONENT(ToolTipBubble)

void ToolTipBubble::OnStart()
{
    m_arrowSize = Vector2(m_arrow->GetLocalBounds().GetSize());
    Screen::OnResized().Add(this, [this] { GetObject().SetActive(false); }); // the thing that it explains has moved
    GetObject().SetActive(false);
}

float ToolTipBubble::GetHeight() const { return m_background->GetDimensions().y + m_arrowSize.y; }
float ToolTipBubble::GetWidthHalf() const { return m_background->GetDimensions().x / 2; }

bool ToolTipBubble::IsShowing(std::string_view titleKey) const
{
    // `m_title` shows every title in capitals. So a title that is written with small letters is never recognised.
    return (m_isVisible || m_isAnimating) && Text(titleKey) == m_title->GetText();
}

// Also makes the tooltip count as visible. `Appear` always follows.
void ToolTipBubble::SetTexts(std::string_view titleKey, std::string_view contentKey,
                             const std::optional<std::string>& argument)
{
    m_isVisible = true;
    m_title->SetText(ToUpperCase(Text(titleKey)));
    const std::string content = Text(contentKey);
    m_content->SetText(argument ? FillText(content, {*argument}) : content);
}

void ToolTipBubble::SetBubbleHeight(float height)
{
    m_background->SetDimensions({m_background->GetDimensions().x, height});
}

// This object's origin is where the arrow meets the bubble.
void ToolTipBubble::PointUp()
{
    m_arrow->GetTransform().SetLocalPosition({0, std::floor(m_arrowSize.y / 2), 0});
    m_arrow->GetTransform().SetLocalEulerAngles({0, 0, 180});
    m_background->SetAnchor(Anchor::UpperCenter);
    m_textTransform->SetLocalPosition({0, -m_padding, 0});
}

void ToolTipBubble::PointDown()
{
    m_arrow->GetTransform().SetLocalPosition({0, 1 - std::ceil(m_arrowSize.y / 2), 0}); // 1: overlaps the bubble
    m_arrow->GetTransform().SetLocalEulerAngles({0, 0, 0});
    m_background->SetAnchor(Anchor::LowerCenter);
    m_textTransform->SetLocalPosition({0, m_background->GetDimensions().y - m_padding, 0});
}

// `center` and `height` are those of the thing that the tooltip explains.
void ToolTipBubble::Place(Vector3 center, float height)
{
    const Vector2 halfScreen = glm::ceil(Camera::ForLayer(GetObject().GetLayer())->GetExtents().Size()) / 2.0f;
    const float halfWidth = GetWidthHalf() + m_padding;
    float x = center.x;
    if (x + halfWidth > halfScreen.x)
        x = halfScreen.x - halfWidth;
    else if (x - halfWidth < -halfScreen.x)
        x = halfWidth - halfScreen.x;

    float y = center.y + height / 2 + m_arrowSize.y;
    if (y + m_background->GetDimensions().y > halfScreen.y) {
        y = center.y - height / 2 - m_arrowSize.y;
        PointUp();
    } else {
        PointDown();
    }
    GetTransform().SetPosition({x, y, GetTransform().GetPosition().z});
}

void ToolTipBubble::Appear()
{
    m_isAnimating = true;
    m_wasTouched = false;
    if (const NavigationManager* navigation = NavigationManager::Instance()) m_view = navigation->CurrentView();
    constexpr float NoDelay = 0;
    SceneObjectExtensions::CustomActivate(GetObject(), /*active=*/true, NoDelay, [this] { m_isAnimating = false; });
}

void ToolTipBubble::OnUpdate()
{
    const bool isTouched = Touch::IsHeld() || Touch::WasBackPressed() || Touch::WasWheelTurned();
    m_wasTouched |= isTouched;
    if (m_isVisible && (isTouched || HasViewChanged())) Hide();
}

// True if the view on top has changed since the tooltip appeared. A page may still have been opening at that time, so a
// change to the only view on the stack counts only if the player has touched the screen since.
bool ToolTipBubble::HasViewChanged() const
{
    const NavigationManager* navigation = NavigationManager::Instance();
    return navigation && navigation->CurrentView() != m_view && (m_wasTouched || navigation->StackSize() > 1);
}

void ToolTipBubble::Hide()
{
    if (m_isAnimating || !m_isVisible) return;
    Debug::Log("HIDE");
    m_isAnimating = true;
    SceneObjectExtensions::CustomActivate(GetObject(), /*active=*/false, /*delay=*/{}, // is ignored when hiding
                                          [this] { m_isAnimating = m_isVisible = false; });
}

// If the screen is hidden during the tooltip's animation, the end of the animation is never reported.
void ToolTipBubble::OnDisable() { m_isAnimating = m_isVisible = false; }
