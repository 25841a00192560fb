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

// Shows a tournament with its tiers, in the list of all tournaments and on the home page.
class TournamentSummaryCell : public Component {
public:
    Event<const TournamentTier&> OnTournamentTierEnter;
    // Raised instead of `OnTournamentTierEnter` if the tier's button no longer shows what entering costs.
    Event<> OnOutdated;
    // Raised when the countdown has run out: the tournament has ended, has closed for new players, or has begun. Is
    // raised again and again until the cell is replaced.
    Event<const Tournament&> OnTournamentEnded;

    // Call it only once for each cell.
    void SetupCell(std::shared_ptr<const Tournament> tournament);
    float GetHeight() const { return m_height; }
    const std::shared_ptr<const Tournament>& GetTournament() const { return m_tournament; }

protected:
    void OnUpdate() override;

private:
    void AddTileBacks(float& height);
    void AddTiers(float& height);
    void AddTier(const SceneObject& cellTemplate, const TournamentTier& tier, float& height);
    const TournamentTier* GetHighestAffordableTier() const;
    void UpdateCountdown();

    // Templates.
    Ref<SceneObject> m_tierCell;
    Ref<SceneObject> m_activeTierCell; // for the tier of the player's run
    Ref<SceneObject> m_tileBackCard;

    Ref<TextMesh> m_titleText;
    Ref<SceneObject> m_tierTransform;
    Ref<SlicedSprite> m_background; // optional
    Ref<SceneObject> m_countDown;   // optional
    Ref<TextMesh> m_countDownText;  // optional
    std::vector<Ref<Sprite>> m_spritesToColorCode;
    bool m_onlyShowActiveTier = false;
    bool m_onlyShowHighestAfforded = false; // only the most expensive tier that the player can pay for
    float m_paddingBottom = 20;             // below each tier
    float m_headerHeight = 80;
    float m_upcomingHeight = 336; // of the whole cell until the tournament begins

    std::shared_ptr<const Tournament> m_tournament;
    float m_height = 0;
    float m_updateTimer = 0;      // seconds until the countdown's next update
    bool m_hasActiveTier = false; // the player's run is in one of the tiers
    bool m_isUpcoming = false;
    PUBLISH(TournamentSummaryCell, Component, m_tierCell, m_activeTierCell, m_tileBackCard, m_titleText,
            m_tierTransform, m_background, m_countDown, m_countDownText, m_spritesToColorCode, m_onlyShowActiveTier,
            m_onlyShowHighestAfforded, m_paddingBottom, m_headerHeight, m_upcomingHeight)
};
