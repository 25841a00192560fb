#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "services/tournaments/TournamentConfig.h"
#include "services/tournaments/TournamentReward.h"

#include <string_view>

class ClickableItem;
class Sprite;

// The chest above a win on the progress bar that brings a one-time reward: one that each player gets once a year.
class TournamentProgressIndicator : public Component {
public:
    Event<int32_t, const TournamentRewards&> OnTournamentIndicatorClicked; // gets the number of wins

    void SetupProgressIndicators(const Tournament& tournament, const TournamentTier& tier, int32_t wins);
    void SetUpAsClaim();   // the reward can be claimed
    void OnClaim();        // the player has claimed the reward, and `TournamentRewardPopup` will open the chest
    void SetUpAsClaimed(); // the reward has been claimed: shows a check mark
    Sprite& GetSprite() const { return *m_sprite; }

protected:
    void OnStart() override;

private:
    void Show(std::string_view sprite, float scale);

    Ref<ClickableItem> m_uiItem;
    Ref<Sprite> m_sprite;
    Ref<SceneObject> m_checkmark;
    Ref<SceneObject> m_anim; // the open chest, which the claim's clip shows
    TournamentRewards m_reward;
    int32_t m_index = 0; // the number of wins that brings the reward
    PUBLISH(TournamentProgressIndicator, Component, m_uiItem, m_sprite, m_checkmark, m_anim)
};
