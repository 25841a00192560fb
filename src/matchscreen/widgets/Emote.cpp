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
    m_bg->GetTransform().SetLocalScale({direction == EmoteDirection::Right ? -1 : 1, 1, 1});
    Adjust();
}

// With `up`, the bubble points upwards and lies below the object's position. Despite its name, the sprite
// "chat_bubble_up" is for a bubble above that position.
void Emote::SetUpDirection(bool up)
{
    m_up = up;
    m_bg->SetSprite(up ? "chat_bubble" : "chat_bubble_up");
    m_bg->SetAnchor(up ? Anchor::UpperRight : Anchor::LowerRight);
    Adjust();
}

void Emote::Adjust()
{
    const Vector2 text = m_textMesh->GetEstimatedBounds().Size();
    const Vector2 size = text + Vector2(m_textPaddingRight + m_textPaddingLeft, m_textPaddingTop + m_textPaddingBottom);
    m_bg->SetDimensions(size);

    const float mirroring = m_bg->GetTransform().GetLocalScale().x; // -1 if the bubble lies to the right
    const float height = m_textPaddingBottom + text.y / 2;
    const Vector3 place(-(m_textPaddingLeft + text.x / 2) * mirroring, m_up ? -height : height,
                        m_textMesh->GetTransform().GetLocalPosition().z);
    m_textMesh->GetTransform().SetLocalPosition(place);
    if (auto* collider = m_bg->GetComponentInChildren<BoxCollider>(IncludeInactive)) {
        collider->SetSize({size, 0});
        collider->SetCenter({place.x * mirroring, place.y, place.z}); // a part of the bubble, so it is mirrored, too
    }
}
