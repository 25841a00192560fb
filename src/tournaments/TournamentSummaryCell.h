#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "services/tournaments/TournamentConfig.h"

#include <memory>
#include <vector>

class SlicedSprite;
class Sprite;
class TextMesh;
class TournamentTierCell;

// A tournament with its tiers, in the list of all and on the home page.
class TournamentSummaryCell : public Component {
public:
    Event<const TournamentTier&> OnTournamentTierEnter;
    Event<> OnOutdated; // raised instead, as by `TournamentTierCell`
    // Its countdown has run out, to its end or to its beginning; raised again and again from then on.
    Event<const Tournament&> OnTournamentEnded;

    void SetupCell(std::shared_ptr<const Tournament> tournament); // once
    float GetHeight() const { return m_height; }
    const std::shared_ptr<const Tournament>& GetTournament() const { return m_tournament; }

protected:
    void OnUpdate() override;

private:
    void AddTileBacks(float& height);
    void AddTiers(float& height);
    void AddTier(const SceneObject& cellTemplate, const TournamentTier& tier, float& height);
    const TournamentTier* GetHighestAfforded() const;
    void UpdateCountdown();

    Ref<SceneObject> m_tierCell; // templates
    Ref<SceneObject> m_activeTierCell;
    Ref<SceneObject> m_tileBackCard;
    Ref<TextMesh> m_titleText;
    Ref<SceneObject> m_tierTransform;
    Ref<SlicedSprite> m_background; // these may be missing
    Ref<SceneObject> m_countDown;
    Ref<TextMesh> m_countDownText;
    std::vector<Ref<Sprite>> m_spritesToColorCode;
    bool m_onlyShowActiveTier = false;
    bool m_onlyShowHighestAfforded = false;
    float m_paddingBottom = 20;
    float m_headerHeight = 80;
    float m_upcomingHeight = 336;

    std::shared_ptr<const Tournament> m_tournament;
    float m_height = 0;
    float m_updateTimer = 0;
    bool m_hasActiveTier = false;
    bool m_isUpcoming = false;
    PUBLISH(TournamentSummaryCell, Component, m_tierCell, m_activeTierCell, m_tileBackCard, m_titleText,
            m_tierTransform, m_background, m_countDown, m_countDownText, m_spritesToColorCode, m_onlyShowActiveTier,
            m_onlyShowHighestAfforded, m_paddingBottom, m_headerHeight, m_upcomingHeight)
};
