#pragma once

#include "platform/drawing/Renderer.h"
#include "platform/drawing/TextLayout.h"
#include "platform/objects/Event.h"

// Shows a text. The anchor is the point of the whole text that is at the object's position.
//
//     {"type": "TextMesh", "m_text": "PLAY", "m_size": 84, "m_weight": "ExtraBold", "m_color": "0A1F28"}
class TextMesh : public Renderer {
public:
    // Raised by each setter below that changes the text or its layout, before the setter returns.
    Event<TextMesh&> OnRefresh;

    // A text may have colour codes: "^C" and eight hex digits (red, green, blue, alpha) colour all that follows,
    // instead of the mesh's own colour. The alpha of the mesh's own colour still fades the whole text.
    const std::string& GetText() const { return m_text; }
    void SetText(std::string_view text);

    void SetWeight(FontWeight weight) { Change(m_weight, weight); }
    float GetSize() const { return m_size; }
    void SetSize(float size) { Change(m_size, size); }
    Anchor GetAnchor() const { return m_anchor; }
    void SetAnchor(Anchor anchor) { Change(m_anchor, anchor); }
    void SetWrapWidth(float width) { Change(m_wrapWidth, width); } // 0: lines aren't wrapped
    // Scales the letters but not the wrap width, so at a smaller scale more of them fit on a line.
    Vector3 GetScale() const { return m_scale; }
    void SetScale(Vector3 scale) { Change(m_scale, scale); }

    // The text as it is shown: each line but the last ends with "\n", and colour codes are left out.
    const std::string& GetLines() const { return Layout().lines; }
    int GetLineCount() const { return Layout().lineCount; }
    bool CutsWord() const { return Layout().cutsWord; } // whether a word is too long for one line
    float GetLastLineWidth() const { return Layout().lastLineWidth; }
    // The exact rectangle (in spite of the name) that the text takes up, or that another text would take up instead.
    Rect GetEstimatedBounds() const { return Layout().bounds; }
    Rect GetEstimatedBounds(std::string_view text) const { return TextLayout(text, Style()).bounds; }

    Bounds GetLocalBounds() const override { return Layout().bounds; }
    void Draw(DrawList& list) const override;

private:
    template <class T>
    void Change(T& field, T value)
    {
        if (field == value) return;
        field = value;
        OnRefresh(*this);
    }
    TextStyle Style() const;
    const TextLayout& Layout() const;

    std::string m_text;
    FontWeight m_weight = FontWeight::Bold;
    float m_size = 32;
    Vector3 m_scale{1, 1, 1};
    Anchor m_anchor = Anchor::MiddleCenter;
    float m_wrapWidth = 0;
    float m_lineHeight = 1.2f;
    float m_letterSpacing = 0;
    bool m_evenDigits = false; // all of the same width
    float m_outline = 0;       // units around the letters, up to an eighth of the size
    Color m_outlineColor = Color::Hex(0x0A1F28);

    // The layout for the text and `m_layoutStyle`, made when it is needed.
    mutable TextLayout m_layout;
    mutable TextStyle m_layoutStyle;
    mutable bool m_hasLayout = false;
    PUBLISH(TextMesh, Renderer, m_text, m_weight, m_size, m_scale, m_anchor, m_wrapWidth, m_lineHeight, m_letterSpacing,
            m_evenDigits, m_outline, m_outlineColor)
};
