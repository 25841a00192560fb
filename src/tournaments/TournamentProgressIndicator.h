#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "services/tournaments/TournamentConfig.h"
#include "services/tournaments/TournamentReward.h"

#include <string_view>

class ClickableItem;
class Sprite;

// The chest above a win that brings something once a year.
class TournamentProgressIndicator : public Component {
public:
    Event<int32_t, const TournamentRewards&> OnTournamentIndicatorClicked; // the win

    void SetupProgressIndicators(const Tournament& tournament, const TournamentTier& tier, int32_t winReward);
    void SetUpAsClaim(); // above the shade: the player can take what is in it
    void OnClaim();      // they do, and the reward popup opens it
    void SetUpAsClaimed();
    Sprite& GetSprite() const { return *m_sprite; }

protected:
    void OnStart() override;

private:
    void Show(std::string_view sprite, bool claimed, float scale);

    Ref<ClickableItem> m_uiItem;
    Ref<Sprite> m_sprite;
    Ref<SceneObject> m_checkmark;
    Ref<SceneObject> m_anim; // the open chest, which the claim's clip shows
    TournamentRewards m_reward;
    int32_t m_index = 0; // the win
    PUBLISH(TournamentProgressIndicator, Component, m_uiItem, m_sprite, m_checkmark, m_anim)
};
