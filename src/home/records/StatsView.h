#pragma once

#include "platform/objects/Component.h"

#include <string>
#include <vector>

class BoosterMenuCard;
class SlicedSprite;
class StatsBestWordTile;
class TextMesh;
class ViewController;

// The player's statistics, which are stored in their document.
class StatsView : public Component {
public:
    // The widths of the three parts of the bar that compares won, drawn and lost matches.
    struct GamesBar {
        int won = 0;
        int drawn = 0;
        int lost = 0;
        bool operator==(const GamesBar&) const = default;
    };
    // Each part is at least `minimalWidth` wide, but without draws their part is 0.
    static GamesBar DivideBar(int width, int minimalWidth, int gamesWon, int gamesDrawn, int gamesPlayed);

protected:
    void OnStart() override;

private:
    void OnViewWillShow();
    void ShowNumbers();
    void ShowGames();
    void ShowBestWord();
    void ShowBoosters();
    Sequence PlayTiles();

    Ref<ViewController> m_viewController;
    Ref<TextMesh> m_gamesWon, m_gamesDraw, m_gamesLost;
    Ref<TextMesh> m_winTitle, m_drawTitle, m_lossesTitle;
    // The three parts of the bar. The first begins at the left end of the bar, the last ends at the right end.
    Ref<SlicedSprite> m_gamesWonBackground, m_gamesDrawBackground, m_gamesLostBackground;
    Ref<TextMesh> m_bestScore, m_averageGameScore, m_winStreak, m_tilesPlaced;
    Ref<TextMesh> m_bestWordScore;
    Ref<SceneObject> m_bestWordTransform; // the parent of the word's tiles
    Ref<SceneObject> m_bestWordTemplate;  // a tile of the word
    Ref<SceneObject> m_boosterHeading;
    std::vector<Ref<BoosterMenuCard>> m_boosterCards; // for the cards that the player has used most
    std::vector<Ref<StatsBestWordTile>> m_bestWordTiles;
    PUBLISH(StatsView, Component, m_viewController, m_gamesWon, m_gamesDraw, m_gamesLost, m_winTitle, m_drawTitle,
            m_lossesTitle, m_gamesWonBackground, m_gamesDrawBackground, m_gamesLostBackground, m_bestScore,
            m_averageGameScore, m_winStreak, m_tilesPlaced, m_bestWordScore, m_bestWordTransform, m_bestWordTemplate,
            m_boosterHeading, m_boosterCards)
};
