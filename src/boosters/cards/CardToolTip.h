#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/Math.h"
#include "platform/objects/Singleton.h"

class BoosterCard;
class SlicedSprite;
class Sprite;
class TextMesh;

// Tells what the booster card beside it does. It stays until a touch ends somewhere else.
class CardToolTip : public Singleton<CardToolTip> {
public:
    Event<> OnToolTipVisible;

    // The scene's, hidden or not; null if it has none.
    static CardToolTip* Instance();

    // The centre and size, in the world, of what it is shown beside.
    void ShowToolTip(Vector3 centre, Vector3 size, BoosterCard& card);
    // `cardAnimation`: the card goes back to its place too.
    void HideTooltip(bool cardAnimation);

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void SetTexts(const BoosterCard& card);
    void Resize();
    void Reposition(Vector3 centre, Vector3 size);
    void PointUp();
    void PointDown();
    bool IsPointerOnCard() const;

    Ref<TextMesh> m_title;
    Ref<TextMesh> m_content;
    Ref<Transform> m_textTransform; // both texts
    Ref<SlicedSprite> m_background;
    Ref<Sprite> m_arrow; // points down as it is drawn
    Color m_epicColor;
    Color m_rareColor;
    Color m_commonColor;
    float m_paddingBorder = 15;
    float m_paddingBetweenText = 20;

    Vector3 m_arrowSize{0, 0, 0};
    Ref<BoosterCard> m_currentCard;
    bool m_holdsCamera = false;
    PUBLISH(CardToolTip, Singleton<CardToolTip>, m_title, m_content, m_textTransform, m_background, m_arrow,
            m_epicColor, m_rareColor, m_commonColor, m_paddingBorder, m_paddingBetweenText)
};
