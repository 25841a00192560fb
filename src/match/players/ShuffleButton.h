#pragma once

#include "platform/objects/Component.h"

#include <string>
#include <string_view>

class ActiveLetterTile;
class ClickableItem;
class GamePlayer;
class PlayerHand;
class Sprite;

// Returns the pending tiles to the hand, or shuffles the hand if there are none. The other player sees both.
class ShuffleButton : public Component {
public:
    // While disabled, the button ignores clicks. Its icon still changes with the board.
    void Enable() { m_enabled = true; }
    void Disable() { m_enabled = false; }

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void ClickShuffleButton();
    void SendShuffleTiles();
    void SendReturnTiles();

    void OnBoardChanged();
    void OnAddedToHand(ActiveLetterTile& tile);
    bool HasPlacedTiles() const;
    void SwapIcons(bool shuffle);

    Ref<ClickableItem> m_shufflePressButton;
    Ref<PlayerHand> m_playerHand;
    Ref<Sprite> m_background;
    Ref<Sprite> m_backgroundPressed;
    std::string m_backgroundName = "board_return_button"; // the icon while there are pending tiles
    std::string m_shuffleName = "board_shuffle_button";
    float m_maxTimeSend = 2; // shortest time between two broadcasts, in seconds

    Ref<GamePlayer> m_localPLayer;
    double m_time = 0; // when the last broadcast was sent
    bool m_enabled = true;
    PUBLISH(ShuffleButton, Component, m_shufflePressButton, m_playerHand, m_background, m_backgroundPressed,
            m_backgroundName, m_shuffleName, m_maxTimeSend)
};
