#include "matchscreen/widgets/Emote.h"

#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/BoxCollider.h"
#include "platform/touch/ClickableItem.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(Emote)

void Emote::OnStart()
{
    if (m_uiItem) m_uiItem->OnDown.Add(this, &Emote::SetDismissed);
}

void Emote::UpdateText(std::string_view key, EmoteDirection direction)
{
    m_dismissed = false;
    m_locKey = key;
    m_textMesh->SetText(Text(key));
    // The sprite is drawn for a bubble on the left.
    m_bg->GetTransform().SetLocalScale({direction == EmoteDirection::Right ? -1 : 1, 1, 1});
    Adjust();
}

void Emote::SetUpDirection(bool up)
{
    // A bubble that points up lies below the object's position. "chat_bubble_up" is named after where it lies: above.
    const bool liesBelow = up;
    m_up = up;
    m_bg->SetSprite(liesBelow ? "chat_bubble" : "chat_bubble_up");
    m_bg->SetAnchor(liesBelow ? Anchor::UpperRight : Anchor::LowerRight);
    Adjust();
}

void Emote::Adjust()
{
    const Vector2 text = m_textMesh->GetEstimatedBounds().Size();
    const Vector2 size = text + Vector2(m_textPaddingRight + m_textPaddingLeft, m_textPaddingTop + m_textPaddingBottom);
    m_bg->SetDimensions(size);

    const float mirroring = m_bg->GetTransform().GetLocalScale().x; // -1 if the bubble lies to the right
    // From the object's position to the middle of the text. `m_textPaddingBottom` is on the side of the tip.
    const float distance = m_textPaddingBottom + text.y / 2;
    const Vector3 place(-(m_textPaddingLeft + text.x / 2) * mirroring, m_up ? -distance : distance,
                        m_textMesh->GetTransform().GetLocalPosition().z);
    m_textMesh->GetTransform().SetLocalPosition(place);
    if (auto* collider = m_bg->GetComponentInChildren<BoxCollider>(IncludeInactive)) {
        collider->SetSize({size, 0});
        // The collider belongs to the mirrored bubble, the text doesn't: this cancels the mirroring.
        collider->SetCenter({place.x * mirroring, place.y, place.z});
    }
}
