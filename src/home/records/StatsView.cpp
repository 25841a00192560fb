/*
 * Fills the statistics view from the player's state just before it is shown, and turns over the
 * tiles of the best word one by one once it is shown. ShowBestWord() has to run before
 * PlayTiles(), as it makes the tiles that are revealed. ShowGames() measures the titles, has
 * DivideBar() work out three widths from plain numbers, and then places the parts of the bar with
 * their texts. ShowBoosters() makes no objects: it fills the cards of the template and hides the
 * rest.
 */
#include "home/records/StatsView.h"

#include "home/records/StatsBestWordTile.h"
#include "menus/BoosterMenuCard.h"
#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "platform/text/Text.h"
#include "services/boosters/BoosterLoader.h"
#include "services/player/UserMethods.h"
#include "ui/display/TWUtils.h"
#include "ui/navigation/ViewController.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(StatsView)

void StatsView::OnStart()
{
    m_viewController->OnWillShow.Add(this, &StatsView::OnViewWillShow);
    m_viewController->OnShown.Add(this, [this] { StartSequence(PlayTiles()); });
}

void StatsView::OnViewWillShow()
{
    ShowNumbers();
    ShowGames();
    ShowBestWord();
    ShowBoosters();
}

void StatsView::ShowNumbers()
{
    const TWUserState& state = UserMethods::PlayerState();
    m_bestScore->SetText(std::to_string(state.BestGameScore));
    m_averageGameScore->SetText(std::to_string(state.AverageScore()));
    m_winStreak->SetText(std::to_string(state.BestWinStreak));
    m_tilesPlaced->SetText(std::to_string(state.PlayedTiles));
}

// ---- matches ----

void StatsView::ShowGames()
{
    constexpr int MinWidth = 60; // of a part of the bar

    const TWUserState& state = UserMethods::PlayerState();
    m_gamesWon->SetText(std::to_string(state.GamesWon));
    m_gamesDraw->SetText(std::to_string(state.GamesDraw));
    m_gamesLost->SetText(std::to_string(state.GamesLost()));

    int minWidth = MinWidth; // or more, so that each title fits into its part
    for (const Ref<TextMesh>& title : {m_winTitle, m_drawTitle, m_lossesTitle})
        minWidth = std::max(minWidth, static_cast<int>(title->GetEstimatedBounds().Size().x));
    // The part for won matches begins at the left end of the bar, the part for lost matches ends at its right end.
    const float left = m_gamesWonBackground->GetTransform().GetLocalPosition().x;
    // The outer two parts mark the ends of the bar, so their positions must stay as they are; only
    // the part for draws is moved below. Otherwise the next showing would measure another width.
    const auto width = static_cast<int>(m_gamesLostBackground->GetTransform().GetLocalPosition().x - left);
    const GamesBar bar = DivideBar(width, minWidth, state.GamesWon, state.GamesDraw, state.GamesPlayed);

    const float height = m_gamesWonBackground->GetDimensions().y;
    // Places one part, `from` units right of the bar's left end, with both texts at its middle.
    // With `left` at -300 and widths of 330, 60 and 210, the draws begin at 330 and their texts
    // are at -300 + 330 + 30 = 60.
    const auto show = [&](SlicedSprite& part, TextMesh& number, TextMesh& title, int from, int size) {
        const float middle = left + static_cast<float>(from) + static_cast<float>(size) / 2;
        part.SetDimensions({static_cast<float>(size), height});
        for (Component* text : {static_cast<Component*>(&number), static_cast<Component*>(&title)}) {
            const Vector3 position = text->GetTransform().GetLocalPosition();
            text->GetTransform().SetLocalPosition({middle, position.y, position.z});
            text->GetObject().SetActive(size > 0);
        }
        part.GetObject().SetActive(size > 0);
    };
    show(*m_gamesWonBackground, *m_gamesWon, *m_winTitle, /*from=*/0, bar.won);
    show(*m_gamesDrawBackground, *m_gamesDraw, *m_drawTitle, bar.won, bar.drawn);
    show(*m_gamesLostBackground, *m_gamesLost, *m_lossesTitle, bar.won + bar.drawn, bar.lost);
    m_gamesDrawBackground->GetTransform().SetLocalPosition(
        {left + static_cast<float>(bar.won), m_gamesWonBackground->GetTransform().GetLocalPosition().y, 0});
}

// Widens the parts that are too narrow: first the draws, then the losses, then the wins. Each takes what it lacks from
// the wider one of the other two.
StatsView::GamesBar StatsView::DivideBar(int width, int minimalWidth, int gamesWon, int gamesDrawn, int gamesPlayed)
{
    // Without matches there is nothing to divide by, so the bar is split into two halves. An odd
    // width loses a unit: 601 gives 300 and 300.
    if (gamesPlayed <= 0) return {.won = width / 2, .drawn = 0, .lost = width / 2};
    int won = width * gamesWon / gamesPlayed;
    int drawn = width * gamesDrawn / gamesPlayed;
    // Takes the rest, so that the parts add up to `width` whatever the divisions cut off: 600
    // units with 1 win and 1 draw in 7 matches give 85, 85 and 430.
    int lost = width - won - drawn;
    // For 98 wins and 1 draw in 100 matches, 600 units begin as 588, 6 and 6. With a minimum of
    // 60, the draws take 54 from the wins, then the losses do the same, which leaves 480, 60 and
    // 60.
    const auto widen = [minimalWidth](int& part, int& other, int& another) {
        const int missing = std::max(0, minimalWidth - part);
        part += missing;
        (other < another ? another : other) -= missing;
    };
    // Skipped without draws, so that their part keeps the width 0, at which ShowGames() hides it.
    if (gamesDrawn > 0) widen(drawn, won, lost);
    // Losses and wins are widened even if there are none: 5 wins in 5 matches turn 600, 0, 0 into
    // 540, 0, 60.
    widen(lost, drawn, won);
    widen(won, drawn, lost);
    return {won, drawn, lost};
}

// ---- the best word ----

void StatsView::ShowBestWord()
{
    constexpr float Pitch = 70, Scale = 0.6f;

    for (const Ref<StatsBestWordTile>& tile : m_bestWordTiles)
        if (tile) tile->GetObject().Destroy();
    // The size of this list is the index of the next letter below, so it has to start at 0.
    m_bestWordTiles.clear();
    const TWUserState& state = UserMethods::PlayerState();
    const std::string word = state.BestWord.value_or("");
    m_bestWordScore->SetText(word.empty() ? Text("ui.statistics.empty")
                                          : Text("ui.statistics.best_word", std::to_string(state.BestWordScore)));
    const auto points = state.BestWordTilePoints.value_or(std::vector<int32_t>());
    const auto count = static_cast<float>(CountCharacters(word));
    // Goes by characters, not bytes, because a letter can take several bytes while points and
    // positions are counted per letter. An empty word makes no tiles.
    for (size_t offset = 0; offset < word.size();) {
        const size_t next = NextCharacter(word, offset);
        const size_t index = m_bestWordTiles.size();
        SceneObject& tile = SceneObject::Instantiate(*m_bestWordTemplate, m_bestWordTransform.Get());
        tile.GetTransform().SetLocalScale(Vector3(Scale));
        // Centres the word on its parent: three letters are at -70, 0 and 70, four at -105, -35,
        // 35 and 105.
        tile.GetTransform().SetLocalPosition({Pitch * (static_cast<float>(index) - (count - 1) / 2), 0, 0});
        TWUtils::ChangeObjectsToMainPopupLayer(tile);
        m_bestWordTiles.emplace_back(tile.GetComponent<StatsBestWordTile>());
        // A letter without stored points gets 0, for which Setup() leaves the score blank.
        m_bestWordTiles.back()->Setup(index < points.size() ? points[index] : 0, word.substr(offset, next - offset));
        offset = next;
    }
}

Sequence StatsView::PlayTiles()
{
    for (size_t i = 0; i < m_bestWordTiles.size(); ++i) {
        // The first tile waits too, so the third one turns over about 0.6 seconds after the start.
        co_await Seconds(0.2);
        // The view may have been opened anew, with a shorter word.
        if (i < m_bestWordTiles.size()) m_bestWordTiles[i]->PlayReveal();
    }
}

// ---- the most used cards ----

void StatsView::ShowBoosters()
{
    constexpr float MaxTilt = 5; // degrees

    std::vector<std::string> names; // of the most used cards, which come first in the statistics
    for (const BoosterUsage& usage : UserMethods::PlayerState().GetAllBoosterUsageStats())
        if (names.size() < m_boosterCards.size()) names.push_back(usage.BoosterId);
    auto boosters = BoosterLoader::Instance()->GetBoostersWithNames(names);
    // Has to come before the heading and the cards are set, as both go by what is left. If one of
    // three names is unknown, two cards are shown and the third is hidden.
    std::erase(boosters, nullptr); // cards that this version of the game doesn't know
    m_boosterHeading->SetActive(!boosters.empty());
    for (size_t i = 0; i < m_boosterCards.size(); ++i) {
        BoosterMenuCard& card = *m_boosterCards[i];
        card.GetObject().SetActive(i < boosters.size());
        if (i >= boosters.size()) continue;
        card.GetTransform().SetLocalEulerAngles({0, 0, Random::Range(-MaxTilt, MaxTilt)});
        card.SetUpAsOwned(boosters[i], BoosterMenuCard::DisplayMode::Hand);
    }
}
