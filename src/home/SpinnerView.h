#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"
#include "services/tournaments/TournamentConfig.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class ClipPlayer;
class SlicedSprite;
class Sprite;

// A carousel of three slides on the home page, which moves on every few seconds. It shows hints, and tournaments that
// concern the player.
class SpinnerView : public Component {
public:
    void SlideLeft() { Slide(1); }
    void SlideRight() { Slide(-1); }
    // Restarts the time until the carousel moves on by itself.
    void InterruptAutoSlide() { m_slideTimeTicker = 0; }

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    // A slide that is to be shown.
    struct SliderInQueue {
        std::string_view templateName;
        std::shared_ptr<const Tournament> dataObjectToShow; // null for a hint
    };

    static std::vector<SliderInQueue> GetRequestedViewList();
    static void AddTournaments(std::vector<SliderInQueue>& slides);
    void SetupSpinnerViews(const std::vector<SliderInQueue>& requested);
    const SceneObject* FindTemplate(std::string_view name) const;
    void Slide(int step);
    Sequence PlaySlide(std::string_view clip, size_t outgoing);
    void ShowOutgoingBackground(bool show);
    void PlaceDots();
    void HighlightDot(float duration);

    std::vector<Ref<SceneObject>> m_possibleSpinnerTemplates; // found by the names of these objects
    Ref<ClipPlayer> m_animation;
    Ref<SceneObject> m_incomingSliderHolder;
    Ref<SceneObject> m_outgoingSliderHolder;
    // Behind the outgoing slide.
    Ref<SlicedSprite> m_topBackground1;
    Ref<SlicedSprite> m_bottomBackground1;
    // Behind the incoming slide, or the only one.
    Ref<SlicedSprite> m_topBackground2; // faded in by the clip
    Ref<SlicedSprite> m_bottomBackground2;
    float m_autoSlideTime = 5; // seconds until the carousel moves on
    float m_dotSpacing = 50;
    std::vector<Ref<Sprite>> m_dotSprites;
    Color m_currentDotColor;
    Color m_dotColor{0.5f, 0.5f, 0.5f, 1};

    std::vector<Ref<SceneObject>> m_currentViews; // the slides
    size_t m_currentSliderIndex = 0;
    float m_slideTimeTicker = 0; // seconds since the carousel last moved
    bool isAnimating = false;
    PUBLISH(SpinnerView, Component, m_possibleSpinnerTemplates, m_animation, m_incomingSliderHolder,
            m_outgoingSliderHolder, m_topBackground1, m_bottomBackground1, m_topBackground2, m_bottomBackground2,
            m_autoSlideTime, m_dotSpacing, m_dotSprites, m_currentDotColor, m_dotColor)
};
